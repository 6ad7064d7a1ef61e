/** The whole program with the small notation for tests installed, as a user would install an extension. */
import { mkdirSync, symlinkSync } from 'node:fs'
import path from 'node:path'
import { type Driver, startProgram, temporaryFolder } from './driver.js'

export async function startWithNotation(...values: string[]): Promise<Driver> {
  const data = temporaryFolder()
  process.env.TESSALY_DATA = data
  mkdirSync(path.join(data, 'extensions/user'), { recursive: true })
  symlinkSync(
    path.join(import.meta.dirname, 'notation'),
    path.join(data, 'extensions/user/sketch'),
    'junction',
  )
  return startProgram(...values)
}
