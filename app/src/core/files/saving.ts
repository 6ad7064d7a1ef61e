// How elements write down what they store, as `loading.ts` reads it.
import type { Element } from '../element.js'
import type { MetaAttribute } from '../globals.js'
import { perClass, written } from '../per-class.js'
import type { Writer } from './writer.js'

/** Writes the class name and every attribute that differs from the metamodel's default. */
export function saveElement(element: Element, writer: Writer): void {
  // The reader skips any form without `_type`, so this is written unconditionally, outside the
  // tests that attributes go through.
  writer.write('_type', element.getClassName())
  saverOf(element)(element, writer)
}

/**
 * Transient attributes get no line at all. The others run in attribute order and share the one
 * `value` variable.
 */
const saverOf = perClass(attributes =>
  written<(element: Element, writer: Writer) => void>('element, writer', [
    'let value',
    ...attributes.filter(({ transient }) => !transient).map(lineFor),
  ]),
)

const operations: Record<MetaAttribute['kind'], keyof Writer> = {
  prim: 'write',
  enum: 'write',
  ref: 'writeRef',
  refs: 'writeRefArray',
  obj: 'writeObj',
  objs: 'writeObjArray',
  var: 'writeVariant',
  custom: 'writeCustom',
}

/**
 * Gives source text, not a result: a number `x` with default 0 becomes `value = element["x"]; if
 * (value !== undefined && value !== 0) writer.write("x", value)`.
 */
function lineFor({ name, kind, type, default: usual }: MetaAttribute): string {
  const field = JSON.stringify(name)
  const tests = ['value !== undefined']
  if (usual !== undefined) tests.push(`value !== ${JSON.stringify(usual)}`)
  // Covers null as well as empty lists, as `null?.length > 0` is false. Enums and primitives other
  // than strings get no null test, so their null is written unless it is the default.
  if (kind === 'refs' || kind === 'objs') tests.push('value?.length > 0')
  else if (kind !== 'enum' && (kind !== 'prim' || type === 'String')) tests.push('value !== null')
  if (kind === 'prim' && type === 'String') tests.push('value !== ""')
  return `value = element[${field}]; if (${tests.join(' && ')}) writer.${operations[kind]}(${field}, value)`
}
