/** Everything that differs between operating systems. Run on Linux with X11; the rest is written from documentation. */
import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { chmodSync, existsSync, statSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { makeFolder } from './make-folder.js'

const { env, platform } = process

const linuxBrowsers = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
]
const macBrowsers = ['Google Chrome', 'Microsoft Edge', 'Chromium']
const windowsBrowsers = ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe']

/** TESSALY_BROWSER names a browser that stands elsewhere. */
export function findBrowser(): string | undefined {
  if (env.TESSALY_BROWSER) return env.TESSALY_BROWSER
  if (platform === 'darwin') {
    return macBrowsers.map(name => `/Applications/${name}.app/Contents/MacOS/${name}`).find(existsSync)
  }
  if (platform === 'win32') {
    const folders = [env.ProgramFiles, env['ProgramFiles(x86)'], env.LocalAppData].filter(
      folder => folder !== undefined,
    )
    return folders.flatMap(folder => windowsBrowsers.map(name => path.join(folder, name))).find(existsSync)
  }
  return findProgram(...linuxBrowsers)
}

export function findProgram(...names: string[]): string | undefined {
  const folders = (env.PATH ?? '').split(path.delimiter)
  return names.flatMap(name => folders.map(folder => path.join(folder, name))).find(existsSync)
}

/** The browser's sandbox refuses to run as root; --test-type hides the warning bar about its absence. */
export const sandboxFlags = () => (process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : [])

/** Linux draws the title bar above a window's bounds: at the screen's upper edge nobody could reach it. */
export const roomForTitle = platform === 'linux' ? 36 : 0

/** Where the program keeps what belongs to the user. TESSALY_DATA names another folder. */
export function userDataFolder(name: string): string {
  if (env.TESSALY_DATA) return path.resolve(env.TESSALY_DATA)
  const home = os.homedir()
  if (platform === 'darwin') return path.join(home, 'Library/Application Support', name)
  if (platform === 'win32') return path.join(env.AppData ?? path.join(home, 'AppData/Roaming'), name)
  return path.join(env.XDG_CONFIG_HOME || path.join(home, '.config'), name)
}

/** Makes the user's folder, which others can't enter. One that TESSALY_DATA names stays as it is: others may need it. */
export function makeUserFolder(folder: string): void {
  makeFolder(folder, 0o700)
  if (!env.TESSALY_DATA && statSync(folder).uid === process.getuid?.()) chmodSync(folder, 0o700)
}

/** Where the first start of the program listens for later ones: in a folder that only the user can enter. */
export function socketAddress(folder: string): string {
  if (platform === 'win32') return `\\\\.\\pipe\\tessaly-${createHash('sha1').update(folder).digest('hex')}`
  const own = path.join(folder, 'run')
  makeFolder(own, 0o700)
  chmodSync(own, 0o700)
  return path.join(own, 'first.socket')
}

/** Opens an address in the system's own browser or mail program. Answers false for kinds that could start something else. */
export function openExternal(address: string): boolean {
  const url = URL.canParse(address) ? new URL(address) : null
  if (!url || !['http:', 'https:', 'mailto:'].includes(url.protocol)) return false
  const openers: Record<string, string[]> = {
    darwin: ['open'],
    win32: ['rundll32', 'url.dll,FileProtocolHandler'],
  }
  const [program, ...values] = openers[platform] ?? ['xdg-open']
  spawn(program, [...values, url.href], { detached: true, stdio: 'ignore' })
    .on('error', ({ message }) => console.error(`Cannot open ${url.href}: ${message}`))
    .unref()
  return true
}

export interface FileFilter {
  name: string
  /** Without the point; "*" for all files. */
  extensions: string[]
}

export interface FileQuestion {
  kind: 'open' | 'save' | 'folder'
  title: string
  /** A folder (it ends with a slash) or a file to begin with. */
  start: string
  filters: FileFilter[]
  several: boolean
}

/**
 * The command that shows the system's own file dialog. It prints the chosen paths, one a line, and ends with the
 * status 1 when nothing was chosen. Undefined where there is none.
 */
export function fileDialogCommand(
  question: FileQuestion,
): [program: string, ...values: string[]] | undefined {
  if (platform === 'darwin') return ['osascript', '-e', macDialog(question), question.title, question.start]
  if (platform === 'win32') return ['powershell', '-NoProfile', '-STA', '-Command', windowsDialog(question)]
  const zenity = findProgram('zenity')
  if (zenity) return [zenity, ...zenityFlags(question)]
  const kdialog = findProgram('kdialog')
  return kdialog ? [kdialog, ...kdialogFlags(question)] : undefined
}

const patterns = ({ extensions }: FileFilter) => extensions.map(each => (each === '*' ? '*' : `*.${each}`))

function zenityFlags({ kind, title, start, filters, several }: FileQuestion): string[] {
  return [
    '--file-selection',
    `--title=${title}`,
    `--filename=${start}`,
    ...{
      open: several ? ['--multiple', '--separator=\n'] : [],
      save: ['--save', '--confirm-overwrite'],
      folder: ['--directory'],
    }[kind],
    ...filters.map(
      filter => `--file-filter=${filter.name.replaceAll('|', '/')} | ${patterns(filter).join(' ')}`,
    ),
  ]
}

function kdialogFlags({ kind, title, start, filters, several }: FileQuestion): string[] {
  const action = { open: '--getopenfilename', save: '--getsavefilename', folder: '--getexistingdirectory' }[
    kind
  ]
  const lines = filters.map(filter => `${filter.name} (${patterns(filter).join(' ')})`)
  const choice = kind === 'folder' ? [] : [lines.join('\n')]
  return ['--title', title, ...(several ? ['--multiple', '--separate-output'] : []), action, start, ...choice]
}

// The texts of the question reach both scripts as values, never as part of the script.
function macDialog({ kind, several }: FileQuestion): string {
  const start = 'with prompt (item 1 of argv)'
  const many = several ? ' with multiple selections allowed' : ''
  const command = {
    open: `choose file ${start}${many}`,
    save: `choose file name ${start}`,
    folder: `choose folder ${start}`,
  }
  return `on run argv
    set chosen to ${command[kind]}
    if class of chosen is not list then set chosen to {chosen}
    set answer to ""
    repeat with each in chosen
      set answer to answer & POSIX path of each & linefeed
    end repeat
    return answer
  end run`
}

function windowsDialog({ kind, title, start, filters, several }: FileQuestion): string {
  const text = (value: string) => `'${value.replace(/['\u2018-\u201b]/g, '$&$&')}'`
  const choice = filters.map(filter => `${filter.name}|${patterns(filter).join(';')}`).join('|')
  const dialog = { open: 'OpenFileDialog', save: 'SaveFileDialog', folder: 'FolderBrowserDialog' }[kind]
  const settings = [
    kind === 'folder'
      ? `$d.Description = ${text(title)}`
      : `$d.Title = ${text(title)}; $d.Filter = ${text(choice)}`,
    kind === 'folder' ? `$d.SelectedPath = ${text(start)}` : `$d.FileName = ${text(path.basename(start))}`,
    several ? '$d.Multiselect = $true' : '',
  ]
  const chosen = kind === 'folder' ? '$d.SelectedPath' : '$d.FileNames'
  return `[Console]::OutputEncoding = [Text.Encoding]::UTF8; Add-Type -AssemblyName System.Windows.Forms
    $d = New-Object System.Windows.Forms.${dialog}; ${settings.join('; ')}
    if ($d.ShowDialog() -ne 'OK') { exit 1 }; ${chosen}`
}
