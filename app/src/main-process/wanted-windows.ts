import path from 'node:path'
import type { StartParameters } from '../start-parameters.js'

const REOPEN = '--reopen='

/** With this value the program tells its next start which windows it had. */
export const reopening = (windows: StartParameters[]) => REOPEN + JSON.stringify(windows)

/** The windows that a start with these values is asked for. */
export function wantedWindows(values: string[]): StartParameters[] {
  const again = values.find(value => value.startsWith(REOPEN))
  if (again) return JSON.parse(again.slice(REOPEN.length))
  const file = values.find(value => !value.startsWith('-'))
  return [file ? { fileToOpen: path.resolve(file) } : { loadWorking: true }]
}
