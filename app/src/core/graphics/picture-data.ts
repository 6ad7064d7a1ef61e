import { files } from '../../platform/files.js'

/** What a picture's address leads to; null for one that the program can't read. */
export function bytesAt(address: string): Uint8Array | null {
  const [, encoding, data] = /^data:[^,]*?(;base64)?,(.*)$/s.exec(address) ?? []
  if (data !== undefined) {
    const bytes = unescaped(data)
    return encoding ? fromBase64(new TextDecoder('latin1').decode(bytes)) : bytes
  }
  const path = files.pathOf(address)
  return path ? files.readBytes(path) : null
}

/** As browsers read it: "%41" is an "A", and a lone "%" is itself. */
function unescaped(text: string): Uint8Array {
  const bytes = new TextEncoder().encode(text)
  let length = 0
  for (let i = 0; i < bytes.length; i++) {
    const code = bytes[i] === 0x25 ? String.fromCharCode(bytes[i + 1], bytes[i + 2]) : ''
    const isEscaped = /^[\da-f]{2}$/i.test(code)
    bytes[length++] = isEscaped ? Number.parseInt(code, 16) : bytes[i]
    if (isEscaped) i += 2
  }
  return bytes.subarray(0, length)
}

export function fromBase64(text: string): Uint8Array {
  return Uint8Array.from(atob(text), character => character.charCodeAt(0))
}

/** Each may draw things that hold others: a short text can keep the browser busy for years. */
const MOST_COPIES = 10_000

/** Whether an SVG picture draws more copies of its parts than anybody needs. */
export function isEndless(address: string): boolean {
  if (!/^data:image\/svg|^file:.*\.svg$/i.test(address)) return false
  try {
    const picture = new TextDecoder().decode(bytesAt(address)!)
    return copiesIn(new DOMParser().parseFromString(picture, 'image/svg+xml')) > MOST_COPIES
  } catch {
    return true // it can't be read, or goes too deep to be counted
  }
}

function copiesIn(picture: XMLDocument): number {
  const known = new Map<Element, number>()
  const count = (element: Element): number => {
    const found = known.get(element)
    if (found !== undefined) return found
    known.set(element, 0) // nothing is drawn of one that holds itself
    let copies = 0
    for (const child of element.children) copies += count(child)
    const source = element.localName === 'use' && sourceOf(element)
    if (source) copies += 1 + count(source)
    known.set(element, copies)
    return copies
  }
  return count(picture.documentElement)
}

function sourceOf(copy: Element): Element | null {
  const address = copy.getAttribute('href') ?? copy.getAttributeNS('http://www.w3.org/1999/xlink', 'href')
  return copy.ownerDocument.getElementById(address?.trim().slice(1) ?? '')
}
