import { createHash } from 'node:crypto'
import type { Stats } from 'node:fs'
import { rename } from 'node:fs/promises'
import { attempt, type Steps } from './file-steps.js'
import { entryAt, refuseForeignLinks } from './foreign-links.js'
import { statsOf, write } from './writing.js'

/** Keeps a copy of work that isn't in its file yet. */
export interface Keeper {
  /** Whether the window shows the copy's work. Until it does, nothing that happens there replaces or ends the copy. */
  isShown: boolean
  /** A window numbers its copies. */
  write(content: Uint8Array, number?: number): Promise<string | null>
  /** The file holds the work and is about to get its name: then it's no longer unsaved. Without a file, it stays so. */
  leadTo(file?: string): Promise<void>
  /** The work is in its file, or the user has given it up. Never fails. */
  end(): void
}

/** Files with a user's work. Whoever reads and writes them here can ask whether somebody else has written one since. */
export class Documents {
  readonly #known = new Map<string, Known>();

  *read(name: string): Steps<Uint8Array> {
    const file: number = yield ['open', name, 'r']
    try {
      const stats: Stats = yield ['fstat', file]
      if (stats.isDirectory()) throw Object.assign(new Error('It is a folder.'), { code: 'EISDIR' }) // reads as nothing
      const bytes: Uint8Array = yield ['readFile', file]
      this.#known.set(name, new Known(stats, bytes, yield ['realpath', name]))
      return bytes
    } finally {
      yield ['close', file]
    }
  }

  /** A file that can only be overwritten is so when the keeper has a copy: a crash could leave half of it. */
  *write(name: string, content: Uint8Array, keeper?: Keeper): Steps<void> {
    yield* this.#refuseDetour(name)
    const stats = yield* write(name, content, {
      saves: true,
      place:
        keeper &&
        (async (from, to) => {
          await keeper.leadTo(from)
          try {
            await rename(from, to)
          } catch (error) {
            await keeper.leadTo()
            throw error
          }
        }),
      beforeOverwriting() {
        if (!keeper)
          throw new Error(`'${name}' can't be replaced, and nobody keeps a copy while it is overwritten.`)
        return keeper.write(content)
      },
    })
    this.#known.set(name, new Known(stats, content, yield ['realpath', name]))
    keeper?.end()
  }

  /** A link whose file is away for a moment, as on a share, stays one. Nor does anybody else decide what is written over. */
  *#refuseDetour(name: string): Steps<void> {
    const isThere = yield* statsOf(name)
    if (!isThere && (yield* attempt(entryAt(name)))?.isSymbolicLink())
      throw Object.assign(new Error(`'${name}' is a link to a file that isn't there now.`), {
        code: 'ENOENT',
      })
    const known = this.#known.get(name)
    if (known && isThere && (yield ['realpath', name]) !== known.place) yield* refuseForeignLinks(name)
  }

  *isChanged(name: string): Steps<boolean> {
    const known = this.#known.get(name)
    const stats = yield* statsOf(name)
    if (!known || !stats?.isFile() || known.looksLike(stats)) return false
    return digest(yield ['readFile', name]) !== known.digest
  }
}

/** A file as it was. Its content counts only when the file looks different, which takes no more than a new time. */
class Known {
  #bytes?: Uint8Array
  #digest = ''

  constructor(
    readonly stats: Stats,
    bytes: Uint8Array,
    /** Where it lies, whatever links lead there. */
    readonly place: string,
  ) {
    this.#bytes = bytes
    setTimeout(() => this.digest, 1000).unref() // not while somebody waits for the file
  }

  looksLike({ size, mtimeMs, ino }: Stats): boolean {
    return this.stats.size === size && this.stats.mtimeMs === mtimeMs && this.stats.ino === ino
  }

  get digest(): string {
    if (this.#bytes) this.#digest = digest(this.#bytes)
    this.#bytes = undefined
    return this.#digest
  }
}

const digest = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest('hex')
