/*
 * Tells the program what the entity notation can create, edit and show in menus. init registers
 * the creations, then the commands, among them one that reads a column from a line of text, and
 * last the menu rules. The functions below it supply the neighbours for new related entities and
 * write an edited column back.
 */
import { toggle } from 'tessaly/commands/format.js'
import { isA } from 'tessaly/core/core.js'
import {
  grammar,
  isAny,
  type Neighbour,
  neighbourCommands,
  newFromTemplate,
  registerCommandTable,
  registerCreations,
  registerMenuStates,
  textCommand,
} from 'tessaly/notation/notation.js'
import type { ERDColumn } from './model.js'

export function init(): void {
  registerCreations({
    diagrams: {
      ERDDiagram: [
        { for: 'ERDDataModel' },
        { for: 'Element', inside: ['ERDDataModel'], names: { ERDDataModel: 'Data Model' } },
      ],
    },
    models: ['ERDDataModel', 'ERDEntity', 'ERDColumn'],
    nodes: ['ERDEntity'],
    links: { ERDRelationship: ['ERDEntity'] },
  })
  // The text command pairs a grammar, which parses the line, with writeColumn, which stores the
  // result; a new part of the line needs a change in both.
  registerCommandTable({
    'erd:new-from-template': newFromTemplate(new URL('.', import.meta.url)),
    'erd:set-column-expression': textCommand(
      grammar(new URL('grammars/erd-column.peggy', import.meta.url)),
      writeColumn,
    ),
    'erd:suppress-columns': ['ERD: Suppress Columns', () => toggle('suppressColumns')],
    ...neighbourCommands({
      'erd:add-one-to-one': related('1', '1'),
      'erd:add-one-to-many': related('1', '0..*'),
      'erd:add-many-to-many': related('0..*', '0..*'),
    }),
  })
  // The checked rule names suppressColumns, the same property that the command toggles.
  registerMenuStates({
    visible: [
      [
        element => element === null || isA(element, 'Project', 'UMLPackage', 'UMLSubsystem', 'ERDDataModel'),
        ['erd.diagram'],
      ],
      [isAny('Project', 'UMLPackage', 'UMLSubsystem'), ['erd.model']],
      [isAny('ERDDataModel'), ['erd.entity']],
      [isAny('ERDEntity'), ['erd.column']],
    ],
    checked: { 'erd.suppress-columns': { suppressColumns: true } },
  })
}

/**
 * The first cardinality goes to end1 and the second to end2: related('1', '0..*') gives one at the
 * tail and many at the head.
 */
const related = (cardinality: string, other: string): Neighbour => ({
  node: 'ERDEntity',
  side: 'right',
  edge: 'ERDRelationship',
  edgeOptions: { 'model-init': { end1: { cardinality }, end2: { cardinality: other } } },
})

/** A length without a type isn't shown in the line, so the line can't take it away. */
function writeColumn(column: ERDColumn, line: { name: string; type?: string; length?: string }): void {
  // Parts that the line lacks get these defaults. Editing a VARCHAR(20) column to type CHAR
  // without a length clears the length, as it was visible before. A column that had no type keeps
  // its length of 20.
  const { name, type = '', length = column.type ? '' : column.length } = line
  app.engine.setProperties(column, { name, type, length })
}
