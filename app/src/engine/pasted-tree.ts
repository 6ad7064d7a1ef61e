import type { Element } from '../core/element.js'
import { type ElementTree, renewIdentifiers } from '../core/files/element-tree.js'
import { endsOf } from '../core/model.js'
import { connect, elementFieldsOf, isPlaceholder } from '../core/project/reference-index.js'
import { View } from '../core/views/view.js'

/**
 * Gives a copied tree new identifiers, and leads its references to its own elements, else to those that `find` knows.
 * Relationships without their other end, views without their model and edges without an end are left out.
 */
export function prepareForPasting(
  tree: ElementTree,
  find: (identifier: string) => Element | undefined,
): void {
  for (const element of tree.elements.values()) if (element instanceof View) leaveContainers(element, tree)
  leaveOutBroken(tree, find)
  renewIdentifiers(tree)
  for (const element of tree.elements.values()) {
    connect(element, identifier => tree.elements.get(identifier) ?? find(identifier))
  }
}

/** Views that were not copied neither contain the copies nor lie in them. */
function leaveContainers(view: any, { elements }: ElementTree): void {
  if (!elements.has(view.containerView?.$ref)) view.containerView = null
  view.containedViews = view.containedViews.filter(({ $ref }: { $ref: string }) => elements.has($ref))
}

function leaveOutBroken(tree: ElementTree, find: (identifier: string) => Element | undefined): void {
  const { elements } = tree
  const copied = new Set(elements.keys())
  const isMissing = (value: any) =>
    isPlaceholder(value) && !(copied.has(value.$ref) ? elements.has(value.$ref) : find(value.$ref))
  const gone = new Set<Element>()
  let before = -1
  while (before < gone.size) {
    before = gone.size
    for (const element of elements.values()) {
      if (!needsOf(element).some(isMissing)) continue
      element.traverse((each: Element) => {
        gone.add(each)
        elements.delete(each._id)
      })
    }
  }
  if (gone.size === 0) return
  if (gone.has(tree.root!)) tree.root = undefined
  for (const element of elements.values() as Iterable<any>) {
    for (const list of elementFieldsOf(element).lists) {
      element[list] = element[list].filter((each: Element) => !gone.has(each))
    }
  }
}

/** What an element can't do without, where it refers to it at all. */
function needsOf(element: any): unknown[] {
  if (!(element instanceof View)) return endsOf(element) ?? []
  const { model, tail, head, hostNode, hostEdge } = element as any
  return [model, tail, head, hostNode, hostEdge]
}
