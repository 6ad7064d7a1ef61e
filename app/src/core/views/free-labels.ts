// The texts beside lines and nodes that nobody has moved.
import type { EdgeView } from './edge-view.js'
import { EdgeLabelView, EdgeParasiticView, NodeLabelView } from './parasitic-views.js'
import { LINE_GAP } from './places-beside-lines.js'
import type { View } from './view.js'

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
