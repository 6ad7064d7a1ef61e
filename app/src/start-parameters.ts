import type { PlainTally } from './core/files/tally.js'

/** What a window is opened for. The host writes it into the address of the window's page. */
export interface StartParameters {
  /** The project file to open. */
  fileToOpen?: string
  /** A template to begin a new project with. */
  template?: string
  /** Go on with the file opened last, if the user wants that. */
  loadWorking?: boolean
  /** Nobody sees the window: it serves one request of the command line. */
  hide?: boolean
  /** It has the model and what draws it, but no menus, panels and toolboxes. */
  onlyModel?: boolean
  devTools?: boolean
}

/** A copy of unsaved work that a window has left which ended without a farewell. */
export interface LeftCopy {
  file: string
  /** What the project's own file held beyond the project, and so beyond this copy. */
  skipped: PlainTally
  /** The last page that opened it crashed or hung. */
  isHarmful: boolean
}

export function readStartParameters(): StartParameters {
  return JSON.parse(new URLSearchParams(location.search).get('initParams') ?? '{}')
}
