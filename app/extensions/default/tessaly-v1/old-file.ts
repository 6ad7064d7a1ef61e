import saxes from 'saxes'
import type { ElementForm } from 'tessaly/core/files/writer.js'
import { IdGenerator } from 'tessaly/core/id-generator.js'

/** What an object of an older file becomes: the written form of an element. */
export type Form = ElementForm

type Kind = 'ATTR' | 'REF' | 'OBJ'

/** An element of an older file. What stands directly in it is kept by kind and name, in the file's order. */
export class OldElement {
  text = ''
  /** For an object that could be read. What it held is gone by then. */
  form?: Form
  ATTR?: Map<string, OldElement[]>
  REF?: Map<string, OldElement[]>
  OBJ?: Map<string, OldElement[]>

  constructor(
    readonly kind: string,
    readonly name: string,
    readonly type: string,
    readonly guid: string,
  ) {}

  add(kind: Kind, child: OldElement): void {
    const children = (this[kind] ??= new Map())
    const namesakes = children.get(child.name)
    if (namesakes) namesakes.push(child)
    else children.set(child.name, [child])
  }
}

interface OldFile {
  /** Holds the project. */
  body: OldElement | undefined
  /** Names of the profiles that the project uses. */
  profiles: string[]
}

/** Reads every object as soon as it ends, so that large files need no tree of their own. */
export function parseOldFile(text: string, read: (object: OldElement) => Form | undefined): OldFile {
  const parser = new saxes.SaxesParser() // without namespaces, for the prefix may be undeclared
  const open = [new OldElement('', '', '', '')]
  const profiles: string[] = []
  let body: OldElement | undefined
  const addText = (text: string) => {
    open.at(-1)!.text += text
  }
  parser.on('doctype', () => {
    throw new Error('Document type declarations are refused.')
  })
  parser.on('opentag', ({ name: tag, attributes: { name, type, guid } }) => {
    const kind = tag.slice(tag.indexOf(':') + 1)
    open.push(new OldElement(kind, name, type, guid || (kind === 'OBJ' ? IdGenerator.generateGuid() : '')))
  })
  parser.on('text', addText)
  parser.on('cdata', addText)
  parser.on('closetag', () => {
    const element = open.pop()!
    const { kind } = element
    if (kind === 'BODY') body ??= element
    else if (kind === 'PROFILE') profiles.push(element.text)
    else if (kind === 'ATTR' || kind === 'REF') open.at(-1)!.add(kind, element)
    else if (kind === 'OBJ') {
      element.form = read(element)
      element.ATTR = element.REF = element.OBJ = undefined
      open.at(-1)!.add(kind, element)
    }
  })
  parser.write(text).close()
  return { body, profiles }
}
