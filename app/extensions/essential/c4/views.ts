/*
 * Draws C4 elements as nodes with up to three texts, and relationships as dotted arrows with a
 * text on either side. On update a node copies the texts of its model into labels; sizeObject
 * derives the least size from them and arrangeObject stacks them, both with the offsets of the
 * shape that getShape returns, whose figure and strokes drawObject then paints. A node turns into
 * a boundary when its diagram lies within its own element. Subclasses vary the word, the look, the
 * shape or the place of the texts.
 */
import { Canvas, EdgeParasiticView, EdgeView, Font, LabelView, type View } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { paint } from 'tessaly/core/views/figures.js'
import { findAnchor } from 'tessaly/core/views/parasitic-views.js'
import {
  addEdgeLabel,
  addPart,
  bindModel,
  ShapedNodeView,
  setText,
  showPhrase,
  takeLook,
} from 'tessaly/notation/notation.js'
import type { C4Element } from './model.js'
import { type C4Shape, containers, person, plain } from './shapes.js'

const PADDING = 8
const INTERVAL = 2
/** Between the description and what stands above it. */
const DESCRIPTION_MARGIN = 8
const DASHED = [4, 4]

/**
 * Empty text stays empty, so that no bare brackets appear.
 */
const inBrackets = (text: string) => (text ? `[${text}]` : '')

export interface C4GeneralNodeView extends Fields.C4GeneralNodeView {}

/** Name, technology and description below each other; or a boundary, on diagrams that lie inside the element. */
export class C4GeneralNodeView extends ShapedNodeView {
  /** What the line below the name begins with. */
  static word = ''

  /**
   * Only narrows the type. A real field would be initialised after the base constructor and could
   * wipe out what that had set.
   */
  declare model: C4Element | null

  constructor() {
    super()
    this.nameLabel = addPart(this, new LabelView())
    this.technologyLabel = addPart(this, new LabelView())
    this.descriptionLabel = addPart(this, new LabelView())
  }

  getShape(): C4Shape {
    return plain
  }

  /**
   * False as long as the view has no model or no parent, so a view can be asked before it is
   * placed.
   */
  isBoundary(): boolean {
    return !!this.model && !!this._parent?.isWithin(this.model)
  }

  /** Labels stand at the bottom left of a boundary. */
  isAtBottom(): boolean {
    return this.isBoundary()
  }

  update(canvas: Canvas): void {
    const { model, nameLabel, technologyLabel, descriptionLabel } = this
    const isBoundary = this.isBoundary()
    // A boundary goes below the other views, both for drawing and for selecting, so that it
    // doesn't cover the parts inside it.
    this.zIndex = this.selectZIndex = isBoundary ? -1 : 0
    if (model) {
      // Read from the constructor, since word is static and each subclass has its own.
      const { word } = this.constructor as typeof C4GeneralNodeView
      setText(nameLabel, model.name)
      nameLabel.font.style = Font.FS_BOLD
      // Empty parts drop out before joining: 'Container' and 'Java' give [Container: Java], the
      // word alone gives [Container], and neither gives an empty text.
      setText(technologyLabel, inBrackets([word, model.technology].filter(Boolean).join(': ')))
      setText(descriptionLabel, model.description)
      descriptionLabel.visible = !isBoundary
    }
    // Only name and technology move to the left. The description stays centred even where a
    // subclass puts its texts at the bottom without being a boundary.
    const alignment = this.isAtBottom() ? Canvas.AL_LEFT : Canvas.AL_CENTER
    nameLabel.horizontalAlignment = technologyLabel.horizontalAlignment = alignment
    descriptionLabel.horizontalAlignment = Canvas.AL_CENTER
    // Set before the base class updates, as are the texts, so that it works with the present
    // values.
    for (const label of this.#labels) label.wordWrap = this.wordWrap
    super.update(canvas)
  }

  /** Wide enough for two words in a line. */
  getUsualSize() {
    return { width: 120, height: 70 }
  }

  /**
   * The shape's top gets the present bounding box, so the least height of people and databases
   * depends on the size they have now. On the plain shape, labels 14, 12 and 12 high need 8 + 38 +
   * 2 * 2 + 8 + 8 = 66. The margin of the description counts even when there is none.
   */
  sizeObject(_canvas: Canvas): void {
    const shown = this.#labels.filter(({ visible }) => visible)
    const { top, bottom = PADDING } = this.getShape()
    const texts = shown.reduce((sum, { minHeight }) => sum + minHeight, 0)
    this.minWidth = Math.max(...shown.map(({ minWidth }) => minWidth)) + 2 * PADDING
    this.minHeight =
      top(this.getBoundingBox()) + texts + INTERVAL * (shown.length - 1) + bottom + DESCRIPTION_MARGIN
  }

  arrangeObject(canvas: Canvas): void {
    const shown = this.#labels.filter(({ visible }) => visible)
    const { top, bottom = PADDING, rise } = this.getShape()
    const place = this.getBoundingBox()
    // The sum starts with the gaps between the labels, one fewer than there are labels.
    const texts = shown.reduce((sum, each) => sum + each.height, INTERVAL * (shown.length - 1))
    const height = texts + (this.descriptionLabel.visible && this.model?.description ? DESCRIPTION_MARGIN : 0)
    // From the bottom, the first label starts where the whole stack just fits above the lower
    // padding and the curve, if any. A plain boundary that ends at 300 with labels 14 and 12 high
    // starts at 300 - 8 - 28 = 264.
    let y = this.isAtBottom() ? place.y2 - (rise?.(place) ?? 0) - bottom - height : place.y1 + top(place)
    for (const label of shown) {
      if (label === this.descriptionLabel) y += DESCRIPTION_MARGIN
      Object.assign(label, { left: this.left + PADDING, top: y, width: this.width - 2 * PADDING })
      // Comes before the height is read, so that the next label goes below the height this one has
      // at its new width.
      label.arrange(canvas)
      y += label.height + INTERVAL
    }
  }

  drawShadow(canvas: Canvas): void {
    // A frame is only an outline, so there is no filled box to cast a shadow.
    if (!this.#isFrame) super.drawShadow(canvas)
  }

  drawObject(canvas: Canvas): void {
    const { figure, strokes } = this.getShape()
    const place = this.getBoundingBox()
    if (this.#isFrame) figure.outline(canvas, place, DASHED)
    else paint(canvas, figure, place)
    // Strokes come last, or the filled figure would cover them.
    strokes?.(canvas, place, this)
  }

  /** Boxes become dashed frames around their parts. People and databases keep their look. */
  get #isFrame(): boolean {
    // Compares figure objects, not kinds. Shapes that spread plain count as boxes; the person and
    // the cylinder have figures of their own and are painted as usual, even as boundaries.
    return this.isBoundary() && this.getShape().figure === plain.figure
  }

  /**
   * The order here is the order from top to bottom.
   */
  get #labels(): LabelView[] {
    return [this.nameLabel, this.technologyLabel, this.descriptionLabel]
  }
}

export class C4ElementView extends C4GeneralNodeView {
  /**
   * Puts the texts at the bottom even when the element isn't a boundary; its shape and z-index
   * still depend on isBoundary.
   */
  isAtBottom(): boolean {
    return true
  }
}

export class C4PersonView extends C4GeneralNodeView {
  static word = 'Person'

  constructor() {
    super()
    takeLook(this, 'c4.person')
  }

  getShape(): C4Shape {
    return person
  }
}

export class C4SoftwareSystemView extends C4GeneralNodeView {
  static word = 'Software System'

  constructor() {
    super()
    takeLook(this, 'c4.software-system')
  }
}

export class C4ContainerView extends C4GeneralNodeView {
  static word = 'Container'

  constructor() {
    super()
    takeLook(this, 'c4.container')
  }

  getShape(): C4Shape {
    // A missing model, a missing kind or a kind without an entry ends up with the plain box.
    return containers[(this.model as any)?.kind] ?? plain
  }
}

export class C4ComponentView extends C4GeneralNodeView {
  static word = 'Component'

  constructor() {
    super()
    takeLook(this, 'c4.component')
  }
}

export interface C4GeneralEdgeView extends Fields.C4GeneralEdgeView {}

/** Says what flows on one side, and by which technology on the other. */
export class C4GeneralEdgeView extends EdgeView {
  constructor() {
    super()
    setInitialValues(this)
    // Both labels hang on the middle of the line, at a quarter turn to either side and 15 away
    // from it, so they face each other across the line.
    this.descriptionLabel = addEdgeLabel(this, EdgeParasiticView.EP_MIDDLE, Math.PI / 2, 15)
    this.technologyLabel = addEdgeLabel(this, EdgeParasiticView.EP_MIDDLE, -Math.PI / 2, 15)
    this.descriptionLabel.wordWrap = this.technologyLabel.wordWrap = true
  }

  update(canvas: Canvas): void {
    const model = this.model as any
    if (model) {
      // Measured anew on each update, because the room changes when a box or the line moves.
      // Undefined means that no width was found.
      const room = roomBetween(this)
      showPhrase(this.descriptionLabel, model.description, canvas, room)
      showPhrase(this.technologyLabel, inBrackets(model.technology), canvas, room)
      // Binds the labels to the relationship itself, whose texts they show.
      for (const label of [this.descriptionLabel, this.technologyLabel]) bindModel(label as View, model)
    }
    super.update(canvas)
  }
}

/** What stays free at both sides of a text between two boxes. */
const TEXT_GAP = 3

/** How wide a text can be beside a line that leads from one box to another at its side. */
function roomBetween({ tail, head, points }: EdgeView): number | undefined {
  const [middle] = findAnchor(points.points, EdgeParasiticView.EP_MIDDLE) ?? []
  if (!tail || !head || !middle) return undefined
  // Sorted by their left edges, so it doesn't matter in which direction the relationship points.
  const [left, right] = [tail, head].map(each => each.getBoundingBox()).sort((a, b) => a.x1 - b.x1)
  // The middle must lie in the gap between the boxes and at the height of at least one of them;
  // otherwise no width is given. If the left box ends at 100 and the right one starts at 220, a
  // text gets 220 - 100 - 6 = 114.
  const isBetween = left.x2 <= middle.x && middle.x <= right.x1
  const passes = [left, right].some(({ y1, y2 }) => y1 <= middle.y && middle.y <= y2)
  return isBetween && passes ? right.x1 - left.x2 - 2 * TEXT_GAP : undefined
}

export class C4RelationshipView extends C4GeneralEdgeView {
  /**
   * These fields are set once the base constructor is done, so they replace the initial values
   * given there, and still come before takeLook.
   */
  headEndStyle = EdgeView.ES_SOLID_ARROW
  lineMode = EdgeView.LM_DOT

  constructor() {
    super()
    takeLook(this, 'c4.relationship')
  }
}
