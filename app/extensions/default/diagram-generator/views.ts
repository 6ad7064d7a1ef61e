/*
 * Builds the views for a generated diagram without inserting them; the caller does that in the
 * order of the returned list. Nodes are made first and kept in a map by element, which the lines
 * then use to find their ends, so a line is drawn only between elements that got a node.
 */
import { type Diagram, type Element, isA, type View } from 'tessaly/core/core.js'
import { endsOf } from 'tessaly/core/model.js'
import { joinViews } from 'tessaly/notation/creation-steps.js'
import type { Kind } from './kinds.js'

/** The views of a new diagram: first the elements, then the lines between them. */
export function drawContents(kind: Kind, base: Element, diagram: Diagram): View[] {
  const nodes = new Map<Element | null, View>()
  for (const element of kind.contents(base) as any[]) {
    const ViewClass = element.getViewType?.()
    if (ViewClass) nodes.set(element, makeNode(new ViewClass(), element, diagram, kind.expanded))
  }
  const edges = kind.relationships.length > 0 ? relationships(kind, nodes, diagram) : owners(nodes, diagram)
  return [...nodes.values(), ...edges]
}

function makeNode(view: any, model: Element, diagram: Diagram, expanded = false): View {
  Object.assign(view, { model, _parent: diagram })
  // All nodes start in the same small box; their places come from the layout that follows.
  view.initialize(null, 10, 10, 10, 10)
  if (isA(view, 'UMLInterfaceView')) view.stereotypeDisplay = 'icon'
  for (const field of ['suppressAttributes', 'suppressOperations', 'suppressLiterals']) {
    if (!expanded && field in view) view[field] = true
  }
  return view
}

/** Each relationship once, if both its ends are shown. */
function relationships(kind: Kind, nodes: Map<Element | null, View>, diagram: Diagram): View[] {
  const edges = new Map<Element, View>()
  for (const element of nodes.keys() as Iterable<any>) {
    const found = app.repository.getRelationshipsOf(element)
    for (const relationship of kind.relationships.flatMap(name => found.filter(each => isA(each, name)))) {
      const ViewClass = relationship.getViewType()
      const [tail, head] = endsOf(relationship)!.map(end => nodes.get(end))
      // A relationship can turn up again from its other end or under a second class name, and is
      // then skipped.
      if (!ViewClass || !tail || !head || edges.has(relationship)) continue
      edges.set(relationship, joinViews(new ViewClass(), relationship, diagram, tail, head))
    }
  }
  return [...edges.values()]
}

/**
 * The line runs from an element to its owner. With A in the chosen package and B in A, only the
 * line from B to A is made, because the package itself has no node.
 */
function owners(nodes: Map<Element | null, View>, diagram: Diagram): View[] {
  return [...nodes].flatMap(([element, view]) => {
    const owner = nodes.get(element!._parent)
    return owner ? joinViews(new type.UMLContainmentView(), null, diagram, view, owner) : []
  })
}
