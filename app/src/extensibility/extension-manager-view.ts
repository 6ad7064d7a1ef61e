/*
 * Shows the extensions that a model has chosen as rows with buttons, and passes clicks on to the
 * extension manager. When the model announces a new choice the list is rebuilt, and when it
 * announces a changed extension only that row is replaced. Rows come from a cache by identifier
 * and are appended in batches while the user scrolls. Buttons don't touch the rows themselves:
 * they change marks in the manager, whose announcement comes back through the model and redraws
 * the row.
 */
import { Strings } from '../strings.js'
import { make } from '../ui/dom.js'
import { buildFragment } from '../ui/fragments.js'
import { format } from '../utils/string-utils.js'
import { LOCATION_USER, START_FAILED } from './extension-manager.js'
import type { ExtensionManagerViewModel } from './extension-manager-view-model.js'
import type { RegistryEntry } from './extension-registry.js'
import type { InstallResult } from './installation.js'
import {
  authorName,
  getCompatibilityInfo,
  getExtensionURL,
  lastVersionDate,
  ownerLink,
} from './registry-utils.js'

interface Button {
  /**
   * A key of #actions, where the click listener looks it up.
   */
  action: string
  label: string
  isDisabled?: boolean
  /** Why it is disabled. */
  reason?: string
}

/** Draws a list of extensions, and carries out what their buttons say. */
export class ExtensionManagerView {
  readonly element = make('div', 'extension-list')
  readonly #emptyMessage = make('p', 'empty-message')
  readonly #infoMessage = make('p', 'extension-warning')
  readonly #rows = make('div', 'rows')
  /** Rows are kept while their extensions don't change. */
  readonly #itemViews = new Map<string, HTMLElement>()

  constructor(
    readonly model: ExtensionManagerViewModel,
    /** Lets the user follow an installation. */
    readonly install: (address: string, id: string, isUpdate: boolean) => Promise<InstallResult | null>,
  ) {
    this.element.id = model.source
    this.#rows.role = 'list'
    this.#rows.tabIndex = -1
    this.#infoMessage.textContent = model.infoMessage
    // Stays until the first _render replaces it. The model emits `filter` only once it is ready,
    // so the view must be listening by then.
    this.element.append(make('div', 'spinner'))
    // One listener serves all rows, including those appended or replaced later. A click outside a
    // button or a row yields no id and does nothing.
    this.element.addEventListener('click', event => {
      const button = (event.target as Element).closest<HTMLElement>('[data-action]')
      const id = button?.closest<HTMLElement>('.extension')?.dataset.extensionId
      if (id) this.#actions[button!.dataset.action!](id)
    })
    this.#rows.addEventListener('scroll', () => this.#addRows())
    model.on('filter', () => this._render())
    model.on('change', id => this.#renew(id))
  }

  readonly #actions: Record<string, (id: string) => void> = {
    install: id => void this._installUsingDialog(id),
    update: id => void this._installUsingDialog(id, true),
    remove: id => this.model.manager.markForRemoval(id, true),
    'undo-remove': id => this.model.manager.markForRemoval(id, false),
    'undo-update': id => this.model.manager.removeUpdate(id),
  }

  _render(): void {
    const { message, infoMessage } = this.model
    this.#emptyMessage.textContent = message
    if (message) this.element.replaceChildren(this.#emptyMessage)
    else {
      // Empties the list but not the cache, so rows that match again are reused. #addRows counts
      // the children to know where to go on, so it has to start from none.
      this.#rows.replaceChildren()
      this.element.replaceChildren(...(infoMessage ? [this.#infoMessage] : []), this.#rows)
      // Comes after the list is attached: a detached one measures zero everywhere, and as 0 < 0 is
      // false, no row would be added.
      this.#addRows()
    }
  }

  /** Only as far as the user has scrolled, and a little further: a registry may be long. */
  #addRows(): void {
    const { filterSet } = this.model
    const rows = this.#rows
    const isNearEnd = () => rows.scrollHeight - rows.scrollTop < 3 * rows.clientHeight
    // With a visible height of 400 and no scrolling, batches of ten are added until the content is
    // at least 1200 high. Of 25 extensions the batches start at 0, 10 and 20; the last one brings
    // five.
    for (let { length } = rows.children; length < filterSet.length && isNearEnd(); length += 10)
      rows.append(...filterSet.slice(length, length + 10).map(id => this.#rowOf(id)))
  }

  #rowOf(id: string): HTMLElement {
    if (!this.#itemViews.has(id)) this.#itemViews.set(id, this._renderItem(id))
    return this.#itemViews.get(id)!
  }

  #renew(id: string): void {
    const old = this.#itemViews.get(id)
    // Dropped even if the row isn't on display, so that a later filter draws it afresh instead of
    // showing the outdated one.
    this.#itemViews.delete(id)
    if (!old?.isConnected || !this.model.filterSet.includes(id)) return
    // Asked before the replacement, since removing the old row takes the focus away with it.
    // Keyboard users then continue at the new row's first enabled button.
    const hadFocus = old.contains(document.activeElement)
    const row = this.#rowOf(id)
    old.replaceWith(row)
    if (hadFocus) row.querySelector<HTMLElement>('button:enabled')?.focus()
  }

  _renderItem(id: string): HTMLElement {
    const { metadata, owner, ...entry } = this.model._getEntry(id)!
    const keywords = Array.isArray(metadata.keywords) ? metadata.keywords.join(' ') : ''
    const author = authorName(metadata, owner)
    // Only registry entries carry `versions`; what is known of an installation has no date.
    const date = 'versions' in entry ? lastVersionDate(entry) : ''
    return buildFragment('extension-manager-view-item', {
      metadata,
      keywords,
      title: metadata.title || metadata.name,
      byline: author || date,
      author,
      ownerLink: ownerLink(owner),
      date,
      hasLinks: metadata.issues || metadata.homepage,
      warning: this.#warningOf(id),
      ...this.#actionsOf(id),
    })
  }

  /** Says in the registry what doesn't fit this program. */
  #warningOf(id: string): string | undefined {
    const { registryInfo } = this.model.manager.extensions.get(id)!
    // Where an update is available, the disabled update button gives the reason instead.
    if (this.model.source !== 'registry' || !registryInfo || registryInfo.updateAvailable) return
    const { isCompatible, isLatestVersion, requiresNewer, compatibleVersion } = judge(registryInfo)
    const reason = requiresNewer ? 'NEWER' : 'OLDER'
    if (!isCompatible) return Strings[`EXTENSION_INCOMPATIBLE_${reason}`]
    if (isLatestVersion) return
    // Releases are ordered with the newest last. If 2.0.0 doesn't fit but 1.2.0 does, the warning
    // names both.
    const newest = registryInfo.versions!.at(-1)!.version
    return format(Strings[`EXTENSION_LATEST_INCOMPATIBLE_${reason}`], newest, compatibleVersion)
  }

  /** What has happened to the extension, and what can be done about it. */
  #actionsOf(id: string): { state?: string; buttons: Button[] } {
    const { manager, source } = this.model
    const { registryInfo, installInfo } = manager.extensions.get(id)!
    // An extension that the registry doesn't know has nothing to be judged by and counts as
    // compatible.
    const { isCompatible, isLatestVersion } = registryInfo
      ? judge(registryInfo)
      : { isCompatible: true, isLatestVersion: true }
    if (!installInfo)
      return { buttons: [{ action: 'install', label: Strings.INSTALL, isDisabled: !isCompatible }] }
    // A mark hides all other buttons until it is undone. The manager drops one kind of mark when
    // it sets the other, so the order of these two checks doesn't matter.
    if (manager.isMarkedForRemoval(id))
      return {
        state: Strings.MARKED_FOR_REMOVAL,
        buttons: [{ action: 'undo-remove', label: Strings.UNDO_REMOVE }],
      }
    if (manager.isMarkedForUpdate(id))
      return {
        state: Strings.MARKED_FOR_UPDATE,
        buttons: [{ action: 'undo-update', label: Strings.UNDO_UPDATE }],
      }

    const isUsers = installInfo.locationType === LOCATION_USER
    const hasFailed = installInfo.status === START_FAILED
    const buttons: Button[] = []
    if (installInfo.updateAvailable) {
      // With 1.0.0 installed, 2.0.0 the newest and 1.5.0 the newest that fits, the button is shown
      // but disabled.
      const isDisabled = !(isUsers && isCompatible && isLatestVersion)
      const reason = isUsers ? Strings.CANT_UPDATE : Strings.CANT_UPDATE_DEV
      buttons.push({ action: 'update', label: Strings.UPDATE, isDisabled, reason: isDisabled ? reason : '' })
    } else if (source === 'registry')
      buttons.push({ action: 'install', label: Strings.EXTENSION_INSTALLED, isDisabled: true })
    // The registry's list offers removal only for a user's extension that failed to start; the
    // installed list always shows the button, disabled outside the user's folder.
    if (source === 'installed' || (hasFailed && isUsers)) {
      const reason = isUsers ? '' : Strings.CANT_REMOVE_DEV
      buttons.push({ action: 'remove', label: Strings.REMOVE, isDisabled: !isUsers, reason })
    }
    return { state: hasFailed ? Strings.EXTENSION_ERROR : undefined, buttons }
  }

  /** Takes the newest release that works with this program. */
  async _installUsingDialog(id: string, isUpdate = false): Promise<void> {
    const { manager } = this.model
    // Present for both callers: `install` is enabled only for entries judged compatible, and
    // `updateAvailable` is set only where the registry has an entry.
    const { registryInfo } = manager.extensions.get(id)!
    const { compatibleVersion } = judge(registryInfo!)
    const result = await this.install(getExtensionURL(id, compatibleVersion!), id, isUpdate)
    // Without a result nothing is marked. The manager itself ignores results that are no update.
    if (result) manager.updateFromDownload(result)
  }
}

/**
 * Warnings, buttons and the choice of the release to download all rest on this one verdict.
 */
const judge = (entry: RegistryEntry) => getCompatibilityInfo(entry, app.metadata.apiVersion)
