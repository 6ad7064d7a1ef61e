import { rectInRect } from '../graphics/coord.js'
import type { Rect } from '../graphics/rect.js'

/** The side of a cell: most texts cover one or two. */
const SIZE = 128

/** What would lie in more cells than this is looked at wherever somebody asks. */
const MOST_CELLS = 256

const cellAt = (place: number) => Math.floor(place / SIZE)
const key = (column: number, row: number) => ((column & 0x7fff) << 15) | (row & 0x7fff)

/** Finds rectangles by their place. They stay as they are for as long as they are in it. */
export class Grid<Item extends Rect> {
  readonly #cells = new Map<number, Item[]>()
  readonly #large: Item[] = []
  readonly #found: Item[] = []

  add(item: Item): void {
    const { x1, y1, x2, y2 } = item
    if (isLarge(item)) {
      this.#large.push(item)
      return
    }
    for (let column = cellAt(x1); column <= cellAt(x2); column++) {
      for (let row = cellAt(y1); row <= cellAt(y2); row++) {
        const list = this.#cells.get(key(column, row))
        if (list) list.push(item)
        else this.#cells.set(key(column, row), [item])
      }
    }
  }

  remove(item: Item): void {
    const { x1, y1, x2, y2 } = item
    if (isLarge(item)) {
      this.#large.splice(this.#large.indexOf(item), 1)
      return
    }
    for (let column = cellAt(x1); column <= cellAt(x2); column++) {
      for (let row = cellAt(y1); row <= cellAt(y2); row++) {
        const list = this.#cells.get(key(column, row))!
        list.splice(list.indexOf(item), 1)
      }
    }
  }

  /** What overlaps or touches an area. The list holds until the next question: every pass asks often. */
  find(area: Rect): readonly Item[] {
    const found = this.#found
    found.length = 0
    for (const item of this.#large) if (rectInRect(item, area)) found.push(item)
    const [left, top] = [cellAt(area.x1), cellAt(area.y1)]
    const [right, bottom] = [cellAt(area.x2), cellAt(area.y2)]
    for (let column = left; column <= right; column++) {
      for (let row = top; row <= bottom; row++) {
        for (const item of this.#cells.get(key(column, row)) ?? none) {
          if (!rectInRect(item, area)) continue
          // It may lie in more of these cells: it is found in the first one.
          const isFirstColumn = column === left || column === cellAt(item.x1)
          if (isFirstColumn && (row === top || row === cellAt(item.y1))) found.push(item)
        }
      }
    }
    return found
  }
}

const none: never[] = []

/** So is what has no place. */
function isLarge({ x1, y1, x2, y2 }: Rect): boolean {
  const cells = (cellAt(x2) - cellAt(x1) + 1) * (cellAt(y2) - cellAt(y1) + 1)
  return !(cells <= MOST_CELLS)
}
