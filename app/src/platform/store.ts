import { existsSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { files } from './files-node.js'

/** Texts by name in one file. A run from the command line may use it beside an open program. */
export class StoreFile {
  #texts: Map<string, string>
  /** Names changed since the last writing; only these are ours to write. */
  readonly #changed = new Set<string>()
  #timer?: NodeJS.Timeout

  constructor(readonly path: string) {
    this.#texts = this.#read()
  }

  all(): Record<string, string> {
    return Object.fromEntries(this.#texts)
  }

  get(name: string): string | null {
    return this.#texts.get(name) ?? null
  }

  /** Null removes the text. With `now` it is on the disk when this returns, else a moment later. */
  set(name: string, text: string | null, now = false): void {
    if (text === null) this.#texts.delete(name)
    else this.#texts.set(name, text)
    this.#changed.add(name)
    if (now) this.save()
    else this.#timer ??= setTimeout(() => this.#saveLater(), 100)
  }

  save(): void {
    clearTimeout(this.#timer)
    this.#timer = undefined
    if (this.#changed.size === 0) return
    const texts = this.#read()
    for (const name of this.#changed) {
      const text = this.#texts.get(name)
      if (text === undefined) texts.delete(name)
      else texts.set(name, text)
    }
    files.makeFolder(path.dirname(this.path))
    files.write(this.path, JSON.stringify(Object.fromEntries(texts), null, 1))
    this.#changed.clear()
  }

  #saveLater(): void {
    try {
      this.save()
    } catch (error) {
      console.error(error) // a full disk, say; the next change tries again
    }
  }

  #read(): Map<string, string> {
    try {
      return new Map(existsSync(this.path) ? Object.entries(JSON.parse(readFileSync(this.path, 'utf8'))) : [])
    } catch (error) {
      console.error(`Cannot read ${this.path}, starting without it: ${error}`)
      return new Map()
    }
  }
}
