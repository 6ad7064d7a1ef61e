/*
 * Draws the nodes and edges of AWS diagrams: frames around other elements, round callouts,
 * pictures with captions, and arrows. A concrete frame class supplies its colour and dash through
 * getFrame; FrameView takes over the colour before each update and draws the outline with the
 * dash. Shapes tell the base classes how much room a name of a given size needs and in which
 * rectangle it goes. Groups and icons hand their model to drawIcon, while callouts and icons are
 * made square after the inherited sizing.
 */
import { Canvas, EdgeView, isA, NodeView, Rect, type View } from 'tessaly/core/core.js'
import { box, ellipse } from 'tessaly/core/views/figures.js'
import {
  CaptionedNodeView,
  isKindOfAny,
  NamedEdgeView,
  NamedNodeView,
  PHRASE_WIDTH,
  type Shape,
  SIZE_AROUND_OTHERS,
  showPhrase,
  takeLook,
} from 'tessaly/notation/notation.js'
import { type Frame, frameOf, genericFrame, securityFrame, zoneFrame } from './frames.js'
import type { AWSElement, AWSGenericGroup, AWSGroup } from './model.js'
import { drawIcon } from './pictures.js'

const PADDING = 10
const GROUP_ICON = 32

/**
 * Merges the field types into the class of the same name. It exists for the type checker and
 * leaves no code behind.
 */
export interface AWSGeneralNodeView extends Fields.AWSGeneralNodeView {}

export class AWSGeneralNodeView extends NamedNodeView {
  containerChangeable = true

  canDelete(): boolean {
    return false
  }
}

/** The name begins that far from the left and from the top. */
const nameAt = (left: number, top: number): Shape => ({
  figure: box,
  // Below a picture, where left is 10 and top is 42, a name of 60 by 14 needs 80 by 66.
  least: (width, height) => [left + width + PADDING, top + height + PADDING],
  nameIn: ({ x1, y1, x2 }, height) => new Rect(x1 + left, y1 + top, x2 - PADDING, y1 + top + height),
})

const nameAtTop = nameAt(PADDING, PADDING)
const nameBelowPicture = nameAt(PADDING, GROUP_ICON + PADDING)
const nameBesidePicture: Shape = {
  figure: box,
  // A name of 60 by 14 needs 112 by 34: the picture's 32 and the name side by side, with padding.
  least: (width, height) => [GROUP_ICON + width + 2 * PADDING, height + 2 * PADDING],
  nameIn: ({ x1, y1, x2 }, height) =>
    new Rect(x1 + GROUP_ICON + PADDING, y1, x2 - PADDING, y1 + Math.max(GROUP_ICON, height)),
}

/** An empty frame around others. What it stands for decides on its lines. */
abstract class FrameView extends AWSGeneralNodeView {
  abstract getFrame(): Frame

  getShape(): Shape {
    return nameAtTop
  }

  getUsualSize() {
    return SIZE_AROUND_OTHERS
  }

  canContainViewKind(kind: string): boolean {
    // Icon views descend from CaptionedNodeView and not from AWSGeneralNodeView, hence the second
    // name.
    return isKindOfAny(kind, 'AWSGeneralNodeView', 'AWSIconNodeView')
  }

  update(canvas: Canvas): void {
    // The colour is taken from the frame anew before the inherited update, so another one set on
    // the view lasts only until then.
    this.lineColor = this.getFrame().color
    super.update(canvas)
  }

  drawObject(canvas: Canvas): void {
    box.outline(canvas, this.getBoundingBox(), this.getFrame().dash)
  }
}

export class AWSGroupView extends FrameView {
  /**
   * Only narrows the type. A real field here could reset the inherited property when the object is
   * built.
   */
  declare model: AWSGroup | null

  /** Its picture hangs from the middle of the upper edge. */
  get #isAutoScaling(): boolean {
    // The exact file name decides on three things together: the place of the name, its alignment
    // and the place of the picture.
    return this.model?.icon === 'Auto-Scaling-group.svg'
  }

  getFrame(): Frame {
    return frameOf(this.model?.icon ?? '')
  }

  getShape(): Shape {
    return this.#isAutoScaling ? nameBelowPicture : nameBesidePicture
  }

  update(canvas: Canvas): void {
    // Set on each update, because the model's icon can change during the life of the view.
    this.nameLabel.horizontalAlignment = this.#isAutoScaling ? Canvas.AL_CENTER : Canvas.AL_LEFT
    super.update(canvas)
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    const { model, left, top, width } = this
    // With left at 100 and a width of 200, the centred picture begins at 100 + 84 = 184.
    const x = this.#isAutoScaling ? left + Math.round((width - GROUP_ICON) / 2) : left
    if (model) drawIcon(canvas, model, x, top, GROUP_ICON, GROUP_ICON)
  }
}

export class AWSGenericGroupView extends FrameView {
  getFrame(): Frame {
    return genericFrame(!!(this.model as AWSGenericGroup | null)?.dashed)
  }
}

export class AWSAvailabilityZoneView extends FrameView {
  getFrame(): Frame {
    return zoneFrame
  }
}

export class AWSSecurityGroupView extends FrameView {
  getFrame(): Frame {
    return securityFrame
  }
}

/** Pictures and discs are never distorted, whichever side the user pulls at. */
function keepSquare(view: NodeView): void {
  // The smaller side wins: 80 by 50 becomes 50 by 50. Left and top are not touched.
  view.width = view.height = Math.min(view.width, view.height)
}

/**
 * A filled ellipse whose outline draws nothing. The other figures keep their line, since only this
 * copy is changed.
 */
const disc: Shape = {
  figure: { ...ellipse, outline() {} },
  least: () => [24, 24],
  room(width, height) {
    // A circle around the whole text would have its diagonal as diameter. A name of 30 by 16 has a
    // diagonal of 34 and gets 30 by 30, so its corners may come close to the edge.
    const size = Math.ceil(Math.hypot(width, height)) - 4 // white letters can't be read beside the disc
    return [size, size]
  },
  nameIn({ x1, y1, x2, y2 }, height) {
    const top = y1 + Math.round((y2 - y1 - height) / 2)
    return new Rect(x1, top, x2, top + height)
  },
}

/** A number that a text about the diagram refers to. */
export class AWSCalloutView extends AWSGeneralNodeView {
  fillColor = '#000000'
  fontColor = '#ffffff'
  sizable = NodeView.SZ_RATIO

  getShape(): Shape {
    return disc
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    // Must follow the inherited sizing, which could otherwise leave the sides unequal again.
    keepSquare(this)
  }
}

const tile: Shape = { figure: box, least: () => [48, 48] }

export interface AWSIconNodeView extends Fields.AWSIconNodeView {}

/** A picture with the name below it. */
export class AWSIconNodeView extends CaptionedNodeView {
  static nameDistance = 42
  static nameGap = 18
  static nameWidth = PHRASE_WIDTH

  declare model: AWSElement | null
  containerChangeable = true
  sizable = NodeView.SZ_RATIO

  constructor() {
    super()
    this.nameLabel.wordWrap = true
  }

  getShape(): Shape {
    return tile
  }

  update(canvas: Canvas): void {
    const { model, nameLabel } = this
    // Compared before showPhrase gets the new name. A changed name is shown without a given width,
    // an unchanged one with its present width, and a width of 0 counts as none.
    const isNew = nameLabel.text !== model?.name
    if (model) showPhrase(nameLabel, model.name, canvas, isNew ? undefined : nameLabel.width || undefined)
    super.update(canvas)
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    keepSquare(this)
  }

  drawObject(canvas: Canvas): void {
    const { model, left, top, width, height } = this
    if (model) drawIcon(canvas, model, left, top, width, height)
  }
}

export class AWSServiceView extends AWSIconNodeView {}
export class AWSResourceView extends AWSIconNodeView {}
export class AWSGeneralResourceView extends AWSIconNodeView {}

export class AWSGeneralEdgeView extends NamedEdgeView {
  headEndStyle = EdgeView.ES_SOLID_ARROW

  canConnectTo(view: View): boolean {
    return isA(view.model, 'AWSElement')
  }

  canDelete(): boolean {
    return false
  }
}

export class AWSArrowView extends AWSGeneralEdgeView {
  headEndStyle = EdgeView.ES_STICK_ARROW

  constructor() {
    super()
    // The fields of this class and its bases are set by now, so takeLook has the last word on what
    // it changes.
    takeLook(this, 'aws.arrow')
  }
}
