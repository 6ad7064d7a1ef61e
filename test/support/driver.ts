import assert from 'node:assert/strict'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { after } from 'node:test'
import { setTimeout as sleep } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import type { Session } from 'tessaly/platform/pipe.js'
import { Shell } from 'tessaly/platform/shell.js'
import type { NativeWindow } from 'tessaly/platform/window.js'

/** The middle of the first element that the selector finds, or a point of the page. */
type Place = string | { x: number; y: number }

interface MouseOptions {
  button?: 'left' | 'middle' | 'right'
  clickCount?: number
  /** Held keys: "Shift", "Control+Alt". */
  holding?: string
}

/** In milliseconds; only a failing test waits that long. A busy machine may need more than half of it. */
const patience = 60_000

const keyCodes: Record<string, number> = {
  Backspace: 8,
  Tab: 9,
  Enter: 13,
  Alt: 18,
  Escape: 27,
  ' ': 32,
  PageUp: 33,
  PageDown: 34,
  End: 35,
  Home: 36,
  ArrowLeft: 37,
  ArrowUp: 38,
  ArrowRight: 39,
  ArrowDown: 40,
  Insert: 45,
  Delete: 46,
  ';': 186,
  '=': 187,
  ',': 188,
  '-': 189,
  '.': 190,
  '/': 191,
  '`': 192,
  '[': 219,
  '\\': 220,
  ']': 221,
  "'": 222,
}
/** Other signs have none of their own: "(" lies on the key of some digit. */
function keyCodeOf(key: string): number {
  if (/^F\d+$/.test(key)) return 111 + Number(key.slice(1))
  return /^[a-z\d]$/i.test(key) ? key.toUpperCase().charCodeAt(0) : 0
}

const modifierBits: Record<string, number> = { Alt: 1, Control: 2, Meta: 4, Shift: 8 }
const bitsOf = (names: string[]) => names.reduce((bits, name) => bits | (modifierBits[name] ?? 0), 0)

/** Uses one of a window's two pages as a person would: mouse, keys and eyes. */
export class Hand {
  constructor(
    readonly session: () => Session,
    readonly window: NativeWindow,
  ) {}

  /** Runs the function in the page. It sees nothing but its values and what it imports: import('tessaly/core/…'). */
  run<Values extends unknown[], Result>(
    action: (...values: Values) => Result | Promise<Result>,
    ...values: Values
  ): Promise<Result> {
    const answer = this.session().evaluate(`(${action})(...${JSON.stringify(values)})`)
    return answer.catch(error => {
      if (!/reference chain/.test(error.message)) throw error
      throw new Error(`Only plain values can leave the page, not what this answers: ${action}`)
    })
  }

  /** Waits until the function answers true, and what it saw is painted: clicks go to what was painted last. */
  async until<Values extends unknown[]>(
    action: (...values: Values) => unknown,
    ...values: Values
  ): Promise<void> {
    for (const end = Date.now() + patience; !(await this.run(action, ...values)); await sleep(5)) {
      assert.ok(Date.now() < end, `This never came true: ${action}`)
    }
    await this.window.frame.send('Page.captureScreenshot', {
      clip: { x: 0, y: 0, width: 1, height: 1, scale: 1 },
    })
  }

  /** Answers when the page has dealt with the click: if that brings up a message box, after the box. */
  async click(place: Place, options?: MouseOptions): Promise<void> {
    const { x, y } = await this.#pointOf(place)
    await this.#mouse('mouseMoved', x, y, { ...options, button: undefined })
    for (let clickCount = 1; clickCount <= (options?.clickCount ?? 1); clickCount++) {
      await this.#mouse('mousePressed', x, y, { ...options, clickCount })
      await this.#mouse('mouseReleased', x, y, { ...options, clickCount })
    }
  }

  /** Presses at the first place, moves over the others and releases at the last. */
  async drag(places: Place[], options?: MouseOptions): Promise<void> {
    const points = []
    for (const place of places) points.push(await this.#pointOf(place))
    const [first, last] = [points[0], points.at(-1)!]
    await this.#mouse('mouseMoved', first.x, first.y)
    await this.#mouse('mousePressed', first.x, first.y, { ...options })
    for (const { x, y } of points) {
      await this.#mouse('mouseMoved', x, y, { ...options, held: true })
      await this.#pictures(2) // people are slower than pictures, and a busy page is late with the first
    }
    await this.#mouse('mouseReleased', last.x, last.y, { ...options })
  }

  #pictures(count: number): Promise<void> {
    return this.run(async count => {
      for (let i = 0; i < count; i++) await new Promise(requestAnimationFrame)
    }, count)
  }

  /** Takes what stands at the first place, by the page's own drag and drop, over the others to the last. */
  async carry(places: Place[]): Promise<void> {
    const points = []
    for (const place of places) points.push(await this.#pointOf(place))
    const [{ x, y }, ...others] = points
    const { frame } = this.window
    await frame.send('Input.setInterceptDrags', { enabled: true })
    const taken = once(frame, 'Input.dragIntercepted')
    await this.#mouse('mouseMoved', x, y)
    await this.#mouse('mousePressed', x, y)
    await this.#mouse('mouseMoved', x + 8, y, { held: true })
    const [{ data }] = await taken
    const steps = ['dragEnter', ...others.map(() => 'dragOver'), 'drop']
    for (const [step, type] of steps.entries()) {
      const point = others[Math.max(0, Math.min(step - 1, others.length - 1))]
      await this.session().send('Input.dispatchDragEvent', { type, ...point, data })
    }
    await this.#mouse('mouseReleased', x, y)
    await frame.send('Input.setInterceptDrags', { enabled: false })
  }

  async wheel(place: Place, deltaX: number, deltaY: number, options?: MouseOptions): Promise<void> {
    const { x, y } = await this.#pointOf(place)
    await this.#mouse('mouseWheel', x, y, { ...options, deltaX, deltaY })
  }

  async dropFiles(place: Place, ...files: string[]): Promise<void> {
    const point = await this.#pointOf(place)
    const data = { items: [], files, dragOperationsMask: 1 }
    for (const type of ['dragEnter', 'dragOver', 'drop']) {
      await this.session().send('Input.dispatchDragEvent', { type, ...point, data })
    }
  }

  type(text: string): Promise<void> {
    return this.session().send('Input.insertText', { text })
  }

  /** "Enter", "Control+a", "Control+Shift+z" */
  async key(combination: string): Promise<void> {
    const held = combination.split(/\+(?=.)/)
    const key = held.pop()!
    const code = /^[a-z]$/i.test(key) ? `Key${key.toUpperCase()}` : /^\d$/.test(key) ? `Digit${key}` : key
    const text = key === 'Enter' ? '\r' : key.length === 1 && held.length === 0 ? key : undefined
    const windowsVirtualKeyCode = keyCodes[key] ?? keyCodeOf(key)
    const event = { key, code, modifiers: bitsOf(held), windowsVirtualKeyCode }
    await this.session().send('Input.dispatchKeyEvent', {
      type: text ? 'keyDown' : 'rawKeyDown',
      text,
      ...event,
    })
    await this.session().send('Input.dispatchKeyEvent', { type: 'keyUp', ...event })
  }

  #pointOf(place: Place): Promise<{ x: number; y: number }> {
    if (typeof place !== 'string') return Promise.resolve(place)
    return this.run(selector => {
      const found = document.querySelector(selector)
      if (!found) throw new Error(`There is no ${selector}`)
      const { x, y, width, height } = found.getBoundingClientRect()
      return { x: x + width / 2, y: y + height / 2 }
    }, place)
  }

  #mouse(
    type: string,
    x: number,
    y: number,
    options: MouseOptions & { [more: string]: unknown } = {},
  ): Promise<void> {
    const { holding = '', held, ...others } = options
    const { button = type === 'mouseMoved' && !held ? 'none' : 'left' } = options
    const buttons = held ? { left: 1, right: 2, middle: 4, none: 0 }[button] : undefined
    const modifiers = bitsOf(holding.split('+'))
    return this.session().send('Input.dispatchMouseEvent', {
      type,
      x,
      y,
      button,
      buttons,
      modifiers,
      ...others,
    })
  }
}

/** Drives one window: the application's page, and the menus and message boxes around it. */
export class Driver extends Hand {
  /** The menus and message boxes. */
  readonly frame: Hand
  /** What the page reported as errors. */
  readonly errors: string[] = []

  constructor(window: NativeWindow) {
    super(() => window.page, window)
    this.frame = new Hand(() => window.frame, window)
    window.on('console', (kind, text) => /^(error|exception)$/.test(kind) && this.errors.push(text))
  }

  /** Ends when the host and its menus have dealt with all that the page has told: keys, where the mouse is. */
  settled(): Promise<void> {
    return this.run(
      () =>
        new Promise<void>(resolve => setTimeout(() => resolve((globalThis as any).host.call('shell:focus')))),
    )
  }

  /** Chooses an item of the menu bar: menu('File', 'Save As...'). */
  async menu(title: string, ...labels: string[]): Promise<void> {
    await this.#press('nav button', title)
    for (const label of labels) await this.#press('menu:last-of-type button', label)
  }

  /** Chooses an item of the open context menu. */
  async choose(...labels: string[]): Promise<void> {
    for (const label of labels) await this.#press('menu:last-of-type button', label)
  }

  /** Presses a button of the message box, which may still have to appear; with a text in its field. */
  async answer(button: string, text?: string): Promise<void> {
    await this.frame.until(() => document.querySelector('dialog'))
    if (text !== undefined) {
      await this.frame.key('Control+a')
      await this.frame.type(text)
    }
    await this.#press('dialog button', button)
    const done = () => {
      const pressed = document.querySelector('dialog [data-pressed]')
      return !pressed && (!document.body.inert || document.querySelector('dialog'))
    }
    await this.frame.until(done).catch(({ message }) => assert.match(message, /closed|ended/)) // the answer may close it
  }

  async #press(selector: string, label: string): Promise<void> {
    const mark = (selector: string, label: string) => {
      const texts = (each: Element) => (each.querySelector('span') ?? each).textContent
      const found = [...document.querySelectorAll(selector)].find(each => texts(each) === label)
      document.querySelector('[data-pressed]')?.removeAttribute('data-pressed')
      found?.setAttribute('data-pressed', '')
      return Boolean(found)
    }
    await this.frame.until(mark, selector, label)
    await this.frame.click('[data-pressed]')
  }

  /** The whole window as PNG. */
  async screenshot(file?: string): Promise<Buffer> {
    const { data } = await this.window.frame.send('Page.captureScreenshot')
    if (file) writeFileSync(file, data)
    return data
  }

  /** Closes the window without asking. */
  async close(): Promise<void> {
    this.window.mayClose = () => true
    await this.window.close()
  }
}

if (/\.test\.js$/.test(process.argv[1])) after(() => Shell.running?.end())

/** Waits until the check no longer throws, or fails with its last complaint. */
export async function eventually(check: () => unknown): Promise<void> {
  for (const end = Date.now() + patience; ; await sleep(10)) {
    try {
      return void (await check())
    } catch (error) {
      if (Date.now() > end) throw error
    }
  }
}

const root = path.join(import.meta.dirname, '../..')

/** A folder that lasts as long as this test file. */
export function temporaryFolder(): string {
  const folder = mkdtempSync(path.join(os.tmpdir(), 'tessaly-test-'))
  process.once('exit', () => {
    try {
      rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 50 })
    } catch {} // a browser that was killed still writes there: that is no fault of the test
  })
  return folder
}

/**
 * An empty page, never on the screen, that can load all our modules: for code that draws or needs a document.
 * `routes` are further folders that it may load from.
 */
export async function openPage(
  page = '/test/support/blank.html',
  {
    width = 1000,
    height = 700,
    routes = {},
  }: { width?: number; height?: number; routes?: Record<string, string> } = {},
): Promise<Driver> {
  const allRoutes = { '/': path.join(root, 'app'), '/test/': path.join(root, 'test'), ...routes }
  const shell = Shell.running ?? new Shell({ name: 'Test', folder: temporaryFolder(), routes: allRoutes })
  return drive(shell.open({ page, bounds: { left: 0, top: 0, width, height }, hidden: true }))
}

/**
 * Starts the program in this process, unseen and with a user's folder of its own, and answers its first window.
 * A test file can do so once.
 */
export async function startProgram(...values: string[]): Promise<Driver> {
  return readyForWork(await startModule('app/src/main-process/main.js', ...values))
}

/** The window opened last, or the one with this number, once its first project is there. */
export async function nextWindow(number = -1): Promise<Driver> {
  return readyForWork(new Driver([...Shell.running!.windows].at(number)!))
}

async function readyForWork(driver: Driver): Promise<Driver> {
  const isReady = () => document.getElementById('main-view') && !document.getElementById('splash-screen')
  await eventually(async () => assert.ok(await driver.run(isReady)))
  await driver.run(patience => void (app.toast.duration = patience), patience) // a busy machine may look late
  await driver.until(() => true) // painted
  return driver
}

let hasStarted = false

export async function startModule(file: string, ...values: string[]): Promise<Driver> {
  assert.ok(!hasStarted, 'A test file starts one program, once. `nextWindow` answers its further windows.')
  hasStarted = true
  process.env.TESSALY_HEADLESS = '1'
  process.env.TESSALY_DATA ??= temporaryFolder()
  process.argv = [process.execPath, path.join(root, file), ...values]
  await import(pathToFileURL(process.argv[1]).href)
  while (!Shell.running?.windows.size) await sleep(5)
  return drive([...Shell.running.windows][0])
}

/** Waits until the window has loaded. */
export async function drive(window: NativeWindow): Promise<Driver> {
  const driver = new Driver(window)
  await new Promise(resolve => window.once('ready', resolve))
  return driver
}
