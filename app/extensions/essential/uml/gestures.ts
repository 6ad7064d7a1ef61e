/** What the diagram editor announces but leaves to others: for the diagrams of every notation, not only of UML. */
import type { Diagram, EdgeView, Element, Points, View } from 'tessaly/core/core.js'
import {
  UMLCommMessageView,
  UMLCommunicationDiagram,
  UMLConnectorView,
  UMLSeqLifelineView,
  UMLSeqMessageView,
  UMLStatechartDiagram,
} from './elements.js'

/** Moves views into another one, or with null onto the diagram's ground, and their elements with them. */
export function changeContainer(views: View[], dx: number, dy: number, containerView: View | null): void {
  const editor = app.diagrams.getEditor()
  const owner = containerView ? containerView.model : ownerOnGround(editor.diagram!)
  if (owner === undefined) return
  app.engine.moveViewsChangingContainer(editor, views, dx, dy, containerView, owner)
}

/** The element that owns what lies on the diagram itself; none for a state machine without a region. */
function ownerOnGround(diagram: Diagram): Element | undefined {
  const owner = diagram._parent as any
  return diagram instanceof UMLStatechartDiagram ? owner.regions?.[0] : owner
}

/** Lets an edge end at another view, if it may. */
export function reconnect(edge: EdgeView, points: Points, end: View, isTail: boolean): void {
  const refusal = refusalOf(edge, end, isTail)
  if (refusal) {
    app.toast.error(refusal)
    return
  }
  const editor = app.diagrams.getEditor()
  const connect = (view: View, model: Element | null) =>
    app.engine.reconnectEdge(editor, edge, points, view, model, isTail)
  if (edge instanceof UMLSeqMessageView && end instanceof UMLSeqLifelineView) {
    connect(end.linePart, end.linePart.model)
  } else if (edge instanceof UMLConnectorView && editor.diagram instanceof UMLCommunicationDiagram) {
    connect(end, (end.model as any).represent ?? null) // a connector joins the roles that the lifelines stand for
    redirectMessages(edge, isTail)
  } else {
    connect(end, end.model)
  }
}

function refusalOf(edge: EdgeView, end: View, isTail: boolean): string | null {
  if (edge.canConnectTo(end, isTail) && (end.model || !edge.model)) return null
  if (!edge.model || !end.model) return 'Invalid Connection'
  return `${edge.model.getDisplayClassName()} cannot be connected to ${end.model.getDisplayClassName()}`
}

/** Messages between the lifelines of a connector follow the end that was moved. */
function redirectMessages(connector: EdgeView, isTail: boolean): void {
  const [moved, stayed] = isTail ? [connector.tail, connector.head] : [connector.head, connector.tail]
  const carried = app.repository.getRefsTo(
    connector,
    each => each instanceof UMLCommMessageView && each.hostEdge === connector,
  )
  for (const { model: message } of carried) {
    if (message.source === stayed!.model) app.engine.setProperty(message, 'target', moved!.model)
    else if (message.target === stayed!.model) app.engine.setProperty(message, 'source', moved!.model)
  }
}
