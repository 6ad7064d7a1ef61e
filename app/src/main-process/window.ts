import { EventEmitter } from '../core/event-emitter.js'
import type { Shell } from '../platform/shell.js'
import type { Window as NativeWindow } from '../platform/window.js'
import type { StartParameters } from '../start-parameters.js'
import { Strings } from '../strings.js'
import type { Backup } from './backups.js'
import { Touchbar } from './touchbar.js'

const BOUNDS = 'windowState.main'
const firstBounds = { x: 0, y: 0, width: 1200, height: 900 }

/** A window of the program with its project. Announces `app-ready` once, when its first project is there. */
export class Window extends EventEmitter {
  readonly native: NativeWindow
  readonly touchbar = new Touchbar(this)
  /** None in a window that nobody sees. */
  backup?: Backup
  modified = false
  #isReady = false

  constructor(
    readonly shell: Shell,
    readonly parameters: StartParameters,
  ) {
    super()
    const { x, y, width, height } = readBounds(shell.store.get(BOUNDS))
    this.native = shell.open({
      page: `/src/static/${parameters.onlyModel ? 'model' : 'index'}.html?initParams=${encodeURIComponent(JSON.stringify(parameters))}`,
      bounds: { left: Math.max(x, 0), top: Math.max(y, 0), width, height },
      hidden: this.isHidden,
      alone: parameters.onlyModel,
      devTools: parameters.devTools,
    })
    this.native.mayClose = () => this.#mayClose()
    this.native.on('focus', () => this.sendMessage('focus'))
    this.native.on('console', (kind, text) => kind === 'exception' && console.error(text))
    if (!this.isHidden) this.native.on('bounds', () => this.#rememberBounds())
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
    if (event !== 'window:app-ready' || this.#isReady) return
    this.#isReady = true
    this.emit('app-ready')
  }

  /** The next window opens where this one was left. */
  #rememberBounds(): void {
    const { bounds, state } = this.native
    const { left: x, top: y, width, height } = bounds
    this.shell.store.set(BOUNDS, JSON.stringify({ x, y, width, height, isMaximized: state === 'maximized' }))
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

/** Whatever else stands in the store, the window opens. */
function readBounds(text: string | null): typeof firstBounds {
  try {
    const bounds = { ...firstBounds, ...JSON.parse(text ?? '{}') }
    const { x, y, width, height } = bounds
    const isPlace = [x, y, width, height].every(each => Number.isInteger(each) && Math.abs(each) < 100_000)
    if (isPlace && Math.min(width, height) >= 100) return bounds
  } catch {}
  return firstBounds
}
