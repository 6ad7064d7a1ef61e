import type { View } from './view.js'

/**
 * What follows from a list of views and some of their fields. It is worked out anew only when one of these has changed:
 * gestures and edits ask many times in a row.
 */
export class Derived<Result, Kind extends View = View> {
  #fields: string[]
  #find: (views: Kind[]) => Result
  #views: Kind[] | null = null
  #values: unknown[][] = []
  #result!: Result

  constructor(fields: string[], find: (views: Kind[]) => Result) {
    this.#fields = fields
    this.#find = find
  }

  of(views: Kind[]): Result {
    if (!this.#isKnown(views)) {
      this.#views = [...views]
      this.#values = this.#fields.map(field => views.map(view => (view as any)[field]))
      this.#result = this.#find(views)
    }
    return this.#result
  }

  #isKnown(views: Kind[]): boolean {
    const known = this.#views
    if (known?.length !== views.length) return false
    for (let i = 0; i < views.length; i++) if (views[i] !== known[i]) return false
    return this.#fields.every((field, f) => {
      const values = this.#values[f]
      for (let i = 0; i < views.length; i++) if ((views[i] as any)[field] !== values[i]) return false
      return true
    })
  }
}
