/*
 * Turns file operations of a window into POST requests to the host, with the operation in the
 * path, its values as JSON in the query and any content in the body. `exchange` sends them
 * synchronously, which lets callers use the result at once; `readAhead` and `keepCopy` use `fetch`
 * and leave the window free meanwhile. Questions sent through `unlessForeseen` look for a ready
 * answer in `host.foreseen` first. Long texts and bytes come through `read`, part by part.
 */
import type { Files, NewFile } from './files.js'
import { host } from './host.js'
import { pathOfUrl, routeOf } from './paths.js'

/** A window's door to the files: each call is served by the host before the next statement. */
export const files: Files = {
  exists: path => ask('exists', path),
  isFolder: path => ask('isFolder', path),
  list: folder => ask('list', folder),
  tree: (folder, levels) => ask('tree', folder, levels),
  readText: path => unlessForeseen(['readText', path], () => read('readText', path).join('')),
  readBytes: path => toBytes(read('readBytes', path, 'x-user-defined')),
  write: (path, content) => void exchange('write', [path], content),
  async writeAll(folder, texts) {
    // Each part is answered before the next one is packed, so an error keeps the later parts from
    // being sent.
    for (const part of partsOf(texts)) {
      const packed = new Blob([JSON.stringify(part)]).stream().pipeThrough(new CompressionStream('gzip'))
      exchange('writeAll', [folder], new Uint8Array(await new Response(packed).arrayBuffer()))
    }
  },
  protect: path => void ask('protect', path),
  readDocument: path => unlessForeseen(['readDocument', path], () => read('readDocument', path).join('')),
  async readAhead(path) {
    try {
      const response = await fetch(addressOf('readAhead', [path]), { method: 'POST' })
      if (!response.ok) return
      // With `ignoreBOM`, a byte order mark stays in the text, just as it does in `read`. The key
      // below must match the question of `readDocument` exactly, or the answer is never found.
      const answer = new TextDecoder('utf-8', { ignoreBOM: true }).decode(await response.arrayBuffer())
      host.foreseen.set(JSON.stringify(['readDocument', path]), { answer })
    } catch {} // whoever asks for the document hears of it
  },
  writeDocument: (path, text) => void exchange('writeDocument', [path], text),
  async keepCopy(text, number) {
    const response = await fetch(addressOf('keepCopy', [number]), { method: 'POST', body: asBody(text) })
    const answer = await response.json()
    if (!response.ok) throw asError(answer)
    return answer
  },
  isChanged: path => ask('isChanged', path),
  makeFolder: folder => void ask('makeFolder', folder),
  remove: path => void ask('remove', path),
  copy: (from, to) => void ask('copy', from, to),
  move: (from, to) => void ask('move', from, to),
  temporaryFolder: () => ask('temporaryFolder'),
  address(path) {
    // The longest matching folder wins. If "/a/" leads to "/work" and "/b/" to "/work/lib", then
    // "/work/lib/x y.js" gets the address "/b/x%20y.js".
    const [start, folder] = Object.entries(host.routes)
      .filter(([, folder]) => path === folder || path.startsWith(`${folder}/`))
      .reduce((longest, each) => (each[1].length > longest[1].length ? each : longest), ['', ''])
    if (!start) throw new Error(`The window loads nothing from ${path}`)
    return (
      start +
      path
        .slice(folder.length + 1)
        .split('/')
        .map(encodeURIComponent)
        .join('/')
    )
  },
  pathOf(address) {
    const { origin, pathname } = new URL(address, location.href)
    if (origin !== location.origin) return pathOfUrl(address)
    const [start, folder] = routeOf(host.routes, pathname) ?? []
    return start ? `${folder}/${decodeURIComponent(pathname.slice(start.length))}` : null
  },
}

const ask = (operation: string, ...values: unknown[]) =>
  unlessForeseen([operation, ...values], () => JSON.parse(exchange(operation, values).responseText))

/**
 * An answer serves once: it is deleted before use, so the same question asked again reaches the
 * host and sees the files as they are then.
 */
function unlessForeseen(question: unknown[], ask: () => any): any {
  const key = JSON.stringify(question)
  const known = host.foreseen.get(key)
  if (!known) return ask()
  host.foreseen.delete(key)
  if (known.fault) throw asError(known.fault)
  return known.answer
}

/**
 * The copied fields include `code`, if the host sent one, so callers can tell a missing file from
 * other faults as they do in the host.
 */
const asError = (fault: { message: string }) => Object.assign(new Error(fault.message), fault)

const PART_LENGTH = 16 << 20 // the browser ends at messages beyond 100 MB

/**
 * A part ends with the text that brings it to the limit, so it may be longer, and a text is never
 * divided: lengths of 10, 10 and 1 million give one part of two texts and one of the last.
 */
function* partsOf(texts: NewFile[]): Generator<NewFile[]> {
  let part: NewFile[] = []
  let length = 0
  for (const text of texts) {
    part.push(text)
    length += text.content.length
    if (length < PART_LENGTH) continue
    yield part
    part = []
    length = 0
  }
  if (part.length > 0) yield part
}

/** The host answers at most some megabytes at once and says where the next part begins. */
function read(operation: string, path: string, charset = 'utf-8'): string[] {
  const parts: string[] = []
  let next: string | null = '0'
  // The text '0' is truthy, unlike the number, so the first round takes place; a missing header
  // gives null and ends the loop.
  while (next) {
    const answer = exchange(operation, [path, Number(next)], undefined, charset)
    parts.push(answer.responseText.slice(1)) // a zero in front: first bytes could pass for a sign of another encoding
    next = answer.getResponseHeader('Next-Part')
  }
  return parts
}

const addressOf = (operation: string, values: unknown[]) =>
  `/files/${operation}?${encodeURIComponent(JSON.stringify(values))}`

function exchange(operation: string, values: unknown[], content?: string | Uint8Array, charset = 'utf-8') {
  const request = new XMLHttpRequest()
  request.open('POST', addressOf(operation, values), false)
  request.overrideMimeType(`text/plain; charset=${charset}`)
  request.send(content === undefined ? null : asBody(content))
  if (request.status !== 200) throw asError(JSON.parse(request.responseText))
  return request
}

const asBody = (content: string | Uint8Array | Blob) => new Blob([content as BlobPart])

/** Such a text holds one byte in each character: synchronous requests answer nothing better. */
function toBytes(parts: string[]): Uint8Array {
  // In "x-user-defined", bytes from 0x80 on arrive as characters from U+F780 on. Storing one in a
  // `Uint8Array` keeps its lowest eight bits: 0xF7E9 becomes 0xE9 again.
  const bytes = new Uint8Array(parts.reduce((sum, { length }) => sum + length, 0))
  let place = 0
  for (const part of parts) for (let i = 0; i < part.length; i++) bytes[place++] = part.charCodeAt(i)
  return bytes
}
