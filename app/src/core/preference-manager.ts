/*
 * Settings live as JSON text in a store, while their descriptions live in memory. `register` files
 * each schema under its id and all its items in one map by key, which `get` consults for defaults
 * when the store has nothing usable. `set` writes through to the store and then emits `change`.
 * Panel states take the same path under prefixed keys.
 */
import { host, type Store } from '../platform/host.js'
import { EventEmitter } from './event-emitter.js'

export interface PreferenceSchema {
  id: string
  name: string
  schema: Record<string, PreferenceItem>
}

export interface PreferenceItem {
  text: string
  description?: string
  type: 'section' | 'string' | 'check' | 'number' | 'combo' | 'dropdown' | 'color' | 'font'
  default?: unknown
  options?: { value: unknown; text: string }[]
  'default-button'?: { text: string }
  width?: string
}

const VIEW_STATE = '_viewState.'

/**
 * The user's settings. A stored value wins, null included; then the schema's default, then the caller's.
 * Without a store, as in the host process, every caller gets its own default.
 */
export class PreferenceManager extends EventEmitter {
  readonly #store: Pick<Store, 'get' | 'set'> | undefined
  readonly #schemas = new Map<string, PreferenceSchema>()
  readonly #items = new Map<string, PreferenceItem>()

  /**
   * Another store can be passed in; it needs only `get` and `set`.
   */
  constructor(store: Pick<Store, 'get' | 'set'> | undefined = host?.store) {
    super()
    this.#store = store
  }

  register(definition: PreferenceSchema): void {
    const { id, name, schema } = definition
    if (!id || !name || !schema) {
      console.error("register(): missing required fields: 'id', 'name', or 'schema'")
      return
    }
    const items = Object.entries(schema)
    for (const [key, item] of items) {
      for (const problem of problemsOf(item)) {
        // Incomplete items are reported but registered all the same.
        console.error(`[PreferenceManager] missing required field${problem} of '${key}'`)
      }
    }
    this.#schemas.set(id, definition)
    // Keys are shared by all schemas, so an item registered later replaces an earlier one with the
    // same key.
    for (const [key, item] of items) this.#items.set(key, item)
  }

  getSchema(id: string): Record<string, PreferenceItem> {
    // The id must be registered; an unknown one throws here.
    return this.#schemas.get(id)!.schema
  }

  getSchemaName(id: string): string {
    return this.#schemas.get(id)!.name
  }

  getSchemaIds(): string[] {
    return [...this.#schemas.keys()]
  }

  getItem(key: string): PreferenceItem | undefined {
    return this.#items.get(key)
  }

  get(key: string, defaultValue: unknown = null): any {
    if (!this.#store) return defaultValue
    const stored = this.#store.get(key)
    // JSON texts of false, 0 and null are non-empty strings, so these values count as stored.
    // Unreadable text is reported and falls through to the defaults.
    if (stored) {
      try {
        return JSON.parse(stored)
      } catch {
        console.error(`[PreferenceManager] Failed to read preference value of key: ${key}`)
      }
    }
    const item = this.#items.get(key)
    // Only an undefined default gives way to the caller's; null, false or 0 in the schema is used.
    return item?.default === undefined ? defaultValue : item.default
  }

  set(key: string, value: unknown): void {
    try {
      // If writing throws, as for a value with a cycle, no change is announced. Without a store
      // nothing is written, but the event still goes out.
      this.#store?.set(key, JSON.stringify(value))
      this.emit('change', key, value)
    } catch (error) {
      console.error(`[PreferenceManager] Failed to write preference value of key: ${key}`, error)
    }
  }

  /** The remembered state of a panel. */
  getViewState(viewId: string): any {
    return this.get(VIEW_STATE + viewId) || {}
  }

  setViewState(viewId: string, state: unknown): void {
    this.set(VIEW_STATE + viewId, state)
  }
}

/**
 * Each text continues "missing required field" in the message of `register`, hence the leading
 * colon or space. A default of null passes, and a section needs none.
 */
function problemsOf({ text, type, default: value, options }: PreferenceItem): string[] {
  const problems: string[] = []
  if (!text) problems.push(": 'text'")
  if (!type) problems.push(": 'type'")
  if (type !== 'section' && value === undefined) problems.push(": 'default'")
  if (type === 'combo' || type === 'dropdown') {
    for (const option of options ?? []) {
      if (option.value === undefined) problems.push(" of option item: 'value'")
      if (!option.text) problems.push(" of option item: 'text'")
    }
    if (!options?.length) problems.push(" or no items: 'options'")
  }
  return problems
}
