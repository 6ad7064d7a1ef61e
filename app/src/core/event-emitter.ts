type Listener = (...values: any[]) => void

/**
 * The base of every component that announces changes by named events.
 * Listeners run in the order in which they subscribed; what one throws reaches whoever calls `emit`.
 */
export class EventEmitter {
  #listeners = new Map<string, Listener[]>()

  /** Answers the function that unsubscribes. */
  on(event: string, listener: Listener): () => void {
    this.#listeners.set(event, [...(this.#listeners.get(event) ?? []), listener])
    return () => this.off(event, listener)
  }

  once(event: string, listener: Listener): () => void {
    const stop = this.on(event, (...values) => {
      stop()
      listener(...values)
    })
    return stop
  }

  off(event: string, listener: Listener): void {
    const left = (this.#listeners.get(event) ?? []).filter(each => each !== listener)
    this.#listeners.set(event, left)
  }

  /** Answers whether anybody listened. */
  emit(event: string, ...values: unknown[]): boolean {
    const listeners = this.#listeners.get(event) ?? []
    for (const listener of listeners) listener(...values)
    return listeners.length > 0
  }

  /** For what has happened already: a listener's fault is logged, and the work goes on. */
  announce(event: string, ...values: unknown[]): void {
    try {
      this.emit(event, ...values)
    } catch (error) {
      console.error(error)
    }
  }
}
