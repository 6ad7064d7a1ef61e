import { createWriteStream } from 'node:fs'
import path from 'node:path'
import { pipeline } from 'node:stream/promises'
import { openPromise } from 'yauzl'
import { makeFolder } from './make-folder.js'

/** As much as an archive may hold. */
export const MOST_BYTES = 1e9
const LINK = 0o120000

export class TooLargeError extends Error {}

/** Unpacks an archive into a folder. Links are left out, and names that lead out of the folder are refused. */
export async function unzip(archive: string, folder: string): Promise<void> {
  const zip = await openPromise(archive)
  let size = 0
  for await (const entry of zip.eachEntry()) {
    const attributes = entry.externalFileAttributes >>> 16
    const file = path.join(folder, entry.fileName)
    const isFolder = entry.fileName.endsWith('/')
    if ((attributes & 0o170000) === LINK) continue
    if ((size += entry.uncompressedSize) > MOST_BYTES) throw new TooLargeError('The archive is too large.')
    makeFolder(isFolder ? file : path.dirname(file))
    if (isFolder) continue
    const content = await zip.openReadStreamPromise(entry)
    await pipeline(content, createWriteStream(file, { mode: attributes & 0o777 || 0o666 }))
  }
}
