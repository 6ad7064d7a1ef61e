// Limits of time, for one moment or between two.
import { isA } from 'tessaly/core/core.js'
import { invalidParent, type ModelAndViewFunction } from 'tessaly/notation/creation-options.js'
import {
  addDrawn,
  completeModel,
  completeView,
  insertModel,
  insertView,
  joinViews,
  makeNamedModel,
  placeView,
} from 'tessaly/notation/creation-steps.js'

/** What is drawn along an axis of time is at least so long. */
export const leastLength = (editor: any): number => 3 * editor.canvas.gridFactor.width

/** Its text stands below what it constrains, and a line leads there. */
export const timeConstraintFn: ModelAndViewFunction = (_parent, diagram, options) => {
  const { tailView, x1 = 0, y1 = 0, x2 = 0, y2 = 0 } = options
  if (!isA(tailView, 'UMLSeqMessageView', 'UMLTimingMessageView', 'UMLTimeSegmentView')) {
    throw 'Time Constraint should be attached to Messages or Time Segments'
  }
  const kind = { modelType: 'UMLTimeConstraint', 'generate-name': 'Time Constraint' }
  // The constraint belongs to the message or segment it limits, not to the parent that was passed
  // in.
  const constraint = completeModel(makeNamedModel(tailView.model, 'ownedElements', kind), options)
  const view = Object.assign(new type.UMLTimeConstraintView(), { model: constraint, _parent: diagram })
  // A click at y 100 puts the text at 120.
  placeView(view, { x1, y1: y1 + 20, x2, y2: y2 + 20 })
  completeView(view, options)
  // The link comes last because it joins the finished view of the text, and it shares the
  // constraint as its model.
  const link = joinViews(new type.UMLTimeConstraintLinkView(), constraint, diagram, tailView, view)
  app.engine.edit('add element', builder => {
    insertModel(builder, constraint)
    insertView(builder, view)
    insertView(builder, link)
  })
  return app.factory.triggerElementCreated(constraint, view)
}

export const durationConstraintFn: ModelAndViewFunction = (interaction, diagram, options) => {
  if (!isA(interaction, 'UMLInteraction')) throw invalidParent('UMLDurationConstraint')
  const { editor, x2 = 0, y2 = 0 } = options
  const kind = { modelType: 'UMLDurationConstraint', 'generate-name': 'Duration Constraint' }
  const constraint = completeModel(makeNamedModel(interaction, 'ownedElements', kind), options)
  const view = Object.assign(new type.UMLDurationConstraintView(), { model: constraint, _parent: diagram })
  placeView(view, options)
  // A short drag is widened to three grid steps: with a grid 8 wide, a drag of 10 becomes 24 and
  // one of 50 stays 50.
  view.width = Math.max(view.width, leastLength(editor))
  // On timing diagrams, the frame under the end of the gesture becomes the container. On others
  // this is false, and the container isn't touched.
  const below = isA(diagram, 'UMLTimingDiagram') && diagram.getBottomViewAt(editor!.canvas, x2, y2)
  if (isA(below, 'UMLTimingFrameView')) view.containerView = below
  return addDrawn(constraint, completeView(view, options))
}
