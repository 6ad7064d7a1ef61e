/*
 * Draws messages, conversations, gateways and data elements. Each view hands back a constant Shape
 * that holds the outline, the least size and the strokes laid over it; the strokes get the
 * rectangle and the view's model, and choose the inner signs from these. Shapes are shared by all
 * views of a class and so keep no state of their own. Only data inputs and outputs draw more
 * themselves, after the inherited drawing.
 */
import { type Canvas, isA, NodeView, Point, Rect } from 'tessaly/core/core.js'
import {
  box,
  cylinder,
  diamond,
  type Figure,
  inLineColor,
  inWidth,
  polygon,
} from 'tessaly/core/views/figures.js'
import { type Shape, takeLook } from 'tessaly/notation/notation.js'
import { BPMNFloatingNodeView, BPMNGeneralNodeView, lines } from './bases.js'
import { pentagonIn, plusIn } from './event-markers.js'
import { plusBox } from './markers.js'

const { round } = Math
const points = (corners: [x: number, y: number][]) => corners.map(([x, y]) => new Point(x, y))

class SymbolView extends BPMNFloatingNodeView {
  sizable = NodeView.SZ_RATIO

  constructor() {
    super()
    this.containerChangeable = true
  }
}

const envelope: Shape = {
  figure: box,
  hasShadow: true,
  least: () => [32, 24],
  strokes(canvas, { x1, y1, x2, y2 }) {
    // The middle is rounded once and used by both lines, so the flap meets in one point.
    const [x, y] = [round((x1 + x2) / 2), round((y1 + y2) / 2)]
    lines(canvas, [x1, y1, x, y], [x, y, x2, y1])
  },
}

export class BPMNMessageView extends SymbolView {
  constructor() {
    super()
    takeLook(this, 'bpmn.message')
  }

  getShape(): Shape {
    return envelope
  }
}

const hexagon = polygon(rect => {
  const { x1, y1, x2, y2 } = rect
  // The slanted sides take a quarter of the width at either end: in a box 40 wide the top edge
  // runs from 10 to 30.
  const [g, y] = [rect.getWidth() / 4, round((y1 + y2) / 2)]
  return [
    [x1 + g, y1],
    [x2 - g, y1],
    [x2, y],
    [x2 - g, y2],
    [x1 + g, y2],
    [x1, y],
  ]
})

const conversation: Shape = {
  figure: hexagon,
  least: () => [38, 32],
  strokes(canvas, rect, { model }) {
    // A second, thicker outline over the usual one marks a call.
    if (isA(model, 'BPMNCallConversation')) inWidth(canvas, 3, () => hexagon.outline(canvas, rect))
    // The plus box appears for a sub-conversation, and for anything whose calledRef is a
    // collaboration.
    const isWhole = !isA(model, 'BPMNSubConversation') && !isA(model?.calledRef, 'BPMNCollaboration')
    // plusBox starts at its lower left corner and is 12 wide, so 6 to the left centres it, 3 above
    // the bottom.
    if (!isWhole) plusBox(canvas, round((rect.x1 + rect.x2) / 2) - 6, rect.y2 - 3)
  },
}

export class BPMNConversationView extends SymbolView {
  constructor() {
    super()
    takeLook(this, 'bpmn.conversation')
  }

  getShape(): Shape {
    return conversation
  }
}

/** What stands in the inner half of a gateway: its corners, its middle, and a quarter of the gateway's width. */
type Sign = (canvas: Canvas, inner: Rect, center: Point, g: number, model: any) => void

const cross: Sign = (canvas, { x1, y1, x2, y2 }, { x, y }) =>
  inWidth(canvas, 3, () => lines(canvas, [x, y1, x, y2], [x1, y, x2, y]))

/**
 * Looked up by exact class name. A kind without an entry, such as BPMNExclusiveGateway, stays an
 * empty diamond.
 */
const gatewaySigns: Record<string, Sign> = {
  BPMNInclusiveGateway: (canvas, { x1, y1, x2, y2 }) =>
    inWidth(canvas, 3, () => canvas.ellipse(x1, y1, x2, y2)),
  BPMNParallelGateway: cross,
  BPMNComplexGateway(canvas, inner, center, g, model) {
    cross(canvas, inner, center, g, model)
    // The diagonals are drawn in by 0.3 of g so they don't reach further than the upright cross.
    // In a gateway of 32, g is 8 and they run from 10.4 to 21.6, while the cross runs from 8 to
    // 24.
    const [x1, y1, x2, y2] = [inner.x1 + 0.3 * g, inner.y1 + 0.3 * g, inner.x2 - 0.3 * g, inner.y2 - 0.3 * g]
    inWidth(canvas, 3, () => lines(canvas, [x1, y1, x2, y2], [x2, y1, x1, y2]))
  },
  BPMNEventBasedGateway(canvas, { x1, y1, x2, y2 }, { x, y }, g, { instantiate, eventGatewayType }) {
    // The outer ring lies a quarter of g outside the inner half. A gateway that instantiates has
    // this ring alone, any other has two.
    canvas.ellipse(x1 - 0.25 * g, y1 - 0.25 * g, x2 + 0.25 * g, y2 + 0.25 * g)
    if (!instantiate) canvas.ellipse(x1, y1, x2, y2)
    // A parallel type counts only along with instantiate; otherwise the pentagon is drawn.
    const isPlus = instantiate && eventGatewayType === 'parallel'
    // The inner half is 2 * g wide, which is the width the pentagon's proportions need.
    const sign = isPlus ? plusIn(x1, y1, x2, y2, 0.3 * g, [x, y]) : pentagonIn(x1, y1, x2, y2, 2 * g, x)
    canvas.polygon(points(sign))
  },
}

const gateway: Shape = {
  figure: diamond,
  hasShadow: true,
  least: () => [32, 32],
  strokes(canvas, rect, { model }) {
    const g = rect.getWidth() / 4
    const center = rect.getCenter()
    // A copy, because the corners are overwritten next and the caller's rectangle must keep its
    // own.
    const inner = rect.copy()
    Object.assign(inner, { x1: center.x - g, y1: center.y - g, x2: center.x + g, y2: center.y + g })
    gatewaySigns[model?.getClassName()]?.(canvas, inner, center, g, model)
  },
}

export class BPMNGatewayView extends SymbolView {
  constructor() {
    super()
    takeLook(this, 'bpmn.gateway')
  }

  getShape(): Shape {
    return gateway
  }
}

/**
 * Used for the outline and for the crease, so that both meet. A page 40 wide has a fold of 12.
 */
const fold = (rect: Rect) => 0.3 * rect.getWidth()

const page: Figure = polygon(rect => {
  const { x1, y1, x2, y2 } = rect
  return [
    [x1, y1],
    [x2 - fold(rect), y1],
    [x2, y1 + fold(rect)],
    [x2, y2],
    [x1, y2],
  ]
})

const dataObject: Shape = {
  figure: page,
  hasShadow: true,
  least: () => [32, 40],
  strokes(canvas, rect, { model }) {
    const { x1, y1, x2, y2 } = rect
    const [x, y] = [x2 - fold(rect), y1 + fold(rect)]
    lines(canvas, [x, y1, x, y], [x, y, x2, y])
    // Three bars at the bottom are for a collection only.
    if (!model?.isCollection) return
    const center = round((x1 + x2) / 2)
    for (const bar of [center - 3, center, center + 3]) canvas.line(bar, y2 - 3, bar, y2 - 12)
  },
}

export class BPMNDataObjectView extends SymbolView {
  constructor() {
    super()
    takeLook(this, 'bpmn.dataobject')
  }

  getShape(): Shape {
    return dataObject
  }
}

function arrowIn({ x1, y1 }: Rect, w: number): Point[] {
  // The arrow is sized by the width alone and sits in the upper left corner. For a width of 32 it
  // runs from 3 to 19 both ways, its middle is at 11, and t is 4: half the shaft's thickness and
  // the head's length.
  const [left, top, right, bottom] = [x1 + 3, y1 + 3, x1 + round(0.6 * w), y1 + round(0.6 * w)]
  const [y, t] = [round((top + bottom) / 2), round(0.12 * w)]
  return points([
    [left, y - t],
    [right - t, y - t],
    [right - t, top],
    [right, y],
    [right - t, bottom],
    [right - t, y + t],
    [left, y + t],
  ])
}

export class BPMNDataInputView extends BPMNDataObjectView {
  drawObject(canvas: Canvas): void {
    // The page comes first, or its fill would cover the arrow.
    super.drawObject(canvas)
    canvas.polygon(arrowIn(this.getBoundingBox(), this.width))
  }
}

export class BPMNDataOutputView extends BPMNDataObjectView {
  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    // Filled, where an input's arrow is just outlined.
    inLineColor(canvas, () => canvas.fillPolygon(arrowIn(this.getBoundingBox(), this.width)))
  }
}

/**
 * An eighth of the height, rounded down: 5 for 40, 11 for 88.
 */
const lid = (rect: Rect) => Math.floor(rect.getHeight() / 8)

const dataStore: Shape = {
  figure: cylinder(lid),
  hasShadow: true,
  least: () => [32, 40],
  nameIn(rect, height) {
    const { x1, y1, x2, y2 } = rect
    const [middle, below] = [round((y1 + y2 - height) / 2), y1 + 2 * lid(rect)]
    // The name is centred, but pushed below the lid if it still fits above the bottom curve. At a
    // height of 88 the lid is 11 and the space runs from 22 to 77: a name 14 high stays at 37, one
    // of 50 moves from 19 to 22, and one of 60 doesn't fit and stays centred at 14.
    const top = below + height <= y2 - lid(rect) ? Math.max(middle, below) : middle
    return new Rect(x1 + 5, top, x2 - 5, top + height)
  },
}

/**
 * Unlike the other data symbols, it has its name inside, hence the other base class and the larger
 * usual size.
 */
export class BPMNDataStoreView extends BPMNGeneralNodeView {
  sizable = NodeView.SZ_RATIO

  /** Large enough for a name of some words. */
  getUsualSize() {
    return { width: 70, height: 88 }
  }

  constructor() {
    super()
    takeLook(this, 'bpmn.dataobject')
  }

  getShape(): Shape {
    return dataStore
  }
}
