/** Gives out first what costs least. */
export class Heap<Item> {
  /**
   * The item at i costs no less than the one at (i - 1) >> 1, so the cheapest is at 0. A cost must
   * not change while its item is in here.
   */
  readonly #items: Item[] = []

  constructor(readonly costOf: (item: Item) => number) {}

  push(item: Item): void {
    const items = this.#items
    let place = items.length
    while (place > 0) {
      const above = (place - 1) >> 1
      if (this.costOf(items[above]) <= this.costOf(item)) break
      items[place] = items[above]
      place = above
    }
    items[place] = item
  }

  pop(): Item | undefined {
    const items = this.#items
    const first = items[0]
    const last = items.pop()
    // A single item is first and last at once: put back below, it would come out twice.
    if (last === undefined || items.length === 0) return first
    let place = 0
    for (;;) {
      let below = 2 * place + 1
      if (below + 1 < items.length && this.costOf(items[below + 1]) < this.costOf(items[below])) below++
      // With costs 1, 4, 2, 9 the 9 sinks past the 2, which leaves 2, 4, 9.
      if (below >= items.length || this.costOf(items[below]) >= this.costOf(last)) break
      items[place] = items[below]
      place = below
    }
    items[place] = last
    return first
  }
}
