import { randomUUID } from 'node:crypto'
import { existsSync, readdirSync, writeFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { files } from '../platform/files.js'
import { WAITING } from './installation.js'

/**
 * The folder of the user's extensions. It changes only by renaming, so that the program may be killed at any moment:
 * after `recover` at the next start each extension is whole, in its old or its new version.
 */
export class ExtensionFolder {
  /** Beside it, and so on the same disk: downloads, unpacked packages, and removed folders. */
  readonly #passing: string
  /** Also beside it: old versions that make room, each in a folder that has the new version's name. */
  readonly #replaced: string
  #isInUse = false

  constructor(readonly path: string) {
    this.#passing = join(path, '../passing')
    this.#replaced = join(path, '../replaced')
  }

  /** For a new file or folder that the program's end removes at the latest. */
  temporaryPath(): string {
    files.makeFolder(this.#passing)
    if (!this.#isInUse) process.once('exit', () => this.#cleanUp())
    this.#isInUse = true
    return join(this.#passing, randomUUID())
  }

  /** Gives a folder its place, instead of what has that name and of what has the extension's earlier name. */
  async put(folder: string, name: string, earlierName = name): Promise<void> {
    await this.#settle(name)
    const replaced = join(this.#replaced, name)
    files.makeFolder(this.path)
    files.makeFolder(replaced)
    try {
      for (const each of new Set([name, earlierName]))
        if (existsSync(join(this.path, each))) files.move(join(this.path, each), join(replaced, each))
      if (namesIn(replaced).length === 0) writeFileSync(join(folder, WAITING), '')
      files.move(folder, join(this.path, name))
    } finally {
      await this.#settle(name)
    }
  }

  async remove(folder: string): Promise<void> {
    if (!existsSync(folder)) return
    const removed = this.temporaryPath()
    files.move(folder, removed)
    await rm(removed, { recursive: true, force: true }).catch(console.error) // the next start tries again
  }

  /** Only while no other program works here. */
  async recover(): Promise<void> {
    for (const name of namesIn(this.#replaced)) await this.#settle(name)
    files.remove(this.#replaced)
    this.#cleanUp()
  }

  #cleanUp(): void {
    files.remove(this.#passing)
    const waiting = namesIn(this.path).map(name => join(this.path, name, WAITING))
    for (const each of waiting.filter(existsSync)) files.remove(each)
  }

  /** What was replaced goes when the new version has arrived, and comes back when it hasn't. */
  async #settle(name: string): Promise<void> {
    const replaced = join(this.#replaced, name)
    if (!existsSync(replaced)) return
    if (!existsSync(join(this.path, name)))
      for (const each of namesIn(replaced)) files.move(join(replaced, each), join(this.path, each))
    await this.remove(replaced)
  }
}

const namesIn = (folder: string) => (existsSync(folder) ? readdirSync(folder) : [])
