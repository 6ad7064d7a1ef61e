import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import { makeFolder } from './make-folder.js'
import { Pipe, type Session } from './pipe.js'
import { takeFolder } from './signs-of-life.js'
import { findBrowser, openInUsersBrowser, sandboxFlags } from './system.js'
import { removeProfile, removeSocket, temporaryProfile } from './temporary-profile.js'

export interface Bounds {
  left: number
  top: number
  width: number
  height: number
}

/** Lets a session announce the pages that open below it, each waiting until it is told to run. */
export const announcePages = { autoAttach: true, waitForDebuggerOnStart: true, flatten: true }

export type ColorScheme = 'light' | 'dark'

/** The page around the application's. The browser reads it from the disk, while the host is still busy with its own start. */
const framePage = pathToFileURL(path.join(import.meta.dirname, '../static/frame/frame.html')).href

const flags = [
  // No questions, no bars, no services of its own.
  '--no-first-run',
  '--no-default-browser-check',
  '--hide-crash-restore-bubble',
  '--password-store=basic',
  '--use-mock-keychain',
  '--disable-sync',
  '--disable-extensions',
  '--disable-breakpad',
  // Nor a process in reserve, for a page that hardly ever comes.
  '--disable-features=Translate,MediaRouter,SpareRendererForSitePerProcess',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-domain-reliability',
  // Without a process of its own for the network, a page's call takes a shorter way.
  '--enable-features=NetworkServiceInProcess2',
  '--proxy-server=http://127.0.0.1:9', // nobody listens there: the browser never reaches the network
  // Covered windows keep their speed.
  '--disable-renderer-backgrounding',
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  // No zooming and no going back by gesture.
  '--disable-pinch',
  '--overscroll-history-navigation=0',
  // From an administrator's terminal on Windows it would start itself once more, with fewer rights and without our line.
  '--do-not-de-elevate',
  // Pages use the clipboard without a click.
  '--blink-settings=javaScriptCanAccessClipboard=true,DOMPasteAllowed=true',
]

interface Order {
  resolve(page: Session): void
  reject(reason: Error): void
}

/** A browser that starts while the host still loads the rest of itself: the shell's first window opens in it. */
let ahead: Browser | undefined

export function startAhead(...values: ConstructorParameters<typeof Browser>): void {
  if (findBrowser()) ahead = new Browser(...values)
}

export function takeStarted(hidden: boolean): Browser | undefined {
  const found = ahead?.hidden === hidden ? ahead : undefined
  if (found) ahead = undefined
  return found
}

/** The user's browser, running for us: it opens empty windows and closes those that nobody ordered. */
export class Browser {
  readonly ended: Promise<void>
  /** It was told to end. */
  leaving = false
  readonly #pipe: Pipe
  readonly #pages = new Set<Session>()
  readonly #orders: Order[] = []
  /** It starts with one window. */
  readonly #first = this.#order()
  #isFirstTaken = false
  #ready = false

  /**
   * A visible browser keeps its profile in the user's folder, unless a program on another machine has opened it. Others
   * have their own.
   */
  constructor(
    name: string,
    userFolder: string,
    readonly hidden: boolean,
    firstBounds: Bounds,
    /** What the first window looks like before its page says so. */
    scheme: ColorScheme,
  ) {
    const program = findBrowser()
    if (!program) {
      throw new Error('No browser found. Install Chromium, Chrome or Edge, or name one in TESSALY_BROWSER.')
    }
    const usual = path.join(userFolder, 'browser')
    const isUsual = !hidden && takeFolder(usual)
    const folder = isUsual ? usual : temporaryProfile()
    if (!hidden) prepareProfile(folder, firstBounds)
    const own = [
      `--app=${framePage}#${scheme}`,
      `--user-data-dir=${folder}`,
      `--class=${name}`,
      ...(hidden ? ['--headless=new'] : []),
    ]
    this.#pipe = new Pipe(program, [...flags, ...own, ...sandboxFlags()])
    const leaveNothing = () => {
      this.#pipe.kill()
      removeProfile(folder)
    }
    if (!isUsual) process.once('exit', leaveNothing)
    this.ended = this.#pipe.ended.then(() => {
      process.off('exit', leaveNothing)
      if (!isUsual) removeProfile(folder)
      if (!this.leaving)
        console.error(`The browser has ended unexpectedly.\n${this.#ready ? '' : this.#pipe.complaints}`)
      for (const { reject } of this.#orders) reject(new Error('The browser has ended.'))
    })
    void this.#begin()
  }

  /** Opens a window and answers its frame page. */
  async open(bounds: Bounds, scheme: ColorScheme): Promise<Session> {
    if (!this.#isFirstTaken) {
      this.#isFirstTaken = true
      return this.#first
    }
    const page = this.#order()
    await this.#openBeside(bounds, scheme)
    return page
  }

  #order(): Promise<Session> {
    const page = new Promise<Session>((resolve, reject) => this.#orders.push({ resolve, reject }))
    page.catch(() => {}) // whoever has asked hears of it
    return page
  }

  /** Closes everything at once, unasked. */
  close(): void {
    this.leaving = true
    if (this.hidden)
      this.#pipe.kill() // it has nothing to save, and takes long to say farewell
    else this.#pipe.browser.tell('Browser.close')
  }

  async #begin(): Promise<void> {
    const { browser, process } = this.#pipe
    browser.on('Target.attachedToTarget', event => this.#attached(event))
    browser.on('Target.detachedFromTarget', ({ sessionId }) => this.#detached(sessionId))
    const patience = setTimeout(() => {
      console.error('The browser does not answer. Does a policy of your company forbid remote debugging?')
      process.kill('SIGKILL')
    }, 20_000)
    browser.tell('Browser.setDownloadBehavior', { behavior: 'deny' })
    // For pictures; text needs only the flag.
    browser.tell('Browser.grantPermissions', {
      permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite'],
    })
    await browser.send('Target.setAutoAttach', announcePages).catch(() => {})
    clearTimeout(patience)
  }

  /** Only a window can open another one with exact bounds, and only from its frame page: the first has yet to load it. */
  async #openBeside({ left, top, width, height }: Bounds, scheme: ColorScheme): Promise<void> {
    await this.#first
    const features = `popup,noopener,left=${left},top=${top},width=${width},height=${height}`
    const command = `open(${JSON.stringify(`${framePage}#${scheme}`)}, '_blank', '${features}')`
    const expression = `location.protocol === 'file:' && (${command}, true)`
    for (; this.#pages.size > 0; await sleep(20)) {
      for (const neighbour of this.#pages)
        if (await neighbour.evaluate(expression, { userGesture: true }).catch(() => false)) return
    }
    this.close() // nobody is left to open it; the order fails with the browser's end
  }

  async #attached({ sessionId, targetInfo }: any): Promise<void> {
    const { type, url, targetId, openerId, openerFrameId } = targetInfo
    const page = this.#pipe.session(sessionId)
    // Only our frame pages open windows from their outermost frame; an application's links and scripts don't.
    const ours = this.#pages.size === 0 || (openerId && openerId === openerFrameId)
    const order = type === 'page' && ours ? this.#orders.shift() : undefined
    if (order) {
      this.#pages.add(page)
      this.#ready = true
      return order.resolve(page)
    }
    const isWindow = type === 'page' && !url.startsWith('devtools:')
    if (isWindow && !openerId) return this.#passOn(targetId).catch(() => {}) // closed already
    page.tell('Runtime.runIfWaitingForDebugger')
    if (!isWindow) return
    await sleep(30) // closed at once, it would leave its opener waiting for ever
    this.#pipe.browser.tell('Target.closeTarget', { targetId })
  }

  /** macOS may take this browser for the user's own, and send it a link or a file. The page never runs here. */
  async #passOn(targetId: string): Promise<void> {
    const { browser } = this.#pipe
    const until = Date.now() + 5000
    let url: string
    do {
      await sleep(30) // it may not know its address yet
      url = (await browser.send('Target.getTargetInfo', { targetId })).targetInfo.url
    } while (/^(about:blank)?$/.test(url) && Date.now() < until)
    browser.tell('Target.closeTarget', { targetId })
    if (/^(https?|file):/.test(url)) openInUsersBrowser(url)
  }

  #detached(sessionId: string): void {
    this.#pages.delete(this.#pipe.session(sessionId))
    if (this.#pages.size === 0 && this.#orders.length === 0) this.close()
  }
}

/** No other browser may be using the profile. */
function prepareProfile(profile: string, { left, top, width, height }: Bounds): void {
  // Left by a crash, and then the machine's name changed: the browser would ask a question and never answer us.
  removeSocket(profile)

  // The first window opens where the profile says it was last time.
  const file = path.join(profile, 'Default/Preferences')
  const placement = { left, top, right: left + width, bottom: top + height, maximized: false }
  const preferences = readPreferences(file)
  const name = `_${new URL(framePage).pathname}` // so the browser calls a window with this page
  preferences.browser = {
    ...preferences.browser,
    app_window_placement: { [name]: placement },
  }

  // It would list below each field what was typed before, over the buttons there, and keep all that on the disk.
  if (preferences.autofill?.profile_enabled !== false)
    rmSync(path.join(profile, 'Default/Web Data'), { force: true }) // where that lies since earlier releases
  preferences.autofill = { ...preferences.autofill, profile_enabled: false }

  makeFolder(path.dirname(file))
  writeFileSync(file, JSON.stringify(preferences))
}

function readPreferences(file: string): any {
  try {
    return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
  } catch {
    return {} // half written by a browser that was killed; it would start afresh as well
  }
}
