/*
 * Holds the windows of the program and connects them with the menus, the copies of unsaved work,
 * the updater and the extension manager. A page's request comes in through the shell, is matched
 * to its window and goes to the entry of `#answers` with that message's name. A command is first
 * offered to the listeners here, and goes on to a window only when none takes it. The list of
 * windows is shared by all of this, so a window must be in it before its requests can be answered,
 * and leaves it when it closes.
 */
import { readFileSync } from 'node:fs'
import path from 'node:path'
import { EventEmitter } from '../core/event-emitter.js'
import type { PlainTally } from '../core/files/tally.js'
import type { ExtensionManagerDomain } from '../extensibility/extension-manager-domain.js'
import type { InstallOptions } from '../extensibility/installation.js'
import type { ValidationOptions } from '../extensibility/package-validator.js'
import { showOpenDialog, showSaveDialog } from '../platform/dialogs.js'
import { Shell } from '../platform/shell.js'
import { openExternal } from '../platform/system.js'
import type { NativeWindow, Question } from '../platform/window.js'
import type { StartParameters } from '../start-parameters.js'
import { ApplicationMenu } from './application-menu.js'
import { type Backup, Backups } from './backups.js'
import { ContextMenu } from './context-menu.js'
import { firstQuestions } from './first-questions.js'
import { LeftOutExtensions } from './left-out-extensions.js'
import type { Updater } from './updater.js'
import { Validation } from './validation.js'
import { reopening } from './wanted-windows.js'
import { Window } from './window.js'

const appPath = path.join(import.meta.dirname, '../..')

/**
 * Each goes on to all windows as a message of the same name after `autoUpdater:`.
 */
const updaterEvents = [
  'update-available',
  'update-not-available',
  'download-progress',
  'update-downloaded',
  'error',
]

/**
 * The first argument is the window that asks; the rest is what its page has sent, unchecked.
 */
type Answer = (window: Window, ...values: any[]) => unknown

/**
 * The host's side of the program: its windows and what they ask for. Its own commands are its listeners, under their
 * identifiers; all other commands are the windows'.
 */
export class Application extends EventEmitter {
  /** Serves one request of the command line, in a window that nobody sees. */
  cliMode = false
  readonly windows: Window[] = []
  readonly shell: Shell
  readonly manifest = JSON.parse(readFileSync(path.join(appPath, 'package.json'), 'utf8'))
  readonly applicationMenu: ApplicationMenu
  readonly contextMenu: ContextMenu
  readonly validation: Validation
  readonly backups: Backups
  readonly leftOut: LeftOutExtensions
  /**
   * Noted by the `relaunch` request and used up by the next `quit()`, also when a window refuses
   * to close.
   */
  #relaunches = false

  constructor(readonly userPath: string) {
    super()
    const routes = { '/': appPath, '/user/': userPath }
    this.shell = new Shell({
      name: 'Tessaly',
      folder: userPath,
      routes,
      preferred: path.join(appPath, '.joined'),
      firstQuestions: firstQuestions(appPath, userPath),
      icon: path.join(appPath, 'resources/icons/tessaly.png'),
    })
    // The window is looked up when the command runs. If there is none any more, commands of the
    // host still work and others are dropped.
    const run = (native: NativeWindow, command: string, ...values: unknown[]) =>
      this.sendCommand(this.getWindow(native), command, ...values)
    this.applicationMenu = new ApplicationMenu(this.shell, run)
    this.contextMenu = new ContextMenu(run)
    this.validation = new Validation({ appPath, userPath })
    this.backups = new Backups(this.shell.store, userPath)
    this.leftOut = new LeftOutExtensions(this.shell.store)
    this.shell.beforeEnd = () => this.#keepAllWork()
    this.#handleCommands()
    // Fields get their values right after `super()`, so `#answers` is there already, although it
    // is declared last.
    for (const [message, answer] of Object.entries(this.#answers))
      this.shell.handle(message, (native, ...values) => {
        // A window that has been removed meanwhile gets undefined for an answer, so the answers
        // can count on having a window.
        const window = this.getWindow(native)
        return window && answer(window, ...values)
      })
  }

  /** What a start asks for. What ended windows have left comes first, in place of empty windows. */
  start(wanted: StartParameters[]): void {
    const isEmpty = ({ fileToOpen, template }: StartParameters) => !fileToOpen && !template
    const empty = wanted.filter(isEmpty)
    // With two copies left and an empty window and a.mdj wanted, the first copy takes the empty
    // window's parameters, the second gets defaults because `shift()` finds nothing more, and then
    // a.mdj opens: three windows, none of them empty.
    for (const copy of this.backups.openLeft()) this.openWindow(empty.shift(), copy)
    for (const each of [...empty, ...wanted.filter(each => !isEmpty(each))]) this.openWindow(each)
  }

  openWindow(parameters: StartParameters = {}, left?: Backup): Window {
    const window = new Window(this.shell, parameters)
    // Hidden windows get no backup, which is why `backup` may be missing everywhere below. A new
    // one has no place on disk until something is written.
    if (!window.isHidden) this.#keepWorkOf(window, left ?? this.backups.open())
    this.windows.push(window)
    if (!window.isHidden) this.#leaveOutWhatHangs(window)
    // `update-menu-states` only notes the states with the window; this event brings them into the
    // menus.
    window.native.on('menu', () => this.#showStatesOf(window))
    window.native.once('closed', () => this.removeWindow(window))
    return window
  }

  /**
   * The next page starts without what may have held this one up, or made it crash: the extensions of the user that have
   * begun there, and only when there are none the copy that it opened.
   */
  #leaveOutWhatHangs(window: Window): void {
    // The same set that `start-extension` adds to: it has to be cleared, not replaced, or the
    // listeners below would look at an old one.
    const begun = window.begunExtensions
    const leaveOut = () => {
      if (begun.size > 0) this.leftOut.suspect(begun, window.startingExtension)
      else window.backup?.pageFailed()
    }
    window.native.on('interrupted', leaveOut).on('crashed', leaveOut)
    // Has to come after `leaveOut`: with the set cleared first, a crash that an extension may have
    // caused would be put down to the copy.
    window.native.on('crashed', () => begun.clear()) // another page begins
    window.on('works', () => {
      this.leftOut.works(begun)
      begun.clear()
    })
  }

  /** All windows have the same menus. */
  #showStatesOf({ menuStates: [visible, enabled, checked] }: Window): void {
    this.applicationMenu.updateStates(visible, enabled, checked)
    this.contextMenu.updateStates(visible, enabled, checked)
  }

  #keepWorkOf(window: Window, backup: Backup): void {
    // The window's answers and the native window work with one and the same backup.
    window.backup = window.native.keeper = backup
    // Closing deletes no copy. It waits for a write that still runs and only then gives up the
    // place, so that no other window takes it meanwhile.
    window.native.once('closed', () => this.backups.close(backup))
  }

  /**
   * Nobody can be asked any more: what is unsaved, and what is just being typed, comes back with the next start. A window
   * that has yet to show its work, such as one that says why it can't, isn't disturbed: its copy stays as it is.
   */
  async #keepAllWork(): Promise<void> {
    const withWork = this.windows.filter(({ backup }) => backup?.isShown)
    // A window that fails to answer doesn't keep the others from storing their work.
    await Promise.allSettled(withWork.map(({ native }) => native.request('back-up')))
    await this.backups.written()
  }

  removeWindow(window: Window): void {
    const position = this.windows.indexOf(window)
    // Without the check, a window that isn't in the list would give -1, and `splice(-1, 1)` would
    // take out the last window instead.
    if (position >= 0) this.windows.splice(position, 1)
  }

  focusedWindow(): Window | undefined {
    return this.windows.find(window => window.isFocused())
  }

  getWindow(native: NativeWindow): Window | undefined {
    return this.windows.find(window => window.native === native)
  }

  /** Runs a command of the host, or has the window run it. */
  sendCommand(window: Window | undefined, command: string, ...values: unknown[]): void {
    // `emit` tells whether anything listens: `application:quit` ends here, while a command without
    // a listener goes to the window.
    if (!this.emit(command, ...values)) window?.sendCommand(command, ...values)
  }

  sendMessageToAll(message: string, ...values: unknown[]): void {
    for (const window of this.windows) window.sendMessage(message, ...values)
  }

  /** Closes one window after the other; the first that stays ends it. */
  async quit(): Promise<void> {
    // Read before the windows close: each leaves the list as it does, and afterwards there would
    // be nothing to reopen.
    const again = this.#reopening()
    const closed = await this.shell.quit()
    if (closed && this.#relaunches) this.shell.relaunch(again)
    // Otherwise, after a window has refused to close, a later plain quit would start the program
    // again.
    this.#relaunches = false
  }

  #reopening = () => reopening(this.windows.map(({ parameters }) => parameters))

  /** Ends a request of the command line. */
  async end(status: number): Promise<void> {
    // Sets the status without ending the process, so that the shell can still finish.
    process.exitCode = status
    await this.shell.end()
  }

  /** In a window that nobody sees, a message that waits for a person ends the request. */
  #failUnseen(message: string): Promise<void> {
    // One message makes one line: "Can't open\nNo such  file" becomes "[Error] Can't open: No such
    // file". Only the first line break turns into a colon.
    console.log(`[Error] ${message.replace('\n', ': ').replace(/\s+/g, ' ')}`)
    return this.end(1)
  }

  #handleCommands(): void {
    this.on('application:quit', () => void this.quit())
    this.on('application:new', () => void this.openWindow())
    this.on('application:new-from-template', (template?: string) => {
      // Without a template nothing opens, unlike `application:open`, which opens an empty window
      // when it gets no file.
      if (template) this.openWindow({ template })
    })
    this.on('application:open', (fileToOpen?: string) => void this.openWindow({ fileToOpen }))
    this.on('application:check-for-updates', async () => (await this.#getUpdater()).check())
    this.on('application:install-and-restart', async () => {
      const updater = await this.#getUpdater()
      const again = this.#reopening()
      // Installs only once all windows have closed, and starts again only if `install()` reports
      // success.
      if ((await this.shell.quit()) && updater.install()) this.shell.relaunch(again)
    })
  }

  /** Made when it is first needed: most starts need none. */
  #getUpdater(): Promise<Updater> {
    // The promise is kept, not the updater: two calls during the import share it, and each event
    // reaches the windows once.
    this.#updater ??= import('./updater.js').then(({ Updater }) => {
      const updater = new Updater(appPath, this.manifest.version, this.manifest.config)
      for (const event of updaterEvents)
        updater.on(event, value => this.sendMessageToAll(`autoUpdater:${event}`, value))
      return updater
    })
    return this.#updater
  }
  #updater?: Promise<Updater>

  /** Also made when it is first needed. */
  #getExtensions(): Promise<ExtensionManagerDomain> {
    // As above, calls that come during the imports share one manager, so that `abort-download`
    // reaches the one that downloads.
    this.#extensions ??= Promise.all([
      import('../extensibility/extension-manager-domain.js'),
      import('../extensibility/extension-folder.js'),
    ]).then(([{ ExtensionManagerDomain }, { ExtensionFolder }]) => {
      const own = ['essential', 'default'].map(name => path.join(appPath, 'extensions', name))
      const users = new ExtensionFolder(path.join(this.userPath, 'extensions/user'))
      return new ExtensionManagerDomain(users, own)
    })
    return this.#extensions
  }
  #extensions?: Promise<ExtensionManagerDomain>

  /** What the windows ask for. */
  readonly #answers: Record<string, Answer> = {
    // Only listeners of the host are tried. A command that none of them knows is dropped and
    // doesn't go back to the window.
    command: (_window, command: string, ...values) => {
      if (!this.cliMode) this.emit(command, ...values)
    },
    // The status counts only for a request of the command line; otherwise this is the usual quit,
    // which a window can stop.
    quit: (_window, status = 0) => (this.cliMode ? this.end(status) : this.quit()),
    // Ends nothing by itself: it takes effect with the quit that follows.
    relaunch: () => void (this.#relaunches = true),
    'close-window': window => window.close(),
    'project-change': (window, project: StartParameters, skipped: PlainTally) => {
      window.setProject(project)
      // The copies written from now on are recorded with what this project lacks.
      if (window.backup) window.backup.skipped = skipped
    },
    'modified-change': (window, modified: boolean) => window.setModified(modified),
    'window-event-propagate': (window, event: string) => window.propagate(event),

    'setup-application-menu': (_window, template, keys) => this.applicationMenu.setup(template, keys),
    'setup-context-menu': (_window, templates, keys) => this.contextMenu.setup(templates, keys),
    'popup-context-menu': ({ native }, selector: string) => this.contextMenu.popup(native, selector),
    'update-menu-states': ({ menuStates }, ...states) => {
      // The page sends visible, enabled and checked in the order of `menuStates`. They are merged,
      // so states that it doesn't mention stay as they were.
      for (const [kind, known] of menuStates.entries()) Object.assign(known, states[kind])
    },
    'update-touchbar': ({ touchbar }, states) => touchbar.updateStates(states),

    'show-message-box': (window, question: Question) =>
      window.isHidden ? this.#failUnseen(question.message ?? '') : window.native.messageBox(question),
    'show-error-box': async (window, title: string, content?: string) => {
      const message = [title, content].filter(Boolean).join('\n')
      // Before the box opens: nobody could press its button in a hidden window, and the request
      // would wait forever.
      if (window.isHidden) return this.#failUnseen(message)
      await window.native.messageBox({ type: 'error', message, buttons: ['OK'] })
    },
    'show-open-dialog': ({ native }, options) => showOpenDialog(native, options),
    'show-save-dialog': ({ native }, options) => showSaveDialog(native, options),
    'open-external': (_window, address: string) => void openExternal(address),
    'console-log': (_window, ...values) => console.log(...values),
    'console-error': (_window, text: string) => void process.stderr.write(`${text}\n`),

    ...Object.fromEntries(
      ['undo', 'redo', 'cut', 'copy', 'paste', 'forwardDelete'].map(action => [
        `web-contents:${action}`,
        ({ native }: Window) => native.edit(action),
      ]),
    ),
    'web-contents:reload': ({ native }) => native.reload(),
    'web-contents:open-dev-tools': ({ native }) => native.openDevTools(),

    validate: (window, file: string) =>
      this.validation.validate(file, failures => window.sendMessage('validation-result', failures)),
    /** Answers whether it may. */
    'start-extension': (window, folder: string | null) => {
      // With null, no extension is starting: that is noted and answered with true. One that is
      // left out isn't added to `begunExtensions`, so it can't be blamed for what happens next.
      const isLeftOut = folder !== null && this.leftOut.has(folder)
      window.startingExtension = isLeftOut ? null : folder
      if (window.startingExtension) window.begunExtensions.add(window.startingExtension)
      return !isLeftOut
    },
    'take-backup': ({ backup }) => backup?.take(),
    'keep-backup': ({ backup }) => backup?.keep(),
    'leave-backup': ({ backup }) => backup?.leave(),
    'project-shown': ({ backup }) => void (backup && (backup.isShown = true)),
    'forget-backup': ({ backup }, copies: number) => backup?.end(copies),
    'get-extension-registry': async (_window, address: string) => {
      const { fetchRegistry } = await import('../extensibility/extension-registry.js')
      return fetchRegistry(address, this.manifest.version)
    },
    'download-extension': async ({ native }, id: string, address: string) => {
      const extensions = await this.#getExtensions()
      // The page chooses the identifier, so it can name the download in `abort-download` before
      // there is an answer.
      const abort = () => extensions.abortDownload(id)
      native.once('closed', abort)
      // Takes away the very function that was added, whether the download succeeds or fails.
      // Otherwise each download would leave a listener until the window closes.
      return extensions.downloadFile(id, address).finally(() => native.off('closed', abort))
    },
    'abort-download': async (_window, id: string) => (await this.#getExtensions()).abortDownload(id),
    'validate-extension': async (_window, file: string, options?: ValidationOptions) =>
      (await this.#getExtensions()).validate(file, options),
    'install-extension': async (_window, file: string, options: InstallOptions) =>
      (await this.#getExtensions()).install(file, options),
    'update-extension': async (_window, file: string, options: InstallOptions) =>
      (await this.#getExtensions()).update(file, options),
    'remove-extension': async (_window, folder: string) => (await this.#getExtensions()).remove(folder),

    'check-update': () => {
      // A manifest without a feed, or a request of the command line, doesn't even load the
      // updater.
      if (!this.cliMode && this.manifest.config.update_feed) this.emit('application:check-for-updates')
    },
  }
}
