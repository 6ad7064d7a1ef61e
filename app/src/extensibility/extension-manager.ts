import semver from 'semver'
import { EventEmitter } from '../core/event-emitter.js'
import { basename, dirname, files } from '../platform/files.js'
import { host } from '../platform/host.js'
import { Strings } from '../strings.js'
import { doInParallelAggregateErrors } from '../utils/async.js'
import { format } from '../utils/string-utils.js'
import type { RegistryAnswer, RegistryEntry } from './extension-registry.js'
import { canUpdate, type ExtensionManifest, type InstallResult } from './installation.js'
import * as Package from './package.js'

export const ENABLED = 'enabled'
export const START_FAILED = 'startFailed'

/** Folders of the program, for whoever develops an extension, and of the user. */
export const LOCATION_DEFAULT = 'default'
export const LOCATION_DEV = 'dev'
export const LOCATION_USER = 'user'
export const LOCATION_UNKNOWN = 'unknown'

const locations: Record<string, string> = {
  essential: LOCATION_DEFAULT,
  default: LOCATION_DEFAULT,
  dev: LOCATION_DEV,
}

export interface InstallInfo {
  metadata: ExtensionManifest
  /** Its folder. */
  path: string
  locationType: string
  status: string
  owner?: string
  updateAvailable?: boolean
}

export interface KnownExtension {
  registryInfo?: RegistryEntry & { updateAvailable?: boolean }
  installInfo?: InstallInfo | null
}

/**
 * The extensions that a window knows of: those that its loader has announced, and those of the registry. Removals and
 * updates are marked first and applied together. Announces `statusChange` (id) when an installation or a mark has
 * changed, and `registryUpdate` (id) when the registry has told something about an installed extension.
 */
export class ExtensionManager extends EventEmitter {
  /** By identifier: the name in the manifest, else the folder's. */
  readonly extensions = new Map<string, KnownExtension>()
  readonly #removals = new Set<string>()
  readonly #updates = new Map<string, InstallResult>()

  htmlReady(): void {
    for (const event of ['load', 'loadFailed'])
      app.extensionLoader.on(event, (folder, isLoaded, manifest) =>
        this._handleExtensionLoad(folder, isLoaded, manifest),
      )
  }

  /** Without an address there is nothing to know. Breaks with an error value when the address is refused. */
  async downloadRegistry(): Promise<void> {
    const address = app.config.extension_registry
    if (!address) return
    const answer = await host.request<RegistryAnswer>('get-extension-registry', address)
    if ('error' in answer) throw answer.error
    for (const [id, registryInfo] of Object.entries(answer.entries)) {
      this.#recordOf(id).registryInfo = registryInfo
      this.#synchronizeEntry(id)
    }
  }

  /** Removes it at once. */
  async remove(id: string): Promise<void> {
    const record = this.extensions.get(id)
    if (!record?.installInfo) throw format(Strings.EXTENSION_NOT_INSTALLED, id)
    await Package.remove(record.installInfo.path)
    record.installInfo = null
    this.announce('statusChange', id)
  }

  /** The later mark of an extension replaces the earlier one. */
  markForRemoval(id: string, isMarked: boolean): void {
    this.#forgetUpdate(id)
    if (isMarked) this.#removals.add(id)
    else this.#removals.delete(id)
    this.announce('statusChange', id)
  }

  isMarkedForRemoval(id: string): boolean {
    return this.#removals.has(id)
  }

  unmarkAllForRemoval(): void {
    this.#removals.clear()
  }

  hasExtensionsToRemove(): boolean {
    return this.#removals.size > 0
  }

  /** Marks an installed extension to be replaced by a package that was kept for it. */
  updateFromDownload(result: InstallResult): void {
    if (!canUpdate(result)) return
    const id = result.name!
    this.#forgetUpdate(id)
    this.#removals.delete(id)
    this.#updates.set(id, result)
    this.announce('statusChange', id)
  }

  removeUpdate(id: string): void {
    if (!this.#updates.has(id)) return
    this.#forgetUpdate(id)
    this.announce('statusChange', id)
  }

  isMarkedForUpdate(id: string): boolean {
    return this.#updates.has(id)
  }

  hasExtensionsToUpdate(): boolean {
    return this.#updates.size > 0
  }

  cleanupUpdates(): void {
    for (const id of [...this.#updates.keys()]) this.#forgetUpdate(id)
  }

  /** Fails, when all have been tried, with a list of the failures; the marks end in any case. */
  removeMarkedExtensions(): PromiseLike<unknown> {
    const marked = [...this.#removals]
    this.#removals.clear()
    return doInParallelAggregateErrors(marked, id => this.remove(id))
  }

  updateExtensions(): PromiseLike<unknown> {
    const marked = new Map(this.#updates)
    this.#updates.clear()
    return doInParallelAggregateErrors([...marked.keys()], id =>
      Package.installUpdate(marked.get(id)!.localPath, id),
    )
  }

  _handleExtensionLoad(folder: string, isLoaded: boolean, manifest?: unknown): void {
    const metadata = readManifest(manifest, basename(folder))
    const parent = dirname(folder)
    const locationType =
      parent === app.extensionLoader.getUserExtensionPath()
        ? LOCATION_USER
        : (locations[basename(parent)] ?? LOCATION_UNKNOWN)
    const status = isLoaded ? ENABLED : START_FAILED
    this.#recordOf(metadata.name).installInfo = { metadata, path: folder, locationType, status }
    this.#synchronizeEntry(metadata.name)
    this.announce('statusChange', metadata.name)
  }

  #recordOf(id: string): KnownExtension {
    if (!this.extensions.has(id)) this.extensions.set(id, {})
    return this.extensions.get(id)!
  }

  /** Both parts of a record learn from the other, whichever came second. */
  #synchronizeEntry(id: string): void {
    const { installInfo, registryInfo } = this.#recordOf(id)
    if (!installInfo || !registryInfo) return
    const version = semver.valid(installInfo.metadata.version)
    const updateAvailable = version !== null && semver.lt(version, registryInfo.metadata.version)
    Object.assign(installInfo, { owner: registryInfo.owner, updateAvailable })
    registryInfo.updateAvailable = updateAvailable
    this.announce('registryUpdate', id)
  }

  #forgetUpdate(id: string): void {
    const update = this.#updates.get(id)
    if (update) files.remove(update.localPath)
    this.#updates.delete(id)
  }
}

/** The one of this window. */
export const extensionManager = new ExtensionManager()

/** The folder's name stands in for one that the manifest doesn't give. */
function readManifest(text: unknown, folderName: string): ExtensionManifest {
  try {
    const manifest = JSON.parse(String(text))
    return { ...manifest, name: String(manifest.name || folderName) }
  } catch {
    return { name: folderName, title: folderName }
  }
}
