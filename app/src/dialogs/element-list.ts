/*
 * Builds the list widget for model elements, passing the caller's selected and activated handlers
 * on to it, and leaves filling it to the caller.
 */
import type { Model } from '../core/model.js'
import { addScrollerShadow } from '../ui/view-utils.js'
import { List, type ListOptions, showElement } from '../ui/widgets/list.js'

/** A list of model elements, each with its icon, text and path. */
export function makeElementList(
  holder: HTMLElement,
  listeners: Pick<ListOptions<Model>, 'selected' | 'activated'> = {},
): List<Model> {
  // The listeners are spread in last; without them the list has neither handler.
  const list = new List<Model>(holder, {
    label: 'Elements',
    text: elem => elem.getNodeText(),
    fill: (row, elem) => showElement(row, elem.getNodeIcon(), elem.getNodeText(), `(${elem.getPathname()})`),
    ...listeners,
  })
  addScrollerShadow(holder, null, true)
  return list
}
