import { type Canvas, type Diagram, Font, isA, LabelView, NodeView, Point, Rect } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { box, paint, polygon } from 'tessaly/core/views/figures.js'
import { addPart, Inseparable, SIZE_AROUND_OTHERS, showText } from 'tessaly/notation/parts.js'
import * as sizes from './constants.js'

export interface UMLCustomFrameView extends Fields.UMLCustomFrameView {}

/** A frame with a tab that holds two texts. */
export class UMLCustomFrameView extends NodeView {
  constructor() {
    super()
    setInitialValues(this)
    this.nameLabel = addPart(this, new LabelView())
    this.frameTypeLabel = addPart(this, new LabelView())
  }

  update(canvas: Canvas): void {
    this.frameTypeLabel.font.style = Font.FS_BOLD
    super.update(canvas)
  }

  sizeObject(canvas: Canvas): void {
    const { nameLabel: name, frameTypeLabel: kind } = this
    const tabHeight =
      Math.max(name.minHeight, kind.minHeight) +
      sizes.COMPARTMENT_TOP_PADDING +
      sizes.COMPARTMENT_BOTTOM_PADDING
    const tabWidth =
      name.minWidth +
      kind.minWidth +
      (name.visible && kind.visible ? sizes.LABEL_INTERVAL : 0) +
      sizes.COMPARTMENT_LEFT_PADDING +
      sizes.COMPARTMENT_RIGHT_PADDING +
      tabHeight / 2
    this.minHeight = Math.max(tabHeight + sizes.FRAME_CONTENT_MINHEIGHT, sizes.FRAME_MINHEIGHT)
    this.minWidth = Math.max(tabWidth + sizes.FRAME_CONTENT_MINWIDTH, sizes.FRAME_MINWIDTH)
    super.sizeObject(canvas)
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    const { nameLabel: name, frameTypeLabel: kind } = this
    kind.left = this.left + sizes.COMPARTMENT_LEFT_PADDING
    kind.width = kind.minWidth
    name.left = kind.visible ? kind.getRight() + 2 * sizes.LABEL_INTERVAL : kind.left
    name.width = name.minWidth
    kind.top = name.top = this.top + sizes.COMPARTMENT_TOP_PADDING
  }

  /** The lower right corner of the tab. */
  protected getTabCorner(): Point {
    const { nameLabel: name, frameTypeLabel: kind } = this
    const bottom = Math.max(name.getBottom(), kind.getBottom()) + sizes.COMPARTMENT_BOTTOM_PADDING
    return new Point(name.getRight() + sizes.COMPARTMENT_RIGHT_PADDING + (bottom - this.top) / 2, bottom)
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    box.outline(canvas, this.getBoundingBox())
    const { x, y } = this.getTabCorner()
    drawTab(canvas, this, x, y)
  }
}

/** Paints the corner of a frame that holds its texts. */
export function drawTab(canvas: Canvas, { left, top }: NodeView, right: number, bottom: number): void {
  paint(canvas, tabFigure, new Rect(left, top, right, bottom))
}

/** Its lower right corner is cut off. */
const tabFigure = polygon(({ x1, y1, x2, y2 }) => {
  const cut = (y2 - y1) / 2
  return [
    [x1, y1],
    [x1, y2],
    [x2 - cut, y2],
    [x2, y1 + cut],
    [x2, y1],
  ]
})

/** What the tab says of each kind of element and diagram; the first that fits holds. */
const abbreviations: [text: string, ...kinds: string[]][] = [
  ['class', 'UMLClass', 'UMLClassDiagram'],
  ['cmp', 'UMLComponent', 'UMLComponentDiagram'],
  ['dep', 'UMLDeploymentDiagram'],
  [
    'sd',
    'UMLInteraction',
    'UMLSequenceDiagram',
    'UMLCommunicationDiagram',
    'UMLTimingDiagram',
    'UMLInteractionOverviewDiagram',
  ],
  ['stm', 'UMLStateMachine', 'UMLStatechartDiagram'],
  ['act', 'UMLActivity', 'UMLActivityDiagram'],
  ['uc', 'UMLUseCase', 'UMLUseCaseDiagram'],
  ['pkg', 'UMLPackage', 'UMLPackageDiagram'],
  ['req', 'SysMLRequirementDiagram'],
  ['bdd', 'SysMLBlockDefinitionDiagram'],
  ['par', 'SysMLParametricDiagram'], // also an internal block diagram
  ['ibd', 'SysMLInternalBlockDiagram'],
]

export interface UMLFrameView extends Fields.UMLFrameView {}

/** Surrounds a diagram or the view of an element, behind everything else. */
export class UMLFrameView extends UMLCustomFrameView {
  zIndex = -1
  selectZIndex = -1

  getUsualSize() {
    return SIZE_AROUND_OTHERS
  }

  /** What the tab names. */
  getFramed(): any {
    return this.model
  }

  /** Nobody can avoid the frame around a whole diagram: only its border and its tab take hold of it. */
  isAroundDiagram(): boolean {
    return this.model !== null && this.model === this._parent
  }

  isGroundAt(x: number, y: number): boolean {
    const corner = this.getTabCorner()
    const isOnTab = x <= corner.x && y <= corner.y
    return this.isAroundDiagram() && !isOnTab && isWithin(new Rect(x, y, x, y), this.getBoundingBox(), BORDER)
  }

  overlapRect(canvas: Canvas, rect: Rect): boolean {
    return (
      super.overlapRect(canvas, rect) && !(this.isAroundDiagram() && isWithin(rect, this.getBoundingBox()))
    )
  }

  update(canvas: Canvas): void {
    const model = this.getFramed()
    if (model) {
      const [abbreviation] = abbreviations.find(([, ...kinds]) => isA(model, ...kinds)) ?? []
      showText(this.frameTypeLabel, abbreviation ?? this.frameTypeLabel.text)
      const kind = this.showType ? `[${model.getDisplayClassName()}] ` : ''
      showText(this.nameLabel, model.name && kind + model.name)
    }
    super.update(canvas)
  }
}

/** So near to its border, a frame is dragged. */
const BORDER = 5

/** Whether a rectangle keeps off the border of the one around it. */
const isWithin = ({ x1, y1, x2, y2 }: Rect, outer: Rect, border = 0): boolean =>
  outer.x1 + border < x1 && outer.y1 + border < y1 && x2 < outer.x2 - border && y2 < outer.y2 - border

/** The room that an inner diagram leaves free in its frame: at the left and right, at the top, and in all. */
const INLINE = { side: 10, top: 30, width: 20, height: 40 }

/** Shows a whole sequence diagram on an interaction overview, made smaller if it has to be. */
export class UMLInteractionInlineView extends Inseparable(UMLFrameView) {
  getInnerDiagram(): Diagram | null {
    const target = (this.model as any)?.target
    return isA(target, 'UMLSequenceDiagram') ? target : null
  }

  getFramed(): any {
    return this.getInnerDiagram() ?? this.model
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    this.getInnerDiagram()?.arrangeDiagram(canvas)
    this.assignStyleToCanvas(canvas)
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    const inner = this.getInnerDiagram()
    if (!inner || inner.ownedViews.length === 0) return
    const { x1, y1, x2, y2 } = inner.getBoundingBox(canvas)
    const scale = Math.min(
      (this.width - INLINE.width) / (x2 - x1),
      (this.height - INLINE.height) / (y2 - y1),
      1,
    )
    const [left, top] = [this.left + INLINE.side - x1 * scale, this.top + INLINE.top - y1 * scale]
    canvas.within(left, top, scale, () => inner.paintDiagram(canvas))
    this.assignStyleToCanvas(canvas)
  }
}
