/*
 * Asks the user which files or folder to open, or under what name to save. Both exported functions
 * go through `window.whileAsking` to `choose`, which runs the system's dialog as a separate
 * program and takes the paths from its output, one on each line. When there is no such program, or
 * it fails or prints nothing, the same question is put in a box of the window. A cancelled dialog
 * ends as an empty list, which saving turns into null.
 */
import { execFile } from 'node:child_process'
import os from 'node:os'
import path from 'node:path'
import { promisify } from 'node:util'
import { files } from './files-node.js'
import { type FileFilter, type FileQuestion, systemDialog } from './system-dialogs.js'
import type { NativeWindow } from './window.js'

export interface FileDialogOptions {
  title?: string
  filters?: FileFilter[]
  /** A file or folder to begin with. */
  defaultPath?: string
  /** "openDirectory" asks for a folder, "multiSelections" allows several files. */
  properties?: string[]
}

/** Answers the chosen paths; none when the user cancelled. */
export function showOpenDialog(window: NativeWindow, options: FileDialogOptions): Promise<string[]> {
  const { properties = [] } = options
  const kind = properties.includes('openDirectory') ? 'folder' : 'open'
  return window.whileAsking(() => choose(window, kind, options, properties.includes('multiSelections')))
}

/** Answers null when the user cancelled. A name without an ending gets the one of the first filter. */
export function showSaveDialog(window: NativeWindow, options: FileDialogOptions): Promise<string | null> {
  return window.whileAsking(async () => {
    const [chosen] = await choose(window, 'save', options)
    const ending = options.filters?.[0]?.extensions[0] ?? '*'
    // With "json" as the first ending, "notes" becomes "notes.json", while "notes.v2" counts as
    // having one and stays. The completed name is another file than the chosen one, so whether it
    // may be replaced is asked here; a refusal counts as cancelling.
    if (!chosen || path.extname(chosen) || ending === '*') return chosen ?? null
    const complete = `${chosen}.${ending}`
    return !files.exists(complete) || (await mayReplace(window, complete)) ? complete : null
  })
}

async function choose(
  window: NativeWindow,
  kind: FileQuestion['kind'],
  { title = '', filters = [], defaultPath = '' }: FileDialogOptions,
  several = false,
): Promise<string[]> {
  // An absolute default path wins over the home folder, a relative one is taken from there, and an
  // empty one gives the home folder itself.
  const question = { kind, title, filters, several, ...placeOf(path.resolve(os.homedir(), defaultPath)) }
  const dialog = window.options.hidden ? undefined : systemDialog(question)
  if (!dialog) return chooseInBox(window, question)
  const { program, values, environment } = dialog
  try {
    const { stdout } = await promisify(execFile)(program, values, { env: { ...process.env, ...environment } })
    const chosen = stdout.split(/\r?\n/).filter(Boolean)
    if (chosen.length > 0) return chosen
    console.error(`The file dialog of ${program} has ended without an answer.`)
  } catch (error: any) {
    // A cancelled dialog must not lead on to the box: the user would be asked the same again.
    if (dialog.isCancelled(error)) return []
    console.error(`The file dialog of ${program} has failed: ${error.stderr || error.code}`)
  }
  return chooseInBox(window, question)
}

/** Some systems show no dialog at all when it would begin in a folder that isn't there. */
function placeOf(start: string): { folder: string; name: string } {
  if (files.isFolder(start)) return { folder: start, name: '' }
  const folder = path.dirname(start)
  return { folder: files.isFolder(folder) ? folder : os.homedir(), name: path.basename(start) }
}

/** For systems without a dialog that works: saving must never fail for want of one. */
async function chooseInBox(
  window: NativeWindow,
  { kind, title, folder, name }: FileQuestion,
): Promise<string[]> {
  const action = kind === 'save' ? 'Save' : 'Open'
  let message = kind === 'folder' ? 'Path of the folder:' : 'Path of the file:'
  // Each round begins with what was entered last, so the user corrects a path instead of typing it
  // again.
  for (let value = path.join(folder, '/', name); ; ) {
    const answer = await window.ask({ title, message, value, buttons: [action, 'Cancel'] })
    if (answer.button !== 0) return []
    // "~/a" becomes "./a" and so lies in the home folder; "~a" stays an ordinary name.
    value = path.resolve(os.homedir(), answer.value.replace(/^~(?=\/|$)/, '.'))
    const there = files.exists(value)
    if (kind === 'save' && files.isFolder(value)) message = 'This is a folder. Add the name of the file:'
    else if (kind === 'save' && !files.isFolder(path.dirname(value)))
      message = 'There is no such folder. Path of the file:'
    else if (kind === 'save' && there && !(await mayReplace(window, value))) continue
    else if (kind !== 'save' && !there) message = 'There is nothing under this path. Another one:'
    else return [value]
  }
}

async function mayReplace(window: NativeWindow, file: string): Promise<boolean> {
  const message = `${path.basename(file)} exists already. Do you want to replace it?`
  return (await window.messageBox({ type: 'warning', message, buttons: ['Replace', 'Cancel'] })) === 0
}
