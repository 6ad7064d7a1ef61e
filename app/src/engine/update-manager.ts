import { EventEmitter } from '../core/event-emitter.js'
import { host } from '../platform/host.js'

export interface UpdateInfo {
  version: string
  releaseDate: string
}

interface ExtensionRegistry {
  downloadRegistry(): PromiseLike<unknown>
  extensions: Map<string, { installInfo?: { updateAvailable?: boolean } | null }>
}

/**
 * What this window knows of a newer release of the program. Announces `update-available`, `update-not-available`,
 * `download-progress`, `update-downloaded` and `update-error`, each with what the host's updater said.
 */
export class UpdateManager extends EventEmitter {
  state: 'no-update' | 'available' | 'downloading' | 'ready' = 'no-update'
  updateInfo: UpdateInfo | null = null
  progress: { percent: number } | null = null
  extensionManager: ExtensionRegistry | null = null

  constructor() {
    super()
    this.#follow('update-available', updateInfo => ({ state: 'available', updateInfo }))
    this.#follow('update-not-available', updateInfo => ({ state: 'no-update', updateInfo }))
    this.#follow('download-progress', progress => ({ state: 'downloading', progress }))
    this.#follow('update-downloaded', updateInfo => ({ state: 'ready', updateInfo }))
    host.on('autoUpdater:error', error => this.emit('update-error', error))
  }

  /** Marks the button of the extension manager when a newer version of an installed extension is out. */
  async checkExtensionUpdates(): Promise<void> {
    if (!this.extensionManager) return
    try {
      await this.extensionManager.downloadRegistry()
    } catch {
      return // nothing is known, so the mark stays as it is
    }
    const isOutdated = [...this.extensionManager.extensions.values()].some(
      each => each.installInfo?.updateAvailable,
    )
    document.getElementById('toolbar-extension-manager')?.classList.toggle('selected', isOutdated)
  }

  #follow(event: string, read: (value: any) => Partial<UpdateManager>): void {
    host.on(`autoUpdater:${event}`, value => {
      Object.assign(this, read(value))
      this.emit(event, value)
    })
  }
}
