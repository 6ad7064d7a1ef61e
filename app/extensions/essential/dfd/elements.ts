/*
 * Holds the data flow notation: elements, their diagram and the views that draw them, all
 * registered at the end. A node shows an id besides its name, and getPush is where the two meet:
 * it tells how far the id moves the name, and the shapes use it to place the name, to work out the
 * least size and to draw the line between both. A new kind of node therefore needs a getPush and a
 * shape that agree. Flows are edges that connect to data flow elements only.
 */
import {
  type Canvas,
  Diagram,
  EdgeView,
  type Element,
  ExtensibleModel,
  isA,
  LabelView,
  Rect,
  registerTypes,
  type View,
} from 'tessaly/core/core.js'
import { box, curved, type Figure, roundBox } from 'tessaly/core/views/figures.js'
import {
  addPart,
  NamedEdgeView,
  NamedNodeView,
  relationshipsFrom,
  relationshipsTo,
  type Shape,
  setText,
  takeLook,
} from 'tessaly/notation/notation.js'

const { max, round } = Math

export interface DFDElement extends Fields.DFDElement {}

export class DFDElement extends ExtensibleModel {
  getDisplayClassName(): string {
    // Cuts off the prefix: DFDProcess becomes Process.
    return this.getClassName().slice('DFD'.length)
  }

  getNodeText(): string {
    // With the id 1.2 and the name Check, this gives (1.2) Check; without an id, the name alone.
    return this.id ? `(${this.id}) ${this.name}` : this.name
  }

  getIncomingFlows(): Made.DFDDataFlow[] {
    return relationshipsTo(this, 'DFDDataFlow')
  }

  getOutgoingFlows(): Made.DFDDataFlow[] {
    return relationshipsFrom(this, 'DFDDataFlow')
  }
}

export class DFDDiagram extends Diagram {
  layoutDirection = Diagram.LD_RL

  canAcceptModel(model: Element): boolean {
    return isA(
      model,
      'Hyperlink',
      'Diagram',
      'DFDExternalEntity',
      'DFDProcess',
      'DFDDataStore',
      'DFDDataFlow',
    )
  }
}

/** The room around the name. */
const PADDING = 10
/** The room around the id. */
const ID_PADDING = 5

/**
 * Builds a shape around the push of the view. nameIn and least have to add the same push and
 * padding, or a name would not fit into the size that was worked out for it.
 */
const shape = (figure: Figure, strokes?: Shape['strokes']): Shape => ({
  figure,
  strokes,
  hasShadow: true,
  // Only the left and upper edges move with the push; the right one keeps its padding, so a wide
  // id leaves less width to the name.
  nameIn: ({ x1, y1, x2 }, height, view: DFDGeneralNodeView) => {
    const [x, y] = view.getPush()
    const top = y1 + y + PADDING
    return new Rect(x1 + x + PADDING, top, x2 - PADDING, top + height)
  },
  least: (width, height, view: DFDGeneralNodeView) => {
    const [x, y] = view.getPush()
    // The id counts by its own width, since it can be wider than the name above which it stands.
    // For a process with an id 12 high and 30 wide and a name of 60 by 14, the push is 22 down and
    // the result 80 by 56.
    return [max(x + width, view.idLabel.minWidth) + 2 * PADDING, y + height + 2 * PADDING]
  },
})

const entity = shape(box)
const process = shape(
  roundBox(() => 10),
  (canvas, { x1, y1, x2 }, view: DFDGeneralNodeView) => {
    // The line lies exactly where the push ends, between the id and the name.
    const y = y1 + view.getPush()[1]
    canvas.line(x1, y, x2, y)
  },
)
/** Open at its right. */
const store = shape(
  curved(({ x1, y1, x2, y2 }) => [
    ['M', round(x2), round(y1)],
    ['L', round(x1), round(y1)],
    ['L', round(x1), round(y2)],
    ['L', round(x2), round(y2)],
  ]),
  (canvas, { x1, y1, y2 }, view: DFDGeneralNodeView) => {
    // Rounded like the corners of the outline, so that the line agrees with them.
    const x = round(x1 + view.getPush()[0])
    canvas.line(x, y1, x, y2)
  },
)

/** Shows the id of its element, too, which pushes the name aside. */
export class DFDGeneralNodeView extends NamedNodeView {
  idLabel = addPart(this, new LabelView())

  getShape(): Shape {
    return entity
  }

  canDelete(): boolean {
    return false
  }

  /** How far the id pushes the name to the right and down. */
  getPush(): [x: number, y: number] {
    const { text, minHeight } = this.idLabel
    // Without an id the name isn't pushed at all. With one it moves down by the height of the id.
    return [0, text ? minHeight : 0]
  }

  update(canvas: Canvas): void {
    const { model, idLabel } = this
    // The id must be set before the base class updates, because the size and the place of the name
    // depend on this label.
    if (model) setText(idLabel, (model as DFDElement).id)
    super.update(canvas)
  }

  /**
   * The base class goes first; then the id gets its place at the top, over the full inner width.
   */
  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    const { left, top, width, idLabel } = this
    Object.assign(idLabel, { left: left + PADDING, top: top + ID_PADDING, width: width - 2 * PADDING })
  }
}

export class DFDExternalEntityView extends DFDGeneralNodeView {
  constructor() {
    super()
    takeLook(this, 'dfd.external-entity')
  }
}

/** The id stands in a band over the name. */
export class DFDProcessView extends DFDGeneralNodeView {
  constructor() {
    super()
    takeLook(this, 'dfd.process')
  }

  getShape(): Shape {
    return process
  }

  /**
   * Doesn't look at the text, so the band stays when the id is empty. An id 12 high makes a band
   * of 12 + 2 * 5 = 22.
   */
  getPush(): [x: number, y: number] {
    return [0, this.idLabel.minHeight + 2 * ID_PADDING]
  }
}

/** The id stands in a cell before the name. */
export class DFDDataStoreView extends DFDGeneralNodeView {
  constructor() {
    super()
    takeLook(this, 'dfd.datastore')
  }

  getShape(): Shape {
    return store
  }

  /**
   * As with the band of a process, the cell keeps its padding when there is no id. An id 20 wide
   * pushes the name by 30 to the right and not down.
   */
  getPush(): [x: number, y: number] {
    return [this.idLabel.minWidth + 2 * ID_PADDING, 0]
  }

  arrangeObject(canvas: Canvas): void {
    // Puts the id across the top first; the next lines then move it into the cell, with its own
    // least width.
    super.arrangeObject(canvas)
    const { left, top, idLabel } = this
    // The paddings swap their roles here: the small one lies at the sides of the id, and the large
    // one above it, level with the name.
    Object.assign(idLabel, { left: left + ID_PADDING, top: top + PADDING, width: idLabel.minWidth })
  }
}

export class DFDGeneralEdgeView extends NamedEdgeView {
  constructor() {
    super()
    this.tailEndStyle = EdgeView.ES_FLAT
    this.headEndStyle = EdgeView.ES_SOLID_ARROW
    this.lineMode = EdgeView.LM_SOLID
  }

  canDelete(): boolean {
    return false
  }

  canConnectTo(view: View): boolean {
    // Judges the model of the other view, so views that show something else can't be an end of a
    // flow.
    return isA(view.model, 'DFDElement')
  }
}

export class DFDDataFlowView extends DFDGeneralEdgeView {
  constructor() {
    super()
    takeLook(this, 'dfd.dataflow')
  }
}

// A class that is added above has to be listed here as well; nothing collects them.
registerTypes(
  DFDElement,
  DFDDiagram,
  DFDGeneralNodeView,
  DFDExternalEntityView,
  DFDProcessView,
  DFDDataStoreView,
  DFDGeneralEdgeView,
  DFDDataFlowView,
)
