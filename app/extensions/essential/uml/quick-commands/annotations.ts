import { Element } from 'tessaly/core/core.js'
import type { CommandTable } from 'tessaly/notation/command-table.js'
import { insertModel, insertView, joinViews } from 'tessaly/notation/creation-steps.js'
import { addLink, addNode, neighboursOf } from 'tessaly/notation/neighbours.js'
import { currentDiagram } from 'tessaly/notation/picks.js'
import { UMLConstraint, UMLConstraintLinkView, UMLConstraintView, UMLGeneralEdgeView } from '../elements.js'

/** For everything that diagrams show, in all notations. */
export const annotations: CommandTable = {
  'uml:add-note': addNote,
  'uml:add-constraint': addConstraint,
}

/** What stands beside a line stands beside its name. */
const boxOf = (view: any) => (view instanceof UMLGeneralEdgeView ? view.nameLabel : view).getBoundingBox()

function addNote({ view }: any): void {
  const { x1, y1 } = app.quickedits.getRightPosition(boxOf(view), neighboursOf(view, 'UMLNoteLink'))
  addLink('NoteLink', view, addNode('Note', { x1, y1, x2: x1 + 100, y2: y1 + 50 }))
}

function addConstraint(options: any): void {
  const { view, model } = options
  const diagram = currentDiagram()!
  const { x1, y1 } = app.quickedits.getLeftPosition(boxOf(view), neighboursOf(view, 'UMLConstraintLink'))
  const constraint = new UMLConstraint()
  constraint.name = Element.getNewName(model.ownedElements, 'Constraint')
  constraint._parent = model
  const constraintView = new UMLConstraintView()
  constraintView.initialize(null, x1, y1, x1 + 50, y1 + 20)
  Object.assign(constraintView, { model: constraint, _parent: diagram })
  const link = joinViews(new UMLConstraintLinkView(), null, diagram, constraintView, view)
  app.engine.edit('add constraint', builder => {
    insertModel(builder, constraint)
    insertView(builder, constraintView)
    insertView(builder, link)
  })
}
