import { keyName } from '../platform/keys.js'
import { controlsIn } from '../ui/controls.js'
import { fromMarkup } from '../ui/dom.js'
import { showModalWindow } from '../ui/widgets/modal-window.js'

export const DIALOG_BTN_OK = 'ok'
export const DIALOG_BTN_CANCEL = 'cancel'
export const DIALOG_BTN_SAVE = 'save'
export const DIALOG_BTN_DONTSAVE = 'dontsave'
export const DIALOG_CANCELED = '_canceled'

export interface DialogResult<Value = any> {
  buttonId: string
  /** Also there when the dialog was cancelled: look at the button first. */
  returnValue?: Value
}

/** Runs just before a dialog closes, whatever closes it; may set the value and change the button. */
export type BeforeClosing<Value = any> = (element: HTMLElement, result: DialogResult<Value>) => void

/**
 * An open dialog. Its markup says how it works: "data-title" is the window's title, a "dialog-button" answers its
 * "data-button-id", the "primary" element has the focus first and is what Enter presses, and what is
 * marked "use-enter-key" keeps that key for itself. Where the primary button "deletes", Enter presses the focused one.
 */
export class Dialog<Value = any> {
  readonly #element: HTMLElement
  readonly #promise: Promise<DialogResult<Value>>
  readonly #removeWindow: () => void
  #finish: (result: DialogResult<Value>) => void
  #isOpen = true
  #isPressed = false

  constructor(
    template: string,
    readonly autoDismiss = true,
    readonly beforeClosing?: BeforeClosing<Value>,
  ) {
    this.#promise = new Promise(resolve => (this.#finish = resolve))
    const element = fromMarkup(template)
    this.#element = element
    element.classList.add('instance')
    this.#removeWindow = showModalWindow(element, element.dataset.title ?? '', () => this.close())
    element.addEventListener('click', event => {
      const button = (event.target as Element).closest<HTMLElement>('.dialog-button')
      if (!button || this.#isPressed) return // a double click is one answer
      this.#isPressed = true
      this._processButton(button.dataset.buttonId!)
    })
    const buttons = element.querySelectorAll<HTMLElement>('.dialog-button')
    const first = [this.#primary, ...buttons].find(each => each?.checkVisibility())
    first?.focus()
    app.keymaps.addGlobalKeydownHook(this._keydownHook)
  }

  getElement(): HTMLElement {
    return this.#element
  }

  /** Kept on a later turn, when the dialog has left the page; never broken. */
  getPromise(): Promise<DialogResult<Value>> {
    return this.#promise
  }

  // biome-ignore lint/suspicious/noThenProperty: a dialog can be awaited
  then<Next = DialogResult<Value>>(
    answered?: ((result: DialogResult<Value>) => Next | PromiseLike<Next>) | null,
    failed?: ((reason: unknown) => never) | null,
  ): Promise<Next> {
    return this.#promise.then(answered, failed)
  }

  close(): void {
    this._dismissDialog(DIALOG_BTN_CANCEL)
  }

  get isShown(): boolean {
    return this.#element.checkVisibility()
  }

  get #primary(): HTMLElement | null {
    return this.#element.querySelector<HTMLElement>('.primary')
  }

  /** Closes the dialog, or leaves that to whoever listens to its "buttonClick"; `detail` is the button. */
  _processButton(buttonId: string): void {
    if (this.autoDismiss) this._dismissDialog(buttonId)
    else this.#element.dispatchEvent(new CustomEvent('buttonClick', { detail: buttonId }))
  }

  _dismissDialog(buttonId: string): void {
    if (!this.#isOpen) return
    this.#isOpen = false
    const result: DialogResult<Value> = { buttonId }
    try {
      this.beforeClosing?.(this.#element, result)
    } catch (error) {
      console.error(error)
    }
    this.#removeWindow()
    app.keymaps.removeGlobalKeydownHook(this._keydownHook)
    setTimeout(() => this.#finish(result))
  }

  _hasButton(buttonId: string): boolean {
    return [...this.#element.querySelectorAll<HTMLElement>('.dialog-button')].some(
      button => button.dataset.buttonId === buttonId,
    )
  }

  /** Takes every key while this is the newest dialog, so that no command runs; typing still reaches the page. */
  readonly _keydownHook = (event: KeyboardEvent): boolean => {
    const focused = document.activeElement
    const key = keyName(event)
    if (key === 'tab') this._handleTab(event)
    else if (this.#element.querySelector('select:open, :popover-open'))
      return true // the keys are for that list
    else if (key === 'escape') this._processButton(DIALOG_BTN_CANCEL)
    else if (key === 'enter' && (event.ctrlKey || !keepsEnter(focused))) {
      event.preventDefault() // or the focused button would be pressed too
      const isMeant = this.#primary?.matches('.deletes') && focused?.matches('button')
      const pressed = isMeant ? (focused as HTMLElement) : this.#primary
      if (!pressed?.checkVisibility()) return true
      pressed.focus() // a text still being typed is committed by that
      pressed.click()
    } else if (key === 'space' && focused?.matches('.dialog-button, a') && this.#element.contains(focused)) {
      event.preventDefault()
      ;(focused as HTMLElement).click()
    } else if (key === '.' && event.metaKey) this._processButton(DIALOG_BTN_CANCEL)
    else if ((key === 'd' && event.metaKey) || (key === 'n' && !isTypedIn(focused))) {
      if (this._hasButton(DIALOG_BTN_DONTSAVE)) this._processButton(DIALOG_BTN_DONTSAVE)
    }
    return true
  }

  /** Keeps the focus inside the dialog. */
  _handleTab(event: KeyboardEvent): void {
    const controls = controlsIn(this.#element)
    const [first, last] = event.shiftKey ? [controls.at(-1), controls[0]] : [controls[0], controls.at(-1)]
    const outer = document.activeElement
    const focused = outer?.shadowRoot?.activeElement ?? outer
    if (this.#element.contains(outer) && focused !== last && last) return
    event.preventDefault()
    first?.focus()
  }
}

const keepsEnter = (focused: Element | null) => Boolean(focused?.matches('textarea, .use-enter-key'))

const isTypedIn = (focused: Element | null) =>
  Boolean(focused?.matches('textarea, input:not([type="checkbox"], [type="radio"], [type="button"])'))
