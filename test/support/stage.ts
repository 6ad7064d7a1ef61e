/**
 * What dialogs and panels stand on, for a bare page: the real managers and a small shop as the open project.
 * Import it in a page; `answer` says which button of a message box the user presses.
 */
import 'tessaly/core/core.js'
import { MetamodelManager } from 'tessaly/core/metamodel-manager.js'
import { PreferenceManager } from 'tessaly/core/preference-manager.js'
import { Repository } from 'tessaly/core/project/repository.js'
import { DialogManager } from 'tessaly/dialogs/dialog-manager.js'
import { ElementListEditorDialog } from 'tessaly/dialogs/element-list-editor-dialog.js'
import { ElementListPickerDialog } from 'tessaly/dialogs/element-list-picker-dialog.js'
import { ElementPickerDialog } from 'tessaly/dialogs/element-picker-dialog.js'
import { IconPickerDialog } from 'tessaly/dialogs/icon-picker-dialog.js'
import { TagEditorDialog } from 'tessaly/dialogs/tag-editor-dialog.js'
import { TagValueEditorDialog } from 'tessaly/dialogs/tag-value-editor-dialog.js'
import { CommandManager } from 'tessaly/engine/command-manager.js'
import { Engine } from 'tessaly/engine/engine.js'
import { ProjectManager } from 'tessaly/engine/project-manager.js'
import { Factory } from 'tessaly/notation/factory.js'
import { host } from 'tessaly/platform/host.js'
import { KeymapManager } from 'tessaly/ui/keymap-manager.js'

/**
 * The paths begin with a slash, so they start at the root of the page's site. A body that isn't
 * JSON rejects, and the awaits below then stop this module from loading.
 */
const read = async (path: string) => (await fetch(path)).json()
const stored = new Map<string, string>()

/** The message boxes shown and the messages sent since the page was opened. */
export const boxes: any[] = []
export const sent: unknown[][] = []
let button = 0

/** The user will press this button, counted from the left. */
export const answer = (index: number) => (button = index)

Object.assign(host, {
  call: (message: string, ...values: unknown[]) => {
    // A message box is recorded by its first value alone, any other call as a list headed by its
    // message: call('a', 1) adds ['a', 1].
    boxes.push(message === 'show-message-box' ? values[0] : [message, ...values])
    // Every call gets this number, at once and not as a promise. It stays until answer() sets
    // another, so boxes in a row get the same button.
    return button
  },
  send: (...message: unknown[]) => void sent.push(message),
})

const metamodels = new MetamodelManager()
const repository = new Repository()
/**
 * Engine, factory, project manager and app must share this one repository, or they would work on
 * different models.
 */
const engine = Object.assign(new Engine(), { repository })
const factory = Object.assign(new Factory(), { metamodelManager: metamodels, repository, engine })
const keymaps = new KeymapManager()
// The dialogs are constructed while this object is still being put together, so their constructors
// can't find it in app yet.
globalThis.app = {
  platform: 'linux',
  metamodels,
  preferences: new PreferenceManager({
    // A name never set gives null, as in a browser's localStorage; a stored empty text stays as it
    // is.
    get: name => stored.get(name) ?? null,
    set: (name, text) => void stored.set(name, text),
  }),
  repository,
  engine,
  factory,
  project: Object.assign(new ProjectManager(), { repository }),
  commands: new CommandManager(),
  keymaps,
  fontManager: { fonts: { 'Times New Roman': {}, Arial: {}, Inter: {} } },
  dialogs: new DialogManager(),
  elementPickerDialog: new ElementPickerDialog(),
  elementListPickerDialog: new ElementListPickerDialog(),
  elementListEditorDialog: new ElementListEditorDialog(),
  tagEditorDialog: new TagEditorDialog(),
  tagValueEditorDialog: new TagValueEditorDialog(),
  iconPickerDialog: new IconPickerDialog(),
  diagrams: { repaint() {} },
  getAppPath: () => host.routes['/'],
} as unknown as typeof app

factory.registerModelFn('Tag', factory.defaultModelFn)
keymaps.commandManager = app.commands
keymaps.setup()
// Awaiting one file after the other keeps the order of registration, whichever would arrive first.
app.metamodels.register(await read('/resources/default/metamodel.json'))
app.metamodels.register(await read('/extensions/essential/uml/metamodel.json'))
await import(new URL('/extensions/essential/uml/elements.js', location.href).href)

/** In a file, each element names its owner. */
function withOwners(element: any): any {
  for (const children of Object.values(element)) {
    // Attributes, literals and tags are lists too, so all fields are searched. A reference such as
    // the stereotype of Customer is no list and gets no owner.
    if (!Array.isArray(children)) continue
    // Changes the elements in place: total gets { $ref: 'Order' }, and the project itself gets
    // nothing. Lists may hold only objects, as setting a field on a string throws in a module.
    for (const child of children) withOwners(child)._parent = { $ref: element._id }
  }
  return element
}

/**
 * The name serves as the id, so that { $ref: 'Stored' } finds its element. Names must therefore
 * differ, or one needs another id: the tag table keeps its name as id, the attribute table takes
 * table-slot.
 */
const model = (_type: string, name: string, fields: object = {}) => ({ _type, _id: name, name, ...fields })
const shop = {
  _type: 'Project',
  _id: 'shop',
  name: 'Shop',
  ownedElements: [
    model('UMLModel', 'Sales', {
      ownedElements: [
        model('UMLPackage', 'Orders', {
          ownedElements: [
            model('UMLClass', 'Order', { attributes: [model('UMLAttribute', 'total')] }),
            model('UMLClass', 'OrderLine'),
            model('UMLSignal', 'OrderPaid'),
          ],
        }),
        model('UMLClass', 'Customer', {
          stereotype: { $ref: 'Stored' },
          tags: [
            model('Tag', 'table', { kind: 'string', value: 'CUSTOMERS' }),
            model('Tag', 'author', { value: 'Ann' }),
          ],
        }),
        model('UMLClassDiagram', 'Main'),
      ],
    }),
    model('UMLProfile', 'Database', {
      ownedElements: [
        model('UMLEnumeration', 'Speed', {
          literals: [model('UMLEnumerationLiteral', 'Low'), model('UMLEnumerationLiteral', 'High')],
        }),
        model('UMLStereotype', 'Stored', {
          attributes: [
            { ...model('UMLAttribute', 'table'), _id: 'table-slot' },
            model('UMLAttribute', 'rows', { type: 'Integer' }),
            model('UMLAttribute', 'cache', { type: { $ref: 'Speed' } }),
          ],
        }),
      ],
    }),
  ],
}
// Comes last, after the metamodels and classes for the types that the shop names.
app.project.loadFromJson(withOwners(shop))
