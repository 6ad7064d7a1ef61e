import { WORKING_FILE } from '../engine/project-manager.js'
import { files } from '../platform/files.js'
import { host } from '../platform/host.js'
import { readStartParameters } from '../start-parameters.js'

/** What a crashed window left comes first, then what the window was opened for, else an untitled project. */
export async function openFirstProject(): Promise<void> {
  const backup = host.call<string | null>('take-backup')
  if (backup && recover(backup)) return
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
function recover(backup: string): boolean {
  try {
    if (!app.project.loadAsTemplate(backup)) throw new Error('The file is empty.')
  } catch (error) {
    console.error('Failed to load backup file.', error)
    host.send('forget-backup', false) // the file stays: another release may read it
    return false
  }
  app.repository.setModified(true)
  app.toast.error('App was unexpectedly terminated. Auto backup file has loaded.')
  return true
}
