/*
 * Shows existing elements that are dropped on a diagram. The exported function gets the place and
 * the container from dropOn and then chooses by class: ports and attributes must land on a fitting
 * owner, a class may bring the line to its association, and a connector is shown with its ends.
 * Anything else goes to showWithEnds.
 */
import { endsOf } from 'tessaly/core/model.js'
import type { ViewOfFunction } from 'tessaly/notation/creation-options.js'
import {
  type Drop,
  type DropEnd,
  dropOn,
  joinDropped,
  pointToPresent,
  refuse,
  showDropped,
  showRelationship,
  showWithEnds,
} from 'tessaly/notation/drops.js'
import {
  UMLAssociationClassLink,
  UMLAttribute,
  UMLClass,
  UMLClassifierView,
  UMLConnector,
  UMLPartView,
  UMLPort,
  UMLPortView,
  UMLSubsystemView,
} from '../elements.js'

/** Shows what was dropped on a diagram of structure. Other notations use it, too. */
export const viewForGeneralDiagramFn: ViewOfFunction = (model, diagram, options) => {
  const drop = dropOn(diagram, options)
  if (model instanceof UMLPort) return showPort(model, drop)
  if (model instanceof UMLAttribute) return showPart(model, drop)
  if (model instanceof UMLClass) return showClass(model, drop)
  if (model instanceof UMLConnector) return showConnector(model, drop)
  return showWithEnds(model, diagram, options)
}

function showPort(port: UMLPort, drop: Drop): any {
  const { containerView: home } = drop
  const isOwner =
    (home instanceof UMLClassifierView || home instanceof UMLSubsystemView) && home.model === port._parent
  // A part can show the ports of its type: on a part whose type is Engine, a port owned by Engine
  // is accepted.
  const isPart = home instanceof UMLPartView && (home.model as any)?.type === port._parent
  if (isOwner || isPart) return showDropped(port, drop, home)
  return refuse("Port should be dropped on it's parent Classifier or Part")
}

function showPart(part: UMLAttribute, drop: Drop): any {
  const { containerView: home } = drop
  if (home instanceof UMLClassifierView && home.model === part._parent) return showDropped(part, drop, home)
  return refuse("Part (Attribute) should be dropped on it's parent Classifier")
}

/** The node that stands for an association is joined to it. */
function showClass(model: any, drop: Drop): any {
  const { diagram } = drop
  const link = model.ownedElements.findLast((each: unknown) => each instanceof UMLAssociationClassLink)
  // A class without such a link, or with one whose class side is another element, is shown as a
  // plain class.
  if (link?.classSide !== model) return showDropped(model, drop)
  const association = diagram.getViewOf(link.associationSide)
  const present = diagram.getViewOf(link)
  if (present)
    return pointToPresent('AssociationClass', [present, diagram.getViewOf(model), association], drop)
  // A view already on the diagram is used again. Without a view of the association the class is
  // still shown, but no line is drawn and the answer is null.
  const view = diagram.getViewOf(model) ?? showDropped(model, drop)
  return association ? joinDropped(link, view, association, drop) : null
}

function showConnector(connector: UMLConnector, drop: Drop): any {
  // An end that is missing stays empty here and isn't looked up.
  const ends = endsOf(connector)!.map(end => end && featureAt(end, drop))
  return showRelationship(connector, ends, drop, { kind: 'Connector' })
}

/** Ports and parts stand in the view of their owner. */
const featureAt = (feature: any, { diagram }: Drop): DropEnd => ({
  // A port's view is preferred to a part's. To show a feature, its owner is shown first if the
  // diagram lacks it.
  view: () => diagram.getViewOf(feature, UMLPortView) ?? diagram.getViewOf(feature, UMLPartView),
  show: drop =>
    showDropped(feature, drop, diagram.getViewOf(feature._parent) ?? showDropped(feature._parent, drop)),
})
