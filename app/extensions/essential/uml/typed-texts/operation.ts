/*
 * Writes a parsed operation line back to the operation, its parameters and its result within one
 * edit. Typed parameters are matched to present ones by index, then the result is handled, and
 * what is left over is deleted last.
 */
import type { OperationBuilder } from 'tessaly/core/project/operation-builder.js'
import { insertModel } from 'tessaly/notation/creation-steps.js'
import { type UMLOperation, UMLParameter } from '../elements.js'
import { type Feature, featureOf, type Identity, identityOf, plain, typeOf } from './fields.js'
import { assign, drop } from './steps.js'

/**
 * A null stands for a part that wasn't typed.
 */
interface Line extends Identity {
  parameters: (Feature & { direction: string | null })[] | null
  returnType: string | null
  returnMultiplicity: string | null
}

/** Parameters stay by their place, whatever they are called now. */
export function writeOperation(operation: UMLOperation, line: Line): void {
  // The result is kept out of this list; otherwise the indexes wouldn't match the typed
  // parameters.
  const present = operation.getNonReturnParameters()
  const typed = line.parameters ?? []
  app.engine.edit('change operation', builder => {
    assign(builder, operation, identityOf(operation, line))
    typed.forEach((each, i) => {
      // Past the end of the present ones `present[i]` is undefined, and the fields then come from
      // the typed text alone.
      const fields = { ...featureOf(operation, present[i], each), direction: each.direction ?? 'in' }
      if (present[i]) assign(builder, present[i], fields)
      else addParameter(builder, operation, fields)
    })
    // With three present parameters and two typed, `slice(2)` leaves the third to be deleted.
    drop(builder, [...present.slice(typed.length), ...writeResult(builder, operation, line)])
  })
}

/** Answers the result that is no longer wanted. One without a type isn't shown, so its absence says nothing. */
function writeResult(builder: OperationBuilder, operation: UMLOperation, line: Line): UMLParameter[] {
  const { returnType, returnMultiplicity } = line
  const present = operation.getReturnParameter()
  if (!returnType) return present?.getTypeString() ? [present] : []
  const type = typeOf(operation, present?.type, returnType)
  const fields = { type, multiplicity: plain(returnMultiplicity) }
  if (present) assign(builder, present, fields)
  else addParameter(builder, operation, { ...fields, direction: 'return' })
  return []
}

function addParameter(builder: OperationBuilder, operation: UMLOperation, fields: object): void {
  // A new result is stored among the parameters too, told apart by its direction.
  const parameter = Object.assign(new UMLParameter(), fields, { _parent: operation })
  insertModel(builder, parameter, 'parameters')
}
