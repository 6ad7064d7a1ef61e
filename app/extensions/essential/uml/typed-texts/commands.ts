/*
 * Turns lines typed over elements into changes of the model. Each entry pairs a grammar with a
 * function that receives the element and the parsed line. Where the line maps directly onto fields
 * of the element, `fields` sets them together; operations, transitions and lifelines also touch
 * other elements, so they record their own edit.
 */
import type { CommandTable } from 'tessaly/notation/command-table.js'
import { grammar, textCommand } from 'tessaly/notation/typed-texts.js'
import { elementOrText, featureOf, identityOf, plain, typeOf } from './fields.js'
import { writeOperation } from './operation.js'
import { assign } from './steps.js'
import { writeTransition } from './transition.js'

/**
 * Paths are resolved against this module, so the grammars folder must stay beside the folder that
 * holds it.
 */
const fileOf = (name: string) => new URL(`../grammars/${name}.peggy`, import.meta.url)
/**
 * For 'name' this passes uml-name.peggy along with words.peggy, which all the notations share.
 */
const read = (notation: string) => grammar(fileOf(`uml-${notation}`), fileOf('words'))

/** Lines whose parts are fields of the element itself. */
const fields = (notation: string, fieldsOf: (element: any, line: any) => Record<string, unknown>) =>
  textCommand(read(notation), (element, line) => app.engine.setProperties(element, fieldsOf(element, line)))

/** What happens to the lines that people type over elements. */
export const notationCommands: CommandTable = {
  'uml:set-name-expression': fields('name', identityOf),
  'uml:set-attribute-expression': fields('attribute', (attribute, line) => {
    // `featureOf` may cut the present multiplicity off the name, so its name must come after the
    // one from `identityOf`. With multiplicity 3, no typed type and the parsed name 'x[3]', the
    // attribute is called 'x' and keeps its 3.
    const { name, ...value } = featureOf(attribute, attribute, line)
    return { ...identityOf(attribute, line), name, ...value }
  }),
  'uml:set-operation-expression': textCommand(read('operation'), writeOperation),
  'uml:set-template-parameter-expression': fields('templateparameter', (parameter, line) => ({
    ...identityOf(parameter, line),
    parameterType: elementOrText(parameter.parameterType, line.parameterType),
    defaultValue: elementOrText(parameter.defaultValue, line.defaultValue),
  })),
  'uml:set-object-expression': fields('object', (object, line) => ({
    ...identityOf(object, line),
    classifier: typeOf(object, object.classifier, line.type),
  })),
  'uml:set-slot-expression': fields('slot', (slot, line) => ({
    ...identityOf(slot, line),
    type: typeOf(slot, slot.type, line.type),
    value: plain(line.value),
  })),
  'uml:set-lifeline-expression': textCommand(read('lifeline'), (lifeline, line) => {
    // The typed type belongs to the represented element, not to the lifeline. When nothing is
    // represented, the type is ignored and only the lifeline changes.
    const { represent } = lifeline
    app.engine.edit('set lifeline expression', builder => {
      assign(builder, lifeline, { ...identityOf(lifeline, line), selector: plain(line.selector) })
      if (represent) assign(builder, represent, { type: typeOf(lifeline, represent.type, line.type) })
    })
  }),
  'uml:set-message-expression': fields('message', (message, line) => ({
    ...identityOf(message, line),
    assignmentTarget: plain(line.assignmentTarget),
    arguments: plain(line.arguments),
  })),
  'uml:set-transition-expression': textCommand(read('transition'), writeTransition),
}
