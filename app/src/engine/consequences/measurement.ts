import type { Diagram } from '../../core/diagram.js'
import type { Difference, Memento } from '../../core/element.js'
import { restoreFrom } from '../../core/files/value-texts.js'
import type { Canvas } from '../../core/graphics/canvas.js'
import type { Rect } from '../../core/graphics/rect.js'
import type { EdgeView } from '../../core/views/edge-view.js'
import { NodeView } from '../../core/views/node-view.js'
import { outermost, type View } from '../../core/views/view.js'
import { boxAmong, leadMovedLines, type Past, pastOf, pastWithout } from '../../core/ways/ways.js'
import { affectedBy } from '../affected-views.js'
import { baysAmong } from './bays.js'

/** What an edit needs of the diagram editor that shows the views. */
export interface ViewEditor {
  diagram: Diagram | null
  canvas: Canvas
}

/** Labels follow a line one pass later, and containers those within them. Everything rests after a few passes. */
const MOST_PASSES = 10

/** The diagram's own views among whose texts one has changed. */
export const renamedBy = (differences: Difference[]): Set<View> =>
  new Set(differences.flatMap(({ elem, f }) => (f === 'text' ? outermost(elem as View) : [])))

/** Some views as they were at a moment. */
export class Watch {
  #before = new Map<View, Memento>()
  /** Where the ends of lines lay when these found their ways: until they move again, nobody looks for others. */
  readonly #ends = new Map<EdgeView, string>()

  /** What an edit has led or placed itself, told by their identifiers: such lines keep their ways. */
  constructor(
    readonly led: ReadonlySet<string> = new Set(),
    readonly placed: ReadonlySet<string> = new Set(),
  ) {}

  add(views: Iterable<View>): void {
    for (const view of views) {
      if (this.#before.has(view)) continue
      const memento: Memento = {}
      view.assignTo(memento)
      this.#before.set(view, memento)
    }
  }

  /** Where a node lay then. */
  boxBefore(node: NodeView): Rect {
    return boxAmong(this.#before, node)
  }

  /** Where everything was then. What the edit has added was nowhere. */
  pastWithout(created: ReadonlySet<View>): Past {
    return pastWithout(pastOf(this.#before), created)
  }

  /** What has changed in them since. Selecting is no edit, although new elements get selected. */
  changes(): Difference[] {
    const differences = [...this.#before].flatMap(([view, memento]) => view.diff(memento))
    return differences.filter(({ f }) => f !== 'selected')
  }

  /** Some lines have found their ways. */
  rememberLed(edges: Iterable<EdgeView>): void {
    for (const edge of edges) this.#ends.set(edge, endsOf(edge))
  }

  /** Lets the views find their places, among others that stay where they are. Answers what has changed then. */
  settle({ diagram, canvas }: ViewEditor, mayLead = true): Difference[] {
    const changed = new Set<View>()
    const bays = baysAmong(this.#before)
    let differences: Difference[] = []
    for (let pass = 0, atRest = false; pass < MOST_PASSES && !atRest; pass++) {
      const known = new Set([...this.#before.keys()].map(outermost))
      diagram?.arrangeDiagram(canvas, known, owner => owner.traverse(part => this.add([part])))
      for (const bay of bays) bay.follow(diagram, canvas)
      const last = differences
      differences = this.changes()
      atRest = pass > 0 && isSame(differences, last)
      const more = differences.map(({ elem }) => outermost(elem as View)).filter(view => !changed.has(view))
      for (const view of more) changed.add(view)
      this.add(affectedBy(diagram, more))
      if (!atRest || !mayLead || !diagram) continue
      mayLead = false
      const hasWay = (edge: EdgeView) => this.led.has(edge._id) || this.#ends.get(edge) === endsOf(edge)
      this.rememberLed(leadMovedLines(this.#before, hasWay, ({ _id }) => this.placed.has(_id), diagram))
      atRest = isSame(this.changes(), differences)
    }
    return differences
  }
}

const endsOf = ({ tail, head }: EdgeView): string =>
  [tail, head].map(end => (end instanceof type.EdgeView ? end.points.__write() : placeOf(end))).join()

const placeOf = (end: View | null): string =>
  end instanceof NodeView ? [end.left, end.top, end.width, end.height].join() : ''

/**
 * Finds out what a change does to some views: by itself, or with an editor once everything on its diagram has found its
 * place again. The views are left as they were. What else the change touches, the function that it answers takes back.
 */
export function measure(views: Iterable<View>, change: () => unknown, editor?: ViewEditor): Difference[] {
  const watch = new Watch()
  watch.add(views)
  let takeBack: unknown
  let differences: Difference[] | undefined
  try {
    takeBack = change()
    differences = editor ? watch.settle(editor) : watch.changes()
    return differences
  } finally {
    for (const difference of differences ?? watch.changes()) restore(difference)
    if (typeof takeBack === 'function') takeBack()
  }
}

function isSame(some: Difference[], others: Difference[]): boolean {
  return some.length === others.length && some.every(({ n }, i) => n === others[i].n)
}

function restore({ elem, f, o }: Difference): void {
  const fields = elem as any
  if (typeof fields[f]?.__read === 'function') restoreFrom(o, fields[f])
  else fields[f] = o ?? null
}
