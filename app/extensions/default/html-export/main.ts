/*
 * Registers the command that exports the project as HTML docs: a path given with the command is
 * used as it stands, a folder picked in the dialog gets a subfolder for them, and without a choice
 * nothing is written.
 */
import { reported, reporting } from 'tessaly/engine/reporting.js'
import { join } from 'tessaly/platform/files.js'

/** Within a folder that the user has chosen. */
const DOC_FOLDER = 'html-docs'

export function init(): void {
  app.commands.register('html-export:export', reported(exportDocs), 'Export to HTML...')
}

async function exportDocs(given?: string): Promise<void> {
  const title = 'Select a folder where HTML docs to be exported'
  const asFolder = { properties: ['openDirectory', 'createDirectory'] }
  const chosen = given || (await app.dialogs.showOpenDialog(title, null, undefined, asFolder))[0]
  if (!chosen) return
  await reporting('Failed to export HTML docs.', !given, async () => {
    const { exportToHTML } = await import('./export.js') // seldom needed
    await exportToHTML(given || join(chosen, DOC_FOLDER), true)
  })
}
