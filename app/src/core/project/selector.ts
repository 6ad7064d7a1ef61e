/*
 * Turns a selector into a chain of filters and steps, and runs the project's elements through them
 * from left to right. Since all pieces are parsed before the first term runs, a malformed one
 * throws even where nothing would match.
 */
import type { Element } from '../element.js'
import { isA } from '../globals.js'
import type { Queries } from './queries.js'

type Term = (elements: any[]) => any[]

/**
 * Evaluates a selector such as "Package1::@UMLClass.attributes[name=id]": "::" leads to the owned elements, "@" keeps
 * the instances of a class, "." follows a field, "[field=value]" compares, and any other text is a name.
 */
export function select(queries: Queries, expression: string): Element[] {
  const terms = expression
    .split(/(::)|(?=[@.[])/)
    .map(piece => piece?.trim())
    .filter(Boolean)
    .map(piece => parseTerm(piece, queries))
  return terms.reduce((elements, term) => term(elements), [...queries.getIdMap().values()])
}

function parseTerm(piece: string, queries: Queries): Term {
  const rest = piece.slice(1).trim()
  if (piece === '::') return elements => [...new Set(elements.flatMap(each => each.getChildren()))]
  if (piece[0] === '@') {
    const wanted = rest || refuse("Type selector requires type name after '@'")
    return elements => elements.filter(each => isA(each, wanted))
  }
  if (piece[0] === '.') {
    const field = rest || refuse("Field selector requires field name after '.'")
    // Lists are spread and null adds nothing, but an element reached twice stays twice, unlike
    // after "::".
    return elements => elements.flatMap(each => each[field] ?? []).filter(each => queries.isElement(each))
  }
  if (piece[0] === '[') {
    const [, field, value] =
      /^\[([^=]*[^=\s][^=]*)=([^=]*[^=\s][^=]*)\]$/.exec(piece) ??
      refuse("Value selector should be format of '[field=value]'")
    return elements => elements.filter(each => each[field.trim()] === value.trim())
  }
  return elements => elements.filter(each => each.name === piece)
}

function refuse(problem: string): never {
  throw new Error(`[Selector] ${problem}`)
}
