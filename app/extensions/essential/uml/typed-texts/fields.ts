// What a typed line says about single fields. A part of the line that is missing is null.
import { Element } from 'tessaly/core/core.js'
import { UMLClassifier, UMLStereotype } from '../elements.js'

type Text = string | null | undefined

export const plain = (text: Text): string => text?.trim() ?? ''

export interface Identity {
  name: string
  visibility?: string | null
  stereotype: Text
}

/** The visibility is never shown, so it only changes when its mark was typed. */
export function identityOf(element: any, { name, visibility, stereotype }: Identity) {
  return {
    name: plain(name),
    ...(visibility && { visibility }),
    stereotype: find(element, element.stereotype, stereotype, UMLStereotype),
  }
}

/** A type that the project knows, or else a free text. */
export function typeOf(namespace: Element, present: unknown, text: Text): unknown {
  return find(namespace, present, text, UMLClassifier)
}

function find(namespace: Element, present: unknown, text: Text, kind: typeof Element): unknown {
  if (isStill(present, text)) return present
  const name = plain(text)
  return name ? (app.repository.lookupAndFind(namespace, name, kind) ?? name) : null
}

/** For fields that hold an element or a text: the element stays as long as the line shows its name. */
export const elementOrText = (present: unknown, text: Text) =>
  isStill(present, text) ? present : plain(text)

const isStill = (present: any, text: Text) =>
  present instanceof Element && plain((present as any).name) === plain(text)

export interface Feature {
  name: string
  type?: Text
  multiplicity?: Text
  defaultValue?: Text
}

/**
 * Names may contain brackets, and a multiplicity follows the type. But when there is no type, a line that still ends in
 * the present multiplicity means it.
 */
export function featureOf(namespace: Element, present: any, typed: Feature) {
  const name = plain(typed.name)
  const ending = present?.multiplicity && !typed.type ? `[${present.multiplicity}]` : ''
  const isKept = ending !== '' && name.endsWith(ending)
  return {
    name: isKept ? name.slice(0, -ending.length).trim() : name,
    type: typeOf(namespace, present?.type, typed.type),
    multiplicity: isKept ? present.multiplicity : plain(typed.multiplicity),
    defaultValue: plain(typed.defaultValue),
  }
}
