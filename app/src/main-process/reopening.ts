import type { StartParameters } from '../start-parameters.js'

const REOPEN = '--reopen='

/** With this value the program tells its next start which windows it had. */
export const reopening = (windows: StartParameters[]) => REOPEN + JSON.stringify(windows)

export function windowsToReopen(values: string[]): StartParameters[] | undefined {
  const value = values.find(each => each.startsWith(REOPEN))
  return value && JSON.parse(value.slice(REOPEN.length))
}
