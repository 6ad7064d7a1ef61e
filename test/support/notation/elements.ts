/** A whole notation in small: boxes, groups that hold them, named lines between them, and stones. */
import {
  type Canvas,
  Diagram,
  DirectedRelationship,
  EdgeLabelView,
  EdgeParasiticView,
  EdgeView,
  type Element,
  ExtensibleModel,
  LabelView,
  NodeView,
  registerTypes,
  type View,
} from 'tessaly/core/core.js'

export class SketchDiagram extends Diagram {
  /**
   * Groups and stones pass as well, since both classes extend SketchBox; a line does not.
   */
  canAcceptModel(model: Element): boolean {
    return model instanceof SketchBox
  }
}

export class SketchBox extends ExtensibleModel {
  /**
   * Cuts the six letters of the prefix, so SketchGroup is shown as "Group"; a subclass whose name
   * begins otherwise would lose its own first letters.
   */
  getDisplayClassName(): string {
    return this.getClassName().slice('Sketch'.length)
  }
}

export class SketchGroup extends SketchBox {}

/** Is neither copied nor deleted. */
export class SketchStone extends SketchBox {
  canCopy(): boolean {
    return false
  }

  canDelete(): boolean {
    return false
  }
}

export class SketchLine extends DirectedRelationship {
  getDisplayClassName(): string {
    return 'Line'
  }
}

export class SketchBoxView extends NodeView {
  nameLabel: LabelView

  constructor() {
    super()
    this.containerChangeable = true
    this.containerExtending = true
    this.nameLabel = new LabelView()
    this.addSubView(this.nameLabel)
  }

  update(canvas: Canvas): void {
    // A view without a model shows an empty name. The text is set before the inherited update, so
    // that whatever this works out already finds the new name.
    this.nameLabel.text = (this.model as SketchBox | null)?.name ?? ''
    super.update(canvas)
  }

  sizeObject(canvas: Canvas): void {
    // The 8 are the margins of 4 on either side that arrangeObject leaves: a name 50.3 wide gives
    // 51 + 8 = 59, while a short one stays at 40.
    this.minWidth = Math.max(40, Math.ceil(this.nameLabel.minWidth) + 8)
    this.minHeight = 24
    super.sizeObject(canvas)
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    Object.assign(this.nameLabel, { left: this.left + 4, top: this.top + 5, width: this.width - 8 })
  }

  drawObject(canvas: Canvas): void {
    canvas.fillRect(this.left, this.top, this.right, this.bottom)
    canvas.rect(this.left, this.top, this.right, this.bottom)
  }
}

/** Grows over what it holds. */
export class SketchGroupView extends SketchBoxView {
  canContainViewKind(kind: string): boolean {
    return app.metamodels.isKindOf(kind, 'SketchBoxView')
  }

  delimitContainingBoundary(): void {
    // Starts from the group's own bounds, so the group grows but never shrinks: with its right
    // edge at 100, a held view that ends at 120 moves the edge to 128.
    const box = this.getBoundingBox()
    for (const view of this.containedViews) {
      if (!view.containerExtending) continue
      const held = view.getBoundingBox()
      held.expand(8)
      box.union(held)
    }
    Object.assign(this, { left: box.x1, top: box.y1, width: box.getWidth(), height: box.getHeight() })
  }
}

/** Has one size, enters no group, and no line may end at it. */
export class SketchStoneView extends SketchBoxView {
  sizable = NodeView.SZ_NONE

  constructor() {
    super()
    this.containerChangeable = false
  }
}

export class SketchLineView extends EdgeView {
  nameLabel: EdgeLabelView
  headEndStyle = EdgeView.ES_STICK_ARROW

  constructor() {
    super()
    this.nameLabel = new EdgeLabelView()
    Object.assign(this.nameLabel, {
      hostEdge: this,
      edgePosition: EdgeParasiticView.EP_MIDDLE,
      alpha: Math.PI / 2,
      distance: 15,
    })
    this.addSubView(this.nameLabel)
  }

  update(canvas: Canvas): void {
    this.nameLabel.text = (this.model as SketchLine | null)?.name ?? ''
    // An unnamed line hides its label.
    this.nameLabel.visible = this.nameLabel.text !== ''
    super.update(canvas)
  }

  canConnectTo(view: View): boolean {
    // A stone's view is a box view too, by inheritance, so it has to be excluded by name; groups
    // stay allowed.
    return view instanceof SketchBoxView && !(view instanceof SketchStoneView)
  }
}

// Runs on import, so loading this module is enough to make the classes known.
registerTypes(
  SketchDiagram,
  SketchBox,
  SketchGroup,
  SketchStone,
  SketchLine,
  SketchBoxView,
  SketchGroupView,
  SketchStoneView,
  SketchLineView,
)
