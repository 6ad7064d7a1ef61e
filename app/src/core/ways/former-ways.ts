// A line that has made way for something comes back when that has gone. So the last ways that the program has given it are
// known until somebody bends it, each with the places of the boxes that it joined then.
import type { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import { NodeView } from '../views/node-view.js'
import type { View } from '../views/view.js'

/** So many of them, as nobody remembers more. */
const MOST_FORMER = 12

interface Former {
  ends: string
  points: Point[]
}

/** By lines, the last ones at the end. */
const formerWays = new Map<string, Former[]>()

const boxNow = (node: NodeView) => node.getBoundingBox()

export function rememberFormer(edge: EdgeView, points: Point[], boxOf = boxNow): void {
  const ends = placesOf(edge, boxOf)
  const known =
    formerWays.get(edge._id)?.filter(each => each.ends !== ends || !isSame(each.points, points)) ?? []
  formerWays.set(edge._id, [...known, { ends, points }].slice(-MOST_FORMER))
}

/** The ways that a line had while its ends were where they are now. */
export function formerWaysOf(edge: EdgeView): Point[][] {
  const known = formerWays.get(edge._id)
  if (!known) return []
  const ends = placesOf(edge, boxNow)
  return known.filter(each => each.ends === ends).map(({ points }) => points)
}

export const forgetFormer = ({ _id }: EdgeView): unknown => formerWays.delete(_id)

function placesOf({ tail, head, lineStyle }: EdgeView, boxOf: (node: NodeView) => Rect): string {
  const placeOf = (end: View | null) => {
    if (!(end instanceof NodeView)) return end?._id
    const { x1, y1, x2, y2 } = boxOf(end)
    return [end._id, x1, y1, x2, y2]
  }
  return [lineStyle, placeOf(tail), placeOf(head)].join()
}

const isSame = (some: Point[], others: Point[]): boolean =>
  some.length === others.length && some.every(({ x, y }, i) => x === others[i].x && y === others[i].y)
