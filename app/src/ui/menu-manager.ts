import { host } from '../platform/host.js'
import { type MenuItem, merge } from './menu-helpers.js'

type States = Record<string, boolean>

/** Gathers the items of the menu bar; the host draws it. */
export class MenuManager {
  template: MenuItem[] = []
  /** Visible, enabled and checked, all that this window ever set: a new or another window's menu knows nothing. */
  readonly #known: States[] = [{}, {}, {}]
  #unsent: States[] | null = null
  #listening: (() => void) | null = null

  add(template: MenuItem[]): void {
    for (const item of template) merge(this.template, item)
  }

  clear(): void {
    this.template = []
  }

  /** Hands the menu bar to the host: at start, and whenever the template has changed. */
  setup(): void {
    host.send('setup-application-menu', this.template, app.keymaps.getKeystrokes())
    this.#send(this.#known)
    this.#listening ??= host.on('focus', () => this.#send(this.#known))
  }

  /** Sets states by item identifier, in the menu bar and in every context menu alike; null leaves a kind alone. */
  updateStates(
    visibleStates: States | null,
    enabledStates: States | null,
    checkedStates: States | null,
  ): void {
    const states = [visibleStates ?? {}, enabledStates ?? {}, checkedStates ?? {}]
    for (const [kind, known] of this.#known.entries()) Object.assign(known, states[kind])
    this.#send(states)
  }

  /** Many modules set states after each change; the host hears of them once a turn. */
  #send(states: States[]): void {
    if (!this.#unsent) {
      this.#unsent = [{}, {}, {}]
      queueMicrotask(() => {
        host.send('update-menu-states', ...this.#unsent!)
        this.#unsent = null
      })
    }
    for (const [kind, unsent] of this.#unsent.entries()) Object.assign(unsent, states[kind])
  }
}
