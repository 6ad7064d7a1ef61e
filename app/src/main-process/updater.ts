import { createHash, createPublicKey, verify } from 'node:crypto'
import { createWriteStream, existsSync, rmSync } from 'node:fs'
import { access, constants } from 'node:fs/promises'
import path from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import gt from 'semver/functions/gt.js'
import { EventEmitter } from '../core/event-emitter.js'
import { files } from '../platform/files.js'
import { unzip } from '../platform/unzip.js'

/** What lies at the feed's address as "latest.json". */
interface Release {
  version: string
  releaseDate: string
  /** A ZIP file of the whole application folder, beside this description. */
  archive: string
  /** Over the version, a line end and the archive's SHA-512 in hex digits; in Base64. */
  signature: string
}

/**
 * Fetches newer releases from the address that the manifest names as "update_feed". Only releases signed with the key
 * that belongs to its "update_key" (Ed25519, PEM) are taken. Announces `update-available`, `update-not-available`,
 * `update-downloaded` (release), `download-progress` ({ percent }) and `error` (text).
 */
export class Updater extends EventEmitter {
  #isBusy = false

  constructor(
    readonly appPath: string,
    readonly version: string,
    readonly config: { update_feed?: string; update_key?: string },
  ) {
    super()
  }

  /** Fetches a newer release at once. */
  async check(): Promise<void> {
    if (this.#isBusy) return
    this.#isBusy = true
    try {
      if (!this.config.update_feed) throw new Error('This copy of the program has no source of updates.')
      const release: Release = await (await this.#fetch('latest.json')).json()
      if (!gt(release.version, this.version)) this.emit('update-not-available', release)
      else {
        this.emit('update-available', release)
        await this.#download(release)
        this.emit('update-downloaded', release)
      }
    } catch (error) {
      this.emit('error', (error as Error).message)
    } finally {
      this.#isBusy = false
    }
  }

  /** Puts the fetched release in the place of this one. Answers false when there is none. */
  install(): boolean {
    if (!existsSync(this.#next)) return false
    const previous = `${this.appPath}.previous`
    files.remove(previous)
    files.move(this.appPath, previous)
    files.move(this.#next, this.appPath)
    return true
  }

  /** Beside the program: there a renaming is enough to install it. */
  get #next(): string {
    return `${this.appPath}.next`
  }

  async #fetch(name: string): Promise<Response> {
    const response = await fetch(`${this.config.update_feed}/${name}`)
    if (!response.ok)
      throw new Error(`The source of updates answers: ${response.status} ${response.statusText}`)
    return response
  }

  async #download(release: Release): Promise<void> {
    await access(path.dirname(this.appPath), constants.W_OK)
    const { body, headers } = await this.#fetch(encodeURIComponent(release.archive))
    const length = Number(headers.get('content-length')) || Number.POSITIVE_INFINITY
    const archive = `${this.#next}.zip`
    const hash = createHash('sha512')
    let size = 0
    const watch = async function* (this: Updater, chunks: AsyncIterable<Uint8Array>) {
      for await (const chunk of chunks) {
        hash.update(chunk)
        size += chunk.length
        this.emit('download-progress', { percent: (100 * size) / length })
        yield chunk
      }
    }
    try {
      await pipeline(Readable.fromWeb(body as any), watch.bind(this), createWriteStream(archive))
      this.#assertSigned(release, hash.digest('hex'))
      rmSync(this.#next, { recursive: true, force: true })
      await unzip(archive, this.#next)
    } catch (error) {
      rmSync(this.#next, { recursive: true, force: true })
      throw error
    } finally {
      rmSync(archive, { force: true })
    }
  }

  #assertSigned({ version, signature }: Release, hash: string): void {
    const key = createPublicKey(this.config.update_key ?? '')
    const isSigned = verify(null, Buffer.from(`${version}\n${hash}`), key, Buffer.from(signature, 'base64'))
    if (!isSigned) throw new Error("The release is not signed by the program's distributor.")
  }
}
