/*
 * Attaches notes and constraints to whatever view is selected. Both commands ask quick edits for a
 * position beside the view, one to the right and the other to the left, move it to a free place,
 * and then draw the node with its link. The note goes through the general helpers, whereas the
 * constraint and its views are built by hand and enter the project in a single edit.
 */
import { Element, Rect } from 'tessaly/core/core.js'
import type { CommandTable } from 'tessaly/notation/command-table.js'
import { insertModel, insertView, joinViews } from 'tessaly/notation/creation-steps.js'
import { addLink, addNode, neighboursOf } from 'tessaly/notation/neighbours.js'
import { currentDiagram, selectOnDiagram } from 'tessaly/notation/picks.js'
import {
  UMLConstraint,
  UMLConstraintLinkView,
  UMLConstraintView,
  UMLGeneralEdgeView,
  UMLNoteLinkView,
} from '../elements.js'
import { findFreePlace } from '../free-space.js'

/** For everything that diagrams show, in all notations. */
export const annotations: CommandTable = {
  'uml:add-note': addNote,
  'uml:add-constraint': addConstraint,
}

/** What stands beside a line stands beside its name. */
const boxOf = (view: any) => (view instanceof UMLGeneralEdgeView ? view.nameLabel : view).getBoundingBox()

/**
 * Turns a corner and a size into the wanted box: a note asked for at 300, 80 starts as 300 to 400
 * by 80 to 130. The search begins there.
 */
const freePlace = (view: any, { x1, y1 }: { x1: number; y1: number }, width: number, height: number) =>
  findFreePlace(currentDiagram()!, new Rect(x1, y1, x1 + width, y1 + height), {
    beside: boxOf(view),
    // Links of notes and constraints do not count as obstacles, or the lines already drawn would
    // push further annotations away.
    counts: view => !(view instanceof UMLNoteLinkView || view instanceof UMLConstraintLinkView),
  })

function addNote({ view }: any): void {
  const place = app.quickedits.getRightPosition(boxOf(view), neighboursOf(view, 'UMLNoteLink'))
  const note = addNode('Note', { ...freePlace(view, place, 100, 50) })
  addLink('NoteLink', view, note)
  selectOnDiagram([note])
}

/**
 * Nothing reaches the project until the edit at the end; up to there the model, its view and the
 * link are only prepared, with their parents set by hand.
 */
function addConstraint(options: any): void {
  const { view, model } = options
  const diagram = currentDiagram()!
  const place = app.quickedits.getLeftPosition(boxOf(view), neighboursOf(view, 'UMLConstraintLink'))
  const { x1, y1, x2, y2 } = freePlace(view, place, 70, 60)
  const constraint = new UMLConstraint()
  // The name is chosen against the elements that the model owns already, so this has to come
  // before the constraint is inserted.
  constraint.name = Element.getNewName(model.ownedElements, 'Constraint')
  constraint._parent = model
  const constraintView = new UMLConstraintView()
  constraintView.initialize(null, x1, y1, x2, y2)
  Object.assign(constraintView, { model: constraint, _parent: diagram })
  const link = joinViews(new UMLConstraintLinkView(), null, diagram, constraintView, view)
  // One edit makes one step of undo. The model goes in before the view that shows it, and the link
  // last, since it joins that view.
  app.engine.edit('add constraint', builder => {
    insertModel(builder, constraint)
    insertView(builder, constraintView)
    insertView(builder, link)
  })
}
