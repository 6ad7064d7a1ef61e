import { Tally } from './tally.js'

/**
 * What parsing has left out. After a merge that kept both sides, an object may hold a member twice, and only the last one
 * counts then. Answers the names of these members, each with the number of elements in them.
 */
export function doubledMembers(text: string, form: unknown): Tally {
  return countInText(text) === countIn(form) ? new Tally() : findDoubled(text)
}

/** Right for texts as we write them. Where it isn't, the names are looked at one by one, which takes much longer. */
function countInText(text: string): number {
  let count = 0
  for (let at = text.indexOf(':'); at >= 0; at = text.indexOf(':', at + 1))
    if (text[at - 1] === '"' && isLetter(text.charCodeAt(at - 2))) count++
  return count
}

/** Or a digit. Before a quotation mark that begins a text there is none. */
const isLetter = (code: number) =>
  (code > 96 && code < 123) || (code > 64 && code < 91) || (code > 47 && code < 58)

function countIn(form: any): number {
  let count = 0
  const ahead = [form]
  while (ahead.length > 0) {
    const part = ahead.pop()
    if (Array.isArray(part)) {
      for (const value of part) if (isObject(value)) ahead.push(value)
      continue
    }
    for (const name in part) {
      count++
      if (isObject(part[name])) ahead.push(part[name])
    }
  }
  return count
}

const isObject = (value: unknown) => typeof value === 'object' && value !== null

/** An object or a list that is being gone through. */
interface Part {
  /** How many elements were in the members so far. */
  members: Map<string, number>
  /** The present member, and how many elements there were before it. */
  name?: string
  before: number
}

function findDoubled(text: string): Tally {
  const doubled = new Tally()
  const around: Part[] = []
  let elements = 0
  const finish = (part?: Part) => {
    if (part?.name !== undefined) part.members.set(part.name, elements - part.before)
  }
  const marks = /["{}[\]]/g
  for (let mark = marks.exec(text); mark; mark = marks.exec(text)) {
    const { index } = mark
    if (text[index] === '"') {
      const end = endOfText(text, index)
      marks.lastIndex = end
      if (!/^\s*:/.test(text.slice(end, end + 20))) continue
      const part = around.at(-1)!
      finish(part)
      const name: string = JSON.parse(text.slice(index, end))
      const lost = part.members.get(name)
      if (lost !== undefined) doubled.add(name, lost || 1, name === '_id' ? 1 : lost)
      if (name === '_type') elements++
      Object.assign(part, { name, before: elements })
    } else if (/[{[]/.test(text[index])) around.push({ members: new Map(), before: elements })
    else finish(around.pop())
  }
  return doubled
}

/** Behind the quotation mark that ends a text: one with an odd number of backslashes before it belongs to the text. */
function endOfText(text: string, start: number): number {
  for (let end = text.indexOf('"', start + 1); ; end = text.indexOf('"', end + 1)) {
    let first = end
    while (text[first - 1] === '\\') first--
    if ((end - first) % 2 === 0) return end + 1
  }
}
