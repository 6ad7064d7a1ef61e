/** The bare diagram editor with quick edits: a double click opens them, a press on the canvas closes them. */

import { creationCommands } from 'tessaly/commands/model.js'
import { Factory } from 'tessaly/notation/factory.js'
import { KeymapManager } from 'tessaly/ui/keymap-manager.js'
import { QuickeditManager } from 'tessaly/ui/quickedit-manager.js'
import { ToastManager } from 'tessaly/ui/toast-manager.js'
import '../support/editor-stage.js'
import { nameOf } from '../support/draw.js'
import { init } from '../support/notation/main.js'

export * from '../support/editor-stage.js'

// The module isn't ready before the styles are loaded, so whoever imports it measures popups in
// their final look.
await new Promise(onload => {
  const href = '/src/static/styles/tessaly-light.css'
  document.head.append(Object.assign(document.createElement('link'), { rel: 'stylesheet', href, onload }))
})

const { commands, diagrams } = app
const keymaps = Object.assign(new KeymapManager(), { commandManager: commands })
const quickedits = new QuickeditManager()
// The members menu and on do nothing here; they only have to be callable.
Object.assign(app, {
  platform: 'linux',
  keymaps,
  quickedits,
  factory: new Factory(),
  toast: new ToastManager(),
  menu: { updateStates() {} },
  on() {},
})
Object.assign(quickedits, { diagramManager: diagrams, keymapManager: keymaps, commandManager: commands })
for (const [name, command] of Object.entries(creationCommands)) commands.register(name, command as any)
keymaps.setup()
init()
// Components are defined once and then used by their id. The shortcut has no section, as it is
// just a key, and the button depends on the documentation of the model. With the platform set to
// linux, "cmdctrl-enter" is Control+Enter.
quickedits.add({
  components: [
    { id: 'stone.text', type: 'textarea', property: 'documentation', command: 'engine:set-property' },
    {
      id: 'stone.name',
      type: 'combo',
      property: 'name',
      command: 'engine:set-property',
      items: ['Granite', 'Slate'].map(value => ({ value, text: value })),
      width: 90,
    },
    { id: 'stone.next', type: 'shortcut', key: 'down', command: 'test:next' },
    {
      id: 'stone.add',
      type: 'button',
      hint: 'Add',
      icon: 'icon-tool-add',
      key: 'cmdctrl-enter',
      command: 'test:add',
    },
  ],
  quickedits: [
    {
      targets: ['SketchStoneView'],
      components: [
        { id: 'stone.text', section: 'main' },
        { id: 'stone.name', section: 'right' },
        { id: 'stone.add', section: 'right', visibility: 'model.documentation' },
        { id: 'stone.next' },
      ],
    },
  ],
})
quickedits.add(await (await fetch('/test/support/notation/quickedits/sketch.json')).json())

// A double click on the empty canvas brings no view and opens nothing.
diagrams.on('viewDoubleClicked', (view: any, x?: number, y?: number) => view && quickedits.open(view, x, y))
// A double click begins with a press, so an open popup is closed, and its text taken over, before
// the next one opens.
diagrams.on('mouseDown', () => quickedits.close(true))
diagrams.on('currentDiagramChanged', () => quickedits.close())

/** What happened since it was last asked for. */
const happened: string[] = []
/**
 * Empties the array in place, because the listeners below keep adding to this same one.
 */
export const story = () => happened.splice(0)

for (const name of ['test:next', 'test:add']) {
  // Notes the documentation as it is when the command runs, which shows whether the typed text had
  // reached the model by then.
  commands.register(name, ({ view }: any) => happened.push(`${name} ${view.model.documentation}`))
}
app.repository.on('operationExecuted', operation => happened.push(operation.name))
quickedits.on('open', (_editor, view) => happened.push(`open ${nameOf(view)}`))
quickedits.on('close', () => happened.push('close'))

/**
 * The native method is kept before it is replaced; calling the property again from within would
 * never end.
 */
const { animate } = Element.prototype
// A plain function and not an arrow, since the native method needs the animated element as this.
Element.prototype.animate = function (...values) {
  happened.push('shake')
  // The focus leaves once the running code is done, so a popup that refuses a text has to fetch
  // the keys back afterwards.
  queueMicrotask(() => diagrams.getEditor().element.focus()) // as drawing something does; it's soon over
  return animate.apply(this, values)
}

/** The text that has the keys, its selected part in brackets; empty without a popup. */
export function popup(): string {
  if (!document.getElementById('quick-edit')) return ''
  // Relies on a text field having the focus. On another element value is undefined and slice
  // throws, so a popup that has lost the keys makes the test fail.
  const { value, selectionStart, selectionEnd } = document.activeElement as HTMLTextAreaElement
  // "Customer" with the caret at its end gives "Customer[]", and fully selected it gives
  // "[Customer]".
  return `${value.slice(0, selectionStart)}[${value.slice(selectionStart, selectionEnd)}]${value.slice(selectionEnd)}`
}
