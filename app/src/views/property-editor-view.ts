import { Element } from '../core/element.js'
import { EventEmitter } from '../core/event-emitter.js'
import type { MetaAttribute } from '../core/globals.js'
import type { MetamodelManager } from '../core/metamodel-manager.js'
import { finishTyping } from '../platform/typing.js'
import { find, make } from '../ui/dom.js'
import { buildFragment } from '../ui/fragments.js'
import type { EditorsHolderView } from './editors-holder-view.js'
import { areSame, presentOf } from './present-elements.js'
import { editorOf } from './properties/editors.js'
import { PropertyRow } from './properties/property-row.js'

/** Elements that are edited together: the selected ones, or those that one of their fields holds. */
interface Part {
  prefix: string
  elements: Element[]
  /** The class that they have in common. */
  className: string
}

/** Shows and changes what the selected elements have in common. Announces `propertyChanged` (elements, field, value). */
export class PropertyEditorView extends EventEmitter {
  metamodelManager: MetamodelManager
  editorsHolder: EditorsHolderView

  #section: HTMLElement
  #elements: Element[] = []
  /** The classes that the rows are for, and the rows of each. */
  #classNames = ''
  #metamodel: object | null = null
  #rows: PropertyRow[][] = []

  htmlReady(): void {
    this.#section = buildFragment('editor-view', { id: 'propertyEditor', title: 'Properties' })
    this.editorsHolder.addEditorView(this.#section)
  }

  /** Elements of the same classes as before take over the rows: the user's place stays, and a click finds its button. */
  show(elements: Element[] | null): void {
    const present = presentOf(elements ?? [])
    if (!areSame(present, this.#elements)) finishTyping(this.#section) // on the elements shown until now
    this.#elements = present
    this.#section.hidden = present.length === 0
    if (present.length === 0) return
    const parts = this.#partsOf(present)
    const classNames = parts.map(({ prefix, className }) => prefix + className).join()
    const { state } = this.metamodelManager
    if (classNames !== this.#classNames || state !== this.#metamodel) {
      this.#classNames = classNames
      this.#metamodel = state
      this.#rows = parts.map(({ prefix, className }) =>
        this.defineAttributes(prefix, this.metamodelManager.getMetaAttributes(className)),
      )
      const groups = this.#rows.map(rows => make('div', 'property-group', ...rows.map(row => row.element)))
      find(this.#section, '.editor-view-body').replaceChildren(...groups)
    }
    for (const [index, { elements }] of parts.entries())
      for (const row of this.#rows[index]!) row.show(elements)
  }

  /** Lets the user type over the text of an attribute of the shown element. */
  edit(attribute: string): void {
    const field = this.#section.querySelector<HTMLInputElement>(`#property-${attribute}`)
    field?.focus()
    field?.select()
  }

  /** The rows of the visible attributes. */
  defineAttributes(prefix: string, attributes: readonly MetaAttribute[]): PropertyRow[] {
    const announce = (elements: Element[], field: string, value: unknown) => {
      const present = presentOf(elements)
      if (present.length > 0) this.emit('propertyChanged', present, field, value)
    }
    return attributes.flatMap(attribute => {
      const editor = attribute.visible === true && editorOf(attribute)
      return editor ? [new PropertyRow(prefix, attribute, editor, announce)] : []
    })
  }

  /** The elements themselves, and what their expanded attributes hold: the ends of a relationship. */
  #partsOf(elements: Element[]): Part[] {
    const className = Element.getCommonType(elements).name
    const expanded = this.metamodelManager
      .getMetaAttributes(className)
      .filter(({ expand }) => expand === true)
      .flatMap(({ name }) => {
        const held = elements.flatMap(each => (each as any)[name] ?? [])
        return held.length > 0
          ? [{ prefix: `${name}.`, elements: held, className: Element.getCommonType(held).name }]
          : []
      })
    return [{ prefix: '', elements, className }, ...expanded]
  }
}
