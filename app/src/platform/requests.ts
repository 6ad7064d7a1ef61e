import { createHash } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { gunzipSync } from 'node:zlib'
import { Documents, type Keeper } from './documents.js'
import { inTurn } from './file-steps.js'
import { files } from './files-node.js'
import { routeOf } from './paths.js'
import { writeExport } from './writing.js'

/** What the host answers to a request of a page. */
export interface Answer {
  status?: number
  type: string
  body: string | Buffer
  headers?: Record<string, string>
}

const types: Record<string, string> = {
  '.css': 'text/css',
  '.gif': 'image/gif',
  '.html': 'text/html',
  '.jpeg': 'image/jpeg',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.otf': 'font/otf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
}

export const json = (value: unknown, status = 200): Answer => ({
  status,
  type: 'application/json',
  body: JSON.stringify(value ?? null),
})

export function failure(error: unknown): Answer {
  const { message, code } =
    error instanceof Error ? (error as NodeJS.ErrnoException) : { message: String(error) }
  return json({ message, code }, 500)
}

/** Files by address. Routes lead from the beginning of an address to a folder. */
export class Routes {
  readonly folders: Record<string, string> = {}

  /** What lies in the folder `preferred` is answered in place of the other files. */
  constructor(
    folders: Record<string, string>,
    readonly preferred?: string,
  ) {
    for (const [start, folder] of Object.entries(folders)) this.folders[start] = folder.replaceAll('\\', '/')
  }

  answer(address: string): Answer {
    try {
      const [start, folder] = routeOf(this.folders, address)!
      const file = path.join(folder, decodeURIComponent(address.slice(start.length)))
      if (path.relative(folder, file).startsWith('..')) throw new Error('outside the folder')
      const type = types[path.extname(file).toLowerCase()] ?? 'application/octet-stream'
      const preferred = this.preferred && path.join(this.preferred, address)
      // Many small files: waiting for each one costs more than reading it.
      const body = readFileSync(preferred && existsSync(preferred) ? preferred : file)
      return { type, body: type === 'text/html' ? withImportMap(body.toString()) : body }
    } catch {
      return { status: 404, type: 'text/plain', body: `Not found: ${address}` }
    }
  }
}

/** What pages of one origin load, and what they may do. */
export interface Site {
  routes: Routes
  policy: string
}

const importMapFile = path.join(import.meta.dirname, '../static/modules/import-map.json')
const importMap = existsSync(importMapFile) ? readFileSync(importMapFile, 'utf8') : '{}'

/** Browsers take import maps only from within the page. */
const withImportMap = (page: string) =>
  page.replace('<script type="importmap"></script>', () => `<script type="importmap">${importMap}</script>`)

/** No script but the files that the host serves, and the import map. */
const applicationPolicy = [
  "default-src 'none'",
  `script-src 'self' 'unsafe-eval' 'sha256-${createHash('sha256').update(importMap).digest('base64')}'`,
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' data: blob:",
  "font-src 'self' data:",
  "connect-src 'self' data: blob:",
  "form-action 'none'",
  "base-uri 'none'",
].join('; ')

export const applicationSite = (routes: Routes): Site => ({ routes, policy: applicationPolicy })

const partSize = 4 << 20 // fastest; and the browser ends at messages beyond 100 MB

/** A window's door to the files leads here; each window has its own, and asks one thing at a time. */
export class FileRequests {
  /** The file of which the window has read only a part yet. */
  #reading: Uint8Array = Buffer.of()
  readonly #documents = new Documents()

  constructor(readonly keeper: () => Keeper | undefined) {}

  readonly #operations: Record<string, (values: any[], content: Buffer) => Answer | Promise<Answer>> = {
    exists: ([name]) => json(files.exists(name)),
    isFolder: ([name]) => json(files.isFolder(name)),
    list: ([folder]) => json(files.list(folder)),
    tree: ([folder, levels]) => json(files.tree(folder, levels)),
    readBytes: ([name, start]) =>
      this.#partOf(
        start,
        () => files.readBytes(name),
        () => false,
      ),
    readText: ([name, start]) => this.#partOf(start, () => files.readBytes(name)),
    readDocument: ([name, start]) => this.#partOf(start, () => inTurn(this.#documents.read(name))),
    readAhead: async ([name]) => {
      const { buffer, byteOffset, length } = await inTurn(this.#documents.read(name))
      return { type: 'application/octet-stream', body: Buffer.from(buffer, byteOffset, length) }
    },
    // Disks may be slow, and other windows have questions meanwhile.
    write: async ([name], content) => json(Boolean(await inTurn(writeExport(name, content)))),
    writeAll: async ([folder], content) =>
      json(await files.writeAll(folder, JSON.parse(gunzipSync(content).toString()))),
    protect: ([name]) => json(files.protect(name)),
    writeDocument: async ([name], content) =>
      json(await inTurn(this.#documents.write(name, content, this.keeper()))),
    keepCopy: async ([number], content) => json(await this.keeper()?.write(content, number)),
    isChanged: async ([name]) => json(await inTurn(this.#documents.isChanged(name))),
    makeFolder: ([folder]) => json(files.makeFolder(folder)),
    remove: ([name]) => json(files.remove(name)),
    copy: ([from, to]) => json(files.copy(from, to)),
    move: ([from, to]) => json(files.move(from, to)),
    temporaryFolder: () => json(files.temporaryFolder()),
  }

  async answer(operation: string, query: string, content: Buffer): Promise<Answer> {
    try {
      return await this.#operations[operation](JSON.parse(decodeURIComponent(query)), content)
    } catch (error) {
      return failure(error)
    }
  }

  /** Parts end only where a new character begins. */
  async #partOf(
    start: number,
    read: () => Uint8Array | Promise<Uint8Array>,
    isWithinCharacter = (byte: number) => (byte & 0xc0) === 0x80,
  ): Promise<Answer> {
    if (start === 0) this.#reading = await read()
    const bytes = this.#reading
    let end = Math.min(start + partSize, bytes.length)
    for (let steps = 0; steps < 3 && end < bytes.length && isWithinCharacter(bytes[end]); steps++) end--
    const more = end < bytes.length
    if (!more) this.#reading = Buffer.of()
    return {
      type: 'text/plain',
      body: Buffer.concat([Buffer.of(0), bytes.subarray(start, end)]),
      headers: more ? { 'Next-Part': String(end) } : {},
    }
  }
}
