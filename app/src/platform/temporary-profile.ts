import { lstatSync, mkdtempSync, readdirSync, readlinkSync, rmdirSync, rmSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { makeFolder } from './make-folder.js'
import { showLife } from './signs-of-life.js'

const HOUR = 3600_000

/** A profile for a browser that nobody sees, in a folder that only the user can enter. */
export function temporaryProfile(): string {
  const folder = path.join(os.tmpdir(), `tessaly-${process.geteuid?.() ?? 'browsers'}`)
  const isOwn = takeOver(folder)
  if (isOwn) clear(folder)
  const profile = mkdtempSync(isOwn ? path.join(folder, 'browser-') : `${folder}-`)
  showLife(() => [profile])
  return profile
}

/** Answers false when somebody else has taken the name, or has put a link there. */
function takeOver(folder: string): boolean {
  if (!lstatSync(folder, { throwIfNoEntry: false })) makeFolder(folder, 0o700)
  const found = lstatSync(folder)
  const isPrivate = found.uid === process.geteuid?.() && (found.mode & 0o077) === 0
  return found.isDirectory() && (isPrivate || process.platform === 'win32')
}

/** Takes away what killed programs left. */
function clear(folder: string): void {
  for (const name of readdirSync(folder)) {
    const profile = path.join(folder, name)
    const { mtimeMs = Date.now() } = lstatSync(profile, { throwIfNoEntry: false }) ?? {}
    if (mtimeMs < Date.now() - HOUR) removeProfile(profile)
  }
}

export function removeProfile(folder: string): void {
  try {
    removeSocket(folder)
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
  } catch {
    // a process of the browser still writes there: a later start tries again
  }
}

/** A browser that is killed leaves its socket in a folder of its own among the temporary ones; the profile leads there. */
export function removeSocket(profile: string): void {
  const names = ['SingletonSocket', 'SingletonCookie', 'SingletonLock']
  const removeFrom = (folder: string) => {
    for (const name of names) rmSync(path.join(folder, name), { force: true })
  }
  try {
    const home = path.dirname(readlinkSync(path.join(profile, names[0])))
    removeFrom(home)
    rmdirSync(home)
  } catch {
    // there is none
  }
  removeFrom(profile)
}
