/*
 * Takes the application's window from a bare page to an opened project, in two stages. The first
 * runs synchronously: it lets the panels build their HTML, connects the managers, registers the
 * defaults and begins to read the first project. The second runs from a timer: it waits for the
 * extensions, sets up keys and menus, and opens the project once font and reading are done. The
 * stages share the global `app` and the promise of the reading. The steps for defaults and font
 * also serve windows without panels.
 */
import { setUpdateAvailableIcon } from './dialogs/check-updates-dialog.js'
import { extensionManager } from './extensibility/extension-manager.js'
import { files, join } from './platform/files.js'
import { host } from './platform/host.js'
import { watchTyping } from './platform/typing.js'
import { readStartParameters } from './start-parameters.js'
import { Strings } from './strings.js'
import * as Resizer from './ui/resizer.js'
import * as ValidationPanel from './ui/validation-panel.js'
import { whenIdle } from './utils/at-rest.js'
import { format } from './utils/string-utils.js'
import { backUpRegularly } from './wiring/backup.js'
import { setupRepository } from './wiring/changes.js'
import { setupDocumentationEditor } from './wiring/documentation-editor.js'
import { openFirstProject, readFirstProjectAhead } from './wiring/first-project.js'
import { setupDiagramManager } from './wiring/gestures.js'
import { setupHistory } from './wiring/history.js'
import { setupModelExplorer } from './wiring/model-explorer.js'
import { setupFactory } from './wiring/new-elements.js'
import { setupProjectManager } from './wiring/opened-project.js'
import { buildPage } from './wiring/page.js'
import { setupPreferenceManager } from './wiring/preferences.js'
import { setupPropertyEditor } from './wiring/property-editor.js'
import { setupSelectionManager } from './wiring/selection.js'
import { setupStyleEditor } from './wiring/style-editor.js'
import { setupViewport } from './wiring/viewport.js'

/**
 * Brings a window to life. Listeners run in the order in which they subscribe: the built-in commands' have done so
 * already, then come the panels', those of `wiring`, and last those of the extensions.
 */
export function start(): void {
  host.on('command', (id: string, ...values) => void app.commands.execute(id, ...values))
  host.on('focus', () => app.emit('focus'))
  extensionManager.htmlReady()
  buildPage()
  buildPanels()
  connectManagers()
  app.fontManager.loadDefaultFonts()
  app.fontManager.loadCustomFonts()
  app.stylesheets.setThemeCSS(app.preferences.get('theme.default', 'dark'))
  app.emit('html-ready')
  registerDefaults()
  // The reading starts here so that it can go on while the extensions load; `finish` waits for it
  // just before the project opens.
  const reading = readFirstProjectAhead()
  // The timer lets this function return before the second stage begins. `finish` is async, so
  // whatever it throws, early or late, ends up in `giveUp`; errors in the lines above don't.
  setTimeout(() => finish(reading).catch(giveUp))
}

/** The editors' holder comes before the editors, and the panel manager before the panels below the diagram. */
function buildPanels(): void {
  Resizer.htmlReady()
  const { toolbox, diagrams, modelExplorer, titlebar, sidebar, navigator, workingDiagrams, editorsHolder } =
    app
  const { styleEditor, propertyEditor, documentationEditor, toolbar, statusbar, commandPalette, quickFind } =
    app
  for (const each of [
    ...[toolbox, diagrams, modelExplorer, titlebar, sidebar, navigator, workingDiagrams, editorsHolder],
    ...[styleEditor, propertyEditor, documentationEditor, toolbar, statusbar, commandPalette, quickFind],
    ...[app.extensionManagerDialog, app.toast, app.panelManager, ValidationPanel],
  ])
    each.htmlReady()
}

function connectManagers(): void {
  setupViewport()
  setupRepository()
  setupHistory()
  setupProjectManager()
  setupFactory()
  setupSelectionManager()
  setupModelExplorer()
  setupStyleEditor()
  setupPropertyEditor()
  setupDocumentationEditor()
  setupDiagramManager()
  setupPreferenceManager()
  watchTyping(() => app.modifiedChanged())
  backUpRegularly()
}

export function registerDefaults(): void {
  // The tree is indexed by folder and then by file name, and its leaves are JSON text. With the
  // platform `linux`, the menus come from `defaults.menus['linux.json']`. Menus and keymaps
  // therefore need a file for each platform that the application runs on.
  const defaults: any = files.tree(join(app.getAppPath(), 'resources/default'), 2)
  const ofPlatform = `${app.platform}.json`
  const menus = JSON.parse(defaults.menus[ofPlatform])
  app.keymaps.add(JSON.parse(defaults.keymaps[ofPlatform]))
  app.menu.add(menus.menu)
  app.contextMenu.add(menus['context-menu'])
  app.preferences.register(JSON.parse(defaults.preferences['default.json']))
  app.metamodels.register(JSON.parse(defaults['metamodel.json']))
}

/** What needs the extensions, and then the first project. */
async function finish(reading: Promise<void>): Promise<void> {
  // Started before the extensions and awaited after them, so that both load at the same time.
  const font = loadFont()
  await app.extensionLoader.init()
  // Comes after the extensions have loaded and before the keymaps are set up, so the user's file
  // is added last.
  addOwnKeys()
  app.keymaps.setup()
  app.menu.setup()
  app.contextMenu.setup()
  const {
    sidebar,
    toolbox,
    navigator,
    editorsHolder,
    toolbar,
    statusbar,
    diagrams,
    modelExplorer,
    styleEditor,
  } = app
  for (const each of [
    ...[sidebar, toolbox, navigator, editorsHolder, toolbar],
    ...[statusbar, diagrams, modelExplorer, styleEditor],
  ])
    each.appReady()

  app.selections.deselectAll()
  statusbar.setZoomLevel(diagrams.getZoomLevel())
  modelExplorer.select(app.project.getProject())
  toolbox.setDiagram(null)
  app.panelManager._notifyLayoutChange()

  // Opening must wait for the font, because texts may be measured from then on. A font that fails
  // to load doesn't stop the start, but a failed reading does.
  await Promise.all([font, reading])
  await openFirstProject()
  if (!readStartParameters().hide) void app.updateManager.checkExtensionUpdates()
  app.updateManager.on('update-downloaded', () => setUpdateAvailableIcon(true))
  document.getElementById('splash-screen')?.remove()
  for (const name of app.extensionLoader.leftOut) app.toast.warning(format(Strings.EXTENSION_LEFT_OUT, name))
  for (const name of app.extensionLoader.late.values())
    app.toast.warning(format(Strings.EXTENSION_LATE, name))
  host.foreseen.clear()
  app.announce('focus')
  app.announce('app-ready')
  // Tells the host only now, when the project is open and the listeners inside the window have had
  // their turn.
  host.send('window-event-propagate', 'window:app-ready')
  if (app.preferences.get('checkUpdate.checkUpdateOnStart', true)) host.send('check-update')
  if (!readStartParameters().hide) whenIdle(loadOtherFonts, 1000)
}

/** Better than a dark window that never gets ready. */
function giveUp(error: Error): void {
  console.error(error)
  app.dialogs.showErrorDialog(`The window could not start. (Error=${error.message})`)
}

/** The user's own bindings override all others. */
function addOwnKeys(): void {
  const path = join(app.getUserPath(), 'keymap.json')
  // Having no such file is normal and passes silently. One that can't be read or parsed is logged,
  // and the window starts without it.
  if (!files.exists(path)) return
  try {
    app.keymaps.add(JSON.parse(files.readText(path)))
  } catch (error) {
    console.error(`Custom keymap error - ${path}`, error)
  }
}

/** Until a font has arrived, texts are measured with another one, and boxes that grow for it stay too wide. */
export async function loadFont(): Promise<void> {
  const face = app.preferences.get('view.font', 'Arial')
  const styles = ['', 'bold', 'italic', 'bold italic']
  // Quoting keeps a name with spaces in one piece, as in `bold 13px "Open Sans"`. The async
  // callback turns even a thrown error into a rejection, and `allSettled` swallows it, so one
  // missing style holds up neither the others nor the start.
  await Promise.allSettled(
    styles.map(async style => document.fonts.load(`${style} 13px ${JSON.stringify(face)}`)),
  )
}

/** An edit can't wait for the font that somebody chooses: all are there before. */
function loadOtherFonts(): void {
  for (const face of document.fonts) face.load().catch(console.warn)
}
