import type { Element } from 'tessaly/core/element.js'
import type { OperationBuilder } from 'tessaly/core/project/operation-builder.js'
import { Deletion } from 'tessaly/engine/deletion.js'

export function assign(builder: OperationBuilder, element: Element, fields: object): void {
  for (const [field, value] of Object.entries(fields)) builder.fieldAssign(element, field, value)
}

/** Deletes elements with their views and with what refers to them. */
export function drop(builder: OperationBuilder, elements: Element[]): void {
  new Deletion(app.repository, elements, []).record(builder)
}
