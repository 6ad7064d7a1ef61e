import { EventEmitter } from '../core/event-emitter.js'
import { Strings } from '../strings.js'
import { type ExtensionManager, type InstallInfo, LOCATION_DEFAULT } from './extension-manager.js'
import type { RegistryEntry } from './extension-registry.js'
import { formatError } from './package.js'
import { formatUserId, sortRegistry } from './registry-utils.js'

export type Entry = (RegistryEntry | InstallInfo) & { updateAvailable?: boolean }

/**
 * Which extensions a list shows, and in which order. Announces `filter` when the choice has changed, and `change` (id)
 * when one of the extensions has.
 */
export abstract class ExtensionManagerViewModel extends EventEmitter {
  abstract readonly source: 'registry' | 'installed'
  /** All that the list may show, and what of it matches the search. */
  sortedFullSet: string[] = []
  filterSet: string[] = []
  /** Stands above the list. */
  readonly infoMessage: string | null = null
  /** Stands in its place. */
  message: string | null = null
  /** Before that there is nothing to choose from. */
  isReady = false
  #query = ''
  readonly #subscriptions: (() => void)[]

  constructor(readonly manager: ExtensionManager) {
    super()
    this.#subscriptions = ['statusChange', 'registryUpdate'].map(event =>
      manager.on(event, id => this._handleStatusChange(id)),
    )
  }

  /** What the list shows of an extension. */
  abstract _getEntry(id: string): Entry | null | undefined

  dispose(): void {
    for (const unsubscribe of this.#subscriptions) unsubscribe()
  }

  /** Every word must be found, in any of the entry's texts. */
  filter(query = this.#query): void {
    this.#query = query
    if (!this.isReady) return
    const words = query.toLowerCase().split(/\s+/).filter(Boolean)
    this.filterSet = this.sortedFullSet.filter(id => {
      const text = searchedText(this._getEntry(id)!)
      return words.every(word => text.includes(word))
    })
    this._updateMessage()
    this.emit('filter')
  }

  _handleStatusChange(id: string): void {
    this.emit('change', id)
  }

  _updateMessage(): void {
    const empty = this.sortedFullSet.length > 0 ? Strings.NO_EXTENSION_MATCHES : Strings.NO_EXTENSIONS
    this.message = this.filterSet.length > 0 ? null : empty
  }
}

/** What can be found in the registry, the latest publications first. */
export class RegistryViewModel extends ExtensionManagerViewModel {
  readonly source = 'registry'
  override readonly infoMessage = Strings.REGISTRY_SANITY_CHECK_WARNING
  #problem = ''

  async initialize(): Promise<void> {
    try {
      await this.manager.downloadRegistry()
      const entries = [...this.manager.extensions.values()].flatMap(({ registryInfo }) => registryInfo ?? [])
      this.sortedFullSet = sortRegistry(entries).map(({ metadata }) => metadata.name)
    } catch (error) {
      // What has no code of its own has failed on the way.
      this.#problem = error instanceof Error ? Strings.EXTENSION_MANAGER_ERROR_LOAD : formatError(error)
    }
    this.isReady = true
    this.filter()
  }

  override _getEntry(id: string): Entry | undefined {
    return this.manager.extensions.get(id)?.registryInfo
  }

  override _updateMessage(): void {
    super._updateMessage()
    if (this.#problem) this.message = this.#problem
  }
}

/** What is installed besides the program's own extensions, by title. */
export class InstalledViewModel extends ExtensionManagerViewModel {
  readonly source = 'installed'

  async initialize(): Promise<void> {
    this.isReady = true
    this.#collect()
  }

  /** How many have a newer version in the registry. */
  get notifyCount(): number {
    return this.sortedFullSet.filter(id => this._getEntry(id)?.updateAvailable).length
  }

  override _getEntry(id: string): InstallInfo | null | undefined {
    return this.manager.extensions.get(id)?.installInfo
  }

  override _handleStatusChange(id: string): void {
    if (this.sortedFullSet.includes(id) !== this.#isShown(id)) this.#collect()
    super._handleStatusChange(id)
  }

  #collect(): void {
    const titleOf = (id: string) => {
      const { title, name } = this._getEntry(id)!.metadata
      return String(title || name).toLowerCase()
    }
    const titles = [...this.manager.extensions.keys()]
      .filter(id => this.#isShown(id))
      .map(id => ({ id, title: titleOf(id) }))
    this.sortedFullSet = titles
      .sort((a, b) => (a.title < b.title ? -1 : a.title > b.title ? 1 : 0))
      .map(({ id }) => id)
    this.filter()
  }

  #isShown(id: string): boolean {
    const entry = this._getEntry(id)
    return Boolean(entry) && entry!.locationType !== LOCATION_DEFAULT
  }
}

function searchedText({ metadata, owner }: Entry): string {
  const { name, title, description, author, keywords } = metadata
  const authorName = typeof author === 'object' ? author?.name : ''
  return [name, title, description, authorName, keywords, formatUserId(owner)].flat().join('\n').toLowerCase()
}
