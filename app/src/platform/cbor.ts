/**
 * Messages in the binary form that browsers of the Chromium family know beside JSON (CBOR, RFC 8949). Files travel in it
 * as they are, which takes a third of the time.
 */

/** The kinds of values; a first byte holds the kind and, if it is small, the value or its length. */
const [COUNT, NEGATIVE, BYTES, TEXT, LIST, MAP, TAG] = [0, 1, 2, 3, 4, 5, 6]
const firstByte = (kind: number, detail: number) => (kind << 5) | detail
const [IN_FOUR_BYTES, ENDLESS] = [26, 31]

const [FALSE, TRUE, NULL, DOUBLE, END] = [0xf4, 0xf5, 0xf6, 0xfb, 0xff]
/** Without this mark, bytes are a text in UTF-16. */
const BINARY = firstByte(TAG, 22)
/** Each list and each map stands in an envelope that tells its length. */
const ENVELOPE = [firstByte(TAG, 24), 24, firstByte(BYTES, IN_FOUR_BYTES)]
const ENVELOPE_SIZE = ENVELOPE.length + 4
const LARGE = 1 << 16

export const encode = (message: object): Buffer => Buffer.concat(encodeParts(message))

/** The same, with large files as they are: a copy of each would fill the memory. */
export function encodeParts(message: object): Uint8Array[] {
  const parts: Uint8Array[] = []
  write(message, parts)
  const joined: Uint8Array[] = []
  let start = 0
  for (const [i, part] of parts.entries()) {
    if (part.length < LARGE) continue
    joined.push(Buffer.concat(parts.slice(start, i)), part)
    start = i + 1
  }
  return [...joined, Buffer.concat(parts.slice(start))]
}

/** The length of the message that begins here, or what must have arrived before it is known. */
export function lengthOf(bytes: Buffer): number {
  return bytes.length < ENVELOPE_SIZE ? ENVELOPE_SIZE : ENVELOPE_SIZE + bytes.readUInt32BE(ENVELOPE.length)
}

export function decode(bytes: Buffer): any {
  return new Decoder(bytes).read()
}

/** Adds what stands for the value, and answers its length. */
function write(value: unknown, parts: Uint8Array[]): number {
  const add = (...some: Uint8Array[]) => {
    parts.push(...some)
    return some.reduce((sum, { length }) => sum + length, 0)
  }
  if (value === null) return add(Buffer.of(NULL))
  if (typeof value === 'boolean') return add(Buffer.of(value ? TRUE : FALSE))
  if (typeof value === 'number') return add(numberOf(value))
  if (value instanceof Uint8Array) return add(Buffer.of(BINARY), head(BYTES, value.length), value)
  if (typeof value === 'string') {
    const text = Buffer.from(value)
    return add(head(TEXT, text.length), text)
  }
  const envelope = Buffer.from([...ENVELOPE, 0, 0, 0, 0])
  parts.push(envelope)
  let length = add(Buffer.of(firstByte(Array.isArray(value) ? LIST : MAP, ENDLESS)))
  if (Array.isArray(value)) for (const item of value) length += write(item ?? null, parts)
  else {
    for (const [name, member] of Object.entries(value as object)) {
      if (member !== undefined) length += write(name, parts) + write(member, parts)
    }
  }
  length += add(Buffer.of(END))
  envelope.writeUInt32BE(length, ENVELOPE.length)
  return ENVELOPE_SIZE + length
}

function head(kind: number, value: number): Buffer {
  const bytes = Buffer.alloc(5)
  bytes[0] = firstByte(kind, IN_FOUR_BYTES)
  bytes.writeUInt32BE(value, 1)
  return bytes
}

function numberOf(value: number): Buffer {
  if ((value | 0) === value) return value < 0 ? head(NEGATIVE, -1 - value) : head(COUNT, value)
  const bytes = Buffer.alloc(9)
  bytes[0] = DOUBLE
  bytes.writeDoubleBE(value, 1)
  return bytes
}

class Decoder {
  #place = 0

  constructor(readonly bytes: Buffer) {}

  read(): any {
    const first = this.#take(1)[0]
    const [kind, detail] = [first >> 5, first & 31]
    if (first === BINARY) return this.#take(this.#valueOf(this.#take(1)[0] & 31))
    if (kind === COUNT) return this.#valueOf(detail)
    if (kind === NEGATIVE) return -1 - this.#valueOf(detail)
    if (kind === BYTES) return this.#take(this.#valueOf(detail)).toString('utf16le')
    if (kind === TEXT) return this.#take(this.#valueOf(detail)).toString()
    if (kind === LIST) return this.#readUntilEnd(() => this.read())
    if (kind === MAP) return Object.fromEntries(this.#readUntilEnd(() => this.#readMember()))
    if (first === ENVELOPE[0]) {
      this.#take(ENVELOPE_SIZE - 1)
      return this.read()
    }
    if (first === DOUBLE) return this.#take(8).readDoubleBE()
    return { [TRUE]: true, [FALSE]: false }[first] ?? null
  }

  /** What a page sends comes twice, and "postDataEntries" has it as it is. As a text it would fill the memory. */
  #readMember(): [name: string, value: unknown] {
    const name = this.read()
    return [name, name === 'postData' ? this.#passOver() : this.read()]
  }

  #passOver(): void {
    this.#take(this.#valueOf(this.#take(1)[0] & 31))
  }

  #take(length: number): Buffer {
    return this.bytes.subarray(this.#place, (this.#place += length))
  }

  /** Small ones stand in the first byte itself, others in the one, two or four bytes that follow. */
  #valueOf(detail: number): number {
    const size = detail < 24 ? 0 : 1 << (detail - 24)
    return size === 0 ? detail : this.#take(size).readUIntBE(0, size)
  }

  #readUntilEnd<Item>(read: () => Item): Item[] {
    const items: Item[] = []
    while (this.bytes[this.#place] !== END) items.push(read())
    this.#place++
    return items
  }
}
