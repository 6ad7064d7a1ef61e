/*
 * Carries out file operations directly with Node's `fs`, within the call wherever the caller
 * expects an immediate result. Work made of several steps is written as generators, which `atOnce`
 * runs to their end while everything else waits; `writeAll` uses `inTurn` instead, so that many
 * files are written side by side. Reading, writing and checking documents share one `Documents`,
 * which remembers each file as it was last read or written.
 */
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { Documents } from './documents.js'
import { atOnce, inTurn, patiently } from './file-steps.js'
import type { Files, FolderTree, NewFile } from './files.js'
import { refuseForeignLinks } from './foreign-links.js'
import { protect, refuseInput } from './inputs.js'
import { makeFolder } from './make-folder.js'
import { pathOfUrl } from './paths.js'
import { writeExport } from './writing.js'

/**
 * It knows files by the name they were given under: for a name never read or written here,
 * `isChanged` answers false.
 */
const documents = new Documents()

/** The host's door to the files. */
export const files: Files = {
  exists: fs.existsSync,
  isFolder,
  list: folder => fs.readdirSync(folder).sort(),
  tree: readTree,
  readText: name => fs.readFileSync(name, 'utf8'),
  readBytes: name => fs.readFileSync(name),
  write: (name, content) => void atOnce(writeExport(name, content)),
  writeAll,
  protect,
  readDocument: name => atOnce(documents.read(name)).toString(),
  readAhead: async () => {}, // it wouldn't be any sooner
  // No keeper is passed, so a file that can only be overwritten in place is refused with an error.
  writeDocument: (name, text) => atOnce(documents.write(name, Buffer.from(text))),
  keepCopy: async () => null, // for windows only
  isChanged: name => atOnce(documents.isChanged(name)),
  makeFolder,
  remove: name => fs.rmSync(name, { recursive: true, force: true, maxRetries: 5 }),
  copy: (from, to) => fs.cpSync(from, to, { recursive: true }),
  move: (from, to) => atOnce(patiently(['rename', from, to])),
  temporaryFolder() {
    const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'tessaly-'))
    // Listeners of "exit" can do synchronous work only, which `remove` is.
    process.once('exit', () => files.remove(folder))
    return folder
  },
  address: name => pathToFileURL(path.normalize(name)).href, // it knows "\\server" only, not "//server"
  pathOf: pathOfUrl,
}

/** What can't be looked at, such as a name that is too long, is none. */
function isFolder(name: string): boolean {
  try {
    return fs.statSync(name, { throwIfNoEntry: false })?.isDirectory() ?? false
  } catch {
    return false
  }
}

/** Some at a time: a process may have only so many files open. */
async function writeAll(folder: string, texts: NewFile[]): Promise<void> {
  const homes = new Set(texts.map(text => path.join(folder, path.dirname(text.path))))
  for (const home of homes) {
    atOnce(refuseForeignLinks(home))
    makeFolder(home)
    for (const entry of fs.readdirSync(home, { withFileTypes: true }))
      if (entry.isSymbolicLink()) atOnce(refuseForeignLinks(path.join(home, entry.name)))
  }
  // All names are checked before the first text is written, so a refusal leaves none of them
  // behind.
  for (const text of texts) atOnce(refuseInput(path.join(folder, text.path)))
  for (let start = 0; start < texts.length; start += 64) {
    const some = texts.slice(start, start + 64)
    const write = (text: NewFile) => patiently(['writeFile', path.join(folder, text.path), text.content])
    await Promise.all(some.map(text => inTurn(write(text))))
  }
}

/**
 * With two levels, the folders in `folder` are read too, but folders within those come out as
 * `{}`. An unreadable folder further down also does; if `folder` itself can't be read, that
 * throws.
 */
function readTree(folder: string, levels: number): FolderTree {
  const read = (name: string) => {
    const entry = path.join(folder, name)
    const isFolder = files.isFolder(entry)
    try {
      if (isFolder) return levels > 1 ? readTree(entry, levels - 1) : {}
      return /\.(json|html)$/.test(name) ? fs.readFileSync(entry, 'utf8') : null
    } catch {
      return isFolder ? {} : null // whoever needs this one tries again and gets the reason
    }
  }
  return Object.fromEntries(fs.readdirSync(folder).map(name => [name, read(name)]))
}
