/*
 * Adds ports, parts, interfaces and connected parts to a structured class. The side on which a
 * port sits decides the direction: interfaces go outward from it, and connected parts go the
 * opposite way, into the container. Providing an interface may also create a type for the port,
 * while new parts line up in a row inside their class.
 */
import type { CommandTable } from 'tessaly/notation/command-table.js'
import {
  addInside,
  addLink,
  addNeighbour,
  addNode,
  isOutgoing,
  neighboursOf,
} from 'tessaly/notation/neighbours.js'
import { placeBeside } from 'tessaly/notation/places.js'
import type { Side } from 'tessaly/notation/sites.js'
import { UMLClassifier, UMLPartView, UMLPort } from '../elements.js'

/** Ports and parts, and the interfaces that they share with others. */
export const compositeStructure: CommandTable = {
  'uml:add-provided-interface': ({ view }) => addInterface(view, 'UMLInterfaceRealization'),
  'uml:add-required-interface': ({ view }) => addInterface(view, 'UMLDependency'),
  'uml:add-connected-part': addConnectedPart,
  'uml:add-port': ({ view }) => addInside(view, 'UMLPort'),
  'uml:add-part': addPart,
}

/**
 * Turns the outward side of a port into its inward one: for a port on the right border the
 * connected part goes to the left.
 */
const opposite = { above: 'below', below: 'above', left: 'right', right: 'left' } as const

/** Where a port on the border of its container looks; above for what lies within, or in none. */
function outwardSide(view: any): Side {
  const { containerView: container } = view
  if (!container) return 'above'
  // The order settles corners: a port that sticks out at the right and at the bottom counts as
  // right.
  if (view.getRight() > container.getRight()) return 'right'
  if (view.left < container.left) return 'left'
  return view.getBottom() > container.getBottom() ? 'below' : 'above'
}

/**
 * The place is worked out from the neighbours present before the new interface is added, so the
 * newcomer is not counted among them.
 */
function addInterface(view: any, edge: string): any {
  const place = placeBeside(view, outwardSide(view), neighboursOf(view, edge, isOutgoing), {
    node: 'UMLInterface',
  })
  const added = addNode('UMLInterface', { ...place })
  // Only a port that provides an interface needs a type; a required interface, or a view of
  // something else, leaves the model as it is.
  if (edge === 'UMLInterfaceRealization' && view.model instanceof UMLPort) ensureType(view)
  return addLink(edge, view, added)
}

/** What a port provides, its type realizes. */
function ensureType({ model: port, containerView }: any): void {
  // A type that is a mere text or missing is replaced by a new class; a classifier stays.
  if (port.type instanceof UMLClassifier) return
  // The class is created beside the one that the port's container shows, not inside it.
  const created = app.factory.createModel({
    id: 'UMLClass',
    parent: containerView.model._parent,
    field: 'ownedElements',
    // A port named `p` gets the type `pType`.
    modelInitializer: created => (created.name = `${port.name}Type`),
  })
  app.engine.setProperty(port, 'type', created)
}

/** The new part lies in the same container, inward from the port. */
function addConnectedPart({ view }: any): any {
  const { containerView, model } = view
  return addNeighbour(view, {
    node: 'UMLPart',
    size: { width: 50, height: 25 },
    side: opposite[outwardSide(view)],
    edge: 'UMLConnector',
    // Every connector of the port counts when the next part is placed, whichever way it runs.
    alike: () => true,
    nodeOptions: { containerView, parent: model._parent },
    edgeOptions: { parent: model },
  })
}

function addPart({ view }: any): any {
  const parts = view.containedViews.filter((each: any) => each instanceof UMLPartView)
  // The first part starts 10 from the left and at least 30 down. With left 100, top 50 and a
  // minimum height of 35, it lands at 110, 95; with a minimum height of 15, at 110, 80.
  if (parts.length === 0) return addPartAt(view, view.left + 10, view.top + Math.max(30, view.minHeight + 10))
  // Looks for the part reaching furthest right, not the one added last. The reduce has no start
  // value and relies on the return above for an empty list.
  const last = parts.reduce((last: any, each: any) => (each.getRight() > last.getRight() ? each : last))
  return addPartAt(view, last.getRight() + 10, last.top)
}

/**
 * Both corners coincide, so only the position is given and not a size.
 */
const addPartAt = (view: any, x: number, y: number) =>
  addInside(view, 'UMLPart', { x1: x, y1: y, x2: x, y2: y })
