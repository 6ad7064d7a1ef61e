import { existsSync, mkdirSync, statSync } from 'node:fs'
import path from 'node:path'

/**
 * Makes a folder with those around it; one that is there stays. Node's own way of doing so never ends where a folder
 * denies that it exists, as /proc does.
 */
export function makeFolder(folder: string, mode?: number): void {
  try {
    mkdirSync(folder, { mode })
  } catch (error) {
    if (existsSync(folder) && statSync(folder).isDirectory()) return
    const whole = path.resolve(folder)
    const outer = path.dirname(whole)
    const isOuterMissing = outer !== whole && !existsSync(outer) // nothing is around a drive
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT' || !isOuterMissing) throw error
    makeFolder(outer, mode)
    makeFolder(folder, mode)
  }
}
