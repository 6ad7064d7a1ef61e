#!/usr/bin/env node
// The command `tessaly`. Where nobody has built the program yet, its first call does so.
import { existsSync } from 'node:fs'

const program = new URL('../src/main-process/main.js', import.meta.url)
if (!existsSync(program)) {
  const { prepare } = await import('../../tools/prepare.mjs')
  await prepare()
}
await import(program)
