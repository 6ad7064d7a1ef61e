#!/usr/bin/env node
import './needed-node.cjs'
import { existsSync } from 'node:fs'

void start() // to wait for it here is more than the oldest versions can read

/** The command `tessaly`. Where nobody has built the program yet, its first call does so. */
async function start() {
  const program = new URL('../src/main-process/main.js', import.meta.url)
  if (!existsSync(program)) {
    const { prepare } = await import('../../tools/prepare.mjs')
    await prepare()
  }
  await import(program)
}
