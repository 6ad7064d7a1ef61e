import { lstatSync, mkdirSync, mkdtempSync, readdirSync, rmSync, utimes } from 'node:fs'
import os from 'node:os'
import path from 'node:path'

const HOUR = 3600_000

/** A profile for a browser that nobody sees. Those that killed programs left go first. */
export function temporaryProfile(): string {
  const folder = ownFolder()
  for (const name of readdirSync(folder)) {
    const profile = path.join(folder, name)
    if (ageOf(profile) > 24 * HOUR) removeProfile(profile)
  }
  const profile = mkdtempSync(path.join(folder, 'browser-'))
  // Other machines and containers may share the folder: to them its age alone tells that it is in use.
  setInterval(() => utimes(profile, new Date(), new Date(), () => {}), HOUR).unref()
  return profile
}

export function removeProfile(folder: string): void {
  try {
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
  } catch {
    // a process of the browser still writes there: a later start tries again
  }
}

/** Only the user can enter it. Somebody else may have taken its name, or have put a link there. */
function ownFolder(): string {
  const uid = process.geteuid?.() ?? 0
  const folder = path.join(os.tmpdir(), `tessaly-${uid}`)
  if (!lstatSync(folder, { throwIfNoEntry: false })) mkdirSync(folder, { mode: 0o700 })
  const found = lstatSync(folder)
  const isOwn = found.isDirectory() && found.uid === uid && (found.mode & 0o077) === 0
  return isOwn || process.platform === 'win32' ? folder : mkdtempSync(`${folder}-`)
}

const ageOf = (file: string) =>
  Date.now() - (lstatSync(file, { throwIfNoEntry: false })?.mtimeMs ?? Date.now())
