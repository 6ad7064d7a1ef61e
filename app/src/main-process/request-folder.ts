import { accessSync, constants, copyFileSync, existsSync, statSync, symlinkSync } from 'node:fs'
import path from 'node:path'
import { files } from '../platform/files.js'
import { makeUserFolder } from '../platform/system.js'

/**
 * The user's folder, or one that stands in for it where nothing can be written: service users and containers often have
 * no home. It lasts as long as the request, and leads to the extensions and fonts of the real one.
 */
export function folderForRequest(userPath: string): string {
  try {
    makeUserFolder(userPath)
    accessSync(userPath, constants.W_OK)
    return userPath
  } catch {
    const folder = files.temporaryFolder()
    for (const name of namesIn(userPath)) {
      const [from, to] = [path.join(userPath, name), path.join(folder, name)]
      if (statSync(from).isDirectory()) symlinkSync(from, to, 'junction')
      else copyFileSync(from, to)
    }
    return folder
  }
}

/** What a request can use of the user's. */
const namesIn = (folder: string) =>
  ['extensions', 'fonts', 'store.json', 'config.json'].filter(name => existsSync(path.join(folder, name)))
