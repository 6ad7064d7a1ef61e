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
    const outer = path.dirname(path.resolve(folder))
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT' || existsSync(outer)) throw error
    makeFolder(outer, mode)
    makeFolder(folder, mode)
  }
}
