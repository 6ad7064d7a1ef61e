import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { test } from 'node:test'

const root = path.join(import.meta.dirname, '..')

/** Each folder or file with those that it may import, as the table in docs/architecture.md says: its row, and the last column. */
const allowed = new Map<string, string[]>()
for (const row of readFileSync(path.join(root, 'docs/architecture.md'), 'utf8').match(/^\| `app\/.*/gm)!) {
  const [own, , others] = row
    .split('|')
    .slice(1)
    .map(cell =>
      cell.trim() === 'all above'
        ? [...allowed.keys()]
        : [...cell.matchAll(/`([^`]+)`/g)].map(([, name]) => name.replace(/^app\/(src\/)?/, '')),
    )
  for (const folder of own) allowed.set(folder, [...own, ...others])
}

const folders = [...allowed.keys()].sort((a, b) => b.length - a.length)
const folderOf = (file: string) =>
  folders.find(folder => file.startsWith(`${folder}/`) || file.replace(/\.js$/, '.ts') === folder)

test('every folder imports only what the table of folders allows', () => {
  const wrong: string[] = []
  for (const file of readdirSync(path.join(root, 'app'), { recursive: true }) as string[]) {
    const name = file.replaceAll('\\', '/').replace(/^src\//, '')
    const folder = folderOf(name)
    if (!folder || !/(?<!\.d)\.ts$/.test(name)) continue
    const text = readFileSync(path.join(root, 'app', file), 'utf8')
    for (const [, imported] of text.matchAll(/\b(?:from |import |import\()'([^']+\.js)'/g)) {
      const target = imported.startsWith('.')
        ? path.posix.join(path.posix.dirname(name), imported)
        : imported.replace(/^tessaly\//, '')
      const other = folderOf(target)
      if (other && !allowed.get(folder)!.includes(other)) wrong.push(`${name} imports ${target}`)
    }
  }
  assert.deepEqual(wrong, [])
})

test('who needs something of automatic layout comes in by its door', () => {
  const wrong: string[] = []
  for (const file of readdirSync(path.join(root, 'app'), { recursive: true }) as string[]) {
    const name = file.replaceAll('\\', '/')
    if (name.startsWith('src/core/layout/') || !/(?<!\.d)\.ts$/.test(name)) continue
    const text = readFileSync(path.join(root, 'app', file), 'utf8')
    if (/'[^']*\/layout\/(?!layout\.js)[\w-]+\.js'/.test(text)) wrong.push(name)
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
        const [other] = path.posix.join(path.posix.dirname(name), imported!).split('/')
        if (!reachable.includes(other!)) wrong.push(`${name} imports ${imported}`)
      }
    }
  }
  assert.deepEqual(wrong, [])
})
