import { existsSync } from 'node:fs'
import { mkdir, open, readFile, rm } from 'node:fs/promises'
import path from 'node:path'
import semver from 'semver'
import { textOf } from '../core/error-text.js'
import { MOST_BYTES } from '../platform/unzip.js'
import type { ExtensionFolder } from './extension-folder.js'
import type {
  ErrorValue,
  ExtensionManifest,
  InstallationStatus,
  InstallOptions,
  InstallResult,
  ValidationResult,
} from './installation.js'
import { type ValidationOptions, validate } from './package-validator.js'
import { fetchSafely, Refusal } from './safe-fetch.js'

/**
 * Downloads, installs, updates and removes extensions, for all windows. What is wrong with a package is part of the
 * answer; only failures of the machine are thrown. Everything takes effect when the program starts again.
 */
export class ExtensionManagerDomain {
  readonly pendingDownloads = new Map<string, AbortController>()

  constructor(
    readonly folder: ExtensionFolder,
    /** The folders with the program's own extensions, whose names are taken. */
    readonly systemExtensionDirectories: string[],
  ) {}

  /** Answers the status of an extension that is installed already, and leaves it as it is. */
  install(packagePath: string, options: InstallOptions = {}): Promise<InstallResult> {
    return this.#install(packagePath, options, false)
  }

  /** Also replaces an installed extension. */
  update(packagePath: string, options: InstallOptions = {}): Promise<InstallResult> {
    return this.#install(packagePath, options, true)
  }

  remove(folder: string): Promise<void> {
    return this.folder.remove(folder)
  }

  validate(packagePath: string, options?: ValidationOptions): Promise<ValidationResult> {
    return this.#unpacked(folder => validate(packagePath, folder, options))
  }

  /** Into a temporary file, which belongs to the caller. */
  async downloadFile(id: string, address: string): Promise<{ localPath: string } | { error: ErrorValue }> {
    if (this.pendingDownloads.has(id)) return { error: 'DOWNLOAD_ID_IN_USE' }
    const controller = new AbortController()
    this.pendingDownloads.set(id, controller)
    let localPath = ''
    try {
      const response = await fetchSafely(address, controller.signal)
      if (response.status !== 200) {
        controller.abort()
        return { error: ['BAD_HTTP_STATUS', response.status] }
      }
      localPath = `${this.folder.temporaryPath()}.zip`
      await writeAll(response.body as any, localPath)
      return { localPath }
    } catch (error) {
      if (localPath) await rm(localPath, { force: true })
      if (controller.signal.aborted) return { error: 'CANCELED' }
      controller.abort() // nobody takes the rest
      if (error instanceof Refusal) return { error: error.value }
      console.error(`${address} can't be downloaded:`, (error as Error).cause ?? error)
      return { error: 'syscall' in (error as object) ? 'CANNOT_WRITE_TEMP' : 'NO_SERVER_RESPONSE' }
    } finally {
      this.pendingDownloads.delete(id)
    }
  }

  /** Answers whether there was something to cancel. */
  abortDownload(id: string): boolean {
    const controller = this.pendingDownloads.get(id)
    controller?.abort()
    return controller !== undefined
  }

  /** Two extensions of one name would both load. */
  #isTaken(name: string): boolean {
    return this.systemExtensionDirectories.some(folder => existsSync(path.join(folder, name)))
  }

  async #unpacked<T>(action: (folder: string) => Promise<T>): Promise<T> {
    const folder = this.folder.temporaryPath()
    await mkdir(folder)
    try {
      return await action(folder)
    } finally {
      await rm(folder, { recursive: true, force: true, maxRetries: 5 })
    }
  }

  #install(localPath: string, { nameHint, id }: InstallOptions, isUpdate: boolean): Promise<InstallResult> {
    return this.#unpacked(async unpacked => {
      const validation = await validate(localPath, unpacked, { requirePackageJSON: id !== undefined })
      const { errors, metadata, commonPrefix = '' } = validation
      const guessedName = guessName(nameHint || localPath)
      const name = metadata?.name ?? guessedName
      if (errors.length === 0 && (!isFolderName(name) || this.#isTaken(name) || (id ?? name) !== name))
        errors.push(['BAD_PACKAGE_NAME', name])
      const answer = (installationStatus: InstallationStatus, more?: Partial<InstallResult>) => ({
        ...validation,
        localPath,
        name,
        installationStatus,
        ...more,
      })
      if (errors.length > 0) return answer('FAILED')

      // Packages without a manifest are installed under their file's name, until a newer one says its own.
      const earlierFolder = path.join(this.folder.path, guessedName)
      const hadFileName =
        Boolean(metadata) &&
        isFolderName(guessedName) &&
        existsSync(earlierFolder) &&
        !existsSync(path.join(earlierFolder, 'package.json'))
      const installedTo = path.join(this.folder.path, name)
      if (!isUpdate) {
        if (hadFileName) return answer('NEEDS_UPDATE', { name: guessedName })
        if (existsSync(installedTo)) return answer(...(await compare(installedTo, metadata)))
      }
      await this.folder.put(path.join(unpacked, commonPrefix), name, hadFileName ? guessedName : name)
      return answer('INSTALLED', { installedTo })
    })
  }
}

async function writeAll(content: AsyncIterable<Uint8Array>, localPath: string): Promise<void> {
  const file = await open(localPath, 'w')
  let size = 0
  try {
    for await (const chunk of content) {
      if ((size += chunk.length) > MOST_BYTES) throw new Refusal('PACKAGE_TOO_LARGE')
      await file.writeFile(chunk)
    }
  } finally {
    await file.close()
  }
}

/** The file's name without its ending. */
const guessName = (hint: string) =>
  hint
    .split(/[\\/]/)
    .at(-1)!
    .replace(/\.zip$/, '')

/** A name that leads to a folder right within another one. */
const isFolderName = (name: string) => !['', '.', '..'].includes(name) && !/[\\/]/.test(name)

/** Whatever can't be compared counts as older than the package. */
async function compare(
  folder: string,
  metadata?: ExtensionManifest | null,
): Promise<[InstallationStatus, Partial<InstallResult>?]> {
  if (!metadata) return ['ALREADY_INSTALLED']
  try {
    const { version } = JSON.parse(await readFile(path.join(folder, 'package.json'), 'utf8'))
    const order = semver.compare(version, metadata.version!)
    if (order === 0) return ['SAME_VERSION']
    if (order > 0) return ['OLDER_VERSION', { installedVersion: version }]
  } catch (error) {
    console.error(`${folder} has no version to compare with:`, textOf(error))
  }
  return ['NEEDS_UPDATE']
}
