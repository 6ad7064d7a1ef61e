import { Element } from '../core/element.js'
import type { OperationBuilder } from '../core/project/operation-builder.js'
import type { Repository } from '../core/project/repository.js'

/** What every edit of the engine stands on. */
export class Edits {
  repository!: Repository

  /**
   * The one road for changes: records an operation, carries it out as one step of undo, and answers the element as
   * the project now has it. When recording throws, nothing has happened.
   */
  edit<Made>(name: string, record: (builder: OperationBuilder) => Made): Made {
    const made = this.repository.perform(name, record)
    return made instanceof Element ? this.repository.get(made._id) : made
  }
}

/** Whether an edit got what it requires. Otherwise the call is reported, and the edit does nothing. */
export function given(operation: string, names: string, ...values: unknown[]): boolean {
  const complete = values.every(value => value !== null && value !== undefined && value !== '')
  if (!complete) console.error(`Engine.${operation}(): missing required parameters: ${names}`)
  return complete
}

export function defined(operation: string, field: string, parameter: string, isDefined: boolean): boolean {
  if (!isDefined) console.error(`Engine.${operation}(): ${field} is not defined in ${parameter} parameter.`)
  return isDefined
}

/** An extension may have added a field to the metaclass since the element was made. */
export function hasField(elem: any, field: string): boolean {
  const attributes = meta[elem.getClassName()] ? app.metamodels.attributesOf(elem.getClassName()) : []
  return elem[field] !== undefined || attributes.some(({ name }) => name === field)
}
