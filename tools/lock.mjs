import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'

const file = path.join(import.meta.dirname, '../.build/lock')

/** Several people and programs may build in one folder at once: one works, the others wait for it. */
export async function alone(work) {
  mkdirSync(path.dirname(file), { recursive: true })
  while (!take()) await sleep(20)
  try {
    return await work()
  } finally {
    rmSync(file, { force: true })
  }
}

function take() {
  try {
    writeFileSync(file, String(process.pid), { flag: 'wx' })
    return true
  } catch (error) {
    if (error.code !== 'EEXIST') throw error
    if (!holderLives()) rmSync(file, { force: true })
    return false
  }
}

function holderLives() {
  try {
    const holder = Number(readFileSync(file, 'utf8'))
    if (holder) process.kill(holder, 0) // 0 asks only whether it is there
    return true
  } catch ({ code }) {
    return code !== 'ESRCH'
  }
}
