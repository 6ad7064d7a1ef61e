// What the constructors and rules of the views share.
import type { Element } from '../core/element.js'
import { isA, type Known } from '../core/globals.js'
import type { Canvas } from '../core/graphics/canvas.js'
import type { EdgeView } from '../core/views/edge-view.js'
import type { NodeView } from '../core/views/node-view.js'
import { EdgeLabelView, NodeLabelView } from '../core/views/parasitic-views.js'
import type { View } from '../core/views/view.js'

type Label = View & { text: string }

/** Makes the part a sub-view of the owner, whose style it takes. */
export function addPart<V extends View>(owner: View, part: V): V {
  part.parentStyle = true
  owner.addSubView(part)
  return part
}

/** Lets a part show the element, so that deleting the element finds it. Views do this while they are drawn. */
export function bindModel(part: View, model: Element): void {
  if (part.model !== model) app.repository.bypassFieldAssign(part, 'model', model)
}

/**
 * A text that stays the same isn't exchanged: that would keep thousands of new ones alive in every pass. Files and
 * extensions may leave names and other texts out as null.
 */
export function setText(label: Label, text: string | null | undefined): void {
  const shown = text ?? ''
  if (label.text !== shown) label.text = shown
}

/** Gives a label its text, and hides it when there is none or when the text isn't wanted. */
export function showText(label: Label, text: string | null | undefined, isWanted = true): void {
  setText(label, text)
  label.visible = isWanted && label.text !== ''
}

/** The widest that a phrase gets by itself. */
export const PHRASE_WIDTH = 120

/**
 * The same for a text that wraps. It is as wide as a phrase, or as the room for it where all its words fit in there, until
 * somebody gives it another width.
 */
export function showPhrase(label: Label & NodeView, text: string, canvas: Canvas, room = PHRASE_WIDTH): void {
  const isFitted = hasWidth(label, canvas, () => widthOfPhrase(label, canvas, label.width - 1))
  showText(label, text)
  if (!isFitted) return
  const fitted = () => {
    const narrow = room < PHRASE_WIDTH ? widthOfPhrase(label, canvas, room - 1) : Infinity
    return narrow <= room ? narrow : widthOfPhrase(label, canvas, PHRASE_WIDTH)
  }
  if (!hasWidth(label, canvas, fitted)) label.width = fitted()
}

/** Whether a label is as wide as measured, with its long Chinese words broken or whole. */
function hasWidth(label: NodeView, canvas: Canvas, measure: () => number): boolean {
  let isSame = label.width === measure()
  if (!isSame) canvas.keepingWords(true, () => (isSame = label.width === measure()))
  return isSame
}

function widthOfPhrase(label: Label & NodeView, canvas: Canvas, room: number): number {
  if (!label.text) return 0
  label.assignStyleToCanvas(canvas)
  return Math.ceil(canvas.textExtent(label.text, Math.max(room, 1)).x) + 1
}

/** How wide a phrase is in ever more lines. Fonts may draw a line wider than it counts where it breaks. */
export function widthsOfPhrase(label: Label & NodeView, canvas: Canvas, widest: number): number[] {
  const narrowest = widthOfPhrase(label, canvas, 1)
  const widths = [widthOfPhrase(label, canvas, widest)]
  for (let room = widest; widths.at(-1)! > narrowest; ) {
    room = Math.min(room - 1, widths.at(-1)! - 2)
    const width = widthOfPhrase(label, canvas, room)
    if (width < widths.at(-1)!) widths.push(width)
  }
  return widths
}

/** Adds a text beside the node, at an angle counter-clockwise from the right. */
export function addNodeLabel(node: NodeView, alpha: number, distance: number): NodeLabelView {
  const label = new NodeLabelView()
  label.alpha = alpha
  label.distance = distance
  node.addSubView(label)
  return label
}

/** Adds a text beside an end or the middle of the edge. */
export function addEdgeLabel(
  edge: EdgeView,
  edgePosition: number,
  alpha: number,
  distance: number,
): EdgeLabelView {
  const label = new EdgeLabelView()
  label.hostEdge = edge
  label.edgePosition = edgePosition
  label.alpha = alpha
  label.distance = distance
  edge.addSubView(label)
  return label
}

/** What a click makes of a view that surrounds others: room for some of them. */
export const SIZE_AROUND_OTHERS = { width: 200, height: 160 }

/**
 * Gives a new view the colours and the line style that its kind has in the preferences, such as
 * "mindmap.node.fillColor", and the display fields that are named. What is empty there stays as all views have it; the
 * fill colour does so even when the class that the kind derives from has one of its own.
 */
export function takeLook(view: View, kind: string, display: Record<string, unknown> = {}): void {
  const { preferences } = app
  view.fillColor = preferences.get(`${kind}.fillColor`) || preferences.get('view.fillColor', '#ffffff')
  for (const field of ['lineColor', 'lineStyle']) {
    const value = preferences.get(`${kind}.${field}`)
    if (value !== null && value !== '') (view as any)[field] = value
  }
  takeDisplay(view, kind, display)
}

/** Only the display fields, each with what holds where the preferences don't know it. */
export function takeDisplay(view: View, kind: string, display: Record<string, unknown>): void {
  for (const [field, fallback] of Object.entries(display)) {
    ;(view as any)[field] = app.preferences.get(`${kind}.${field}`, fallback)
  }
}

/** The direction from one point to another: from 0, right, counter-clockwise up to a full turn. */
export function getTheta(x1: number, y1: number, x2: number, y2: number): number {
  const angle = Math.atan2(y1 - y2, x2 - x1)
  return angle < 0 ? angle + 2 * Math.PI : angle
}

/** Whether the view shows an element of one of the classes. */
export function showsAny<Kind extends string>(view: View | null, ...kinds: Known<Kind>[]): boolean {
  return isA(view?.model, ...kinds)
}

/** Whether the class is one of the others or derives from one. */
export function isKindOfAny<Base extends string>(kind: string, ...bases: Known<Base>[]): boolean {
  return bases.some(base => app.metamodels.isKindOf(kind, base))
}

/** A view that is neither copied nor deleted without the element that it shows. */
export function Inseparable<B extends abstract new (...args: any[]) => View>(Base: B) {
  abstract class InseparableView extends Base {
    canCopy(): boolean {
      return false
    }

    canDelete(): boolean {
      return false
    }
  }
  return InseparableView
}
