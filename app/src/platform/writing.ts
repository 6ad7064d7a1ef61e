import { randomBytes } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { attempt, patiently, type Step, type Steps } from './file-steps.js'
import { refuseForeignLinks } from './foreign-links.js'
import { refuseInput } from './inputs.js'
import { keepRights } from './kept-rights.js'

/** New files that aren't in their place yet bear it in front of a random name. */
const mark = '.tessaly-'
const HOUR = 3600_000

/** What folders say that are closed to the user, and files that the system holds in their place. */
const irreplaceable = ['EACCES', 'EPERM', 'EROFS', 'EBUSY']

export interface WriteOptions {
  /** The rights of the file, also when it is there already. Usually it keeps its own. */
  mode?: number
  /** Moves the new file, which is whole and on the disk, over the old one. */
  place?(from: string, to: string): unknown
  /** It is the user's work, not made from it. */
  saves?: boolean
  /** Must succeed before a file is overwritten that can't be replaced: a crash could leave half of it. */
  beforeOverwriting?(): unknown
}

/**
 * Writes a new file beside the old one and moves it over that: there is never half a file. Who may use it stays as it was.
 * What can't be replaced, such as a device or a file in a folder that is closed to the user, is written where it is.
 * Answers what the system tells about the file.
 */
export function* write(
  name: string,
  content: string | Uint8Array,
  options: WriteOptions = {},
): Steps<fs.Stats> {
  const bytes = typeof content === 'string' ? Buffer.from(content) : content
  const old = yield* statsOf(name)
  if (!old) return yield* replace(name, bytes, options)
  yield* refuseInput(name, options.saves)
  if (name.startsWith('/dev/') && isStandardOutput(old)) {
    yield () => new Promise(resolve => process.stdout.write(bytes, resolve))
    return old
  }
  yield* refuseTrap(name)
  if (!old.isFile()) {
    yield ['writeFile', name, bytes]
    return old
  }
  yield* checkWritable(name, old) // renaming would pass by its write protection
  try {
    return yield* replace(yield ['realpath', name], bytes, options, old) // a link stays a link
  } catch (error) {
    if (!irreplaceable.includes((error as NodeJS.ErrnoException).code!)) throw error
    if (options.beforeOverwriting) yield options.beforeOverwriting
    return yield* overwrite(name, bytes)
  }
}

/** Writes what can be made again. Such files often go where others have something, too, under names that they can guess. */
export function* writeExport(name: string, content: string | Uint8Array): Steps<fs.Stats> {
  yield* refuseForeignLinks(name)
  return yield* write(name, content)
}

export function* statsOf(name: string): Steps<fs.Stats | undefined> {
  try {
    return yield ['stat', name]
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined
    throw error
  }
}

/** Its other names can't always be opened: the output may be a socket, or a file that others write to as well. */
function isStandardOutput({ dev, ino }: fs.Stats): boolean {
  const output = fs.fstatSync(1)
  return output.dev === dev && output.ino === ino
}

/** In folders that everybody writes to, such as /tmp, somebody may have put a link under a name that others will use. */
function* refuseTrap(name: string): Steps<void> {
  const entry: fs.Stats = yield ['lstat', name]
  const folder: fs.Stats = yield ['stat', path.dirname(name)]
  const isOpenToAll = (folder.mode & 0o1002) === 0o1002
  const isTrusted = [process.geteuid?.(), folder.uid].includes(entry.uid)
  if (entry.isFile() || !isOpenToAll || isTrusted) return
  throw Object.assign(new Error(`EACCES: somebody else has prepared '${name}'`), { code: 'EACCES' })
}

/** No patience helps where the file itself says that it is protected. */
function* checkWritable(name: string, { mode }: fs.Stats): Steps<void> {
  const open: Step = ['open', name, 'r+']
  yield ['close', mode & 0o200 ? yield* patiently(open) : yield open]
}

function* replace(
  name: string,
  bytes: Uint8Array,
  { mode, place }: WriteOptions,
  old?: fs.Stats,
): Steps<fs.Stats> {
  const folder = path.dirname(name)
  const beside = path.join(folder, mark + randomBytes(6).toString('hex'))
  try {
    const file: number = yield ['open', beside, 'wx', mode ?? (old ? 0o600 : 0o666)]
    let stats: fs.Stats
    try {
      if (old) yield* keepRights({ name: beside, file }, name, old, mode)
      yield ['writeFile', file, bytes]
      yield ['fsync', file]
      stats = yield ['fstat', file] // before it has its name: from then on others may change it
    } finally {
      yield ['close', file]
    }
    yield* patiently(place ? () => place(beside, name) : ['rename', beside, name])
    yield* attempt(flush(folder))
    yield* attempt(clear(folder, stats.mtimeMs - HOUR)) // by the disk's own clock
    return stats
  } catch (error) {
    yield* attempt(remove(beside))
    throw about(name, beside, error as Error)
  }
}

/** People know the file by its name only. */
function about(name: string, beside: string, error: Error): Error {
  error.message = error.message.replace(beside, name)
  return error
}

/** What makes the file longer comes first: when the disk is full, the old content is still there. */
function* overwrite(name: string, bytes: Uint8Array): Steps<fs.Stats> {
  const file: number = yield ['open', name, 'r+']
  try {
    const { size }: fs.Stats = yield ['fstat', file]
    try {
      yield ['appendFile', name, bytes.subarray(size)]
      yield ['fsync', file]
    } catch (error) {
      yield ['ftruncate', file, size]
      throw error
    }
    yield ['writeFile', file, bytes.subarray(0, size)]
    yield ['ftruncate', file, bytes.length]
    yield ['fsync', file]
    return yield ['fstat', file]
  } finally {
    yield ['close', file]
  }
}

/** A renaming survives a power cut only when its folder is on the disk, too. */
export function* flush(folder: string): Steps<void> {
  const file: number = yield ['open', folder, 'r']
  try {
    yield ['fsync', file]
  } finally {
    yield ['close', file]
  }
}

/** Takes away what the user's own programs left here when they were killed. Others may be writing just now. */
function* clear(folder: string, before: number): Steps<void> {
  const names: string[] = yield ['readdir', folder]
  for (const name of names.filter(each => each.startsWith(mark))) {
    const left = path.join(folder, name)
    const { uid, mtimeMs }: fs.Stats = yield ['lstat', left]
    if (uid === (process.geteuid?.() ?? uid) && mtimeMs < before) yield* remove(left)
  }
}

function* remove(file: string): Steps<void> {
  yield ['unlink', file]
}
