import { textOf } from '../core/error-text.js'
import { WORKING_FILE } from '../engine/project-manager.js'
import { unusedParts } from '../engine/reporting.js'
import { files } from '../platform/files.js'
import { host } from '../platform/host.js'
import { type LeftCopy, readStartParameters } from '../start-parameters.js'

/** What a crashed window left comes first, then what the window was opened for, else an untitled project. */
export async function openFirstProject(): Promise<void> {
  const left = host.call<LeftCopy | null>('take-backup')
  if (!left || !recover(left)) await openWanted()
  host.send('project-shown') // from here on the user knows what he gives up
}

async function openWanted(): Promise<void> {
  const { fileToOpen, template } = readStartParameters()
  const { commands } = app
  const workingFile = workingFileToOpen()
  if (fileToOpen) await commands.execute('project:open', fileToOpen)
  else if (template) await commands.execute('project:new', template)
  else if (workingFile && files.exists(workingFile)) await commands.execute('project:open', workingFile)
  else await commands.execute('project:new')
}

/** A large file takes as long as the panels and the extensions: it may come meanwhile. */
export async function readFirstProjectAhead(): Promise<void> {
  const file = readStartParameters().fileToOpen ?? workingFileToOpen()
  if (file) await files.readAhead(file)
}

function workingFileToOpen(): string | null {
  const isWanted = readStartParameters().loadWorking && app.preferences.get('general.working-file', false)
  return isWanted ? host.store.get(WORKING_FILE) : null
}

/** The project has no file now: the user decides whether it replaces the old one. Answers false when it can't be read. */
function recover({ file, skipped, isHarmful }: LeftCopy): boolean {
  const { project, repository, toast, dialogs } = app
  let whole: string | null = null
  try {
    if (isHarmful) throw new Error('The last window that opened it stopped working.')
    if (!project.recover(file, skipped)) throw new Error('The file is empty.')
    if (project.skipped.elements > skipped.elements) whole = host.call('keep-backup')
  } catch (error) {
    console.error('Failed to load backup file.', error)
    dialogs.showErrorDialog(
      `The copy of your unsaved work can't be read. It stays here:\n${file}\n${textOf(error)}`,
    )
    host.send('leave-backup') // another release may read it
    return false
  }
  repository.setModified(true)
  toast.error('App was unexpectedly terminated. Auto backup file has loaded.')
  if (project.skipped.size > 0) toast.warning(unusedParts(project.skipped))
  if (whole) toast.info(`A copy with these parts stays here: ${whole}`)
  return true
}
