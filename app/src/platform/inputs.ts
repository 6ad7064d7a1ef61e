import type { BigIntStats } from 'node:fs'
import path from 'node:path'
import { attempt, type Steps } from './file-steps.js'

/** What a request of the command line reads, and whether the user's work may be saved there. */
const inputs = new Map<string, boolean>()

export const protect = (name: string, maySave = false) => void inputs.set(path.resolve(name), maySave)

/** Refuses to write over what is protected, whatever name leads there. */
export function* refuseInput(name: string, saves = false): Steps<void> {
  for (const [input, maySave] of inputs) {
    if (saves && maySave) continue
    const found = yield* attempt(statsOf(name))
    const stats = yield* attempt(statsOf(input)) // each time: another program may have replaced it
    if (!found || stats?.ino !== found.ino || stats.dev !== found.dev) continue
    throw Object.assign(new Error(`'${name}' is what this request reads: it stays as it is`), {
      code: 'EINPUT',
    })
  }
}

/** Some disks number their files beyond what a usual number can hold: neighbours would look the same. */
function* statsOf(name: string): Steps<BigIntStats> {
  return yield ['stat', name, { bigint: true }]
}
