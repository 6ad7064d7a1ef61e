import { Rect } from '../graphics/rect.js'
import type { View } from './view.js'

export const nowhere = () => new Rect(Infinity, Infinity, -Infinity, -Infinity)
export const everywhere = () => new Rect(-Infinity, -Infinity, Infinity, Infinity)

/** One that can't tell may be anywhere: then it is asked and painted, which shows what is wrong. */
export function reachOf(view: View): Rect {
  try {
    return view.getReach()
  } catch {
    return everywhere()
  }
}

/**
 * How far each view of a diagram reaches since it was arranged last: every frame of panning asks all of them. And where
 * these have been arranged, for whoever paints only that anew.
 */
export class Reaches {
  readonly #known = new Map<View, Rect>()
  readonly #arranged = new Set<View>()
  #left = nowhere()
  /** The views that were asked for together last, and four sides for each: a frame of panning looks at all of them. */
  #listed: View[] | null = null
  #sides = new Float64Array()

  of(view: View): Rect {
    let reach = this.#known.get(view)
    if (!reach) {
      reach = reachOf(view)
      this.#known.set(view, reach)
    }
    return reach
  }

  /** Those of the views that reach into an area. */
  into({ x1, y1, x2, y2 }: Rect, views: View[]): View[] {
    if (this.#listed !== views) this.#list(views)
    const sides = this.#sides
    return views.filter((_, i) => {
      const at = 4 * i
      return !(sides[at] > x2 || x1 > sides[at + 2] || sides[at + 1] > y2 || y1 > sides[at + 3])
    })
  }

  #list(views: View[]): void {
    const sides = (this.#sides = new Float64Array(4 * views.length))
    let at = 0
    for (const view of views) {
      const { x1, y1, x2, y2 } = this.of(view)
      sides[at++] = x1
      sides[at++] = y1
      sides[at++] = x2
      sides[at++] = y2
    }
    this.#listed = views
  }

  /** The view is about to be arranged. */
  forget(view: View): void {
    this.#listed = null
    const reach = this.#known.get(view)
    if (reach) this.#left.union(reach)
    this.#known.delete(view)
    this.#arranged.add(view)
  }

  forgetAll(): void {
    this.#listed = null
    this.#known.clear()
    this.#arranged.clear()
    this.#left = everywhere()
  }

  /** The area that covers all views arranged since the last call, as they were and as they are. */
  takeChanged(): Rect {
    const area = this.#left
    for (const view of this.#arranged) area.union(this.of(view))
    this.#arranged.clear()
    this.#left = nowhere()
    return area
  }
}
