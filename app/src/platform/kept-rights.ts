import type { Stats } from 'node:fs'
import { attempt, type Steps } from './file-steps.js'

/** A file that is about to replace another one, open and without content yet. */
export interface Successor {
  name: string
  file: number
}

/** Lets the same people use a new file as the old one: its owner, its group, and whom its access list names. */
export function* keepRights(
  { name, file }: Successor,
  oldName: string,
  old: Stats,
  mode?: number,
): Steps<void> {
  const own: Stats = yield ['fstat', file]
  if (own.uid !== old.uid) yield* attempt(changeOwner(file, old.uid, old.gid)) // only root may
  const { uid, gid }: Stats = yield ['fstat', file]
  if (gid !== old.gid) yield* changeOwner(file, own.uid, old.gid)
  if (uid !== old.uid && (yield* attempt(findAccessList(oldName))))
    throw Object.assign(new Error(`EPERM: '${oldName}' would shut out its owner`), { code: 'EPERM' })
  if (mode === undefined) yield* attempt(copyAttributes(oldName, name))
  const wanted = mode ?? old.mode & 0o777
  const present: Stats = yield ['fstat', file]
  if ((present.mode & 0o7777) !== wanted) yield ['fchmod', file, wanted]
}

function* changeOwner(file: number, owner: number, group: number): Steps<void> {
  yield ['fchown', file, owner, group]
}

// Node knows nothing of access lists, and on Linux only these programs of the system tell and copy them.

function* findAccessList(name: string): Steps<boolean> {
  yield ['execFile', 'sh', ['-c', `ls -ld "$0" | grep -q '^[^ ]*+'`, name]] // fails when there is none
  return true
}

/** Its access list, also that there is none where the folder gives one to new files, and the tags of file managers. */
function* copyAttributes(from: string, to: string): Steps<void> {
  if (process.platform === 'linux')
    yield ['execFile', 'cp', ['--attributes-only', '--preserve=mode,xattr', from, to], { stdio: 'ignore' }]
}
