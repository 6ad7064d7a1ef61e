/*
 * Draws timing diagrams, whose views are nested by container: a frame holds lifelines and ticks, a
 * lifeline holds states, and a state holds time segments. The creation functions check the view
 * where the gesture began and find the owner of a new model through that view, not through the
 * parent passed in, except for messages. Drops are accepted only on a frame.
 */
import { type Diagram, isA } from 'tessaly/core/core.js'
import type {
  CreationOptions,
  ModelAndViewFunction,
  ViewOfFunction,
} from 'tessaly/notation/creation-options.js'
import {
  addDrawn,
  completeModel,
  completeView,
  insertView,
  makeNamedModel,
  placeView,
} from 'tessaly/notation/creation-steps.js'
import { dropOn, showDropped } from 'tessaly/notation/drops.js'
import { leastLength } from './interval-constraints.js'
import { dropAsLifeline, makeArrow, makeMessage } from './participants.js'

export function beginWithTimingFrame(diagram: Diagram): void {
  const frame = new type.UMLTimingFrameView()
  // The frame has no element of its own; its model is the diagram.
  Object.assign(frame, { model: diagram, _parent: diagram })
  frame.initialize(null, 5, 5, 700, 600)
  // The frame goes straight into ownedViews without an edit, as part of setting up the diagram.
  diagram.ownedViews.push(frame)
}

/**
 * Creates and places a view but leaves completeView to the callers, because some of them still
 * adjust the width first.
 */
function viewIn(containerView: any, kind: string, model: any, diagram: any, options: CreationOptions): any {
  const view = Object.assign(new type[kind](), { model, _parent: diagram, containerView })
  placeView(view, options)
  return view
}

/** Drawn on a state, another one comes to the same lifeline. */
export const timingStateFn: ModelAndViewFunction = (_parent, diagram, options) => {
  const { tailView, x2: x = 0, y2: y = 0 } = options
  // The container of a state's view is its lifeline's view, so drawing on a state and drawing on a
  // lifeline lead to the same owner.
  const lifeline = isA(tailView, 'UMLTimingStateView') ? tailView.containerView : tailView
  if (!isA(lifeline, 'UMLTimingLifelineView')) throw 'State/Condition should be placed inside a Lifeline'
  const kind = { modelType: 'UMLConstraint', 'generate-name': 'State-Condition' }
  const state = completeModel(makeNamedModel(lifeline.model, 'ownedElements', kind), options)
  // Only the end point of the gesture counts; the extent of the drag is dropped.
  const place = { x1: x, y1: y, x2: x, y2: y }
  const view = viewIn(lifeline, 'UMLTimingStateView', state, diagram, place)
  return addDrawn(state, completeView(view, options))
}

export const timeSegmentFn: ModelAndViewFunction = (_parent, diagram, options) => {
  const { tailView: row, editor } = options
  if (!isA(row, 'UMLTimingStateView')) throw 'Time Segment should be placed inside on a State/Condition'
  // timingStateFn makes a state an owned element of its lifeline, so the parent of the row's model
  // is the lifeline, and the parent of that is the interaction.
  const lifeline = row.model!._parent!
  const kind = { modelType: 'UMLStateInvariant', 'generate-name': 'Time Segment' }
  const invariant = makeNamedModel(lifeline._parent, 'fragments', kind)
  completeModel(Object.assign(invariant, { covered: lifeline, invariant: row.model }), options)
  const view = viewIn(row, 'UMLTimeSegmentView', invariant, diagram, options)
  // Widens a segment that is too short. If leastLength gives 20, a width of 5 becomes 20 and one
  // of 90 stays.
  view.width = Math.max(view.width, leastLength(editor))
  return addDrawn(invariant, completeView(view, options), 'fragments')
}

export const timeTickFn: ModelAndViewFunction = (_parent, diagram, options) => {
  const { tailView: frame, editor } = options
  if (!isA(frame, 'UMLTimingFrameView')) throw 'Time Tick should be placed on a Frame'
  const view = viewIn(frame, 'UMLTimeTickView', null, diagram, options)
  // One is taken off in both cases: with a least length of 20, a width of 5 becomes 19 and one of
  // 90 becomes 89.
  view.width = Math.max(view.width, leastLength(editor)) - 1
  completeView(view, options)
  // A tick has no model, so just the view is inserted and the event carries null.
  app.engine.edit('add element', builder => insertView(builder, view))
  return app.factory.triggerElementCreated(null, view)
}

export const timingMessageFn: ModelAndViewFunction = (interaction, diagram, options) => {
  const ends = [options.tailView, options.headView]
  if (!ends.every(each => isA(each, 'UMLTimeSegmentView'))) throw 'Message should connect two time segments'
  // The arrow joins the segments, but the message joins the lifelines that their invariants cover.
  const [source, target] = ends.map(each => (each!.model as Made.UMLStateInvariant).covered)
  const message = makeMessage(interaction, source, target, options)
  return addDrawn(message, makeArrow('UMLTimingMessageView', message, diagram, options), 'messages')
}

export const dropOnTiming: ViewOfFunction = (model, diagram, options) => {
  const drop = dropOn(diagram, options)
  // The view at the drop point has to be the frame itself, since it becomes the container of a
  // dropped lifeline. Anything else shows an error and gives null, with nothing added.
  const frame = diagram.getBottomViewAt(drop.editor.canvas, drop.x, drop.y)
  if (!isA(frame, 'UMLTimingFrameView')) {
    app.toast.error('Elements should be dropped on a Timing Frame')
    return null
  }
  if (isA(model, 'UMLClassifier', 'UMLAttribute', 'UMLLifeline')) {
    // The frame replaces the container that the drop found, in line with lifelineFn, which also
    // puts timing lifelines into a frame.
    return dropAsLifeline(model, diagram, { ...drop, containerView: frame })
  }
  if (isA(model, 'Diagram')) return app.factory.defaultViewOnDiagramFn(model, diagram, options)
  return showDropped(model, drop)
}
