import { readdirSync } from 'node:fs'
import path from 'node:path'

const appPath = path.join(import.meta.dirname, '../..')

/** Whether there are extensions that don't belong to the program: they may need any part of a window. */
export const hasExtensions = (userPath: string) =>
  !isEmpty(path.join(appPath, 'extensions/dev')) || !isEmpty(path.join(userPath, 'extensions/user'))

export const hasFonts = (userPath: string) => !isEmpty(path.join(userPath, 'fonts'))

function isEmpty(folder: string): boolean {
  try {
    return readdirSync(folder).length === 0
  } catch {
    return true
  }
}
