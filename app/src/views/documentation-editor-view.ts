/*
 * Shows the documentation of one element in a text area and announces edits instead of writing
 * them to the model. htmlReady creates the section and the field that show fills, so it has to run
 * first. Both paths look the element up in the repository by its identifier, because the object
 * held here may have been replaced.
 */
import type { Element } from '../core/element.js'
import { EventEmitter } from '../core/event-emitter.js'
import { ExtensibleModel } from '../core/model.js'
import { finishTyping, tellTyped } from '../platform/typing.js'
import { find, make } from '../ui/dom.js'
import { buildFragment } from '../ui/fragments.js'
import type { EditorsHolderView } from './editors-holder-view.js'
import { showTaken, showText } from './text-field.js'

/** The documentation of the selected element. Announces `documentationChanged` (element, text). */
export class DocumentationEditorView extends EventEmitter {
  editorsHolder: EditorsHolderView

  #element: ExtensibleModel | null = null
  #section: HTMLElement
  #field: HTMLTextAreaElement

  htmlReady(): void {
    this.#section = buildFragment('editor-view', { id: 'documentationEditor', title: 'Documentation' })
    this.#field = make('textarea')
    this.#field.id = 'documentation'
    this.#field.ariaLabel = 'Documentation'
    this.#field.addEventListener('change', () => {
      // If the element is gone from the repository, the text is dropped and nothing is announced.
      const present = this.#element && app.repository.get(this.#element._id)
      if (present) this.emit('documentationChanged', present, this.#field.value)
      showTaken(this.#field)
    })
    tellTyped(this.#field, () => [
      { element: this.#element, field: 'documentation', text: this.#field.value },
    ])
    find(this.#section, '.editor-view-body').append(this.#field)
    this.editorsHolder.addEditorView(this.#section)
  }

  /** Only extensible model elements have a documentation. */
  show(element: Element | null): void {
    // This must precede the new #element: a change event handled later would give the old text to
    // the newly shown element.
    if (element?._id !== this.#element?._id) finishTyping(this.#section) // on the element shown until now
    const present = element && app.repository.get(element._id) // undo may have made a new object of it
    this.#element = present instanceof ExtensibleModel ? present : null
    this.#section.hidden = !this.#element
    showText(this.#field, this.#element?.documentation ?? '')
  }
}
