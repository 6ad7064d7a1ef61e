import type { Element } from '../element.js'
import { IdGenerator } from '../id-generator.js'
import { elementFieldsOf, isPlaceholder } from '../project/reference-index.js'
import { doubledMembers } from './doubled-members.js'
import { Reader } from './reader.js'
import type { Tally } from './tally.js'
import { type ElementForm, Writer } from './writer.js'

/** Elements built from their written form. They are no part of the project yet: references are placeholders. */
export interface ElementTree {
  /** Missing when the form names no registered class. */
  root: Element | undefined
  /** The root and all that it owns by identifier, each element after everything it owns. */
  elements: Map<string, Element>
  /** What the form holds and the tree doesn't, by the names of classes and members. */
  skipped: Tally
}

export function writtenForm(element: Element): ElementForm {
  const writer = new Writer()
  element.save(writer)
  return writer.current
}

export function buildTree(form: unknown): ElementTree {
  const reader = new Reader({ data: form }, type)
  return { root: reader.readObj('data'), elements: reader.idMap, skipped: reader.skipped }
}

/** Some editors put a byte-order mark before the text. */
export const parseForm = (data: unknown): any =>
  typeof data === 'string' ? JSON.parse(data.replace(/^\ufeff/, '')) : data

/**
 * Builds a project or fragment from its file's text or parsed value. Throws an error that says why when there is
 * nothing to be had from it.
 */
export function readTree(data: unknown): ElementTree {
  const form = parseForm(data)
  const tree = buildTree(form)
  if (typeof data === 'string') tree.skipped.addAll(doubledMembers(data, form).toPlain())
  if (tree.root) return tree
  throw new Error(form?._type ? `Elements of type "${form._type}" are unknown.` : 'This is not a model.')
}

/** Gives every element a new identifier. References within the tree follow, those to other elements stay. */
export function renewIdentifiers(tree: ElementTree): void {
  const renewed = new Map<string, string>()
  for (const element of tree.elements.values()) {
    const old = element._id
    element._id = IdGenerator.generateGuid()
    renewed.set(old, element._id)
  }
  tree.elements = new Map([...tree.elements.values()].map(each => [each._id, each]))
  const renew = (value: any) =>
    isPlaceholder(value) ? { $ref: renewed.get(value.$ref) ?? value.$ref } : value
  for (const element of tree.elements.values() as Iterable<any>) {
    const { single, lists, variants } = elementFieldsOf(element)
    for (const field of [...single, ...variants]) element[field] = renew(element[field])
    for (const field of lists) element[field] = element[field]?.map(renew)
  }
}
