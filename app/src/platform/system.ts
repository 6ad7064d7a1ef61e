/** What differs between operating systems. Run on Linux with X11; the rest is written from documentation. */
import { execFileSync, spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { chmodSync, existsSync, readFileSync, statSync } from 'node:fs'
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
/** macOS takes all processes of one browser for the same program. So what most people browse with comes last. */
const macBrowsers = ['Chromium', 'Microsoft Edge', 'Google Chrome']
const windowsBrowsers = ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe']

/** TESSALY_BROWSER names a browser that stands elsewhere. */
export function findBrowser(): string | undefined {
  if (env.TESSALY_BROWSER) return env.TESSALY_BROWSER
  if (platform === 'darwin') {
    const folders = ['/Applications', path.join(os.homedir(), 'Applications')]
    const programs = macBrowsers.map(name => `${name}.app/Contents/MacOS/${name}`)
    return programs.flatMap(name => folders.map(folder => path.join(folder, name))).find(existsSync)
  }
  if (platform === 'win32') {
    const folders = [env.ProgramFiles, env['ProgramFiles(x86)'], env.LocalAppData].filter(
      folder => folder !== undefined,
    )
    return folders.flatMap(folder => windowsBrowsers.map(name => path.join(folder, name))).find(existsSync)
  }
  return findProgram(...linuxBrowsers)
}

/**
 * Where a program stands. By its name alone Windows would take one from the current folder, which may be a stranger's;
 * so would an entry of the path that is empty or leads on from there.
 */
export function findProgram(...names: string[]): string | undefined {
  const folders = (env.PATH ?? '').split(path.delimiter).filter(path.isAbsolute)
  const files = platform === 'win32' ? names.flatMap(name => [`${name}.exe`, name]) : names
  return files.flatMap(file => folders.map(folder => path.join(folder, file))).find(existsSync)
}

/** The browser's sandbox refuses to run as root; --test-type hides the warning bar about its absence. */
export const sandboxFlags = () => (process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : [])

/** Linux draws the title bar above a window's bounds: at the screen's upper edge nobody could reach it. */
export const roomForTitle = platform === 'linux' ? 36 : 0

/** Another text after each start of the system; empty where nothing tells it. */
export function startOfSystem(): string {
  try {
    if (platform !== 'darwin') return readFileSync('/proc/sys/kernel/random/boot_id', 'utf8').trim()
    return execFileSync('sysctl', ['-n', 'kern.bootsessionuuid'], { encoding: 'utf8', stdio: 'pipe' }).trim()
  } catch {
    return ''
  }
}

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
  const [name, ...values] = openers[platform] ?? ['xdg-open']
  const program = findProgram(name)
  if (program) start(program, ...values, url.href)
  else openInUsersBrowser(url.href) // as on small systems
  return true
}

/** The user's own browser is the one that we use, without the profile that we give it. */
export function openInUsersBrowser(address: string): void {
  start(findBrowser()!, ...sandboxFlags(), address)
}

function start(program: string, ...values: string[]): void {
  spawn(program, values, { detached: true, stdio: 'ignore' })
    .on('error', ({ message }) => console.error(message))
    .unref()
}
