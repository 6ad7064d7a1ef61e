import { type Canvas, Font, isA, LabelView, NodeView, Rect } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { box, paint, polygon } from 'tessaly/core/views/figures.js'
import { addPart, Inseparable, showText } from 'tessaly/notation/parts.js'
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

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    box.outline(canvas, this.getBoundingBox())
    const { nameLabel: name, frameTypeLabel: kind } = this
    const bottom = Math.max(name.getBottom(), kind.getBottom()) + sizes.COMPARTMENT_BOTTOM_PADDING
    const right = name.getRight() + sizes.COMPARTMENT_RIGHT_PADDING + (bottom - this.top) / 2
    drawTab(canvas, this, right, bottom)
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

  update(canvas: Canvas): void {
    const model = this.model as any
    if (model) {
      const [abbreviation] = abbreviations.find(([, ...kinds]) => isA(model, ...kinds)) ?? []
      showText(this.frameTypeLabel, abbreviation ?? this.frameTypeLabel.text)
      const kind = this.showType ? `[${model.getDisplayClassName()}] ` : ''
      showText(this.nameLabel, model.name && kind + model.name)
    }
    super.update(canvas)
  }
}

/** Shows a whole sequence diagram on an interaction overview. */
export class UMLInteractionInlineView extends Inseparable(UMLFrameView) {}
