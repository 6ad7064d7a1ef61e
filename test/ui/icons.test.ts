/*
 * Compares two sets of icon names taken from the application folder by pattern matching. One holds
 * the names that icons.css draws, the other those needed by element classes, toolbox and quick
 * edit files, and sources. Each needed name has to be drawn.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { test } from 'node:test'

const app = path.join(import.meta.dirname, '../../app')
/**
 * The patterns below are written with forward slashes, so Windows separators are replaced first.
 */
const files = (readdirSync(app, { recursive: true }) as string[]).map(name => name.replaceAll('\\', '/'))
const read = (pattern: RegExp) =>
  files.filter(name => pattern.test(name)).map(name => readFileSync(path.join(app, name), 'utf8'))
const found = (pattern: RegExp) => (text: string) => [...text.matchAll(pattern)].map(([, name]) => name!)

test('every element class, toolbox item and button has its icon', () => {
  const drawn = new Set(read(/^src\/static\/styles\/icons\.css$/).flatMap(found(/^\.(icon-[\w-]+) \{/gm)))

  // All metamodels go into one table, so a chain of super classes may lead from one file into
  // another.
  const metaclasses: Record<string, { kind: string; super?: string }> = Object.assign(
    {},
    ...read(/\/metamodel\.json$/).map(text => JSON.parse(text)),
  )
  const isView = (name?: string): boolean =>
    name !== undefined && (name === 'View' || isView(metaclasses[name]?.super))
  const elements = Object.keys(metaclasses).filter(
    name => metaclasses[name]!.kind === 'class' && !isView(name),
  )

  // The lookahead drops a name that breaks off at a hyphen, such as the fixed part of one that is
  // put together at run time.
  const used = [
    ...elements.map(name => `icon-${name}`),
    ...read(/\/(toolbox|quickedits)\/[^/]+\.json$/).flatMap(found(/"icon": "(icon-[\w-]+)"/g)),
    ...read(/^(src|extensions)\/.*\.(ts|html)$/).flatMap(found(/\b(icon-tool-\w+(?:-\w+)*)(?![\w-])/g)),
  ]
  const missing = new Set(used.filter(name => !drawn.has(name)))
  assert.deepEqual([...missing], [], 'draw these in the folder icons of their notation')
})
