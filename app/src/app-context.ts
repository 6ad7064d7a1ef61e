/*
 * Builds the object that ties one window's editor together. Field initializers first read the
 * manifest and create the managers, views and dialogs without arguments; the constructor body then
 * hands them references to one another, so a member's own constructor can't yet use the
 * collaborators set there. They share a single repository, diagram manager, command manager and
 * keymap manager. Later, `modifiedChanged` turns the state of the repository and of half-typed
 * text into a message to the host. Host routes must be known before construction, because the path
 * of the manifest comes from them.
 */
import './core/core.js'
import { EventEmitter } from './core/event-emitter.js'
import { Reader } from './core/files/reader.js'
import { Writer } from './core/files/writer.js'
import { MetamodelManager } from './core/metamodel-manager.js'
import { PreferenceManager } from './core/preference-manager.js'
import { Repository } from './core/project/repository.js'
import { Validator } from './core/validator.js'
import { DialogManager } from './dialogs/dialog-manager.js'
import { ElementListEditorDialog } from './dialogs/element-list-editor-dialog.js'
import { ElementListPickerDialog } from './dialogs/element-list-picker-dialog.js'
import { ElementPickerDialog } from './dialogs/element-picker-dialog.js'
import * as extensionManagerDialog from './dialogs/extension-manager-dialog.js'
import { IconPickerDialog } from './dialogs/icon-picker-dialog.js'
import { TagEditorDialog } from './dialogs/tag-editor-dialog.js'
import { TagValueEditorDialog } from './dialogs/tag-value-editor-dialog.js'
import { ClipboardManager } from './engine/clipboard-manager.js'
import { CommandManager } from './engine/command-manager.js'
import { Engine } from './engine/engine.js'
import { FontManager } from './engine/font-manager.js'
import { ProjectManager } from './engine/project-manager.js'
import { SelectionManager } from './engine/selection-manager.js'
import { UpdateManager } from './engine/update-manager.js'
import { ExtensionLoader } from './extensibility/extension-loader.js'
import { extensionManager } from './extensibility/extension-manager.js'
import { Factory } from './notation/factory.js'
import { files, join } from './platform/files.js'
import { host } from './platform/host.js'
import { holdsTypedText } from './platform/typing.js'
import { CommandPalette } from './ui/command-palette.js'
import { ContextMenuManager } from './ui/context-menu-manager.js'
import { DiagramManager } from './ui/diagram-manager.js'
import { KeymapManager } from './ui/keymap-manager.js'
import { MenuManager } from './ui/menu-manager.js'
import { PanelManager } from './ui/panel-manager.js'
import { QuickFind } from './ui/quick-find.js'
import { QuickeditManager } from './ui/quickedit-manager.js'
import { StylesheetManager } from './ui/stylesheet-manager.js'
import { ToastManager } from './ui/toast-manager.js'
import { DocumentationEditorView } from './views/documentation-editor-view.js'
import { EditorsHolderView } from './views/editors-holder-view.js'
import { ModelExplorerView } from './views/model-explorer-view.js'
import { NavigatorView } from './views/navigator-view.js'
import { PropertyEditorView } from './views/property-editor-view.js'
import { SidebarView } from './views/sidebar-view.js'
import { StatusbarView } from './views/statusbar-view.js'
import { StyleEditorView } from './views/style-editor-view.js'
import { TitlebarView } from './views/titlebar-view.js'
import { ToolbarView } from './views/toolbar-view.js'
import { ToolboxView } from './views/toolbox-view.js'
import { WorkingDiagramsView } from './views/working-diagrams-view.js'

/** The application's manifest, its package.json. */
export interface Manifest {
  name: string
  productName: string
  version: string
  /** What extensions may count on: the API version that their manifests ask for. */
  apiVersion: string
  copyright?: string
  /** Whoever distributes the program sets these. */
  config: Record<string, string>
}

/**
 * This declares a type and assigns nothing. Code that reads `app` before the assignment has
 * happened finds it undefined, although the types promise an object.
 */
declare global {
  /** The application object: a window's whole editor, or the host's small model context. */
  var app: AppContext
}

/**
 * The application object of a window, reachable everywhere as `app`: the members of one editor for one project, and
 * nothing besides. `start.ts` brings them to life. Announces `html-ready`, `app-ready`, and `focus` when the window gains it.
 */
export class AppContext extends EventEmitter {
  /**
   * The function stands at the end of the module, yet can be called here, because function
   * declarations are hoisted.
   */
  platform = platformOf(navigator.platform)
  /**
   * Fields are initialized from top to bottom, so this one has to stay above `config`, `name` and
   * `version`, which read it. The file is read and parsed while the object is being constructed:
   * malformed JSON makes the constructor throw, and there is no application object then.
   */
  readonly metadata: Manifest = JSON.parse(files.readText(join(this.getAppPath(), 'package.json')))
  /**
   * This is the same object as `metadata.config`, not a copy, so a change made through one is seen
   * through the other. The help commands take their addresses from it, and new projects their
   * default template.
   */
  config = this.metadata.config
  readonly name = this.metadata.productName
  readonly version = this.metadata.version
  /**
   * On the right stands the global `type`, not the field being defined: within a class, a field is
   * reached through `this`.
   */
  readonly type = type

  menu = new MenuManager()
  contextMenu = new ContextMenuManager()
  keymaps = new KeymapManager()
  stylesheets = new StylesheetManager()
  commands = new CommandManager()
  project = new ProjectManager()
  metamodels = new MetamodelManager()
  /**
   * `Object.assign` answers the new repository itself, with the two classes attached as
   * properties. Code that has the repository can thus reach them without an import.
   */
  repository: Repository = Object.assign(new Repository(), { Writer, Reader })
  validator = new Validator()
  preferences = new PreferenceManager()
  selections = new SelectionManager()
  clipboard = new ClipboardManager()
  engine = new Engine()
  factory = new Factory()
  diagrams = new DiagramManager()
  extensionLoader = new ExtensionLoader()
  fontManager = new FontManager()
  updateManager = new UpdateManager()

  titlebar = new TitlebarView()
  sidebar = new SidebarView()
  navigator = new NavigatorView()
  workingDiagrams = new WorkingDiagramsView()
  toolbox = new ToolboxView()
  modelExplorer = new ModelExplorerView()
  editorsHolder = new EditorsHolderView()
  styleEditor = new StyleEditorView()
  propertyEditor = new PropertyEditorView()
  documentationEditor = new DocumentationEditorView()
  toolbar = new ToolbarView()
  statusbar = new StatusbarView()

  quickedits = new QuickeditManager()
  dialogs = new DialogManager()
  toast = new ToastManager()
  panelManager = new PanelManager()
  commandPalette = new CommandPalette()
  quickFind = new QuickFind()
  elementPickerDialog = new ElementPickerDialog()
  elementListPickerDialog = new ElementListPickerDialog()
  elementListEditorDialog = new ElementListEditorDialog()
  /**
   * Unlike its neighbours, this is a module's namespace and not an instance: its exports are used
   * directly, and there is nothing to construct.
   */
  extensionManagerDialog = extensionManagerDialog
  tagEditorDialog = new TagEditorDialog()
  tagValueEditorDialog = new TagValueEditorDialog()
  iconPickerDialog = new IconPickerDialog()

  /** What the host has been told of unsaved changes: every edit would tell it again. */
  #isKnownAsModified?: boolean

  /**
   * Connects the members once all of them exist. Doing it here instead of through constructor
   * arguments lets the fields above be created without regard to who needs whom. A member added to
   * a loop must have a property of that name, and one left out keeps whatever its own class set.
   */
  constructor() {
    super()
    const { repository, diagrams, engine, preferences, metamodels, keymaps, commands, quickedits, project } =
      this
    this.contextMenu.keymapManager = keymaps
    keymaps.commandManager = commands
    // These members receive the reference itself. Replacing `app.repository` later would leave
    // them working on the former one, so contents are to be changed within the repository and not
    // by assigning another.
    for (const each of [this.validator, project, this.clipboard, engine, this.factory])
      each.repository = repository
    this.factory.metamodelManager = metamodels
    this.factory.engine = engine
    this.factory.diagramManager = diagrams
    for (const each of [this.workingDiagrams, this.toolbox, this.modelExplorer, this.titlebar])
      each.repository = repository
    for (const each of [this.workingDiagrams, this.toolbox, this.modelExplorer, quickedits])
      each.diagramManager = diagrams
    for (const each of [this.toolbox, quickedits, this.commandPalette, this.quickFind])
      each.commandManager = commands
    for (const each of [quickedits, this.commandPalette, this.quickFind]) each.keymapManager = keymaps
    for (const each of [this.modelExplorer, this.toolbar, this.statusbar])
      each.preferenceManager = preferences
    for (const each of [this.styleEditor, this.propertyEditor, this.documentationEditor])
      each.editorsHolder = this.editorsHolder
    this.toolbox.quickeditManager = quickedits
    this.propertyEditor.metamodelManager = metamodels
    quickedits.engine = engine
    // The extension manager is a single object exported by its module, so it is imported and not
    // created here.
    this.updateManager.extensionManager = extensionManager
    this.titlebar.project = project
    this.titlebar.metadata = this.metadata
  }

  /** The folder of the program: resources, fonts, templates and extensions. */
  getAppPath(): string {
    // This runs while the fields are still being initialized, for the path of the manifest. It
    // must therefore not depend on a field of this class.
    return host.routes['/']
  }

  /** The folder of the user's settings, fonts and extensions. */
  getUserPath(): string {
    return host.routes['/user/']
  }

  /** Tells the host whether there are unsaved changes or texts: it asks before the window closes. */
  modifiedChanged(): void {
    // Text still being typed counts as a change although the repository doesn't know of it yet.
    // Otherwise a window could close without a question while a field holds unsaved words.
    const isModified = this.repository.isModified() || holdsTypedText()
    // The remembered value starts as undefined, which equals neither true nor false, so the first
    // call sends its answer even when nothing is modified. After that, ten edits in a row send
    // nothing more, and saving sends one false.
    if (isModified === this.#isKnownAsModified) return
    this.#isKnownAsModified = isModified
    host.send('modified-change', isModified)
  }
}

/** As Node names the operating systems. */
function platformOf(name: string): 'darwin' | 'win32' | 'linux' {
  // For example, "MacIntel" gives "darwin" and "Win32" gives "win32". "Linux x86_64" gives
  // "linux", and so does any name that isn't recognized.
  return name.startsWith('Mac') ? 'darwin' : name.startsWith('Win') ? 'win32' : 'linux'
}
