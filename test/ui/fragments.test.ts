/*
 * Reads each entry of the folder of page fragments and collects the names that follow double
 * braces. A name marked as a partial must have its own .html file in that folder, and any other
 * name that starts with a capital must be a key of Strings.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { test } from 'node:test'
import { Strings } from 'tessaly/strings.js'

const folder = path.join(import.meta.dirname, '../../app/src/static/html-contents')

test('the interface texts and fragments that page fragments name are there', () => {
  const fragments = readdirSync(folder)
  const missing = fragments.flatMap(name => {
    // The first group takes whatever stands between the braces and the name: "{{> head" gives the
    // sign "> " and the key "head", which is looked up as head.html.
    const marks = readFileSync(path.join(folder, name), 'utf8').matchAll(/\{\{(\W*)([\w-]+)/g)
    return [...marks]
      .filter(([, sign, key]) =>
        sign.startsWith('>') ? !fragments.includes(`${key}.html`) : /^[A-Z]/.test(key) && !(key in Strings),
      )
      .map(([mark]) => `${name}: ${mark}`)
  })
  assert.deepEqual(missing, [])
})
