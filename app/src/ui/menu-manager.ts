import { host } from '../platform/host.js'
import { type MenuItem, merge } from './menu-helpers.js'

type States = Record<string, boolean>

/** Gathers the items of the menu bar; the host draws it. */
export class MenuManager {
  template: MenuItem[] = []
  /** Visible, enabled and checked. */
  #unsent: States[] | null = null

  add(template: MenuItem[]): void {
    for (const item of template) merge(this.template, item)
  }

  clear(): void {
    this.template = []
  }

  /** Hands the menu bar to the host: at start, and whenever the template has changed. */
  setup(): void {
    host.send('setup-application-menu', this.template, app.keymaps.getKeystrokes())
  }

  /**
   * Sets states by item identifier, in the menu bar and in every context menu of this window alike; null leaves a kind
   * alone. Many modules set states after each change; the host hears of them once a turn.
   */
  updateStates(
    visibleStates: States | null,
    enabledStates: States | null,
    checkedStates: States | null,
  ): void {
    if (!this.#unsent) {
      this.#unsent = [{}, {}, {}]
      queueMicrotask(() => {
        host.send('update-menu-states', ...this.#unsent!)
        this.#unsent = null
      })
    }
    const states = [visibleStates, enabledStates, checkedStates]
    for (const [kind, unsent] of this.#unsent.entries()) Object.assign(unsent, states[kind])
  }
}
