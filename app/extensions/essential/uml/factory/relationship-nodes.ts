// A class can stand for an association, and an object for a link: a node that is joined to the middle of the line.
import { EdgeView, Element, isA, Rect } from 'tessaly/core/core.js'
import {
  type CreationOptions,
  type Ends,
  invalidLink,
  joinsAny,
  type ModelAndViewFunction,
} from 'tessaly/notation/creation-options.js'
import { insertModel, insertView, joinViews } from 'tessaly/notation/creation-steps.js'
import { findFreePlace } from '../free-space.js'

/** What a new node needs about, once it has its name. */
const NEW_WIDTH = 120
const NEW_HEIGHT = 60

interface Kinds {
  name: string
  /** The classes of the three elements. */
  node: string
  edge: string
  link: string
  /** The link's fields for the other two. */
  nodeSide: string
  edgeSide: string
  /** What a new edge joins. */
  member: string
  /** What a node can be linked to when both are there already. */
  linkable: string[]
}

export const associationClassFn = nodeForEdge({
  name: 'AssociationClass',
  node: 'UMLClass',
  edge: 'UMLAssociation',
  link: 'UMLAssociationClassLink',
  nodeSide: 'classSide',
  edgeSide: 'associationSide',
  member: 'UMLClassifier',
  linkable: ['UMLAssociation', 'UMLNaryAssociationNode'],
})

export const linkObjectFn = nodeForEdge({
  name: 'LinkObject',
  node: 'UMLObject',
  edge: 'UMLLink',
  link: 'UMLLinkObjectLink',
  nodeSide: 'objectSide',
  edgeSide: 'linkSide',
  member: 'UMLInstance',
  linkable: ['UMLLink'],
})

function nodeForEdge(kinds: Kinds): ModelAndViewFunction {
  const { node, edge, member, linkable, name } = kinds
  const accepted = [member, [node, edge], [edge, node]] as Ends[]
  return (parent, diagram, options) => {
    if (!joinsAny(accepted, options)) throw invalidLink(name)
    const ends = [options.tailModel, options.headModel]
    const isNew =
      joinsAny([member as ClassName], options) && !ends.some(end => linkable.some(kind => isA(end, kind)))
    return isNew ? createAll(kinds, parent, diagram, options) : link(kinds, diagram, options)
  }
}

/** Draws the line between two elements, and below its middle the node that stands for it. */
function createAll(kinds: Kinds, parent: any, diagram: any, options: CreationOptions): null {
  const { tailModel, headModel, tailView, headView, x1 = 0, y1 = 0, x2 = 0, y2 = 0 } = options
  const node = new type[kinds.node]()
  const edge = new type[kinds.edge]()
  const link = new type[kinds.link]()
  Object.assign(node, { name: Element.getNewName(parent.ownedElements, kinds.name), _parent: parent })
  edge.end1.reference = tailModel
  edge.end2.reference = headModel
  Object.assign(link, { [kinds.nodeSide]: node, [kinds.edgeSide]: edge })
  for (const each of [edge, link]) each._parent = node
  node.ownedElements.push(edge, link)
  options.modelInitializer?.(link)

  const nodeView = new (node.getViewType())()
  Object.assign(nodeView, { model: node, _parent: diagram })
  const edgeView: any = joinViews(new (edge.getViewType())(), edge, diagram, tailView, headView)
  const [x, y] = [(x1 + x2) / 2, (y1 + y2) / 2 + 30]
  const place = findFreePlace(diagram, new Rect(x, y, x + NEW_WIDTH, y + NEW_HEIGHT), {
    lines: [edgeView.getCourse()],
  })
  nodeView.initialize(null, place.x1, place.y1, place.x1, place.y1)
  const linkView = joinViews(new (link.getViewType())(), link, diagram, nodeView, edgeView)
  options.viewInitializer?.(linkView)

  app.engine.edit('add element', builder => {
    insertModel(builder, node)
    for (const view of [nodeView, edgeView, linkView]) insertView(builder, view)
  })
  app.factory.triggerElementCreated(node, null)
  return null
}

/** Joins a node and a line that are there already. */
function link(kinds: Kinds, diagram: any, options: CreationOptions): any {
  const tail = { model: options.tailModel, view: options.tailView }
  const head = { model: options.headModel, view: options.headView }
  const isLinkable = ({ model }: typeof tail) => kinds.linkable.some(kind => isA(model, kind))
  const [node, line] = isLinkable(head) ? [tail, head] : [head, tail]
  if (!isA(node.model, kinds.node)) return null
  const link = Object.assign(new type[kinds.link](), {
    [kinds.nodeSide]: node.model,
    [kinds.edgeSide]: line.model,
  })
  const view = new (link.getViewType())()
  view.lineStyle = EdgeView.LS_OBLIQUE
  joinViews(view, link, diagram, node.view, line.view)
  app.engine.addModelAndView(diagram, link, view, node.model)
  return app.factory.triggerElementCreated(link, view)
}
