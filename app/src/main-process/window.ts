import { EventEmitter } from '../core/event-emitter.js'
import type { Shell } from '../platform/shell.js'
import type { NativeWindow } from '../platform/window.js'
import type { StartParameters } from '../start-parameters.js'
import { Strings } from '../strings.js'
import type { Backup } from './backups.js'
import { lastBounds, rememberBounds } from './last-bounds.js'
import { Touchbar } from './touchbar.js'

/** Each theme has a page of its own, so that no window begins with the wrong colours. */
function pageFor({ store }: Shell, parameters: StartParameters): string {
  const theme = store.get('theme.default') === '"light"' ? 'light' : 'dark'
  const name = parameters.onlyModel ? 'model' : theme
  return `/src/static/${name}.html?initParams=${encodeURIComponent(JSON.stringify(parameters))}`
}

/**
 * A window of the program with its project. Announces `app-ready` once, when its first project is there, and `works` when
 * the page has gone on for a second from there, and until it has copied anew the work that came back: also one that loads
 * again.
 */
export class Window extends EventEmitter {
  readonly native: NativeWindow
  readonly touchbar = new Touchbar(this)
  /** None in a window that nobody sees. */
  backup?: Backup
  modified = false
  /** The folder of the extension that the page is starting just now. */
  startingExtension: string | null = null
  /** The folders of all extensions that it has begun and that may still hold it up. */
  readonly begunExtensions = new Set<string>()
  /** Which items of the menus are visible, enabled and checked here, by their identifiers. */
  readonly menuStates: Record<string, boolean>[] = [{}, {}, {}]
  #isReady = false

  constructor(
    readonly shell: Shell,
    public parameters: StartParameters,
  ) {
    super()
    this.native = shell.open({
      page: pageFor(shell, parameters),
      bounds: lastBounds(shell.store),
      hidden: this.isHidden,
      alone: parameters.onlyModel,
      devTools: parameters.devTools,
    })
    this.native.mayClose = () => this.#mayClose()
    this.native.on('focus', () => this.sendMessage('focus'))
    this.native.on('console', (kind, text) => kind === 'exception' && console.error(text))
    const { native } = this
    const remember = () => rememberBounds(shell.store, native.bounds, native.state === 'maximized')
    if (!this.isHidden) native.on('bounds', remember)
  }

  /** It serves a request of the command line, and nobody sees it. */
  get isHidden(): boolean {
    return this.parameters.hide === true
  }

  get isOpen(): boolean {
    return this.shell.windows.has(this.native)
  }

  isFocused(): boolean {
    return this.native.focused
  }

  /** The window comes back with this project, whether it loads again or the whole program starts again. */
  setProject(project: StartParameters): void {
    this.parameters = project
    this.native.options.page = pageFor(this.shell, project)
  }

  setModified(modified: boolean): void {
    this.modified = modified
  }

  sendCommand(command: string, ...values: unknown[]): void {
    this.sendMessage('command', command, ...values)
  }

  sendMessage(message: string, ...values: unknown[]): void {
    this.native.send(message, ...values)
  }

  close(): void {
    void this.native.close()
  }

  /** What the page announces of itself. */
  propagate(event: string): void {
    if (event === 'window:close') this.close()
    if (event !== 'window:app-ready') return
    this.#waitUntilItWorks().catch(() => {}) // it may be gone by then
    if (this.#isReady) return
    this.#isReady = true
    // Opening a project leaves behind as much as it takes, and nobody works yet in the first second.
    if (!this.isHidden) setTimeout(() => this.native.tidy(), 1000).unref()
    this.emit('app-ready')
  }

  async #waitUntilItWorks(): Promise<void> {
    do await this.native.page.evaluate('new Promise(resolve => setTimeout(resolve, 1000))')
    while (this.backup?.isTried)
    this.emit('works')
  }

  async #mayClose(): Promise<boolean> {
    if (!this.modified || this.isHidden) return true
    const answer = await this.native.messageBox({
      type: 'question',
      title: Strings.SAVE_CHANGES,
      message: 'Do you want to save the changes?',
      buttons: [Strings.SAVE, Strings.DONTSAVE, Strings.CANCEL],
    })
    if (answer === 0) this.sendCommand('project:save') // the user closes it again when it is saved
    return answer === 1
  }
}
