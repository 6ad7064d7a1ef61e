/*
 * Holds the imports of the application's sources against the table in docs/architecture.md. The
 * table is parsed once while the module loads, into a map from folder to permitted folders, and
 * two of the tests walk the app folder and look up each import there. Every test gathers its
 * violations in a list and compares that with an empty one, so a failure shows them together.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { test } from 'node:test'

const root = path.join(import.meta.dirname, '..')

/** Each folder or file with those that it may import, as the table in docs/architecture.md says: its row, and the last column. */
const allowed = new Map<string, string[]>()
const table = readFileSync(path.join(root, 'docs/architecture.md'), 'utf8')
// Rows are read from top to bottom, because "all above" takes the keys gathered so far; moving a
// row changes what it permits.
for (const row of table.match(/^\| `app\/.*/gm)!) {
  const [own, , others] = row
    .split('|')
    .slice(1)
    .map(cell =>
      cell.trim() === 'all above'
        ? [...allowed.keys()]
        : [...cell.matchAll(/`([^`]+)`/g)].map(([, name]) => name.replace(/^app\/(src\/)?/, '')),
    )
  // Folders that share a row may import one another as well as themselves.
  for (const folder of own) allowed.set(folder, [...own, ...others])
}

/**
 * Longest names come first, so that a file in core/layout is found under that folder, if it has a
 * row, and not under core.
 */
const folders = [...allowed.keys()].sort((a, b) => b.length - a.length)
const folderOf = (file: string) =>
  folders.find(folder => file.startsWith(`${folder}/`) || file.replace(/\.js$/, '.ts') === folder)

/** What a file of the application imports, by the names that the table uses. */
function importsOf(file: string, name: string): string[] {
  const text = readFileSync(path.join(root, 'app', file), 'utf8')
  // Only paths that end in .js count, which passes over node: modules. From core/a.ts, both
  // './b.js' and 'tessaly/core/b.js' become core/b.js.
  return Array.from(text.matchAll(/\b(?:from |import |import\()'([^']+\.js)'/g), ([, imported]) =>
    imported.startsWith('.')
      ? path.posix.join(path.posix.dirname(name), imported)
      : imported.replace(/^tessaly\//, ''),
  )
}

test('every folder imports only what the table of folders allows', () => {
  const wrong: string[] = []
  for (const file of readdirSync(path.join(root, 'app'), { recursive: true }) as string[]) {
    const name = file.replaceAll('\\', '/').replace(/^src\//, '')
    const folder = folderOf(name)
    if (!folder || !/(?<!\.d)\.ts$/.test(name)) continue
    for (const target of importsOf(file, name)) {
      const other = folderOf(target)
      if (other && !allowed.get(folder)!.includes(other)) wrong.push(`${name} imports ${target}`)
    }
  }
  assert.deepEqual(wrong, [])
})

/** The rooms with one door, the file of their name, as the table says. */
const rooms = [...allowed.keys()].flatMap(floor => {
  const [row] = table.match(new RegExp(`^\\| \`app/src/${floor}\` .*`, 'm')) ?? ['']
  const [, names = ''] = /one door(?: each)?: ([^;|]*)/.exec(row) ?? []
  return [...names.matchAll(/`(\w+)`/g)].map(([, name]) => `${floor}/${name}`)
})

test('whoever needs something of a room with a door comes in by that', () => {
  // Without this check, a change in the table's wording could leave the list of rooms empty, and
  // the test would pass without testing anything.
  assert.ok(rooms.includes('core/layout') && rooms.includes('engine/consequences'), 'the table names them')
  const wrong: string[] = []
  for (const file of readdirSync(path.join(root, 'app'), { recursive: true }) as string[]) {
    const name = file.replaceAll('\\', '/').replace(/^src\//, '')
    if (!/(?<!\.d)\.ts$/.test(name)) continue
    for (const target of importsOf(file, name)) {
      const room = rooms.find(each => target.startsWith(`${each}/`))
      if (!room || name.startsWith(`${room}/`)) continue
      // The door of core/layout is core/layout/layout.js.
      if (target !== `${room}/${path.posix.basename(room)}.js`) wrong.push(`${name} imports ${target}`)
    }
  }
  assert.deepEqual(wrong, [])
})

test('notations import only those that their manifests name under "buildsOn"', () => {
  const home = path.join(root, 'app/extensions/essential')
  const wrong: string[] = []
  for (const notation of readdirSync(home)) {
    const manifest = JSON.parse(readFileSync(path.join(home, notation, 'package.json'), 'utf8'))
    const reachable = [notation, ...(manifest.buildsOn ?? [])]
    for (const file of readdirSync(path.join(home, notation), { recursive: true }) as string[]) {
      if (!/(?<!\.d)\.ts$/.test(file)) continue
      const name = path.posix.join(notation, file.replaceAll('\\', '/'))
      const text = readFileSync(path.join(home, name), 'utf8')
      for (const [, imported] of text.matchAll(/\b(?:from |import |import\()'(\.[^']+\.js)'/g)) {
        // The first segment is the notation: '../mindmap/x.js' in gcp/y.ts gives mindmap. A path
        // that leaves the home folder gives '..', which is reported too.
        const [other] = path.posix.join(path.posix.dirname(name), imported!).split('/')
        if (!reachable.includes(other!)) wrong.push(`${name} imports ${imported}`)
      }
    }
  }
  assert.deepEqual(wrong, [])
})
