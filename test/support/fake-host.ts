// Stands in for the host in tests that need no window: import it as it is, above all others.
const listeners = new Map<string, ((...values: any[]) => void)[]>()

/** Every message sent, with its values, since the list was last emptied. */
export const sent: unknown[][] = []

export function fromHost(message: string, ...values: unknown[]): void {
  for (const listener of listeners.get(message) ?? []) listener(...values)
}

Object.assign(globalThis, {
  host: {
    send: (...message: unknown[]) => void sent.push(structuredClone(message)),
    on: (message: string, listener: () => void) =>
      void listeners.set(message, [...(listeners.get(message) ?? []), listener]),
  },
})
