// What the program needs on this machine: the npm packages, and a browser of the Chromium family.
import { spawnSync } from 'node:child_process'
import { accessSync, constants, existsSync, readFileSync } from 'node:fs'
import path from 'node:path'

const root = path.join(import.meta.dirname, '..')
const packageFolder = path.join(root, 'node_modules')

/** Only Node and npm are there at first, so this uses nothing else. */
export function ensurePackages() {
  const lock = packagesIn('package-lock.json')
  const there = packagesIn('node_modules/.package-lock.json')
  const missing = Object.keys(lock).filter(
    name => there[name]?.version !== lock[name].version && !lock[name].optional,
  )
  if (missing.length === 0) return
  const isThere = existsSync(packageFolder)
  try {
    accessSync(isThere ? packageFolder : root, constants.W_OK)
  } catch ({ path }) {
    end(`Packages are missing, but ${path} can't be written.`)
  }
  console.error('Installing packages…')
  const action = isThere ? 'install' : 'ci' // "ci" removes what is there, which others may be using
  const { status } = spawnSync(`npm ${action} --loglevel=error`, {
    cwd: root,
    shell: true, // on Windows npm is a script, which only a shell can start
    stdio: ['inherit', 2, 2], // the output may be a request's
  })
  if (status !== 0) end('The packages could not be installed.')
}

function packagesIn(file) {
  const full = path.join(root, file)
  const { packages } = existsSync(full) ? JSON.parse(readFileSync(full, 'utf8')) : { packages: {} }
  return Object.fromEntries(Object.entries(packages).filter(([name]) => name.startsWith('node_modules/')))
}

/** For root, who may do so without being asked for a password. */
const installers = {
  'apt-get': [
    ['apt-get', 'update', '-qq'],
    ['apt-get', 'install', '-y', '-qq', '--no-install-recommends', 'chromium'],
  ],
  dnf: [['dnf', 'install', '-y', 'chromium']],
  pacman: [['pacman', '-Sy', '--noconfirm', 'chromium']],
  zypper: [['zypper', '--non-interactive', 'install', 'chromium']],
  apk: [['apk', 'add', 'chromium']],
}

/** After the build: the program itself knows where browsers are. */
export async function ensureBrowser() {
  const { findBrowser, findProgram } = await import('../app/src/platform/system.js')
  if (findBrowser()) return
  const installer = process.platform === 'linux' && Object.keys(installers).find(name => findProgram(name))
  if (installer && process.getuid() === 0) {
    console.error('Installing Chromium…')
    for (const [program, ...values] of installers[installer]) {
      spawnSync(program, values, {
        stdio: ['ignore', 'ignore', 'inherit'],
        env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
      })
    }
    if (findBrowser()) return
  }
  const words = installer ? installers[installer].at(-1).filter(word => !word.startsWith('-')) : []
  const how = installer ? ` For example: sudo ${words.join(' ')}` : ''
  end(
    `Tessaly needs Chromium, Chrome or Edge, and found none. Install one, or name it in TESSALY_BROWSER.${how}`,
  )
}

/** One line tells whoever has started this what is in the way. */
export function end(reason) {
  console.error(reason)
  process.exit(1)
}
