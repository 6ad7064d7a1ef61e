import type { PlainTally } from '../core/files/tally.js'
import { files } from '../platform/files.js'

/** A sign that stands for whatever isn't UTF-8. A file may also hold the sign itself. */
const UNREADABLE = '\ufffd'

/** What reading a file has cost that is in another encoding: nobody can tell which. */
export function lostLetters(path: string, text: string): PlainTally {
  const count = text.includes(UNREADABLE) && !isSound(path) ? text.split(UNREADABLE).length - 1 : 0
  return { counts: count > 0 ? [["letters that aren't UTF-8", count]] : [], elements: count }
}

function isSound(path: string): boolean {
  try {
    new TextDecoder('utf-8', { fatal: true }).decode(files.readBytes(path))
    return true
  } catch {
    return false
  }
}
