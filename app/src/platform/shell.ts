import { spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { setTimeout as sleep } from 'node:timers/promises'
import { Browser, takeStarted } from './browser.js'
import type { Question } from './foreseen.js'
import type { NativeItem } from './menu.js'
import type { Session } from './pipe.js'
import { applicationSite, Routes, type Site } from './requests.js'
import { lastScheme, StoreFile, storeFileIn } from './store.js'
import { NativeWindow, type WindowOptions } from './window.js'

export interface ShellOptions {
  /** The program's name, for the system and in titles. */
  name: string
  /** The user's data folder: the store and the browser's profile are kept there. */
  folder: string
  /** What pages may load: beginnings of addresses and their folders. */
  routes: Record<string, string>
  /** A folder of files that pages load in place of those at the same addresses. */
  preferred?: string
  /** What every window asks of the files at its start: it gets the answers at once. */
  firstQuestions?: Question[]
  /** A PNG file: the windows' icon. */
  icon?: string
}

/**
 * The program's windows and what they share: the menu bar, the store and the answers to their messages.
 * Announces `all-closed` when the last window has closed.
 */
export class Shell extends EventEmitter {
  /** The one of this program, for its tests. */
  static running?: Shell

  readonly name: string
  /** In the order in which they were opened. */
  readonly windows = new Set<NativeWindow>()
  readonly store: StoreFile
  /** What windows load. */
  readonly site: Site
  readonly icon: string
  readonly firstQuestions: Question[]
  /** Asked before the program ends by force: by a signal, with the session or with its browser. */
  beforeEnd: () => unknown = () => {}
  readonly #folder: string
  readonly #answers = new Map<string, (window: NativeWindow, ...values: any[]) => unknown>()
  readonly #browsers = new Map<'visible' | 'hidden', Browser>()
  #menu: NativeItem[] = []
  #count = 0

  constructor({ name, folder, routes, preferred, firstQuestions = [], icon = '' }: ShellOptions) {
    super()
    Shell.running = this
    this.name = name
    this.firstQuestions = firstQuestions
    this.site = applicationSite(new Routes(routes, preferred))
    this.icon = icon
    this.store = new StoreFile(storeFileIn(folder))
    this.#folder = folder
    for (const signal of ['SIGHUP', 'SIGINT', 'SIGTERM'] as const)
      process.once(signal, () => {
        this.#signal = signal
        process.once(signal, () => this.#exit()) // somebody is impatient
        void this.#endByForce()
      })
    process.once('exit', () => this.store.saveAtOnce())
  }

  /** Answers a message of the windows, however it was sent: what the function returns, or later fulfils. */
  handle(message: string, answer: (window: NativeWindow, ...values: any[]) => unknown): void {
    this.#answers.set(message, answer)
  }

  answer(window: NativeWindow, message: string, values: unknown[]): unknown {
    const answer = this.#answers.get(message)
    if (!answer) throw new Error(`The host has no answer to "${message}".`)
    return answer(window, ...values)
  }

  /** The titles of the menu bar and their menus. Set it again when titles change; items may change by themselves. */
  get menu(): NativeItem[] {
    return this.#menu
  }

  set menu(menu: NativeItem[]) {
    this.#menu = menu
    for (const window of this.windows) window.showMenuBar()
  }

  /** With TESSALY_HEADLESS in the environment no window reaches the screen. */
  open(wanted: WindowOptions): NativeWindow {
    const options = { ...wanted, hidden: wanted.hidden || Boolean(process.env.TESSALY_HEADLESS) }
    const window = new NativeWindow(this, ++this.#count, options)
    this.windows.add(window)
    window.once('closed', () => {
      this.windows.delete(window)
      if (this.windows.size === 0) this.emit('all-closed')
    })
    window.started = this.#emptyWindow(options).then(page => window.start(page))
    window.started.catch(error => {
      if (window.frame?.hasEnded) return // its user has closed it already
      console.error(error.message)
      process.exit(1)
    })
    return window
  }

  /** Closes one window after the other. Answers false when one of them stays, or a later start has opened another one. */
  async quit(): Promise<boolean> {
    for (const window of [...this.windows]) if (!(await window.close())) return false
    return this.windows.size === 0
  }

  /** Closes all windows at once, unasked. */
  async end(): Promise<void> {
    const browsers = [...this.#browsers.values()]
    for (const browser of browsers) browser.close()
    this.#ending ??= Promise.all(browsers.map(browser => browser.ended))
    await this.#ending
  }

  /** What was asked to be kept has some time for it. */
  async #endByForce(): Promise<void> {
    this.#ending ??= Promise.race([this.beforeEnd(), sleep(10_000)])
    await this.#ending.catch(console.error)
    this.#exit()
  }
  #ending?: Promise<unknown>

  /** It only keeps what is unsaved, and opens nothing more. */
  get isEnding(): boolean {
    return this.#ending !== undefined
  }

  /** Whoever has started the program, such as a loop in a shell, looks whether a signal has ended it. */
  #exit(): void {
    const signal = this.#signal
    if (signal)
      process.once('exit', () => {
        process.removeAllListeners(signal)
        process.kill(process.pid, signal)
      })
    process.exit(1)
  }
  #signal?: NodeJS.Signals

  /** Starts the program once more when it has ended, with these values. */
  relaunch(...values: string[]): void {
    process.once('exit', () => {
      spawn(process.execPath, [...process.execArgv, process.argv[1], ...values], {
        detached: true,
        stdio: 'inherit',
      }).unref()
    })
  }

  /** Null removes the text. With `now` it is on the disk when this has ended. */
  async changeStore(from: NativeWindow, name: string, text: string | null, now = false): Promise<void> {
    this.store.set(name, text)
    for (const window of this.windows) window.send('shell:store', name, text, window === from)
    if (now) await this.store.save()
  }

  async #emptyWindow(options: WindowOptions): Promise<Session> {
    const { hidden, bounds } = options
    const kind = hidden ? 'hidden' : 'visible'
    if (!this.#browsers.has(kind)) this.#startBrowser(kind, bounds)
    const browser = this.#browsers.get(kind)!
    try {
      if (!browser.leaving) return await browser.open(bounds, lastScheme(this.store))
    } catch (error) {
      if (!browser.leaving || this.isEnding) throw error
    }
    await browser.ended // it has just lost its last window: the next one opens this
    return this.#emptyWindow(options)
  }

  #startBrowser(kind: 'visible' | 'hidden', bounds: WindowOptions['bounds']): void {
    const hidden = kind === 'hidden'
    const browser =
      takeStarted(hidden) ?? new Browser(this.name, this.#folder, hidden, bounds, lastScheme(this.store))
    this.#browsers.set(kind, browser)
    void browser.ended.then(() => {
      this.#browsers.delete(kind)
      if (!browser.leaving) void this.#endByForce()
    })
  }
}
