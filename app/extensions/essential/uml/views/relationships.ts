/*
 * Sets the line and head of several relationships and says which elements they may join; it also
 * draws the diamond of an association with many ends. Most of the edges are plain settings on a
 * common base. Dependencies and interface realizations also adapt to what they meet: whenever
 * their points are worked out anew, a shared function looks at the head and chooses the line for
 * it.
 */
import { type Canvas, EdgeView, type Point, type View } from 'tessaly/core/core.js'
import { diamond, inShadow, paint, shade } from 'tessaly/core/views/figures.js'
import { setText, showsAny, showText } from 'tessaly/notation/parts.js'
import type { UMLTemplateBinding } from '../model/index.js'
import { NARY_ASSO_NODE_MINHEIGHT, NARY_ASSO_NODE_MINWIDTH } from './constants.js'
import { UMLFloatingNodeView } from './floating-node.js'
import { UMLGeneralEdgeView } from './general-edge.js'
import { isIconic } from './general-node.js'
import { UMLInterfaceView } from './interface.js'
import { StandInView } from './ties.js'

export class UMLGeneralizationView extends UMLGeneralEdgeView {
  headEndStyle = EdgeView.ES_TRIANGLE

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLClassifier')
  }
}

export class UMLDependencyView extends UMLGeneralEdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_STICK_ARROW

  recalcPoints(canvas: Canvas | null): void {
    // The inherited points have to be there first, because the next step may lead the line on to
    // an icon.
    super.recalcPoints(canvas)
    meetSupplier(this, EdgeView.ES_STICK_ARROW)
  }

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLModelElement')
  }
}

/**
 * Does not adapt to the icon of an interface as its neighbours do, and leaves the choice of its
 * ends to the inherited check.
 */
export class UMLRealizationView extends UMLGeneralEdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_TRIANGLE
}

export class UMLInterfaceRealizationView extends UMLGeneralEdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_TRIANGLE

  recalcPoints(canvas: Canvas | null): void {
    super.recalcPoints(canvas)
    meetSupplier(this, EdgeView.ES_TRIANGLE)
  }

  canConnectTo(view: View, isTail: boolean): boolean {
    // Runs from the classifier at the tail to the interface at the head.
    return showsAny(view, isTail ? 'UMLClassifier' : 'UMLInterface')
  }
}

/** A dotted line with an end of its own; but a plain one to the icon of an interface. */
function meetSupplier(line: UMLGeneralEdgeView, ownEnd: number): void {
  const { head } = line
  const isPlain = head instanceof UMLInterfaceView && isIconic(head)
  // Mode and end are set in both cases, so a line that was plain gets its dots and its own end
  // back once the interface is no longer iconic or the head is another view.
  line.lineMode = isPlain ? EdgeView.LM_SOLID : EdgeView.LM_DOT
  line.headEndStyle = isPlain ? EdgeView.ES_FLAT : ownEnd
  if (isPlain) head.leadToIcon(line)
}

export class UMLTemplateBindingView extends UMLGeneralEdgeView {
  static keyword = '«bind»'

  declare model: UMLTemplateBinding | null

  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_TRIANGLE

  update(canvas: Canvas): void {
    super.update(canvas)
    // Follows the inherited update, so that the binding is what the name label shows in the end.
    showText(this.nameLabel, this.model?.getBindingInfo())
  }
}

export class UMLAssociationClassLinkView extends StandInView {
  static sides: [string, ...string[]][] = [
    ['classSide', 'UMLClass'],
    ['associationSide', 'UMLAssociation', 'UMLNaryAssociationNode'],
  ]
}

/** The diamond that joins the ends of an association of more than two classes. */
export class UMLNaryAssociationNodeView extends UMLFloatingNodeView {
  showVisibility = false

  /** It is higher than other small nodes, and its texts keep clear of it. */
  constructor() {
    super()
    // Adds to the distance each label has already, so the differences between them remain.
    for (const label of [this.nameLabel, this.stereotypeLabel, this.propertyLabel]) label.distance += 5
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    const { model, showVisibility } = this
    // Writes the name after the inherited update, with visibility as the only option passed.
    if (model) setText(this.nameLabel, model.getString({ showVisibility }))
  }

  sizeObject(canvas: Canvas): void {
    // The least size is set before the inherited sizing, so that this can reckon with it.
    this.minWidth = NARY_ASSO_NODE_MINWIDTH
    this.minHeight = NARY_ASSO_NODE_MINHEIGHT
    super.sizeObject(canvas)
  }

  getOutline(): Point[] | null {
    // With the corners of the diamond, lines can end on its sides and not on the box around it.
    return diamond.corners!(this.getBoundingBox())
  }

  drawShadow(canvas: Canvas): void {
    inShadow(canvas, () => shade(canvas, diamond, this.getBoundingBox()))
    super.drawShadow(canvas)
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    // Painted last, so the diamond lies over whatever the inherited drawing puts there.
    paint(canvas, diamond, this.getBoundingBox())
  }
}
