import type { Element } from '../../core/element.js'
import { NodeView } from '../../core/views/node-view.js'
import type { View } from '../../core/views/view.js'

/** The views that a command adds, without their parts: boxes first, then the lines to them. */
export function viewsAddedBy(command: () => void): View[] {
  const added = new Set<Element | null>()
  const stop = app.repository.on('created', (elements: Element[]) => {
    for (const each of elements) added.add(each)
  })
  command()
  stop()
  return [...added]
    .filter(each => each instanceof type.View)
    .filter(({ _parent }) => !added.has(_parent))
    .sort((a, b) => Number(b instanceof NodeView) - Number(a instanceof NodeView))
}
