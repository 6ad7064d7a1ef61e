import type { Stats } from 'node:fs'
import path from 'node:path'
import { attempt, type Steps } from './file-steps.js'

/** Follows the links on the way to a place as the system does, which may not exist yet. Those of other users are refused. */
export function* refuseForeignLinks(name: string): Steps<void> {
  const trusted = [process.geteuid?.(), 0, ((yield ['stat', '/']) as Stats).uid]
  let [place, rest] = start(path.resolve(name))
  for (let links = 0; rest.length > 0; ) {
    const next = path.join(place, rest.shift()!)
    const entry = yield* attempt(entryAt(next))
    if (!entry || links > 40) return // the system says what is wrong with so many
    if (!entry.isSymbolicLink()) {
      place = next
      continue
    }
    if (!trusted.includes(entry.uid))
      throw Object.assign(new Error(`EACCES: somebody else has made the link '${next}'`), { code: 'EACCES' })
    links++
    const [beginning, more] = start(path.resolve(place, yield ['readlink', next]))
    ;[place, rest] = [beginning, [...more, ...rest]]
  }
}

function start(name: string): [root: string, names: string[]] {
  const { root } = path.parse(name)
  return [root, name.slice(root.length).split(path.sep).filter(Boolean)]
}

export function* entryAt(name: string): Steps<Stats> {
  return yield ['lstat', name]
}
