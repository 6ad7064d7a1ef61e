import { EventEmitter, once } from 'node:events'
import { setTimeout as sleep } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import { announcePages, type Bounds } from './browser.js'
import type { Keeper } from './documents.js'
import { foresee } from './foreseen.js'
import type { Beginning, Foreseen } from './host.js'
import * as keys from './keys.js'
import { choose, itemOfKey, labelOf, type NativeItem, type PressedKey, show } from './menu.js'
import { Page } from './page.js'
import { bridge, frameStart, guards } from './page-script.js'
import type { Session } from './pipe.js'
import type { Shell } from './shell.js'
import { rememberScheme } from './store.js'
import { roomForTitle } from './system.js'

export interface WindowOptions {
  /** The page and its parameters: "/src/static/dark.html?…". What it is changed to counts when the page starts again. */
  page: string
  bounds: Bounds
  /** Never on the screen. */
  hidden?: boolean
  /** Without the menus and message boxes around the page: for a hidden one that asks nobody. */
  alone?: boolean
  devTools?: boolean
}

export interface Question {
  type?: 'none' | 'info' | 'warning' | 'question' | 'error'
  title?: string
  message?: string
  buttons?: string[]
}

type State = 'normal' | 'minimized' | 'maximized' | 'fullscreen'

/** Every page begins as an empty one, which needs none. */
const scriptFor = (protocol: string, commands: string) =>
  `if (location.protocol === '${protocol}') (() => { ${Object.values(keys).join('\n')}\n${commands} })()`

/**
 * One window: a thin frame page of ours (menus and boxes) with the application's page inside, on a site of its own.
 * Different sites live in different processes, so the frame draws while the application waits inside a call, and no
 * window waits for another.
 *
 * Announces `ready` (the page has loaded, again after each reload), `focus`, `blur`, `bounds` (moved or resized), `menu`
 * (somebody is about to use a menu here: now its items need the states of this window), `refused` (an address that the
 * page tried to go to), `console` (kind, text), `interrupted` (the user closes it although the page doesn't answer),
 * `crashed` and `closed`.
 */
export class NativeWindow extends EventEmitter {
  /** Asked before the window closes. */
  mayClose: () => boolean | Promise<boolean> = () => true
  /** Keeps the work of this window for the case that the program crashes. */
  keeper?: Keeper
  focused = false
  /** Where it stands when it is neither maximized nor minimized. */
  bounds: Bounds
  state: State = 'normal'
  started!: Promise<void>
  /** The lines to the two pages, once they are there. */
  frame!: Session
  page!: Session

  /** Settles when the frame page has begun. */
  readonly #framed: Promise<void>
  #tellFramed!: () => void
  /** What the first page began with. */
  #knownStore: Record<string, string> = {}
  #questions = 0
  #followsLink = false
  #pageCrashed = false
  #pointer = { x: 0, y: 0 }
  #shownItems: NativeItem[] = []

  constructor(
    readonly shell: Shell,
    readonly number: number,
    readonly options: WindowOptions,
  ) {
    super()
    this.bounds = options.bounds
    this.#framed = new Promise(resolve => (this.#tellFramed = resolve))
    setImmediate(() => (this.#foreseen = foresee(shell.firstQuestions)))
  }

  /** Names that end in .invalid belong to nobody: the host answers every request for them. */
  get #address(): string {
    return `https://w${this.number}-application.invalid${this.options.page}`
  }

  /** A one-way message to the application; it arrives when the application is free. */
  send(message: string, ...values: unknown[]): void {
    const expression = `void host.receive(...${JSON.stringify([message, ...values])})`
    this.page?.tell('Runtime.evaluate', { expression })
  }

  /** Sends a message and waits until the application has dealt with it. Whatever that is waiting for counts as cancelled. */
  async request(message: string, ...values: unknown[]): Promise<void> {
    if (this.#pageCrashed) return
    await this.inFrame('cancelBoxes')
    await this.page.evaluate(`host.receive(...${JSON.stringify([message, ...values])}).then(() => {})`)
  }

  /** Answers the number of the pressed button. Escape means "Cancel", "No" or "Wait", else the last one. */
  async messageBox(question: Question): Promise<number> {
    return (await this.ask(question)).button
  }

  /** A message box that, given a value, also has a text field. */
  ask(question: Question & { value?: string }): Promise<{ button: number; value: string }> {
    return this.whileAsking(() => this.inFrame('ask', question))
  }

  /** Until the answer is there, menus and page take no clicks and keys. */
  async whileAsking<T>(findAnswer: () => Promise<T>): Promise<T> {
    await this.inFrame('setBusy', ++this.#questions > 0)
    try {
      return await findAnswer()
    } finally {
      this.inFrame('setBusy', --this.#questions > 0).catch(() => {}) // the window may be gone
    }
  }

  /** A context menu where the mouse was pressed last. */
  popup(items: NativeItem[]): void {
    this.emit('menu')
    this.#showMenu(items, this.#pointer)
  }

  /** The page's own undo, redo, cut, copy, paste, delete or selectAll. */
  async edit(action: string): Promise<void> {
    await this.page.evaluate(`void document.execCommand('${action}')`, { userGesture: true })
  }

  async setBounds(bounds: Bounds): Promise<void> {
    await this.#setWindow({ ...bounds })
  }

  async setState(state: State): Promise<void> {
    await this.#readBounds()
    if (this.state !== 'normal' && state !== 'normal') await this.#setWindow({ windowState: 'normal' })
    await this.#setWindow({ windowState: state })
  }

  async toggleState(state: State): Promise<void> {
    await this.#readBounds()
    await this.setState(this.state === state ? 'normal' : state)
  }

  async bringToFront(): Promise<void> {
    await this.#readBounds()
    if (this.state === 'minimized') await this.setState('normal')
    await this.frame.send('Page.bringToFront')
  }

  /** Loads the application's page again, for a user who has given up what it shows. */
  async reload(): Promise<void> {
    await this.#allowLeaving(this.page)
    this.keeper?.end()
    await this.#load()
  }

  /** The page that goes may still have something to say, and the next one begins with the work that was kept. */
  async #load(): Promise<void> {
    if (this.keeper) this.keeper.isShown = false
    await this.inFrame('load', this.#address)
  }

  /** Gives back the memory of what the page no longer uses. It stands still meanwhile, for some hundredths of a second. */
  tidy(): void {
    this.page?.tell('HeapProfiler.collectGarbage')
  }

  async openDevTools(): Promise<void> {
    const { targetInfo } = await this.frame.send('Target.getTargetInfo')
    await this.frame.browser.send('Target.openDevTools', { targetId: targetInfo.targetId })
  }

  /** Asks `mayClose` first. Answers false when the window stays. */
  close(): Promise<boolean> {
    this.#closing ??= this.#tryToClose().finally(() => (this.#closing = undefined))
    return this.#closing
  }
  #closing?: Promise<boolean>

  async #tryToClose(): Promise<boolean> {
    await this.started
    await this.#readBounds()
    if (this.#questions > 0) return false
    await this.#heard('0') // what the page is just saying counts, such as that somebody has typed
    const isSeen = this.keeper?.isShown // what comes up from here on is not
    if (!(await this.mayClose())) return false
    const hangs = !(await this.#allowLeaving(this.page))
    if (hangs && !(await this.#isGivenUp())) {
      this.page.tell('Runtime.evaluate', { expression: 'mayLeave = false' }) // it hears of both later
      return false
    }
    if (isSeen && !hangs) this.keeper!.end() // nobody could save there
    if (this.keeper) this.keeper.isShown = false
    const closed = once(this, 'closed')
    await this.#allowLeaving(this.frame)
    this.frame.tell('Page.close')
    // The browser waits for the farewell of every page in the window, also of one that hangs.
    const farewell = hangs ? 0 : 5000
    await Promise.race([closed, sleep(farewell, undefined, { ref: false })])
    this.inFrame('removePage').catch(() => {}) // it has closed
    await closed
    return true
  }

  #allowLeaving = (page: Session) => this.#heard('mayLeave = true', page)

  /** Answers false when the page is too busy to hear it. One that has crashed would never answer. */
  async #heard(command: string, page = this.page): Promise<boolean> {
    if (!page || (page === this.page && this.#pageCrashed)) return true
    const heard = page.evaluate(command).then(
      () => true,
      () => true, // it is gone already
    )
    return Promise.race([heard, sleep(2000, false, { ref: false })])
  }

  /** Whether the user closes it although its page doesn't answer. When the program ends by force, it stays to keep its work. */
  async #isGivenUp(): Promise<boolean> {
    if (this.options.hidden) return true
    const { shell } = this
    const message = 'This window does not answer. Close it, and lose what it is doing?'
    const buttons = ['Wait', 'Close']
    const question: Question = { type: 'warning', title: shell.name, message, buttons }
    const waits = shell.isEnding || (await this.messageBox(question)) === 0
    if (waits && !shell.isEnding) return false
    this.emit('interrupted')
    if (shell.isEnding) this.page.tell('Runtime.terminateExecution')
    return !shell.isEnding
  }

  /** Runs a function of the frame page. */
  async inFrame(name: string, ...values: unknown[]): Promise<any> {
    if (this.options.alone) return
    await this.#framed
    return this.frame.evaluate(`frame.${name}(...${JSON.stringify(values)})`)
  }

  showMenuBar(): void {
    this.inFrame('showMenuBar', this.shell.menu.map(labelOf)).catch(() => {}) // it will, when the frame has loaded
  }

  #openMenu(title: number): void {
    this.emit('menu')
    const { submenu = [], enabled } = this.shell.menu[title] ?? {}
    if (enabled !== false) this.#showMenu(submenu, { title })
  }

  #showMenu(items: NativeItem[], place: { x: number; y: number } | { title: number }): void {
    this.#shownItems = []
    this.inFrame('showMenu', show(items, this.#shownItems), place).catch(() => {})
  }

  async #setWindow(bounds: object): Promise<void> {
    const { windowId } = await this.frame.send('Browser.getWindowForTarget')
    await this.frame.send('Browser.setWindowBounds', { windowId, bounds })
    await this.#readBounds()
  }

  async #readBounds(): Promise<void> {
    const { windowState, ...bounds } = (await this.frame.send('Browser.getWindowForTarget')).bounds
    const before = JSON.stringify([this.bounds, this.state])
    this.state = windowState
    if (windowState === 'normal') this.bounds = bounds
    if (JSON.stringify([this.bounds, this.state]) !== before) this.emit('bounds')
  }

  /** Turns an empty window into ours. */
  async start(frame: Session): Promise<void> {
    this.frame = frame
    frame.once('ended', () => this.emit('closed'))
    if (this.options.alone) {
      await this.#startPage(frame)
      await frame.send('Page.navigate', { url: this.#address })
      return
    }
    frame.on('Page.javascriptDialogOpening', ({ type }) => this.#refuseDialog(type))
    frame.on('Target.attachedToTarget', ({ sessionId }) => {
      const page = frame.other(sessionId)
      this.#startPage(page).catch(error => page.hasEnded || console.error(error)) // it may close before it has begun
    })
    const { menu, name, icon } = this.shell
    const setup = { address: this.#address, titles: menu.map(labelOf), name, icon: pathToFileURL(icon).href }
    const begin = `if (!globalThis.setup) { (${guards})(); (${frameStart})(${JSON.stringify(setup)}) }`
    await Promise.all([
      this.#prepare(frame, scriptFor('file:', begin)),
      frame.send('Target.setAutoAttach', announcePages),
    ])
    frame.tell('Runtime.evaluate', { expression: begin }) // the page may have been there before us
    await this.#framed
    await this.#takePlace()
    if (this.options.devTools) await this.openDevTools()
  }

  /** The browser has opened it near its place; the whole window shall be on the screen. */
  async #takePlace(): Promise<void> {
    const { bounds, hidden } = this.options
    if (hidden) return this.setBounds(bounds)
    const screen = '[screen.availLeft, screen.availTop, screen.availWidth, screen.availHeight]'
    const [firstLeft, firstTop, mostWidth, mostHeight] = await this.frame.evaluate(screen)
    const fit = (start: number, size: number, least: number, room: number) => {
      const length = Math.min(size, room)
      return [Math.max(least, Math.min(start, least + room - length)), length]
    }
    const [left, width] = fit(bounds.left, bounds.width, firstLeft, mostWidth)
    const [top, height] = fit(bounds.top, bounds.height, firstTop + roomForTitle, mostHeight - roomForTitle)
    await this.setBounds({ left, top, width, height })
  }

  async #startPage(page: Session): Promise<void> {
    this.page = page
    page.on('Page.loadEventFired', () => this.#loaded())
    page.on('Page.frameRequestedNavigation', ({ url, disposition }) => {
      this.#followsLink = disposition === 'currentTab'
      this.emit('refused', url)
    })
    page.on('Page.windowOpen', ({ url }) => this.emit('refused', url))
    page.on('Runtime.consoleAPICalled', event => this.#logged(event))
    page.on('Runtime.exceptionThrown', ({ exceptionDetails: { exception, text } }) => {
      this.emit('console', 'exception', exception?.description ?? text)
    })
    page.on('Inspector.targetCrashed', () => this.#crashed())
    page.tell('Inspector.enable')
    const scriptWith = (beginning: string) => scriptFor('https:', `(${guards})(); (${bridge})(${beginning})`)
    const beginning = this.#begin()
    this.#knownStore = beginning.store
    const data = JSON.stringify(JSON.stringify(beginning)) // a text within the script, which is read sooner
    const first = await this.#prepare(page, scriptWith(`JSON.parse(${data})`))
    // The next one, after a reload, asks for what is true then.
    page.once('Page.loadEventFired', () => {
      page.tell('Page.removeScriptToEvaluateOnNewDocument', { identifier: first })
      page.tell('Page.addScriptToEvaluateOnNewDocument', { source: scriptWith('') })
    })
  }

  /** Other windows may have changed the store while the first page was on its way. */
  #tellChanges(): void {
    const { store } = this.shell
    const known = this.#knownStore
    for (const name of new Set([...Object.keys(known), ...Object.keys(store.all())]))
      if ((known[name] ?? null) !== store.get(name)) this.send('shell:store', name, store.get(name), false)
  }

  #prepare(session: Session, script: string): Promise<string> {
    const { site } = this.shell
    const answer = (message: string, values: unknown[]) => this.#answer(message, values)
    return new Page(session, { script, site, answer, keeper: () => this.keeper }).prepare()
  }

  #loaded(): void {
    this.#pageCrashed = false
    // A page that nobody ever touched can't hold its window open: pretend a touch.
    for (const page of [this.frame, this.page])
      page.tell('Runtime.evaluate', { expression: '0', userGesture: true })
    this.frame.tell('Page.resetNavigationHistory') // nothing to go back to
    this.#lookForFocus().catch(() => {})
    this.emit('ready')
  }

  /** What the two pages ask of the window itself. */
  readonly #own: Record<string, (...values: any[]) => unknown> = {
    'shell:framed': () => this.#tellFramed(),
    'shell:begin': () => this.#begin(),
    'shell:begun': () => this.#tellChanges(),
    'shell:store': (name, text, now) => this.shell.changeStore(this, name, text, now),
    'shell:look': (title, scheme) => {
      if (!this.options.hidden) rememberScheme(this.shell.store, scheme)
      return this.inFrame('setLook', title || this.shell.name, scheme)
    },
    'shell:key': (key: PressedKey) => this.#pressed(key),
    'shell:pointer': (x, y) => void (this.#pointer = { x, y }),
    'shell:focus': () => this.#lookForFocus(),
    'shell:bounds': () => this.#readBounds(),
    'shell:menu-bar': () => this.inFrame('focusMenuBar'),
    'shell:open-menu': (title: number) => this.#openMenu(title),
    'shell:choose': (number: number) => choose(this.#shownItems[number], this),
  }

  #begin(): Beginning {
    const { store, site } = this.shell
    return { store: store.all(), routes: site.routes.folders, foreseen: this.#takeForeseen() }
  }

  /** Those of the first start were found while the browser started; the next ones have to be new. */
  #takeForeseen(): Record<string, Foreseen> {
    const found = this.#foreseen ?? foresee(this.shell.firstQuestions)
    this.#foreseen = undefined
    return found
  }
  #foreseen?: Record<string, Foreseen>

  #answer(message: string, values: unknown[]): unknown {
    if (Object.hasOwn(this.#own, message)) return this.#own[message](...values)
    return this.shell.answer(this, message, values)
  }

  /** A key that the application left alone: an item's, or with Alt the first letter of a menu. */
  #pressed(key: PressedKey): unknown {
    this.emit('menu')
    const item = itemOfKey(this.shell.menu, key)
    const [name] = key.names
    const title = this.shell.menu.findIndex(menu => labelOf(menu)[0]?.toLowerCase() === name)
    const alone = !key.ctrl && !key.shift && !key.meta
    if (item) return choose(item, this)
    if (name === 'f10' && alone && !key.alt) return this.inFrame('focusMenuBar')
    if (key.alt && alone && title >= 0) this.#openMenu(title)
  }

  async #lookForFocus(): Promise<void> {
    const focused = await this.frame.evaluate('document.hasFocus()')
    if (focused === this.focused) return
    this.focused = focused
    this.emit(focused ? 'focus' : 'blur')
  }

  // The browser wants to ask whether the page may be left, because the user closes the window or follows a link.
  // We say no before it shows its question, and ask our own. (An alert() ends here too.)
  #refuseDialog(type: string): void {
    this.frame.tell('Page.handleJavaScriptDialog', { accept: false })
    const closing = type === 'beforeunload' && !this.#followsLink
    this.#followsLink = false
    if (closing) void this.close()
  }

  async #logged({ type, args }: any): Promise<void> {
    const [first, file] = args
    if (String(first?.value).startsWith('shell:path ')) {
      const { path } = await this.page.send('DOM.getFileInfo', { objectId: file.objectId })
      this.send(first.value, path)
    } else this.emit('console', type, args.map((each: any) => each.value ?? each.description).join(' '))
    // The browser keeps what was logged until it is told otherwise.
    for (const { objectId } of args) if (objectId) this.page.tell('Runtime.releaseObject', { objectId })
  }

  async #crashed(): Promise<void> {
    this.#pageCrashed = true
    this.emit('crashed')
    if (await this.#closing) return
    const message = 'The contents of this window stopped working.'
    const buttons = ['Start Again', 'Close']
    do {
      const answer = await this.messageBox({ type: 'error', title: this.shell.name, message, buttons })
      if (answer === 0) return this.#load()
    } while (!(await this.close()))
  }
}
