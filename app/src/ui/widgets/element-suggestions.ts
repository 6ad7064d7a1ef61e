/*
 * Sets up suggestWhileTyping with defaults for model elements; the caller's options are spread
 * last, so they replace any default of the same name.
 */
import type { Element } from '../../core/element.js'
import type { Model } from '../../core/model.js'
import { showElement } from './list.js'
import { type SearchOptions, suggestWhileTyping } from './suggestions.js'

/** Lists elements while the user types in a search field, each with its owner's name. */
export function suggestElements(
  field: HTMLInputElement,
  options: Pick<SearchOptions<Element>, 'find' | 'chosen'> & Partial<SearchOptions<Element>>,
): void {
  // Taken out of the options so that the default fill also draws the caller's text.
  const { text = (elem: Element) => elem.getNodeText() } = options
  suggestWhileTyping<Element>(field, {
    label: 'Elements found',
    text,
    name: elem => (elem as Model).name,
    fill(row, elem) {
      const owner = (elem._parent as Model | null)?.name
      showElement(row, elem.getNodeIcon(), text(elem), owner && `— ${owner}`)
    },
    ...options,
  })
}
