/** As it travels to other processes. */
export interface PlainTally {
  counts: [name: string, count: number][]
  elements: number
}

/** How often each name came up. */
export class Tally extends Map<string, number> {
  /** How many of all are elements or letters, and not just settings or references. */
  elements = 0

  add(name: string, count = 1, elements = 0): void {
    this.set(name, (this.get(name) ?? 0) + count)
    this.elements += elements
  }

  addAll({ counts, elements }: PlainTally): void {
    for (const [name, count] of counts) this.add(name, count)
    this.elements += elements
  }

  toPlain(): PlainTally {
    return { counts: [...this], elements: this.elements }
  }
}
