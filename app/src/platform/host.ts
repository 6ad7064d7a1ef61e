/**
 * A window's line to the host process. The host puts the object into each page before any other script runs;
 * this module is how the window's code reaches it.
 */
export interface Host {
  /** A one-way message; it arrives even while the window closes. */
  send(message: string, ...values: unknown[]): void
  /** A question whose answer is there in the same statement; the window waits for it. */
  call<T = unknown>(message: string, ...values: unknown[]): T
  /** A question that is answered later. */
  request<T = unknown>(message: string, ...values: unknown[]): Promise<T>
  /** Listens to messages of the host, which may wait for what the listener promises. Answers the function that ends it. */
  on(message: string, listener: (...values: any[]) => unknown): () => void
  /** Where a dropped or chosen file lies; '' for files that the page itself made. */
  pathOf(file: File): Promise<string>
  /** Which folders the page loads from: the beginnings of addresses and their folders. */
  routes: Record<string, string>
  /** Answers to what the window is going to ask of the files at its start. Each serves once. */
  foreseen: Map<string, Foreseen>
  store: Store
  clipboard: SystemClipboard
}

/** What a page must know before any of its scripts runs. */
export interface Beginning {
  store: Record<string, string>
  routes: Record<string, string>
  foreseen: Record<string, Foreseen>
}

export interface Foreseen {
  answer?: unknown
  fault?: { message: string; code?: string }
}

/** Texts by name, shared by all windows and kept on disk. */
export interface Store {
  get(name: string): string | null
  set(name: string, text: string): void
  /** On disk before the call returns: for records that must survive a crash. */
  setNow(name: string, text: string): void
  remove(name: string): void
  names(): string[]
  /** Tells of each text that another window has changed. */
  follow(listener: (name: string) => void): void
}

export interface SystemClipboard {
  readText(): string
  writeText(text: string): void
  writeImage(png: Blob): Promise<void>
}

export const host: Host = (globalThis as unknown as { host: Host }).host
