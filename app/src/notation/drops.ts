// What diagrams do with elements that are dropped on them.
import type { Diagram } from '../core/diagram.js'
import { endsOf } from '../core/model.js'
import type { View } from '../core/views/view.js'
import type { CreationOptions, DrawingEditor, ViewOfFunction } from './creation-options.js'
import { addEdge } from './creation-steps.js'

export type Drop = CreationOptions & {
  diagram: Diagram
  editor: Required<DrawingEditor>
  x: number
  y: number
}

/** An end of a dropped relationship: its view, if the diagram has one, and how to show it. */
export interface DropEnd {
  view(): View | null
  show(drop: Drop): any
}

export const dropOn = (diagram: Diagram, options: CreationOptions): Drop => {
  const editor = (options.editor ??= app.diagrams.getEditor()) as Drop['editor']
  return { x: 0, y: 0, ...options, editor, diagram }
}

/** Shows the element with its relationships to those that the diagram shows already. */
export const showDropped = (model: any, { editor, x, y }: Drop, container?: View | null): any =>
  app.factory.createViewAndRelationships(editor, x, y, model, container)

export const endAt = (element: any, { diagram }: Drop): DropEnd => ({
  view: () => diagram.getViewOf(element),
  show: drop => showDropped(element, drop),
})

/** The general rule: of a relationship, both ends come along if they are missing. Most diagrams of structure take it. */
export const showWithEnds: ViewOfFunction = (model, diagram, options) => {
  const ends = endsOf(model)
  if (!ends) return app.factory.defaultViewOnDiagramFn(model, diagram, options)
  const drop = dropOn(diagram, options)
  return showRelationship(model, ends.map(end => end && endAt(end, drop)) as DropEnd[], drop)
}

/** Missing ends come first, with `isPatient` one each time; the relationship comes with the last of them. */
export function showRelationship(
  relationship: any,
  [tail, head]: (DropEnd | null)[],
  drop: Drop,
  { kind = 'Relationship', isPatient = false } = {},
): any {
  const present = drop.diagram.getViewOf(relationship)
  if (present) return pointToPresent(kind, [present, tail?.view(), head?.view()], drop)
  if (!tail || !head) return null
  const [tailView, headView] = [tail.view(), head.view()]
  if (tailView && headView) return joinDropped(relationship, tailView, headView, drop)
  const shown = headView ? null : head.show(drop)
  if (tail.view() || (shown && isPatient)) return shown
  return tail.show({ ...drop, y: drop.y + 100 })
}

export function joinDropped(relationship: any, tailView: View, headView: View, drop: Drop): any {
  const viewClass = relationship.getViewType()
  if (!viewClass) return null
  const added = addEdge(new viewClass(), relationship, { ...drop, tailView, headView })
  drop.editor.selectView(added)
  return added
}

/** Shows the user where the diagram has the relationship already. */
export function pointToPresent(
  kind: string,
  [present, ...ends]: (View | null | undefined)[],
  { editor }: Drop,
): null {
  if (present) editor.selectView(present)
  for (const end of ends) if (end) editor.selectAdditionalView(end)
  return refuse(`${kind} View is already existed in this Diagram.`)
}

export function refuse(message: string): null {
  app.dialogs.showAlertDialog(message)
  return null
}
