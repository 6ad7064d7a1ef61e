import type { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import { loop } from '../views/line-ways.js'
import { isWhole, liesOn, meets } from './apart.js'
import { ASIDE } from './measures.js'

/** How much farther out a loop runs than the last one around the same corner. */
const LOOP_STEP = 14

/** The first loop that can be seen and meets no line and no box: over the corners in turn, then closer to them, then farther out. */
export function chooseLoop(
  edge: EdgeView,
  loops: EdgeView[],
  beside: EdgeView[],
  boxes: Rect[],
  isSeen = isWhole,
): void {
  const isClear = (others: EdgeView[], boxes: Rect[]) =>
    isSeen(edge) && !meets(edge, boxes) && !others.some(other => other !== edge && liesOn(edge, other))
  if (isClear(beside, boxes)) return
  const wishes: [EdgeView[], Rect[]][] = [
    [beside, boxes],
    [loops, boxes],
    [beside, []],
    [loops, []],
  ]
  for (const [others, obstacles] of wishes) {
    for (const [wider, closer] of [[0, 0], [0, ASIDE], ...loops.map((_, i) => [(i + 1) * LOOP_STEP, 0])]) {
      for (const mirrored of corners) {
        edge.points.points = loop(edge.tail!.getBoundingBox(), wider, mirrored, closer)
        edge.recalcPoints(null)
        if (isClear(others, obstacles)) return
      }
    }
  }
}

const corners = [1, -1].flatMap(x => [1, -1].map(y => ({ x, y })))
