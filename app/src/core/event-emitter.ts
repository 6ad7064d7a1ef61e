type Values = any[]

/** What a component announces: each event with the values that come with it. */
type Events = Record<string, Values>

/**
 * The base of every component that announces changes by named events. A class that extends `EventEmitter<…>` with a table
 * of its events has the compiler check names and values, there and at every listener.
 * Listeners run in the order in which they subscribed; what one throws reaches whoever calls `emit`.
 */
export class EventEmitter<Announced extends { [Event in keyof Announced]: Values } = Events> {
  #listeners = new Map<keyof Announced, ((...values: Values) => void)[]>()

  /** Answers the function that unsubscribes. */
  on<Event extends keyof Announced>(
    event: Event,
    listener: (...values: Announced[Event]) => void,
  ): () => void {
    this.#listeners.set(event, [
      ...(this.#listeners.get(event) ?? []),
      listener as (...values: Values) => void,
    ])
    return () => this.off(event, listener)
  }

  once<Event extends keyof Announced>(
    event: Event,
    listener: (...values: Announced[Event]) => void,
  ): () => void {
    const stop = this.on(event, (...values) => {
      stop()
      listener(...values)
    })
    return stop
  }

  off<Event extends keyof Announced>(event: Event, listener: (...values: Announced[Event]) => void): void {
    const left = (this.#listeners.get(event) ?? []).filter(each => each !== listener)
    this.#listeners.set(event, left)
  }

  /** Answers whether anybody listened. */
  emit<Event extends keyof Announced>(event: Event, ...values: Announced[Event]): boolean {
    const listeners = this.#listeners.get(event) ?? []
    for (const listener of listeners) listener(...values)
    return listeners.length > 0
  }

  /** For what has happened already: a listener's fault is logged, and the others hear of it all the same. */
  announce<Event extends keyof Announced>(event: Event, ...values: Announced[Event]): void {
    for (const listener of this.#listeners.get(event) ?? [])
      try {
        listener(...values)
      } catch (error) {
        console.error(error)
      }
  }
}
