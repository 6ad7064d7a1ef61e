/**
 * The host sends the text of these functions into its pages, to run there before any other script.
 * So each stands alone: it sees nothing outside its own braces but the functions of keys.ts, which go along.
 */
import type { Beginning, Host } from './host.js'
import { isCommand, isMac, isTyped, keyName, menuNames } from './keys.js'

/** The host adds this function to every page; it takes [message, ...values] as JSON. */
declare const postToHost: (message: string) => void

/** For the frame page and the application: what the browser would do by itself. */
export function guards(): void {
  const editKey = /^([acvxyz]|backspace|delete|insert|home|end|up|down|left|right|enter)$/
  const withShift = /^([vz]|backspace|insert|home|end|up|down|left|right|enter)$/

  // The browser never acts on a command key, but to the page the key looks untouched.
  addEventListener(
    'keydown',
    event => {
      if (event.isComposing) return event.stopImmediatePropagation() // the key is the input method's
      const name = keyName(event)
      const { altKey, ctrlKey, shiftKey } = event
      const edits = !altKey && (shiftKey ? withShift : editKey).test(name)
      // On a Mac, Ctrl is for texts and the system, and the browser's own menu hides and minimizes windows.
      const isOfMac = isMac() && (ctrlKey || (!altKey && !shiftKey && /^[hm]$/.test(name)))
      const command = isCommand(event) && !edits && !isOfMac
      if (!command && !/^(f\d|browser|launch)/.test(name)) return
      if (name === 'f10' && shiftKey && !command) return // asks for the context menu
      event.preventDefault()
      let taken = false
      Object.defineProperties(event, {
        preventDefault: { value: () => (taken = true) },
        defaultPrevented: { get: () => taken },
      })
    },
    true,
  )
  addEventListener('wheel', event => event.ctrlKey && event.preventDefault(), { passive: false }) // zoom
  addEventListener('contextmenu', event => event.preventDefault())
  addEventListener('mouseup', event => event.button > 2 && event.preventDefault(), true) // back and forward

  // Nothing leaves this page, and no window closes, before the host has set mayLeave.
  // So the page's own listeners run only when the window really closes.
  addEventListener(
    'beforeunload',
    event => {
      if ((globalThis as any).mayLeave) return
      event.preventDefault()
      event.stopImmediatePropagation()
    },
    true,
  )
}

/** For the frame page: it begins when its own script is there, too. */
export function frameStart(setup: object): void {
  Object.assign(globalThis, { setup })
  ;(globalThis as any).frame?.begin()
}

/**
 * For the application: the object `host`, and the keys and the look that the frame around it needs. The first page of a
 * window needn't ask how to begin.
 */
export function bridge(beginning?: Beginning): void {
  const listeners = new Map<string, ((...values: any[]) => unknown)[]>()
  let sent = 0
  let questions = 0

  function send(...message: unknown[]): void {
    sent++
    postToHost(JSON.stringify(message))
  }

  // Messages and calls travel on different roads: the host serves a call after the messages sent before it.
  const addressOf = (name: string) => `/call/${encodeURIComponent(name)}?after=${sent}`

  function answerOf(status: number, text: string): any {
    const answer = JSON.parse(text)
    if (status !== 200) throw Object.assign(new Error(answer.message), answer)
    return answer
  }

  function call(name: string, ...values: unknown[]): any {
    const request = new XMLHttpRequest()
    request.open('POST', addressOf(name), false)
    request.send(JSON.stringify(values))
    return answerOf(request.status, request.responseText)
  }

  async function request(name: string, ...values: unknown[]): Promise<any> {
    const response = await fetch(addressOf(name), { method: 'POST', body: JSON.stringify(values) })
    return answerOf(response.status, await response.text())
  }

  function on(name: string, listener: (...values: any[]) => unknown): () => void {
    listeners.set(name, [...(listeners.get(name) ?? []), listener])
    return () =>
      void listeners.set(
        name,
        listeners.get(name)!.filter(other => other !== listener),
      )
  }
  /** Settles when all listeners have done what they begin. */
  function receive(name: string, ...values: unknown[]): Promise<unknown> {
    const results: unknown[] = []
    for (const listener of listeners.get(name) ?? []) {
      try {
        results.push(listener(...values))
      } catch (error) {
        reportError(error) // the host has nobody to tell it to
      }
    }
    return Promise.all(results)
  }

  // Each page has a copy of the store, so reading costs nothing. The host tells every page each change, in one order.
  // Until it has confirmed this page's own changes of a name, older ones of other pages are passed over.
  const { store: records, routes, foreseen }: Beginning = beginning ?? call('shell:begin')
  if (beginning) send('shell:begun')
  const texts = new Map<string, string>(Object.entries(records))
  const unconfirmed = new Map<string, number>()
  function change(name: string, text: string | null): void {
    if (text === null) texts.delete(name)
    else texts.set(name, text)
  }
  function changeEverywhere(name: string, text: string | null, now = false): void {
    change(name, text)
    unconfirmed.set(name, (unconfirmed.get(name) ?? 0) + 1)
    if (now) call('shell:store', name, text, now)
    else send('shell:store', name, text, now)
  }
  on('shell:store', (name: string, text: string | null, own: boolean) => {
    const waiting = (unconfirmed.get(name) ?? 0) - (own ? 1 : 0)
    unconfirmed.set(name, waiting)
    if (waiting === 0) change(name, text)
  })

  // The browser runs the listeners of its copy and paste commands within the command: so both are synchronous.
  function useClipboard<T>(command: 'copy' | 'paste', use: (data: DataTransfer) => T): T | undefined {
    let result: T | undefined
    const listener = (event: ClipboardEvent) => {
      result = use(event.clipboardData!)
      event.preventDefault()
      event.stopImmediatePropagation()
    }
    addEventListener(command, listener, true)
    document.execCommand(command)
    removeEventListener(command, listener, true)
    return result
  }

  // No page may know where a file lies, but the host can examine what a page logs.
  function pathOf(file: File): Promise<string> {
    const question = `shell:path ${++questions}`
    console.debug(question, file)
    return new Promise(resolve => {
      const stop = on(question, (path: string) => {
        stop()
        resolve(path)
      })
    })
  }

  const host: Host & { receive: typeof receive } = {
    send,
    call,
    request,
    on,
    receive,
    routes,
    foreseen: new Map(Object.entries(foreseen)),
    pathOf,
    store: {
      get: name => texts.get(name) ?? null,
      names: () => [...texts.keys()],
      set: (name, text) => changeEverywhere(name, String(text)),
      setNow: (name, text) => changeEverywhere(name, String(text), true),
      remove: name => changeEverywhere(name, null),
      follow: listener => void on('shell:store', (name, _text, own) => own || listener(name)),
    },
    clipboard: {
      readText: () => useClipboard('paste', data => data.getData('text/plain')) ?? '',
      writeText: text => void useClipboard('copy', data => data.setData('text/plain', text)),
      writeImage: png => navigator.clipboard.write([new ClipboardItem({ 'image/png': png })]),
    },
  }
  Object.assign(globalThis, { host })

  // Keys that the application leaves alone may belong to the menus.
  const inText = (target: EventTarget | null) =>
    target instanceof HTMLElement &&
    (target.isContentEditable || /^(INPUT|TEXTAREA|SELECT)$/.test(target.tagName))
  let altAlone = false
  addEventListener(
    'keydown',
    event => {
      const { key, ctrlKey: ctrl, altKey: alt, shiftKey: shift, metaKey: meta } = event
      // With Shift it may change the layout, and on a Mac it types signs.
      altAlone = key === 'Alt' && !event.repeat && !ctrl && !shift && !meta && !isMac()
      if (isTyped(event) || /^(Alt|Control|Shift|Meta|AltGraph)$/.test(key)) return
      if (document.querySelector('dialog:modal')) return // nothing happens behind a dialog
      // What the guards left to the browser edits the text, and must not do so once more by a menu item.
      if (inText(event.target) && !Object.hasOwn(event, 'defaultPrevented')) return
      // After all listeners have run.
      const names = menuNames(event)
      setTimeout(() => event.defaultPrevented || send('shell:key', { names, ctrl, alt, shift, meta }))
    },
    true,
  )
  addEventListener('keyup', ({ key }) => key === 'Alt' && altAlone && send('shell:menu-bar'), true)

  for (const type of ['pointerdown', 'wheel', 'blur']) addEventListener(type, () => (altAlone = false), true)

  // Menus that the application asks for appear where the pointer was pressed last.
  const tellPointer = ({ clientX, clientY }: MouseEvent) => send('shell:pointer', clientX, clientY)
  addEventListener('pointerdown', tellPointer, true)
  addEventListener('contextmenu', tellPointer, true)
  addEventListener(
    'click',
    event => {
      if (event.detail > 0) return
      const { left, bottom } = (event.target as Element).getBoundingClientRect()
      send('shell:pointer', left, bottom) // a button pressed by a key has its menu below
    },
    true,
  )

  // Menus and boxes of the frame take the focus out of this page. It comes back to where it was: whoever chooses "Cut" may
  // mean a text.
  let last: HTMLInputElement | null = null
  let left: HTMLInputElement | null = null
  addEventListener(
    'blur',
    ({ target }) => {
      if (target === window) {
        left = last // its own event came just before
      } else {
        last = target as HTMLInputElement
        setTimeout(() => (last = null))
      }
    },
    true,
  )
  addEventListener('focus', () => {
    if (!left || document.activeElement !== document.body) return
    const { selectionStart, selectionEnd } = left
    left.focus({ preventScroll: true })
    if (typeof selectionStart === 'number') left.setSelectionRange(selectionStart, selectionEnd)
  })

  // Whoever looks at the frame finds out who has the focus.
  for (const type of ['focus', 'blur']) addEventListener(type, () => send('shell:focus'))

  // The window takes its title and its light or dark colours from the application's page.
  addEventListener('DOMContentLoaded', () => {
    let told = ''
    const tellLook = () => {
      const look = [document.title, getComputedStyle(document.documentElement).colorScheme]
      if (told === (told = look.join('\n'))) return
      send('shell:look', ...look)
    }
    const changes = { subtree: true, childList: true, characterData: true, attributes: true }
    new MutationObserver(tellLook).observe(document.head, changes)
    tellLook()
  })
}
