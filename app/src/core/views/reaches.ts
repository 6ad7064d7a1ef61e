import { Rect } from '../graphics/rect.js'
import type { View } from './view.js'

export const nowhere = () => new Rect(Infinity, Infinity, -Infinity, -Infinity)
export const everywhere = () => new Rect(-Infinity, -Infinity, Infinity, Infinity)

/**
 * How far each view of a diagram reaches since it was arranged last: every frame of panning and every click ask all of
 * them. And where these have been arranged, for whoever paints only that anew.
 */
export class Reaches {
  readonly #known = new Map<View, Rect>()
  readonly #arranged = new Set<View>()
  #left = nowhere()

  of(view: View): Rect {
    let reach = this.#known.get(view)
    if (!reach) {
      reach = view.getReach()
      this.#known.set(view, reach)
    }
    return reach
  }

  /** The view is about to be arranged. */
  forget(view: View): void {
    const reach = this.#known.get(view)
    if (reach) this.#left.union(reach)
    this.#known.delete(view)
    this.#arranged.add(view)
  }

  forgetAll(): void {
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
