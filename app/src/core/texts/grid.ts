import { rectInRect } from '../graphics/coord.js'
import { Rect } from '../graphics/rect.js'

/** The side of a cell: most texts cover one or two. */
const SIZE = 128

/** What would reach over more cells than this is looked at wherever somebody asks. */
const MOST_CELLS = 4096

const cellAt = (place: number) => Math.floor(place / SIZE)
const keyOf = (column: number, row: number) => ((column & 0x7fff) << 15) | (row & 0x7fff)

/** Something that lies in a rectangle, and stays as it is for as long as it is in a grid. */
export interface Placed extends Rect {
  /** Whether its rectangle reaches into an area, but not the thing itself. */
  passesBy(area: Rect): boolean
  /** The question that has found it last: it may lie in many cells. */
  question: number
}

let questions = 0

/** Finds things by their place. */
export class Grid<Item extends Placed> {
  readonly #cells = new Map<number, Item[]>()
  readonly #large: Item[] = []
  readonly #found: Item[] = []

  add(item: Item): void {
    if (isLarge(item)) this.#large.push(item)
    else
      forEachCell(item, key => {
        const list = this.#cells.get(key)
        if (list) list.push(item)
        else this.#cells.set(key, [item])
      })
  }

  remove(item: Item): void {
    const leave = (list: Item[]) => void list.splice(list.indexOf(item), 1)
    if (isLarge(item)) leave(this.#large)
    else forEachCell(item, key => leave(this.#cells.get(key)!))
  }

  /** What overlaps or touches an area. The list holds until the next question: every pass asks often. */
  find(area: Rect): readonly Item[] {
    const found = this.#found
    found.length = 0
    const question = ++questions
    const look = (items: Item[]) => {
      for (const item of items) {
        if (item.question === question) continue
        item.question = question
        if (rectInRect(item, area) && !item.passesBy(area)) found.push(item)
      }
    }
    look(this.#large)
    for (let column = cellAt(area.x1); column <= cellAt(area.x2); column++) {
      for (let row = cellAt(area.y1); row <= cellAt(area.y2); row++) {
        const items = this.#cells.get(keyOf(column, row))
        if (items) look(items)
      }
    }
    return found
  }
}

/** Used again for each cell. */
const cell = new Rect(0, 0, 0, 0)

function forEachCell(item: Placed, action: (key: number) => void): void {
  const right = cellAt(item.x2)
  const [top, bottom] = [cellAt(item.y1), cellAt(item.y2)]
  for (let column = cellAt(item.x1); column <= right; column++) {
    for (let row = top; row <= bottom; row++) {
      cell.setRect(column * SIZE, row * SIZE, (column + 1) * SIZE, (row + 1) * SIZE)
      if (!item.passesBy(cell)) action(keyOf(column, row))
    }
  }
}

/** So is what has no place. */
function isLarge({ x1, y1, x2, y2 }: Rect): boolean {
  const cells = (cellAt(x2) - cellAt(x1) + 1) * (cellAt(y2) - cellAt(y1) + 1)
  return !(cells <= MOST_CELLS)
}
