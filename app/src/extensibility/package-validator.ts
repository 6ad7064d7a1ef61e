/*
 * Unpacks a package into the folder it is given, finds the folder in it that holds the extension,
 * and checks the manifest and `main.js` there. Problems come back as error values. A package that
 * is absent or can't be unpacked ends the check at once with one error; after that, the errors of
 * the manifest and a missing `main.js` are gathered in one list. Nothing here removes the unpacked
 * files again.
 */
import { existsSync } from 'node:fs'
import { readdir, readFile, stat } from 'node:fs/promises'
import path from 'node:path'
import semver from 'semver'
import { textOf } from '../core/error-text.js'
import { TooLargeError, unzip } from '../platform/unzip.js'
import { type ErrorValue, isExtensionName, type Person, type ValidationResult } from './installation.js'

export interface ValidationOptions {
  /**
   * Without it, a package that has no package.json passes with `metadata` null, as long as there
   * is a `main.js`.
   */
  requirePackageJSON?: boolean
  /** Words that title, description and name must not have. */
  disallowedWords?: string[]
}

/** Unpacks a package into a new folder and looks whether it holds an extension. None of its code runs. */
export async function validate(
  packagePath: string,
  extractDir: string,
  options: ValidationOptions = {},
): Promise<ValidationResult> {
  if (!existsSync(packagePath)) return { errors: [['NOT_FOUND_ERR', packagePath]] }
  try {
    await unzip(packagePath, extractDir)
  } catch (error) {
    if (error instanceof TooLargeError) return { errors: ['PACKAGE_TOO_LARGE'] }
    console.error(`${packagePath} can't be unpacked:`, textOf(error))
    return { errors: [['INVALID_ZIP_FILE', packagePath]] }
  }
  const commonPrefix = await findCommonPrefix(extractDir)
  const folder = path.join(extractDir, commonPrefix)
  const { errors, metadata } = await checkManifest(path.join(folder, 'package.json'), packagePath, options)
  const main = path.join(folder, 'main.js')
  if (!existsSync(main)) errors.push(['MISSING_MAIN', packagePath, main])
  return { errors, metadata, commonPrefix }
}

/** Repositories are packed as one folder that holds everything. */
async function findCommonPrefix(folder: string): Promise<string> {
  // `repo-main` beside `__MACOSX` gives 'repo-main'; `main.js` beside `package.json` gives ''. So
  // does an empty package, which then fails for want of `main.js`.
  const [name, ...others] = (await readdir(folder)).filter(each => each !== '__MACOSX')
  const isOnlyFolder = name && others.length === 0 && (await stat(path.join(folder, name))).isDirectory()
  return isOnlyFolder ? name : ''
}

async function checkManifest(
  file: string,
  packagePath: string,
  { requirePackageJSON, disallowedWords = [] }: ValidationOptions,
): Promise<Pick<ValidationResult, 'errors' | 'metadata'>> {
  if (!existsSync(file))
    return { errors: requirePackageJSON ? [['MISSING_PACKAGE_JSON', packagePath]] : [], metadata: null }
  const text = await readFile(file, 'utf8')
  let metadata: any
  try {
    // `null` or a bare number is valid JSON too: `Object` makes an object of it, so that it is
    // reported for its missing name and version instead of breaking the lines below.
    metadata = Object(JSON.parse(text))
  } catch (error) {
    return { errors: [['INVALID_PACKAGE_JSON', textOf(error), packagePath]] }
  }

  const errors: ErrorValue[] = []
  const { name, version, author, contributors } = metadata
  if (!name) errors.push(['MISSING_PACKAGE_NAME', packagePath])
  else if (!isExtensionName(name)) errors.push(['BAD_PACKAGE_NAME', String(name)])
  if (!version) errors.push(['MISSING_PACKAGE_VERSION', packagePath])
  else if (!semver.valid(version)) errors.push(['INVALID_VERSION_NUMBER', String(version), packagePath])
  // Changes the manifest itself, so callers get persons as objects here and in `contributors`,
  // where a single one becomes a list.
  if (author) metadata.author = personOf(author)
  if (contributors) metadata.contributors = [contributors].flat().map(personOf)
  // Only the form of the range is checked, not whether this program's API version lies in it.
  const range = metadata.engines?.tessaly
  if (range && !semver.validRange(range)) errors.push(['INVALID_ENGINE_VERSION', String(range), packagePath])
  for (const member of ['title', 'description', 'name']) {
    // Whole words in lower case: "My-Tools 2" gives "my", "tools" and "2", so the word "tool"
    // isn't found in it. Without a match the set is empty.
    const words = new Set(
      String(metadata[member] ?? '')
        .toLowerCase()
        .match(/[\p{L}\p{N}_]+/gu),
    )
    const found = disallowedWords.filter(word => words.has(word.toLowerCase()))
    if (found.length > 0) errors.push(['DISALLOWED_WORDS', member, found.join(','), packagePath])
  }
  return { errors, metadata }
}

/** "Ann Lee <ann@example.com> (https://example.com)" */
function personOf(person: Person | string): Person {
  if (typeof person !== 'string') return person
  // Undefined when `start` doesn't occur; without `end` it is all that follows.
  const between = (start: string, end: string) => person.split(start, 2)[1]?.split(end, 1)[0]
  const [name, email, url] = [person.split(/[<(]/, 1)[0].trim(), between('<', '>'), between('(', ')')]
  return { name: name || person, ...(email && { email }), ...(url && { url }) }
}
