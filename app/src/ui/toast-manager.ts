import { find, make } from './dom.js'

/** Short notices over the diagram area, the newest on top. Each goes by itself. */
export class ToastManager {
  /** How long one stays, in milliseconds. */
  duration = 5000
  #holder: HTMLElement

  htmlReady(): void {
    this.#holder = find(document, '#toast-holder')
    this.#holder.ariaLive = 'polite'
  }

  info(message: string): void {
    this.#show('info', message)
  }

  warning(message: string): void {
    this.#show('warning', message)
  }

  error(message: string): void {
    this.#show('error', message)
  }

  #show(kind: string, message: string): void {
    const notice = make('div', `toast-item ${kind}`, String(message))
    for (const shown of this.#holder.children) if (shown.isEqualNode(notice)) shown.remove() // said once more
    this.#holder.prepend(notice)
    setTimeout(() => notice.remove(), this.duration)
  }
}
