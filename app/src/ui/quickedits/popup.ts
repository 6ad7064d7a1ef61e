import type { Rect } from '../../core/graphics/rect.js'
import { valueAt } from '../../core/property-path.js'
import type { View } from '../../core/views/view.js'
import { make, type TextField } from '../dom.js'
import { getComponentWidth, type Part, renderComponent } from './components.js'
import type { Component, PlacedComponent, Quickedit } from './definitions.js'

const ROW_HEIGHT = 25
const SHAKE = 250
/** An empty text has no width of its own. */
const LEAST_WIDTH = 40

/** Runs a component's command, which may write its answer into the options. */
type Run = (component: Component, options?: Record<string, unknown>) => void

/** A quick edit on the page: a text field over its view, and rows of smaller components at both sides. */
export class Popup {
  /** Its mark as a dialog leaves the editing keys to its texts. */
  readonly element = make('div', 'quick-edit modal instance')
  /** It is showing that a text was refused, and stays until that is over. */
  isHeld = false

  /** What the components at the right take beside the view. */
  #rightRoom = 0
  readonly #parts = new Map<Component, Part>()
  readonly #run: Run

  constructor(
    { components }: Quickedit,
    readonly view: View,
    run: Run,
  ) {
    this.#run = run
    this.element.id = 'quick-edit'
    this.element.style.setProperty('--view-font-face', JSON.stringify(view.font.face))
    this.element.classList.toggle('wraps', valueAt(view, 'wordWrap') === true)
    this.#render(components.filter(isVisibleOn(view)))
    // The text keeps the keys: on a button that was clicked, each space would press it once more.
    this.element.addEventListener('mousedown', event => {
      if (!(event.target as Element).matches('input, textarea')) event.preventDefault()
    })
  }

  /** In its row, each component at a side goes next to the one before it, away from the view. */
  #render(components: PlacedComponent[]): void {
    const left: number[] = []
    const right: number[] = []
    for (const component of components) {
      const part = renderComponent(component, this)
      if (!part) continue
      const { section, row = 1 } = component
      const { classList, style } = part.element
      const width = getComponentWidth(component)
      if (section === 'main') {
        classList.add('main')
      } else if (section === 'left') {
        left[row] = (left[row] ?? -2) - width
        style.left = `${left[row]}px`
      } else {
        right[row] ??= 4
        style.left = `calc(100% + ${right[row]}px)`
        right[row] += width
        this.#rightRoom = Math.max(this.#rightRoom, right[row])
      }
      if (section !== 'main')
        Object.assign(style, { top: `${ROW_HEIGHT * (row - 1)}px`, width: `${width}px` })
      this.#parts.set(component, part)
    }
    // Tab leads from text to text, and only then to the buttons.
    const parts = [...this.#parts.values()].sort((a, b) => Number(!a.field) - Number(!b.field))
    this.element.append(...parts.map(({ element }) => element))
  }

  /** Covers a box of the page. The text over the view may need more, up to the window's edge. */
  place(box: Rect, zoom: number): void {
    const { style } = this.element
    style.left = `${box.x1}px`
    style.top = `${box.y1}px`
    style.minWidth = `${Math.max(LEAST_WIDTH, box.getWidth())}px`
    style.minHeight = `${box.getHeight()}px`
    style.maxWidth = `calc(100vw - ${box.x1 + this.#rightRoom}px)`
    style.setProperty('--view-font-size', `${this.view.font.size * zoom}px`)
  }

  /** Comes up with the present values, the text over the view ready to be typed over. */
  show(): void {
    document.body.append(this.element)
    this.refresh()
    this.element.querySelector<TextField>(':scope > :is(input, textarea)')?.focus({ preventScroll: true })
  }

  /** Shows the present values, but for texts that are being typed. */
  refresh(): void {
    for (const [component, { field }] of this.#parts) {
      const { property } = component
      if (!property || (field && field.value !== field.defaultValue)) continue
      this.setComponentValue(component, valueAt(this.ownerOf(component), property))
    }
  }

  /** Whose property a component shows. */
  ownerOf = (component: Component) => (component['view-only'] ? this.view : this.view.model)

  setComponentValue(component: Component, value: unknown): void {
    this.#parts.get(component)?.show?.(value)
  }

  /** Takes over what was typed, and then runs the command; not when the text was refused. */
  run(component: Component, options?: Record<string, unknown>): void {
    if (!this.applyTexts()) return
    const focused = document.activeElement as HTMLElement
    this.#run(component, options)
    if (this.element.contains(focused)) focused.focus({ preventScroll: true }) // not the canvas with what was added
  }

  /** Runs the commands of the changed texts. Answers false when one was refused. */
  applyTexts(): boolean {
    for (const [component, field] of this.#typed) if (!this.isHeld) this.#applyText(component, field)
    return !this.isHeld
  }

  /** What was typed and not taken over. */
  get typedText(): string {
    return this.#typed.map(([, { value }]) => value).join(', ')
  }

  get #typed(): [Component, TextField][] {
    return [...this.#parts].flatMap(([component, { field }]) =>
      field && field.value !== field.defaultValue ? [[component, field]] : [],
    )
  }

  #applyText(component: Component, field: TextField): void {
    const { value, defaultValue } = field
    const options: Record<string, unknown> = { value }
    if (component.type === 'input') options.result = true
    field.defaultValue = value // first: the command may take the focus away, which brings us here again
    this.#run(component, options)
    if (options.result !== false) return
    field.defaultValue = defaultValue
    this.isHeld = true
    setTimeout(() => this.#shake(field))
  }

  #shake(field: TextField): void {
    const way = [0, -10, 10, -10, 10, 0].map(x => `${x}px`)
    this.element.animate({ translate: way }, SHAKE)
    field.focus({ preventScroll: true })
    field.select()
    setTimeout(() => {
      this.isHeld = false
      field.focus({ preventScroll: true }) // something drawn meanwhile has taken it
    }, SHAKE)
  }

  /** An open list of choices has the keys for itself. */
  get hasOpenList(): boolean {
    return this.element.querySelector(':popover-open') !== null
  }

  close(): void {
    this.#parts.clear() // first: a field that leaves the page loses the focus, and must not apply its text
    this.element.remove()
  }
}

const isVisibleOn =
  (view: View) =>
  ({ section, visibility }: PlacedComponent) =>
    section && (!visibility || valueAt(view, visibility))
