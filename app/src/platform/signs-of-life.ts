import { readFileSync, statSync, utimes, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { makeFolder } from './make-folder.js'
import { startOfSystem } from './system.js'

const MINUTE = 60_000

/** Laptops change their name with the network, and each start of the system has another number. */
const machine = [os.hostname(), startOfSystem()].filter(Boolean)

/** Names the running program in what it leaves for other ones. */
export const thisProgram = JSON.stringify({ machine, number: process.pid })

/** Each minute the files that the program is using get a new time: other machines and containers know it by nothing else. */
export function showLife(filesInUse: () => Iterable<string>): void {
  const touch = (file: string) => utimes(file, new Date(), new Date(), () => {})
  setInterval(() => Array.from(filesInUse(), touch), MINUTE).unref()
}

/** Whether the program may still run that used a file until then. On this machine its process tells. */
export function mayRun(program: string, lastSign: Date): boolean {
  const age = Date.now() - lastSign.getTime()
  if (age > 5 * MINUTE) return false
  try {
    const { machine: names, number } = JSON.parse(program)
    if (!names.some((name: string) => machine.includes(name))) return true
    return age < os.uptime() * 1000 && isRunning(number) // when a machine starts again, so do the numbers
  } catch {
    return false // another release has named it, or half a name is there
  }
}

/** Takes a folder that only one program at a time may use. Answers false while another may, or when the disk is full. */
export function takeFolder(folder: string): boolean {
  const mark = path.join(folder, 'used-by.json')
  try {
    if (mayRun(readFileSync(mark, 'utf8'), statSync(mark).mtime)) return false
  } catch {
    // nobody does
  }
  try {
    makeFolder(folder)
    writeFileSync(mark, thisProgram)
  } catch {
    return false
  }
  showLife(() => [mark])
  return true
}

function isRunning(process_: number): boolean {
  if (process_ === process.pid) return false // an earlier one had the same number
  try {
    process.kill(process_, 0)
    return true
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM'
  }
}
