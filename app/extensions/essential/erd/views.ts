/*
 * Draws entities as boxes with a name above a grid of columns, and relationships as lines with
 * crow's feet. The compartment measures the texts of its rows and keeps the result in places; rows
 * read it to size and draw themselves, and the entity reads it for the lines between the cells. So
 * the compartment has to be sized before anything is drawn. Names, cardinalities and visibility
 * come from the models and properties on each update.
 */
import { Canvas, EdgeParasiticView, EdgeView, Font, LabelView, NodeView, View } from 'tessaly/core/core.js'
import { box } from 'tessaly/core/views/figures.js'
import {
  addEdgeLabel,
  addPart,
  bindModel,
  ListCompartmentView,
  NamedEdgeView,
  type Shape,
  ShapedNodeView,
  setText,
  showText,
  takeLook,
} from 'tessaly/notation/notation.js'
import type { ERDColumn, ERDEntity, ERDRelationship } from './model.js'

const PADDING = 5

/** Key, name and type of a column, in the places that its compartment gives to all rows. */
export class ERDColumnView extends LabelView {
  declare model: ERDColumn | null
  selectable = View.SK_YES
  sizable = NodeView.SZ_NONE
  movable = NodeView.MM_NONE

  constructor() {
    super()
    this.horizontalAlignment = Canvas.AL_LEFT
  }

  /**
   * The order matches the first three places of the compartment; without a model there is nothing
   * to measure or draw.
   */
  getTexts(): string[] {
    const { model } = this
    return model ? [model.getKeyString(), model.getNameString(), model.getTypeString()] : []
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    // Replaces the width of the row's own text by that of the grid, so all rows are equally wide.
    this.minWidth = (this._parent as ERDColumnCompartmentView).getRowWidth()
  }

  /**
   * Draws the three texts itself, each at its place in the grid, instead of the single text of a
   * label.
   */
  draw(canvas: Canvas): void {
    this.assignStyleToCanvas(canvas)
    const { places } = this._parent as ERDColumnCompartmentView
    for (const [i, text] of this.getTexts().entries()) canvas.textOut(this.left + places[i], this.top, text)
  }

  canHide(): boolean {
    return true
  }
}

/** The columns of an entity as a grid. */
export class ERDColumnCompartmentView extends ListCompartmentView {
  static list = 'columns'
  static item = 'ERDColumnView'

  /** Where keys, names and types begin in each row, and where the row ends. */
  places = [0, 0, 0, 0]

  getRowWidth(): number {
    return this.places[3]
  }

  /**
   * Measures before the base class sizes the rows, since these ask for getRowWidth on the way; the
   * other order would give them the widths of the last time.
   */
  size(canvas: Canvas): void {
    this.assignStyleToCanvas(canvas)
    const widths = [0, 0, 0]
    for (const row of this.subViews as ERDColumnView[]) {
      // Hidden rows don't widen the grid.
      if (!row.visible) continue
      for (const [i, text] of row.getTexts().entries()) widths[i] = Math.max(widths[i], canvas.widthOf(text))
    }
    // Each cell takes its widest text and a padding on both sides. Widths of 16, 40 and 60 put
    // names at 26, types at 76 and the end of the row at 136.
    const names = widths[0] + 2 * PADDING
    const types = names + widths[1] + 2 * PADDING
    this.places = [0, names, types, types + widths[2]]
    super.size(canvas)
  }
}

export interface ERDEntityView extends Fields.ERDEntityView {}

export class ERDEntityView extends ShapedNodeView {
  declare model: ERDEntity | null

  constructor() {
    super()
    takeLook(this, 'erd.entity')
    this.nameLabel = addPart(this, new LabelView())
    this.columnCompartment = addPart(this, new ERDColumnCompartmentView())
  }

  getShape(): Shape {
    return { figure: box, hasShadow: true }
  }

  update(canvas: Canvas): void {
    const { model, nameLabel, columnCompartment } = this
    if (model) {
      // The compartment shows the columns of the entity, so it gets the same model.
      bindModel(columnCompartment, model)
      setText(nameLabel, model.name)
      nameLabel.font.style = Font.FS_BOLD
    }
    // Set outside the test for a model, since it depends on the view alone.
    columnCompartment.visible = !this.suppressColumns
    super.update(canvas)
  }

  /**
   * The name alone sets the size when the columns are hidden. A name 14 high needs 24, and 36 of
   * columns make it 60.
   */
  sizeObject(_canvas: Canvas): void {
    const { nameLabel, columnCompartment } = this
    this.minWidth = nameLabel.minWidth + 2 * PADDING
    this.minHeight = nameLabel.minHeight + 2 * PADDING
    if (!columnCompartment.visible) return
    this.minWidth = Math.max(this.minWidth, columnCompartment.minWidth)
    this.minHeight += columnCompartment.minHeight
  }

  arrangeObject(canvas: Canvas): void {
    const { left, top, width, nameLabel, columnCompartment } = this
    const height = nameLabel.minHeight
    Object.assign(nameLabel, { left, top: top + PADDING, width, height })
    // Starts below the name and its two paddings, the same height that sizeObject counts for it.
    Object.assign(columnCompartment, { left, top: top + height + 2 * PADDING, width })
    columnCompartment.arrange(canvas)
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    const { left, right, bottom, columnCompartment } = this
    const { visible, subViews, top, places } = columnCompartment
    // Without columns, or with hidden ones, the box stays free of lines.
    if (!visible || subViews.length === 0) return
    canvas.line(left, top, right, top)
    // Only the middle two places need a line: the first is the left edge and the last is the end
    // of the row.
    for (const place of places.slice(1, 3)) canvas.line(left + place, top, left + place, bottom)
  }
}

const endStyles: Record<string, number> = {
  '0..1': EdgeView.ES_CROWFOOT_ZERO_ONE,
  '0..*': EdgeView.ES_CROWFOOT_ZERO_MANY,
  '1..*': EdgeView.ES_CROWFOOT_MANY,
}
/**
 * Whatever isn't in the table, such as '1' or an empty cardinality, gets the mark for exactly one.
 */
const endStyleOf = (cardinality: string) => endStyles[cardinality] ?? EdgeView.ES_CROWFOOT_ONE

export interface ERDRelationshipView extends Fields.ERDRelationshipView {}

export class ERDRelationshipView extends NamedEdgeView {
  declare model: ERDRelationship | null

  constructor() {
    super()
    takeLook(this, 'erd.relationship')
    // The names stand near their own ends, at mirrored angles.
    this.tailNameLabel = addEdgeLabel(this, EdgeParasiticView.EP_TAIL, Math.PI / 6, 30)
    this.headNameLabel = addEdgeLabel(this, EdgeParasiticView.EP_HEAD, -Math.PI / 6, 30)
  }

  update(canvas: Canvas): void {
    const { model } = this
    if (model) {
      // end1 belongs to the tail and end2 to the head, for names and marks alike; mixing them up
      // would turn one to many around.
      const { end1, end2, identifying } = model
      showText(this.tailNameLabel, end1.name)
      showText(this.headNameLabel, end2.name)
      this.tailEndStyle = endStyleOf(end1.cardinality)
      this.headEndStyle = endStyleOf(end2.cardinality)
      // An identifying relationship has a solid line, any other a dotted one.
      this.lineMode = identifying ? EdgeView.LM_SOLID : EdgeView.LM_DOT
    }
    super.update(canvas)
  }
}
