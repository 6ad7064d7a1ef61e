import type { Diagram } from '../core/diagram.js'
import type { Difference, Memento } from '../core/element.js'
import type { Canvas } from '../core/graphics/canvas.js'
import type { View } from '../core/views/view.js'

/** What an edit needs of the diagram editor that shows the views. */
export interface ViewEditor {
  diagram: Diagram | null
  canvas: Canvas
}

/** Labels follow a line one pass later, and containers those within them. Everything rests after a few passes. */
const MOST_PASSES = 10

/** Answers a function that tells what has changed in the views since now. */
export function watch(views: Iterable<View>): () => Difference[] {
  const before = new Map<View, Memento>()
  for (const view of views) {
    const memento: Memento = {}
    view.assignTo(memento)
    before.set(view, memento)
  }
  return () => [...before].flatMap(([view, memento]) => view.diff(memento))
}

/** Lets everything on the diagram find its place. Answers what has changed then. */
export function settle({ diagram, canvas }: ViewEditor, changes: () => Difference[]): Difference[] {
  let differences: Difference[] = []
  for (let pass = 0, atRest = false; pass < MOST_PASSES && !atRest; pass++) {
    diagram?.arrangeDiagram(canvas)
    const last = differences
    differences = changes()
    atRest = pass > 0 && isSame(differences, last)
  }
  return differences
}

/**
 * Finds out what a change does to some views once everything on the diagram has found its place again. The views are
 * left as they were. What else the change touches, the function that it answers takes back.
 */
export function measure(editor: ViewEditor, views: Iterable<View>, change: () => unknown): Difference[] {
  const changes = watch(views)
  let takeBack: unknown
  try {
    takeBack = change()
    return settle(editor, changes)
  } finally {
    for (const difference of changes()) restore(difference)
    if (typeof takeBack === 'function') takeBack()
  }
}

function isSame(some: Difference[], others: Difference[]): boolean {
  return some.length === others.length && some.every(({ n }, i) => n === others[i].n)
}

function restore({ elem, f, o }: Difference): void {
  const fields = elem as any
  if (typeof fields[f]?.__read === 'function') fields[f].__read(o)
  else fields[f] = o ?? null
}
