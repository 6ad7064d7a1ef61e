// The texts beside lines and nodes that nobody has moved.

import { rectInRect } from '../graphics/coord.js'
import { Rect } from '../graphics/rect.js'
import type { EdgeView } from './edge-view.js'
import type { NodeView } from './node-view.js'
import { stepInside, stepOutside } from './on-border.js'
import { EdgeLabelView, EdgeParasiticView, NodeLabelView } from './parasitic-views.js'
import type { View } from './view.js'

/** What stays free between texts of a node. */
export const GAP = 2

/** The same between a text and the middle of its node: lines may leave the node there. */
export const NODE_GAP = 4

/** Which quarter around a node a text takes: its own one, or that beside, opposite or across. */
export type Turn = readonly [x: 1 | -1, y: 1 | -1]

/** What stays free between a text and its own line, and the box where the line ends. */
export const LINE_GAP = 8

/** What the texts of an edge need between its ends, where it runs up or down, or else sideways. */
export function roomForTexts(edge: EdgeView, isUpright: boolean): { width: number; height: number } {
  const texts = edge.subViews.filter(view => view.visible && isFree(view, edge)) as EdgeLabelView[]
  const groups = [EdgeParasiticView.EP_TAIL, EdgeParasiticView.EP_MIDDLE, EdgeParasiticView.EP_HEAD].map(
    position =>
      [1, -1].map(side => {
        const group = texts.filter(
          ({ edgePosition, alpha }) => edgePosition === position && Math.sin(alpha) * side > 0,
        )
        const width = Math.max(0, ...group.map(text => text.width + LINE_GAP + 2 * edge.getMarkWidth(text)))
        return { width, height: group.reduce((sum, text) => sum + text.height + LINE_GAP, 0) }
      }),
  )
  const along = (size: 'width' | 'height') =>
    groups.reduce((total, sides) => total + Math.max(...sides.map(each => each[size])), 0)
  // The line runs through the middle, so both sides get what one of them needs.
  const across = (size: 'width' | 'height') => 2 * Math.max(...groups.flat().map(each => each[size]))
  return isUpright
    ? { width: across('width'), height: along('height') }
    : { width: along('width'), height: across('height') }
}

/** The texts that the views of a class are made with. */
const originals = new WeakMap<Function, EdgeLabelView[]>()

function originalsOf(owner: View): EdgeLabelView[] {
  let texts = originals.get(owner.constructor)
  if (!texts) {
    const untouched: View = Reflect.construct(owner.constructor, [])
    originals.set(owner.constructor, (texts = untouched.subViews.filter(isText) as EdgeLabelView[]))
  }
  return texts
}

/** Whether the views of its class are made with texts beside them. */
export const hasTextsBeside = (owner: View): boolean => originalsOf(owner).length > 0

const isText = (view: View) => view instanceof EdgeLabelView || view instanceof NodeLabelView

/**
 * Whether nobody has moved the text: it has the angle and the distance that it was made with. One that was made without a
 * distance belongs on the line.
 */
export function isFree(view: View, owner: View): view is EdgeLabelView {
  if (!isText(view)) return false
  const { edgePosition, alpha, distance } = view as EdgeLabelView
  if (distance === 0) return false
  return originalsOf(owner).some(
    each => each.edgePosition === edgePosition && each.alpha === alpha && each.distance === distance,
  )
}

/**
 * A place for a text wholly in the quarter around the middle of its node where it was made to stand, or in another one. At
 * a node on the border of its container, that is the quarter outside; at one that leans on it from inside, the quarter
 * within. Texts above each other keep apart.
 */
export function placeOfText(
  { width, height, alpha, distance }: NodeLabelView,
  node: NodeView,
  others: Rect[],
  [turnX, turnY]: Turn = [1, 1],
  [awayX, awayY] = [0, 0],
): Rect {
  const { x, y } = node.getCenter()
  let [right, down] = [Math.cos(alpha) * distance, -Math.sin(alpha) * distance]
  const outside = stepOutside(node)
  const [wayX, wayY] = outside ?? stepInside(node) ?? [0, 0]
  if (right * wayX < 0) right = -right
  if (down * wayY < 0) [right, down] = [outside ? -right : right, -down] // outside, two texts keep to two quarters
  right *= turnX
  down *= turnY
  const shift = (offset: number, size: number, gap: number, away: number) =>
    Math.abs(offset) < 1 ? 0 : Math.sign(offset) * (Math.max(Math.abs(offset), size / 2 + gap) + away)
  const left = Math.round(x + shift(right, width, NODE_GAP, awayX) - width / 2)
  const top = Math.round(y + shift(down, height, outside ? node.height / 2 : NODE_GAP, awayY) - height / 2)
  const place = new Rect(left, top, left + width, top + height)
  for (const { y1, y2 } of others.filter(other => rectInRect(other, place))) {
    place.y1 = down < 0 ? y1 - GAP - height : y2 + GAP
    place.y2 = place.y1 + height
  }
  return place
}
