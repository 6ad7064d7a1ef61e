import type { Element } from '../../core/element.js'
import type { MetaAttribute } from '../../core/globals.js'
import { make } from '../../ui/dom.js'
import { type MergedValue, mergeValues } from '../merged-value.js'

/** Builds the editor of one kind of attribute into a row, and answers how to show a value in it. */
export type PropertyEditor = (row: PropertyRow) => (merged: MergedValue) => void

/** One attribute of the elements that are being edited. */
export class PropertyRow {
  elements: Element[] = []
  readonly #label = make('label', 'property-name')
  readonly #editor = make('div', 'property-editor')
  readonly element = make('div', 'property', this.#label, this.#editor)
  readonly #show: (merged: MergedValue) => void

  constructor(
    /** "end1." for what `end1` holds. */
    readonly prefix: string,
    readonly attribute: MetaAttribute,
    edit: PropertyEditor,
    readonly announce: (elements: Element[], field: string, value: unknown) => void,
  ) {
    if (prefix) this.#label.append(make('span', 'property-prefix', prefix))
    // A long name may go on in a second line.
    for (const word of attribute.name.split(/(?=[A-Z])/)) this.#label.append(make('wbr'), word)
    this.#show = edit(this)
  }

  get merged(): MergedValue {
    return mergeValues(this.elements, this.attribute.name)
  }

  add(...content: HTMLElement[]): void {
    this.#editor.append(...content)
  }

  /** Adds the control that the row's name stands for. */
  addControl(control: HTMLElement): void {
    control.id = `property-${this.prefix}${this.attribute.name}`
    this.#label.htmlFor = control.id
    this.add(control)
  }

  show(elements: Element[]): void {
    this.elements = elements
    this.refresh()
  }

  refresh(): void {
    this.#show(this.merged)
  }

  /** Who waits for the user's answer names the elements that it was about. */
  change(value: unknown, elements = this.elements): void {
    this.announce(elements, this.attribute.name, value)
    this.refresh()
  }
}
