import { written } from '../per-class.js'
import type { View } from './view.js'

type Comparison = (views: View[], values: unknown[]) => boolean

const comparisons: Record<string, Comparison> = {}

/** Whether a field still has some values. Written out for each field, since a loop that is told their names is slower. */
const comparing = (field: string): Comparison =>
  (comparisons[field] ??= written('views, values', [
    `for (let i = 0; i < views.length; i++) if (views[i].${field} !== values[i]) return false`,
    'return true',
  ]))

/**
 * What follows from a list of views and some of their fields. It is worked out anew only when one of these has changed:
 * gestures and edits ask many times in a row.
 */
export class Derived<Result, Kind extends View = View> {
  #fields: { name: string; isSame: Comparison }[]
  #find: (views: Kind[]) => Result
  #views: Kind[] | null = null
  /** For each field, the views that have it at all, and its value in each of these. */
  #having: Kind[][] = []
  #values: unknown[][] = []
  #result!: Result

  constructor(fields: string[], find: (views: Kind[]) => Result) {
    this.#fields = fields.map(name => ({ name, isSame: comparing(name) }))
    this.#find = find
  }

  of(views: Kind[]): Result {
    if (!this.#isKnown(views)) {
      this.#views = [...views]
      this.#having = this.#fields.map(({ name }) => views.filter(view => name in view))
      this.#values = this.#fields.map(({ name }, f) => this.#having[f].map(view => (view as any)[name]))
      this.#result = this.#find(views)
    }
    return this.#result
  }

  #isKnown(views: Kind[]): boolean {
    const known = this.#views
    if (known?.length !== views.length) return false
    for (let i = 0; i < views.length; i++) if (views[i] !== known[i]) return false
    return this.#fields.every(({ isSame }, f) => isSame(this.#having[f], this.#values[f]))
  }
}
