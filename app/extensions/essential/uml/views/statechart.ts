/*
 * Draws state machines: states with their activities, inner transitions and regions, along with
 * pseudostates, final states, connection points and transitions. On update, a state binds its
 * three compartments to its own model and hides the two lists that are empty. It then measures
 * them all and, while being arranged, hands the height left over to its regions. Those regions
 * contain the views of nested states and name the enclosing state as their follower.
 */
import { type Canvas, EdgeView, NodeView, type Point, type Rect, View } from 'tessaly/core/core.js'
import { inShadow, paint, roundBox, shade } from 'tessaly/core/views/figures.js'
import type { Bands } from 'tessaly/core/views/node-view.js'
import { sidePoint } from 'tessaly/notation/border.js'
import {
  addPart,
  bindModel,
  isKindOfAny,
  setText,
  showsAny,
  showText,
  takeLook,
} from 'tessaly/notation/parts.js'
import type { UMLState, UMLTransition } from '../model/index.js'
import { drawSeparator } from './classifier.js'
import { UMLListCompartmentView } from './compartments.js'
import * as sizes from './constants.js'
import { UMLFloatingNodeView } from './floating-node.js'
import {
  drawPoint,
  drawSign,
  drawSubmachineSign,
  outlineOfSign,
  SignView,
  SUBMACHINE_SIGN,
  shadeSign,
  sizeSign,
} from './flow-symbols.js'
import { UMLGeneralEdgeView } from './general-edge.js'
import { UMLGeneralNodeView } from './general-node.js'
import { ItemView } from './items.js'

/**
 * What a region accepts as contents. UMLStateView.goesBeneath tests against the same list, so a
 * kind added here affects both.
 */
const INNER_VIEWS = ['UMLStateView', 'UMLPseudostateView', 'UMLFinalStateView']

export class UMLPseudostateView extends UMLFloatingNodeView {
  constructor() {
    super()
    this.containerChangeable = true
  }

  sizeObject(_canvas: Canvas): void {
    sizeSign(this)
  }

  /** Only the properties stand beside it. */
  arrange(canvas: Canvas): void {
    super.arrange(canvas)
    // Set after super.arrange, so nothing which that call does to the two flags can last.
    this.nameLabel.visible = this.stereotypeLabel.visible = false
  }

  drawShadow(canvas: Canvas): void {
    shadeSign(this, canvas)
    super.drawShadow(canvas)
  }

  getOutline(): Point[] | null {
    return outlineOfSign(this)
  }

  drawObject(canvas: Canvas): void {
    drawSign(this, canvas)
  }
}

export class UMLFinalStateView extends SignView {}

const POINT = sizes.CONNECTIONPOINT_MINWIDTH

/** Keeps to the border of its state. */
export class UMLConnectionPointReferenceView extends UMLFloatingNodeView {
  sizable = NodeView.SZ_NONE

  get #points() {
    // A missing model or an absent list becomes an empty array, so callers can spread both and
    // read their length unchecked.
    const { entry = [], exit = [] } = (this.model ?? {}) as Partial<Made.UMLConnectionPointReference>
    return { entry, exit }
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    const { entry, exit } = this.#points
    // A point without a name yields an empty array, which flatMap drops: "a", an unnamed one and
    // "b" are shown as "a, b".
    const names = [...entry, ...exit].flatMap(({ name }) => name || [])
    // With no named point at all, the label keeps what super.update left in it.
    if (names.length > 0) setText(this.nameLabel, names.join(', '))
  }

  sizeObject(_canvas: Canvas): void {
    this.minWidth = this.minHeight = POINT
  }

  arrange(canvas: Canvas): void {
    if (this.containerView) {
      // Moves the centre to the point on the container's side before super.arrange, which thus
      // starts from the corrected position. Without a container, the view stays where it is.
      const { x, y } = sidePoint(this.containerView.getBoundingBox(canvas), this.getCenter())
      Object.assign(this, { left: x - POINT / 2, top: y - POINT / 2, width: POINT, height: POINT })
    }
    super.arrange(canvas)
  }

  drawObject(canvas: Canvas): void {
    // One exit point is enough for the exit form, even if the reference has entry points too.
    drawPoint(canvas, this.getBoundingBox(), this.#points.exit.length > 0)
  }
}

/** When a state runs an activity, by the list that holds it. */
const moments = { entryActivities: 'entry/', doActivities: 'do/', exitActivities: 'exit/' } as const

export class UMLInternalActivityView extends ItemView {
  update(canvas: Canvas): void {
    super.update(canvas)
    const { model } = this as any
    // The name of the parent's list that holds the activity picks the prefix: "beep" among the
    // entryActivities reads "entry/beep". An activity held in another field gets no prefix.
    const field = model?.getParentField() as keyof typeof moments
    if (model) setText(this, (moments[field] ?? '') + model.name)
  }
}

export class UMLInternalActivityCompartmentView extends UMLListCompartmentView {
  static item = 'UMLInternalActivityView'

  declare model: UMLState | null

  getItems() {
    const { entryActivities = [], doActivities = [], exitActivities = [] } = this.model ?? {}
    // The order is entry, do, exit. The Set keeps an activity at its first place only: [a], [b, a]
    // and [c] give a, b, c.
    return [...new Set([...entryActivities, ...doActivities, ...exitActivities])]
  }
}

export class UMLInternalTransitionView extends ItemView {}

export class UMLInternalTransitionCompartmentView extends UMLListCompartmentView {
  static item = 'UMLInternalTransitionView'

  declare model: UMLState | null

  getItems() {
    return this.model?.getInternalTransitions()
  }
}

/**
 * The least width and height of a region, and also the height that share() reserves for each
 * region still to come.
 */
const REGION = sizes.REGION_MINHEIGHT

/** Holds the views of the states that its region owns. */
export class UMLRegionView extends NodeView {
  selectable = View.SK_YES
  sizable = NodeView.SZ_VERT
  movable = NodeView.MM_NONE

  constructor() {
    super()
    this.parentStyle = true
  }

  isBay(): boolean {
    return true
  }

  canDelete(): boolean {
    return false
  }

  /** The regions of a state share its height. */
  getFollowers(): View[] {
    // Two steps up: the direct parent is the compartment, and its parent is the state.
    return this._parent ? [this._parent._parent as View] : []
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, ...INNER_VIEWS)
  }

  sizeObject(_canvas: Canvas): void {
    this.minWidth = this.minHeight = REGION
  }

  /** Each but the first one begins with a dashed line. */
  drawObject(canvas: Canvas): void {
    const isFirst = (this._parent as View).subViews[0] === this
    if (!isFirst) canvas.line(this.left, this.top, this.right - 1, this.top, [10, 3])
  }
}

export class UMLDecompositionCompartmentView extends UMLListCompartmentView {
  static list = 'regions'
  static item = 'UMLRegionView'

  /**
   * share() adds up bare region heights, so any padding or interval here would push the last
   * region past the bottom of the state.
   */
  _leftPadding = 0
  _rightPadding = 0
  _topPadding = 0
  _bottomPadding = 0
  _itemInterval = 0

  /** The regions fill the state: the last one reaches down to its bottom, and leaves room for none but itself. */
  share(height: number): void {
    const regions = this.subViews as NodeView[]
    let rest = height
    regions.forEach((region, i) => {
      const following = regions.length - 1 - i
      const room = rest - following * REGION
      // Each region but the last keeps its height unless the following ones would lose their
      // minimum. If REGION were 50, a height of 300 with regions of 200, 120 and 80 would give
      // 200, 50 and 50. The height has to cover REGION for every region, or room drops below that
      // minimum.
      region.height = following ? Math.min(region.height, room) : room
      rest -= region.height
    })
  }
}

const card = roundBox(() => sizes.STATE_ROUND)

/**
 * Merges with the class below, which gives it typed fields without creating any at run time.
 */
export interface UMLStateView extends Fields.UMLStateView {}

/** Its regions hold further states. */
export class UMLStateView extends UMLGeneralNodeView {
  constructor() {
    super()
    this.containerChangeable = true
    takeLook(this, 'uml.state')
    this.internalActivityCompartment = addPart(this, new UMLInternalActivityCompartmentView())
    this.internalTransitionCompartment = addPart(this, new UMLInternalTransitionCompartmentView())
    this.decompositionCompartment = addPart(this, new UMLDecompositionCompartmentView())
  }

  get #state(): UMLState {
    return this.model as UMLState
  }

  /** The room for the sign of a submachine. */
  get #sign(): number {
    return this.#state.submachine ? SUBMACHINE_SIGN : 0
  }

  /** Several regions lie above each other. */
  getBands(): Bands | null {
    const views = this.decompositionCompartment.subViews as NodeView[]
    if (views.length < 2) return null
    // The title is the distance from the state's top to its first region: tops of 100 and 140 make
    // 40.
    return { views, areUpright: false, header: 0, bandHeader: 0, title: views[0].top - this.top }
  }

  goesBeneath(view: View): boolean {
    return this.#state.regions.length > 0 && isKindOfAny(view.getClassName(), ...INNER_VIEWS)
  }

  update(canvas: Canvas): void {
    const { internalActivityCompartment: activities, internalTransitionCompartment: transitions } = this
    if (this.model) {
      // Binding comes first, because getItems() reads the compartment's own model, and the
      // visibility set next depends on its result.
      for (const each of [activities, transitions, this.decompositionCompartment]) bindModel(each, this.model)
      activities.visible = activities.getItems().length > 0
      transitions.visible = !!transitions.getItems()?.length
    }
    super.update(canvas)
  }

  getNameLabelText(): string {
    const { name, submachine } = this.#state
    return submachine && this.showType ? `${name}: ${submachine.name}` : name
  }

  /** The first region takes the room at the upper edge. */
  reshape(left: number, top: number, right: number, bottom: number): void {
    const first = this.decompositionCompartment.subViews[0] as NodeView | undefined
    // Has to run before super.reshape, while this.top is still the old edge. Moving the top from
    // 100 to 80 adds 20 to the first region, so the regions below it keep their heights.
    if (first) first.height += this.top - top
    super.reshape(left, top, right, bottom)
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    const { x, y } = this.getSizeOfAllCompartments(canvas)
    this.minWidth = Math.max(x, sizes.STATE_MINWIDTH)
    this.minHeight = Math.max(y + this.#sign, sizes.STATE_MINHEIGHT)
  }

  arrangeAllCompartments(rect: Rect, canvas: Canvas): void {
    const { decompositionCompartment: regions } = this
    // The height of what lies above the regions: the total without the regions' own minimum.
    const above = this.getSizeOfAllCompartments(canvas).y - regions.minHeight
    // With a bottom of 400, a rect starting at 100 and 60 above, the regions share 240. This
    // precedes super.arrangeAllCompartments, so that it works with the final heights.
    regions.share(this.getBottom() - rect.y1 - above)
    super.arrangeAllCompartments(rect, canvas)
  }

  arrangeAsCanonicalForm(canvas: Canvas, showLabel: boolean): void {
    const { internalActivityCompartment: activities, internalTransitionCompartment: transitions } = this
    // Relies on the visibility that update() has set. Only a state with nothing to list and no
    // regions has its name put in the middle.
    const isSimple = this.#state.regions.length === 0 && !activities.visible && !transitions.visible
    if (isSimple) this.arrangeInMiddle(canvas, this.#sign)
    else super.arrangeAsCanonicalForm(canvas, showLabel)
  }

  /** It shows no icon that would need room beside the name. */
  arrangeAsDecorationForm(canvas: Canvas, showLabel: boolean): void {
    this.arrangeAsCanonicalForm(canvas, showLabel)
  }

  drawShadow(canvas: Canvas): void {
    inShadow(canvas, () => shade(canvas, card, this.mainRect))
  }

  drawObject(canvas: Canvas): void {
    // The box is painted first, since it would otherwise cover the separators and the sign.
    paint(canvas, card, this.getBoundingBox())
    const { internalActivityCompartment, internalTransitionCompartment, decompositionCompartment } = this
    drawSeparator(canvas, internalActivityCompartment)
    drawSeparator(canvas, internalTransitionCompartment)
    // update() leaves the visibility of this compartment alone, so the number of regions decides
    // here.
    if (decompositionCompartment.subViews.length > 0) drawSeparator(canvas, decompositionCompartment)
    if (this.#state.submachine) drawSubmachineSign(canvas, this.getBoundingBox())
  }
}

export class UMLTransitionView extends UMLGeneralEdgeView {
  headEndStyle = EdgeView.ES_STICK_ARROW

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLVertex')
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    // The label shows the transition's composed string, set after super.update so that it replaces
    // any text from there.
    if (this.model) showText(this.nameLabel, (this.model as unknown as UMLTransition).getString())
  }
}
