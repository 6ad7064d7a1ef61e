// Stands in for the host in tests that need no window: import it as it is, above all others.
const listeners = new Map<string, ((...values: any[]) => void)[]>()

/** Every message sent, with its values, since the list was last emptied. */
export const sent: unknown[][] = []

export function fromHost(message: string, ...values: unknown[]): void {
  for (const listener of listeners.get(message) ?? []) listener(...values)
}

/** What the system's clipboard holds. */
export const clipboard = { text: '' }

/** The texts that all windows share. */
export const stored = new Map<string, string>()

Object.assign(globalThis, {
  host: {
    store: {
      get: (name: string) => stored.get(name) ?? null,
      set: (name: string, text: string) => void stored.set(name, text),
      remove: (name: string) => void stored.delete(name),
    },
    clipboard: {
      readText: () => clipboard.text,
      writeText: (text: string) => void (clipboard.text = text),
    },
    send: (...message: unknown[]) => void sent.push(structuredClone(message)),
    on: (message: string, listener: () => void) =>
      void listeners.set(message, [...(listeners.get(message) ?? []), listener]),
  },
})
