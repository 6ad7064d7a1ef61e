/*
 * Adds the command that imports an older file in place of the open project, with a path given or
 * chosen in a dialog.
 */
import { replaceProject } from 'tessaly/commands/file.js'
import { unusedParts } from 'tessaly/engine/reporting.js'

const FILTERS = [
  { name: 'Tessaly 1 Files', extensions: ['uml'] },
  { name: 'All Files', extensions: ['*'] },
]

export function init(): void {
  app.commands.register('tessaly-v1:import', importProject, 'File: Import Tessaly 1 File...')
}

/** Answers the project; null or false when the open one stays. */
async function importProject(given?: string): Promise<any> {
  const path = given || (await app.dialogs.showOpenDialog('Import Tessaly 1 File', null, FILTERS))[0]
  if (!path) return null
  const { getLeftOut, loadFile } = await import('./load-file.js') // seldom needed
  return replaceProject(() => {
    const project = loadFile(path, problem =>
      app.dialogs.showErrorDialog(`Failed to open ${path}\n${problem}`),
    )
    // The tally is asked for only after a successful load: after a failure it could still be that
    // of an earlier file.
    if (project && getLeftOut().size > 0) app.toast.warning(unusedParts(getLeftOut()))
    return project
  })
}
