import type { Diagram, View } from 'tessaly/core/core.js'
import { endsOf } from 'tessaly/core/model.js'
import type { CreationOptions, ViewOfFunction } from 'tessaly/notation/creation-options.js'
import { addEdge } from 'tessaly/notation/creation-steps.js'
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
  options.editor ??= app.diagrams.getEditor()
  const drop: Drop = { x: 0, y: 0, ...options, diagram }
  if (model instanceof UMLPort) return showPort(model, drop)
  if (model instanceof UMLAttribute) return showPart(model, drop)
  if (model instanceof UMLClass) return showClass(model, drop)
  const ends = endsOf(model)
  if (ends) return showRelationship(model, ...ends, drop)
  return app.factory.defaultViewOnDiagramFn(model, diagram, options)
}

type Drop = CreationOptions & { diagram: Diagram; x: number; y: number }

const show = (model: any, { editor, x, y }: Drop, container?: View | null): any =>
  app.factory.createViewAndRelationships(editor, x, y, model, container)

function refuse(message: string): null {
  app.dialogs.showAlertDialog(message)
  return null
}

function showPort(port: UMLPort, drop: Drop): any {
  const { containerView: home } = drop
  const isOwner =
    (home instanceof UMLClassifierView || home instanceof UMLSubsystemView) && home.model === port._parent
  const isPart = home instanceof UMLPartView && (home.model as any)?.type === port._parent
  if (isOwner || isPart) return show(port, drop, home)
  return refuse("Port should be dropped on it's parent Classifier or Part")
}

function showPart(part: UMLAttribute, drop: Drop): any {
  const { containerView: home } = drop
  if (home instanceof UMLClassifierView && home.model === part._parent) return show(part, drop, home)
  return refuse("Part (Attribute) should be dropped on it's parent Classifier")
}

/** The node that stands for an association is joined to it. */
function showClass(model: any, drop: Drop): any {
  const { diagram } = drop
  const link = model.ownedElements.findLast((each: unknown) => each instanceof UMLAssociationClassLink)
  if (link?.classSide !== model) return show(model, drop)
  const association = diagram.getViewOf(link.associationSide)
  const present = diagram.getViewOf(link)
  if (present) return pointTo('AssociationClass', [present, diagram.getViewOf(model), association], drop)
  const view = diagram.getViewOf(model) ?? show(model, drop)
  return association ? join(link, view, association, drop) : null
}

/** An end of a dropped relationship: its view, if the diagram has one, and how to show it. */
interface End {
  view(): View | null
  show(drop: Drop): void
}

const endAt = (element: any, { diagram }: Drop): End => ({
  view: () => diagram.getViewOf(element),
  show: drop => show(element, drop),
})

/** Ports and parts stand in the view of their owner. */
const featureAt = (feature: any, { diagram }: Drop): End => ({
  view: () => diagram.getViewOf(feature, UMLPortView) ?? diagram.getViewOf(feature, UMLPartView),
  show: drop => show(feature, drop, diagram.getViewOf(feature._parent) ?? show(feature._parent, drop)),
})

/** The ends that are missing come first; the relationship comes with the last of them. */
function showRelationship(relationship: any, from: any, to: any, drop: Drop): any {
  if (!from || !to) return null
  const isConnector = relationship instanceof UMLConnector
  const [tail, head] = [from, to].map(end => (isConnector ? featureAt(end, drop) : endAt(end, drop)))
  const [tailView, headView] = [tail.view(), head.view()]
  const present = drop.diagram.getViewOf(relationship)
  if (present) return pointTo(isConnector ? 'Connector' : 'Relationship', [present, tailView, headView], drop)
  if (tailView && headView) return join(relationship, tailView, headView, drop)
  if (!headView) head.show(drop)
  if (!tail.view()) tail.show({ ...drop, y: drop.y + 100 })
  return null
}

function join(relationship: any, tailView: View, headView: View, drop: Drop): any {
  const viewClass = relationship.getViewType()
  if (!viewClass) return null
  const added = addEdge(new viewClass(), relationship, { ...drop, tailView, headView })
  drop.editor.selectView(added)
  return added
}

/** Shows the user where the diagram has the relationship already. */
function pointTo(name: string, [present, ...ends]: (View | null)[], { editor }: Drop): null {
  editor.selectView(present)
  for (const end of ends) if (end) editor.selectAdditionalView(end)
  return refuse(`${name} View is already existed in this Diagram.`)
}
