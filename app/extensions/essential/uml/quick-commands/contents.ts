/*
 * Commands that change an element in place, without adding a view: two write the value they are
 * given into a constraint or a note, the others create a child in a list of the model. The note's
 * text is set on the view itself, the constraint's on its model.
 */
import type { CommandTable } from 'tessaly/notation/command-table.js'

/** What quick edits write into an element, or add to it without drawing it. */
export const contents: CommandTable = {
  'uml:set-constraint-specification': ({ model, value }) =>
    app.engine.setProperties(model, { specification: value }),
  'uml:set-note-text': ({ view, value }) => app.engine.setProperty(view, 'text', value),
  'uml:add-template-parameter-substitution': adding(
    'UMLTemplateParameterSubstitution',
    'parameterSubstitutions',
  ),
  'uml:add-operand': adding('UMLInteractionOperand', 'operands'),
  'uml:add-region': adding('UMLRegion', 'regions'),
  'uml:add-trigger': adding('UMLEvent', 'triggers'),
}

/**
 * Fixes the kind and the list when the table is built; the parent is read from the view each time
 * the command runs.
 */
function adding(id: string, field: string) {
  return ({ view }: any) => app.factory.createModel({ id, parent: view.model, field })
}
