import assert from 'node:assert/strict'
import { spawnSync } from 'node:child_process'
import { mkdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'

/** Installs extensions in the user's folder, each with this `main.js`. */
export function install(folder: string, extensions: Record<string, string>): void {
  for (const [name, text] of Object.entries(extensions)) {
    const place = path.join(folder, 'extensions/user', name)
    mkdirSync(place, { recursive: true })
    writeFileSync(path.join(place, 'main.js'), text)
  }
}

/** Starts a program in which one of them logs "Forever" and hangs, and ends it so. */
export function hangUntil(end: 'close' | 'crash'): void {
  const stage = path.join(import.meta.dirname, 'hanging-stage.js')
  const options = { encoding: 'utf8', timeout: 300_000 } as const // only against waiting for ever
  const { status, stderr } = spawnSync(process.execPath, [stage, end], options)
  assert.equal(status, 0, stderr)
}
