import { type Canvas, type EdgeView, Rect } from 'tessaly/core/core.js'
import { ellipse, paint, shade } from 'tessaly/core/views/figures.js'
import { textsIn } from 'tessaly/core/views/written-texts.js'
import { takeLook } from 'tessaly/notation/parts.js'
import { UMLClassifierView } from './classifier.js'
import { ICONICVIEW_ICONMINHEIGHT, ICONICVIEW_ICONMINWIDTH, NAME_ALONE } from './constants.js'
import { isIconic } from './general-node.js'
import type { Icon } from './own-icon.js'

/** What provides the interface holds it. */
export const ballIcon: Icon = {
  width: ICONICVIEW_ICONMINWIDTH,
  height: ICONICVIEW_ICONMINHEIGHT,
  draw: (canvas, rect) => paint(canvas, ellipse, rect),
}

/** How much smaller than its place a ball is between sockets or in a corner. */
const BALL_INSET = 3

/**
 * Its icon is a ball, which the elements that provide the interface hold, and a socket for each one that needs it.
 * There is no ball when the diagram shows none that provides it.
 */
export class UMLInterfaceView extends UMLClassifierView {
  static keyword = '«interface»'

  /** The lines from elements that need the interface, and from those that provide it. */
  depViews: EdgeView[] | null = null
  relViews: EdgeView[] | null = null
  showsStereotypeIcon = false

  constructor() {
    super()
    takeLook(this, 'uml.interface', { ...NAME_ALONE, stereotypeDisplay: 'icon' })
  }

  collectSupplierDependencyViews(): EdgeView[] {
    return linesTo(this, 'UMLDependencyView')
  }

  collectSupplierRealizationViews(): EdgeView[] {
    return linesTo(this, 'UMLInterfaceRealizationView')
  }

  arrangeCommon(canvas: Canvas): void {
    this.depViews = this.collectSupplierDependencyViews()
    this.relViews = this.collectSupplierRealizationViews()
    super.arrangeCommon(canvas)
  }

  getCore(): Rect {
    if (!isIconic(this)) return super.getCore()
    const middle = this.left + this.width / 2
    const size = this.iconRect.getWidth()
    return new Rect(middle - size / 2, this.top, middle + size / 2, this.top + size)
  }

  getCaption(): Rect | null {
    const [name, ...others] = isIconic(this) ? textsIn(this.nameCompartment) : []
    if (!name) return null
    for (const text of others) name.union(text)
    name.expand(2) // lines don't touch it
    return name
  }

  /** Lets a line end on the ball or on its socket, straight before the middle of the icon. */
  leadToIcon(line: EdgeView): void {
    const { x1, y1, x2, y2 } = this.iconRect
    const [end, bend] = line.points.points.toReversed()
    if (x1 === x2 || !bend) return // nothing is arranged yet
    const [x, y] = [(x1 + x2) / 2, (y1 + y2) / 2]
    if (line.isRectilinear()) {
      if (Math.abs(bend.x - x) > Math.abs(bend.y - y)) bend.y = y
      else bend.x = x
    }
    const isInSocket = this.relViews?.includes(line) && this.depViews?.length
    const radius = (x2 - x1) / 2 - (isInSocket ? BALL_INSET : 0)
    const distance = Math.hypot(bend.x - x, bend.y - y) || 1
    end.setPoint(x + ((bend.x - x) * radius) / distance, y + ((bend.y - y) * radius) / distance)
    line.points.quantize()
  }

  drawShadowAsIconicForm(canvas: Canvas, _showLabel: boolean): void {
    if (this.relViews?.length || !this.depViews?.length) shade(canvas, ellipse, this.iconRect)
  }

  drawIcon(canvas: Canvas, rect: Rect): void {
    const { depViews, relViews } = this
    if (!depViews?.length) this.drawBallNotation(canvas, rect)
    else if (!relViews?.length) this.drawSocketNotation(canvas, rect, depViews)
    else this.drawBallAndSocketNotation(canvas, rect, depViews)
  }

  drawDecorationIcon(canvas: Canvas, rect: Rect): void {
    this.drawBallNotation(canvas, inset(rect))
  }

  drawBallNotation(canvas: Canvas, rect: Rect): void {
    ballIcon.draw(canvas, rect, this)
  }

  /** The middle of each socket is where the line of its element ends. */
  drawSocketNotation(canvas: Canvas, rect: Rect, supplierDependencyViews: EdgeView[]): void {
    const [x, y] = [(rect.x1 + rect.x2) / 2, (rect.y1 + rect.y2) / 2]
    const radius = Math.min(rect.getWidth(), rect.getHeight()) / 2
    for (const line of supplierDependencyViews) {
      const end = line.points.points.at(-1)
      if (!end) continue
      const direction = Math.atan2(end.y - y, end.x - x)
      canvas.arc(x, y, radius, direction - Math.PI / 2, direction + Math.PI / 2)
    }
  }

  drawBallAndSocketNotation(canvas: Canvas, rect: Rect, supplierDependencyViews: EdgeView[]): void {
    this.drawSocketNotation(canvas, rect, supplierDependencyViews)
    this.drawBallNotation(canvas, inset(rect))
  }
}

function linesTo(view: UMLInterfaceView, kind: string): EdgeView[] {
  return app.repository
    .getEdgeViewsOf(view)
    .filter((line: EdgeView) => line.head === view && line instanceof type[kind])
}

const inset = ({ x1, y1, x2, y2 }: Rect) =>
  new Rect(x1 + BALL_INSET, y1 + BALL_INSET, x2 - BALL_INSET, y2 - BALL_INSET)
