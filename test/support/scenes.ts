/** What the gallery shows, by name. Runs in a page. */
import { host } from 'tessaly/platform/host.js'
import { make } from 'tessaly/ui/dom.js'
import { addChoices, choicesOf, fillDropdown } from 'tessaly/ui/widgets/choices.js'
import { ColorBox, ColorPicker, makePalette } from 'tessaly/ui/widgets/color-picker.js'
import { List, showElement } from 'tessaly/ui/widgets/list.js'
import { makeSection } from 'tessaly/ui/widgets/section.js'
import { Tree } from 'tessaly/ui/widgets/tree.js'
import './stage.js'

/**
 * Looks up by id, not by the name property: the scenes need a project whose elements have ids such
 * as 'Order', 'Sales' or 'cache'.
 */
const find = (name: string) => app.repository.get(name)

/**
 * Done only when the sheet has loaded, so whoever awaits this sees the page with the theme's
 * styles.
 */
export async function showTheme(theme: string): Promise<void> {
  const link = make('link')
  link.rel = 'stylesheet'
  link.href = `/src/static/styles/tessaly-${theme}.css`
  // The listener is set before the link enters the document, which starts the loading, so the
  // event can't be missed.
  const loaded = new Promise(resolve => link.addEventListener('load', resolve))
  document.head.append(link)
  await loaded
}

/**
 * Nothing opens on import; a scene does its work when its function is called. Several overwrite
 * parts of app or host and don't put them back, so a later scene in the same page would still see
 * those changes.
 */
export const scenes: Record<string, () => unknown> = {
  widgets,
  message: () =>
    app.dialogs.showModalDialog('', 'Delete', 'Delete these views only, or their elements too?', [
      { id: 'views', text: 'Delete Views Only', className: 'left' },
      { id: 'ok', text: 'Delete', className: 'primary' },
      { id: 'cancel', text: 'Cancel' },
    ]),
  input: () => app.dialogs.showInputDialog('Enter the name of the new layer.', 'Layer1'),
  text: () => app.dialogs.showTextDialog('Edit the text.', 'First line\nSecond line'),
  radio: () =>
    app.dialogs.showSelectRadioDialog('Which ones?', [
      { text: 'All diagrams', value: 1, checked: true },
      { text: 'The current one', value: 2 },
    ]),
  dropdown: () => app.dialogs.showSelectDropdownDialog('Which one?', [{ text: 'Main', value: 1 }]),
  // The last two digits are the opacity: aa is 170 of 255, about two thirds.
  color: () => app.dialogs.showColorDialog('#4f99ffaa'),
  font: () => app.dialogs.showFontDialog({ face: 'Arial', size: 20, color: '#9a3b12' }),
  'element-picker': () => app.elementPickerDialog.showDialog('Select Element', find('Order')),
  'element-list-picker': () =>
    app.elementListPickerDialog.showDialog('Select Operation', ['Order', 'Customer', 'total'].map(find)),
  'element-list-editor': () => app.elementListEditorDialog.showDialog(find('Sales'), 'ownedElements'),
  'tag-editor': () => app.tagEditorDialog.showDialog(find('Customer')),
  'tag-value': () => app.tagValueEditorDialog.showDialog(null, find('cache')),
  about: async () => {
    // Set before the dialog opens, so that it finds these values in app; being fixed, they keep
    // the scene the same from one program version to the next.
    Object.assign(app, {
      name: 'Tessaly',
      version: '1.0.0',
      metadata: { copyright: 'Copyright © 2027 the Tessaly authors' },
      config: { app_icon: 'resources/icons/tessaly.svg', thirdparty_licenses_url: 'https://example.com/' },
    })
    const { showDialog } = await import('tessaly/dialogs/about-dialog.js')
    showDialog()
  },
  updates: async () => {
    const updateInfo = { version: '1.1.0', releaseDate: '2027-03-07' }
    // The manager stays 'ready': its `on` ignores the listener and returns a function that does
    // nothing, so a caller can still end its subscription.
    Object.assign(app, { updateManager: { state: 'ready', updateInfo, on: () => () => {} } })
    const { showDialog } = await import('tessaly/dialogs/check-updates-dialog.js')
    showDialog()
  },
  extensions: () => showExtensions(),
  'extensions-installed': async () => {
    await showExtensions()
    // Works only after showExtensions is done, since the button is sought in the document and the
    // click would throw without it.
    document.querySelector<HTMLElement>('[value="installed"]')!.click()
  },
  'install-extension': async () => {
    const { showDialog } = await import('tessaly/dialogs/install-extension-dialog.js')
    // The result is dropped and not returned: an async function that returns a promise waits for
    // it, and the scene is to end with the dialog still open.
    void showDialog()
  },
  'install-extension-failed': async () => {
    // Must be in place before the installation starts. Whatever is requested through host now gets
    // the error 404, without any network.
    Object.assign(host, { request: async () => ({ error: ['BAD_HTTP_STATUS', 404] }) })
    const { installUsingDialog } = await import('tessaly/dialogs/install-extension-dialog.js')
    void installUsingDialog('https://example.com/extensions/database-diagrams-1.2.0.zip', 'database-diagrams')
    // A timer runs after the promise callbacks that are already waiting, which gives the failed
    // request time to reach the dialog.
    await new Promise(resolve => setTimeout(resolve))
  },
  print: async () => {
    const { showDialog } = await import('tessaly/dialogs/print-dialog.js')
    showDialog()
  },
  preferences: async () => {
    // Spread first in the entries below, so their own fields win: the line color has the default
    // '#1c5f9e', the fill color keeps null.
    const color = { type: 'color', default: null, 'default-button': { text: 'Use Default' } } as const
    app.preferences.register({
      id: 'general',
      name: 'General',
      schema: {
        general: { text: 'General', type: 'section' },
        backup: {
          text: 'Auto Backup',
          description: 'Back up every ten minutes.',
          type: 'check',
          default: true,
        },
        theme: {
          text: 'Default Theme',
          description: 'Default theme of the window.',
          type: 'dropdown',
          default: 'dark',
          options: [
            { value: 'dark', text: 'Dark theme' },
            { value: 'light', text: 'Light theme' },
          ],
        },
        view: { text: 'View', type: 'section' },
        face: { text: 'Font', description: 'Font of new views.', type: 'font', default: 'Arial' },
        size: {
          text: 'Font Size',
          description: 'Size in pixels.',
          type: 'combo',
          default: 13,
          options: [12, 13, 15].map(value => ({ value, text: String(value) })),
        },
        line: { ...color, text: 'Line Color', description: 'Color of new lines.', default: '#1c5f9e' },
        fill: { ...color, text: 'Fill Color', description: 'Color of new boxes.' },
      },
    })
    app.preferences.register({ id: 'uml', name: 'UML', schema: {} })
    const { showDialog } = await import('tessaly/dialogs/preference-dialog.js')
    showDialog()
  },
}

/**
 * Fills the extension dialog from two sides: the registry's entries come as the answer to a
 * request, the installed ones are reported straight to the extension manager. Both must be ready
 * before the dialog opens.
 */
async function showExtensions(): Promise<void> {
  // Each entry has 1.0.0 as its first version, and the given ones follow. Fields in `more` come
  // last in the metadata and replace those of the same name.
  const entry = (name: string, title: string, description: string, more = {}, versions: object[] = []) => ({
    metadata: { name, title, version: '1.2.0', description, author: { name: 'Ann Lee' }, ...more },
    owner: 'github:annlee',
    versions: [{ version: '1.0.0', published: '2027-02-03T10:00:00Z' }, ...versions],
  })
  // The argument is the range of program versions that 1.2.0 asks for. With '>=2.0.0' and the
  // apiVersion 1.0.0 set below, the newest version doesn't fit, while 1.0.0 of the same extension
  // states no range.
  const newest = (tessaly?: string) => ({ version: '1.2.0', published: '2027-03-07T10:00:00Z', tessaly })
  const address = 'https://example.com/'
  // The entries differ in what they bring: a newest version that asks for too much, a long
  // description with keywords and addresses, an empty description, and a plain case.
  const entries = [
    entry(
      'database',
      'Database Diagrams',
      'Draws tables with their keys, and reads them from SQL files.',
      {},
      [newest('>=2.0.0')],
    ),
    entry(
      'spelling',
      'Spelling',
      'Underlines misspelled names and documentation, and offers corrections. Knows English, German and French; further languages can be added.',
      { keywords: ['text', 'language'], homepage: address, issues: address },
      [newest()],
    ),
    entry('numbering', 'Requirement Numbers', '', {}, [newest()]),
    entry('java', 'Java Code', 'Writes classes as Java files.', {}, [newest()]),
  ]
  const { extensionManager } = await import('tessaly/extensibility/extension-manager.js')
  // The same answer for every request: an object with the entries under their names, so a name
  // used twice would keep only the last one.
  Object.assign(host, {
    request: async () => Object.fromEntries(entries.map(each => [each.metadata.name, each])),
  })
  Object.assign(app, {
    config: { extension_registry: address },
    metadata: { apiVersion: '1.0.0' },
    extensionLoader: { getUserExtensionPath: () => '/user' },
  })
  // Reports an extension to the manager with its metadata as JSON text; no folder is read here.
  // The default version 1.0.0 lies below the 1.2.0 in the registry, so 'spelling' and 'java' have
  // a newer one.
  const install = (folder: string, name: string, title: string, version = '1.0.0', isLoaded = true) =>
    extensionManager._handleExtensionLoad(folder, isLoaded, JSON.stringify({ name, title, version }))
  install('/user/spelling', 'spelling', 'Spelling')
  install('/user/java', 'java', 'Java Code')
  // Reported as not loaded, and absent from the registry's entries.
  install('/user/sketch', 'sketch', 'Sketches', '0.1.0', false)
  // Lies outside '/user', the path that extensionLoader gives for the user's extensions.
  install('/extensions/dev/mine', 'mine', 'My Own Extension')
  // Goes by name, so it follows the report of 'java' above.
  extensionManager.markForRemoval('java', true)
  const { showDialog } = await import('tessaly/dialogs/extension-manager-dialog.js')
  showDialog()
  await new Promise(resolve => setTimeout(resolve))
}

/**
 * Shows the widgets side by side in four columns: a tree, a list with the toolbox, form controls,
 * and colors. The grid takes them in the order in which `column` is called.
 */
function widgets(): void {
  const page = make('main')
  page.style.cssText = 'display: grid; grid-template-columns: 240px 240px 300px 1fr; gap: 1px; height: 100vh'
  document.body.append(page)
  // Appends the column to the page at once and returns it, so content and styles can still be
  // added. The layer, here 0 to 2, chooses the background variable.
  const column = (layer: number, ...content: HTMLElement[]) => {
    const element = make('section', '', ...content)
    element.style.cssText = `display: flex; flex-direction: column; background: var(--layer-${layer})`
    page.append(element)
    return element
  }
  // May use iconButton, which is declared only below, because header is first called after both
  // are set.
  const header = (title: string) =>
    make('header', 'panel-header', make('span', '', title), iconButton('settings'))
  const iconButton = (name: string) =>
    make('button', 'icon-button', make('i', `tessaly-icon icon-tool-${name}`))

  const explorer = make('div')
  explorer.style.flex = '1'
  column(0, header('Model Explorer'), explorer)
  const tree = new Tree(explorer, {
    label: 'Model',
    // Without an id the tree asks for its top, which is the project alone. Other ids are the `_id`
    // values given out here, and come back through `find`.
    children: id =>
      (id ? find(id).getChildNodes(true) : [app.project.getProject()]).map((element: any) => ({
        id: element._id,
        text: element.getNodeText(),
        icon: element.getNodeIcon(),
        hasChildren: element.getChildNodes().length > 0,
      })),
  })
  for (const name of ['shop', 'Sales', 'Orders', 'Order', 'Database']) tree.expand(name)
  tree.select('Order')

  const holder = make('div')
  holder.style.height = '144px'
  const sections = ['Classes (Basic)', 'Classes (Advanced)', 'Annotations'].map(makeSection)
  const items = ['Class', 'Interface', 'Association', 'Aggregation', 'Generalization', 'Dependency']
  for (const item of items) {
    const row = make('div', 'list-row')
    // These rows stand outside a List, so they set their height themselves.
    row.style.setProperty('--row-height', '24px')
    showElement(row, `tessaly-icon icon-UML${item}`, item)
    sections[0]!.body.append(row)
  }
  sections[0]!.element.open = true
  column(1, header('Working Diagrams'), holder, header('Toolbox'), ...sections.map(({ element }) => element))
  // The items are ids that serve as text too. For each row `fill` finds the element for its icon
  // and its owner's name, so every item needs an element with an owner.
  const list = new List<string>(holder, {
    label: 'Elements',
    text: name => name,
    fill: (row, name) => showElement(row, find(name).getNodeIcon(), name, `— ${find(name)._parent.name}`),
  })
  list.items = ['Main', 'Order', 'OrderPaid', 'Customer', 'Speed']
  // Takes a position, unlike the tree's select, which takes an id; the items have to be there
  // first.
  list.select(0)

  const controls = column(1)
  // Sets single properties and so keeps the flex layout from `column`; assigning cssText again
  // would wipe it out.
  Object.assign(controls.style, { padding: '16px', gap: '12px', alignItems: 'start' })
  // Replaces all content of the column, so this must come before the calls below that look up the
  // select and the size field in it. Of the three sides only 'left' is checked, as its index 0
  // counts as false.
  controls.innerHTML = `
    <label class="search" style="width: 100%">
      <i class="tessaly-icon icon-tool-search"></i><input type="search" placeholder="Quick Search">
    </label>
    <input placeholder="—"><input value="Customer"><input value="Fixed" disabled><textarea rows="3">Text</textarea>
    <select></select><input class="size" value="13" style="width: 72px">
    <label class="choice"><input type="checkbox" checked>Show Shadow</label>
    <label class="choice"><input type="checkbox">Hidden</label>
    <label class="choice"><input type="radio" checked>All Diagrams</label>
    <label class="choice"><input type="checkbox" role="switch" checked>Auto Backup</label>
    <label class="choice"><input type="checkbox" role="switch">Working File</label>
    <div class="segments">${['left', 'center', 'right']
      .map((side, index) => {
        const icon = `<i class="tessaly-icon icon-tool-text-align-${side}"></i>`
        return `<label><input type="radio" name="align" ${index ? '' : 'checked'}>${icon}</label>`
      })
      .join('')}</div>
    <div><button class="primary">OK</button> <button>Cancel</button> <button disabled>Delete</button></div>`
  const visibilities = choicesOf(['public', 'protected', 'private', 'package'])
  // The select is empty in the markup; its four choices come from here, with 'protected' chosen.
  fillDropdown(controls.querySelector('select')!, visibilities, 'protected')
  addChoices(controls.querySelector('.size')!, [{ value: 13, text: '13' }])

  const picker = new ColorPicker()
  picker.color = '#4f99ffaa'
  const box = new ColorBox('Fill Color')
  box.color = '#e06c3a'
  // The palette's callback is empty, so a choice there changes neither the picker nor the box.
  const colors = column(
    2,
    picker.element,
    box.element,
    makePalette(() => {}),
  )
  Object.assign(colors.style, { padding: '16px', gap: '16px', alignItems: 'start' })
}
