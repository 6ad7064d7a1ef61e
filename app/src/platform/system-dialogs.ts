/** The system's own file dialogs. Those of Linux have been used; the others are written from documentation. */
import path from 'node:path'
import { findProgram } from './system.js'

export interface FileFilter {
  name: string
  /** Without the point; "*" for all files. */
  extensions: string[]
}

export interface FileQuestion {
  kind: 'open' | 'save' | 'folder'
  title: string
  /** Where the dialog begins. */
  folder: string
  /** The file that it proposes there; empty for none. */
  name: string
  filters: FileFilter[]
  several: boolean
}

/** How a program is asked to show its dialog and to print the chosen paths, one a line. */
interface DialogCommand {
  values: string[]
  environment?: Record<string, string>
  /** Nothing was chosen because the user wanted it so. Every other end without a path is a failure. */
  isCancelled(end: { code?: unknown; stderr?: string }): boolean
}

/** Undefined where the system has none. */
export function systemDialog(question: FileQuestion): (DialogCommand & { program: string }) | undefined {
  for (const [name, request] of Object.entries(programs[process.platform] ?? programs.linux)) {
    const program = findProgram(name)
    if (program) return { program, ...request(question) }
  }
}

const programs: Record<string, Record<string, (question: FileQuestion) => DialogCommand>> = {
  linux: { zenity, kdialog },
  darwin: { osascript },
  win32: { powershell },
}

/** Programs that can't show their dialog end with 1. Where we may choose, "Cancel" ends with this. */
const CANCELLED = 9

const patterns = ({ extensions }: FileFilter) => extensions.map(each => (each === '*' ? '*' : `*.${each}`))
/** The bar stands between names and patterns. */
const withoutBar = ({ name }: FileFilter) => name.replaceAll('|', '/')

function zenity({ kind, title, folder, name, filters, several }: FileQuestion): DialogCommand {
  const flags = {
    open: several ? ['--multiple', '--separator=\n'] : [],
    save: ['--save', '--confirm-overwrite'],
    folder: ['--directory'],
  }
  const choice = filters.map(each => `--file-filter=${withoutBar(each)} | ${patterns(each).join(' ')}`)
  const start = `--filename=${path.join(folder, '/', name)}`
  return {
    values: ['--file-selection', `--title=${title}`, start, ...flags[kind], ...choice],
    environment: { ZENITY_CANCEL: `${CANCELLED}`, ZENITY_ESC: `${CANCELLED}` },
    isCancelled: ({ code }) => code === CANCELLED,
  }
}

function kdialog({ kind, title, folder, name, filters, several }: FileQuestion): DialogCommand {
  const action = { open: '--getopenfilename', save: '--getsavefilename', folder: '--getexistingdirectory' }
  const lines = filters.map(filter => `${filter.name} (${patterns(filter).join(' ')})`)
  const choice = kind === 'folder' ? [] : [lines.join('\n')]
  const many = several ? ['--multiple', '--separate-output'] : []
  return {
    values: ['--title', title, ...many, action[kind], path.join(folder, '/', name), ...choice],
    isCancelled: ({ code }) => code === 1, // without a display it is aborted
  }
}

// What the question says reaches both scripts as values, never as part of the script.

function osascript({ kind, title, folder, name, several }: FileQuestion): DialogCommand {
  const command = { open: 'choose file', save: 'choose file name', folder: 'choose folder' }[kind]
  const more =
    kind === 'save' ? 'default name (item 2 of argv)' : several ? 'with multiple selections allowed' : ''
  const script = `on run argv
    set startFolder to (POSIX file (item 1 of argv)) as alias
    set chosenFiles to ${command} with prompt (item 3 of argv) default location startFolder ${more}
    if class of chosenFiles is not list then set chosenFiles to {chosenFiles}
    set thePaths to ""
    repeat with oneFile in chosenFiles
      set thePaths to thePaths & POSIX path of oneFile & linefeed
    end repeat
    return thePaths
  end run`
  return {
    values: ['-e', script, folder, name, title],
    isCancelled: ({ stderr = '' }) => stderr.includes('(-128)'), // each error ends with the same status
  }
}

function powershell({ kind, title, folder, name, filters, several }: FileQuestion): DialogCommand {
  const type = { open: 'OpenFileDialog', save: 'SaveFileDialog', folder: 'FolderBrowserDialog' }[kind]
  const settings =
    kind === 'folder'
      ? '$dialog.Description = $env:DIALOG_TITLE; $dialog.SelectedPath = $env:DIALOG_FOLDER'
      : `$dialog.Title = $env:DIALOG_TITLE; $dialog.Filter = $env:DIALOG_FILTER
         $dialog.InitialDirectory = $env:DIALOG_FOLDER; $dialog.FileName = $env:DIALOG_NAME`
  // Without an owner that lies above all windows the dialog would open behind ours.
  const script = `$ErrorActionPreference = 'Stop'
    [Console]::OutputEncoding = New-Object System.Text.UTF8Encoding
    Add-Type -AssemblyName System.Windows.Forms
    $dialog = New-Object System.Windows.Forms.${type}
    ${settings}
    ${several ? '$dialog.Multiselect = $true' : ''}
    $owner = New-Object System.Windows.Forms.Form -Property @{ TopMost = $true }
    if ($dialog.ShowDialog($owner) -ne 'OK') { exit ${CANCELLED} }
    ${kind === 'folder' ? '$dialog.SelectedPath' : '$dialog.FileNames'}`
  return {
    values: ['-NoProfile', '-STA', '-Command', script],
    environment: {
      DIALOG_TITLE: title,
      DIALOG_FOLDER: folder,
      DIALOG_NAME: name,
      DIALOG_FILTER: filters.map(each => `${withoutBar(each)}|${patterns(each).join(';')}`).join('|'),
    },
    isCancelled: ({ code }) => code === CANCELLED,
  }
}
