import type { Diagram } from '../diagram.js'
import { Element } from '../element.js'
import type { Canvas } from '../graphics/canvas.js'
import { coordTransform, coordTransform2, ptInRect, ptInRect2, rectInRect } from '../graphics/coord.js'
import { GridFactor } from '../graphics/factors.js'
import { Font } from '../graphics/font.js'
import * as GraphicUtils from '../graphics/graphic-utils.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import { elementFieldsOf } from '../project/reference-index.js'

export interface View extends Fields.View {}

/**
 * The base of everything drawn on a diagram. In every drawing pass a view runs these hooks, each for itself and its
 * sub-views: `setup`, `update` (from the model), `size`, `arrange`, `drawShadow`, `draw`. A view class overrides
 * `update`, `sizeObject`, `arrangeObject` and `drawObject`, and calls the base.
 */
export class View extends Element {
  /** Never hit or selected, nor is anything below it. */
  static readonly SK_NO = 0
  static readonly SK_YES = 1
  /** Not hit itself, but its sub-views are. */
  static readonly SK_PROPAGATE = 2

  selectable: number
  /** Views of a higher one are drawn later. */
  zIndex: number
  /** Views of a higher one are hit first. */
  selectZIndex: number

  constructor() {
    super()
    const { preferences } = app
    this.model = null
    this.subViews = []
    this.containerView = null
    this.containedViews = []
    this.visible = true
    this.enabled = true
    this.selected = false
    this.selectable = View.SK_YES
    this.lineColor = preferences.get('view.lineColor', '#000000')
    this.fillColor = preferences.get('view.fillColor', '#ffffff')
    this.fontColor = preferences.get('view.fontColor', '#000000')
    this.font = new Font(
      preferences.get('view.font', 'Arial'),
      preferences.get('view.fontSize', 13),
      Font.FS_NORMAL,
    )
    this.parentStyle = false
    this.showShadow = preferences.get('view.showShadow', true)
    this.containerChangeable = false
    this.containerExtending = false
    this.zIndex = 0
    this.selectZIndex = 0
  }

  traverse(visitor: (view: any) => void): void {
    visitor(this)
    for (const view of this.subViews) view.traverse(visitor)
  }

  traverseDepthFirst(visitor: (view: any) => void): void {
    for (const view of this.subViews) view.traverseDepthFirst(visitor)
    visitor(this)
  }

  /** The first view that satisfies the predicate, a view before its sub-views. */
  find(predicate: (view: any) => boolean): any {
    if (predicate(this)) return this
    return findFirst(this.subViews, view => view.find(predicate))
  }

  findDepthFirst(predicate: (view: any) => boolean): any {
    return findFirst(this.subViews, view => view.findDepthFirst(predicate)) ?? (predicate(this) ? this : null)
  }

  assignStyleToCanvas(canvas: Canvas): void {
    canvas.color = this.lineColor
    canvas.fillColor = this.fillColor
    canvas.fontColor = this.fontColor
    canvas.font.assign(this.font)
  }

  /** Hook of `arrange`: containers grow here over the contained views that they must enclose. */
  delimitContainingBoundary(_canvas: Canvas): void {}

  /** Places a new view where the user drew it; there is no canvas yet. */
  initialize(_canvas: Canvas | null, _x1: number, _y1: number, _x2: number, _y2: number): void {}

  move(canvas: Canvas | null, dx: number, dy: number): void {
    this.moveObject(canvas, dx, dy)
    for (const view of this.subViews) view.move(canvas, dx, dy)
  }

  /** Hook of `move`: shifts what the view itself knows of its place. */
  moveObject(_canvas: Canvas | null, _dx: number, _dy: number): void {}

  setup(canvas: Canvas): void {
    const owner = this._parent as View | null
    if (this.parentStyle && owner?.font) {
      this.lineColor = owner.lineColor
      this.fillColor = owner.fillColor
      this.fontColor = owner.fontColor
      this.font.assign(owner.font)
    }
    this.assignStyleToCanvas(canvas)
    for (const view of this.subViews) view.setup(canvas)
  }

  update(canvas: Canvas): void {
    for (const view of this.subViews) view.update(canvas)
  }

  size(canvas: Canvas): void {
    this.assignStyleToCanvas(canvas)
    for (const view of this.subViews) if (this.hasPlaceFor(view)) view.size(canvas)
    this.sizeObject(canvas)
  }

  /** Whether `size` and `arrange` deal with a sub-view. Owners of many hidden ones save time by leaving those out. */
  hasPlaceFor(_view: View): boolean {
    return true
  }

  /** Hook of `size`, after the sub-views. They leave their style on the canvas: assign your own before measuring. */
  sizeObject(_canvas: Canvas): void {}

  arrange(canvas: Canvas): void {
    this.assignStyleToCanvas(canvas)
    for (const view of this.subViews) if (this.hasPlaceFor(view)) view.arrange(canvas)
    this.delimitContainingBoundary(canvas)
    this.arrangeObject(canvas)
  }

  /** Hook of `arrange`, after the sub-views. Arrange those again that you move or resize here. */
  arrangeObject(_canvas: Canvas): void {}

  drawShadow(canvas: Canvas): void {
    for (const view of this.subViews) if (view.visible) view.drawShadow(canvas)
  }

  draw(canvas: Canvas): void {
    this.assignStyleToCanvas(canvas)
    this.drawObject(canvas)
    for (const view of this.subViews) if (view.visible) view.draw(canvas)
  }

  /** Hook of `draw`, before the sub-views. */
  drawObject(_canvas: Canvas): void {}

  drawSelection(_canvas: Canvas): void {}

  /** The deepest selectable view at a diagram point, the one drawn last among neighbours. */
  getViewAt(canvas: Canvas, x: number, y: number): View | null {
    for (let i = this.subViews.length - 1; i >= 0; i--) {
      const view = this.subViews[i]
      const hit = view.visible && view.selectable !== View.SK_NO ? view.getViewAt(canvas, x, y) : null
      if (hit) return hit
    }
    return this.selectable === View.SK_YES && this.containsPoint(canvas, x, y) ? this : null
  }

  getDiagram(): Diagram | null {
    const owner = this._parent
    return owner instanceof View ? owner.getDiagram() : (owner as Diagram | null)
  }

  getBoundingBox(_canvas?: Canvas | null): Rect {
    return new Rect(-1, -1, 0, 0)
  }

  /** Whether a press at a diagram point takes the view. A selected one reaches as far as its handles, at every zoom. */
  containsPoint(canvas: Canvas, x: number, y: number): boolean {
    return this.coversPoint(canvas, x, y) || (this.selected && this.isOnHandles(canvas, x, y))
  }

  /** Whether the view itself lies at the point. */
  coversPoint(canvas: Canvas, x: number, y: number): boolean {
    return ptInRect(x, y, this.getBoundingBox(canvas))
  }

  /** The box that its handles stand around. */
  getHandleBox(): Rect {
    return this.getBoundingBox()
  }

  /** Whether a point lies on the border, or beside it where the view has its handles when it is selected. */
  isOnHandles(canvas: Canvas, x: number, y: number): boolean {
    const frame = this.getHandleBox()
    if (frame.x1 < x && x < frame.x2 && frame.y1 < y && y < frame.y2) return false
    const p = new Point(x, y)
    coordTransform(canvas.origin, canvas.zoomFactor, GridFactor.NO_GRID, p)
    coordTransform2(canvas.origin, canvas.zoomFactor, GridFactor.NO_GRID, frame)
    frame.expand(GraphicUtils.DEFAULT_HIGHLIGHTER_SIZE)
    return ptInRect2(p, frame)
  }

  /** The box around the view and all that can be seen of what it owns. */
  getReach(): Rect {
    const reach = this.getBoundingBox()
    for (const view of this.subViews) if (view.visible) reach.union(view.getReach())
    return reach
  }

  overlapRect(canvas: Canvas, rect: Rect): boolean {
    const box = this.getBoundingBox(canvas)
    if (this.selected) box.expand(5)
    return rectInRect(box, rect)
  }

  addSubView(view: View): void {
    this.subViews.push(view)
    view._parent = this
  }

  removeSubView(view: View): void {
    if (!this.subViews.includes(view)) return
    this.subViews.splice(this.subViews.indexOf(view), 1)
    view._parent = null
  }

  addContainedView(view: View): void {
    this.containedViews.push(view)
    view.containerView = this
  }

  removeContainedView(view: View): void {
    if (!this.containedViews.includes(view)) return
    this.containedViews.splice(this.containedViews.indexOf(view), 1)
    view.containerView = null
  }

  isOneOfTheContainerViews(view: View): boolean {
    const containers = new Set<View>() // a damaged file may hold them in a circle
    for (let each = this.containerView; each && !containers.has(each); each = each.containerView) {
      containers.add(each)
    }
    return view !== this && containers.has(view)
  }

  /** Whether another view can't be drawn without this one because it has a field for it, as a line has for its label. */
  isNeeded(): boolean {
    const owner: any = this._parent
    const fields = owner instanceof View ? elementFieldsOf(owner).single : []
    return fields.some(field => owner[field] === this)
  }

  /** Whether the view has what it can't be drawn without. Those that lack it leave the project when it is read. */
  isWhole(): boolean {
    return true
  }

  /**
   * Whether this is a part that divides its owner and holds other views: when an edit shifts it there, these go along, and
   * the owner grows rather than take its room.
   */
  isBay(): boolean {
    return false
  }

  /** Edges without an element that come along when the view is put on a diagram. */
  getCompanions(_diagram: Diagram): View[] {
    return []
  }

  /** Views whose place follows from that of this one, beside its contents and edges: an edit watches them, too. */
  getFollowers(): Iterable<View> {
    return []
  }

  /** The corners of what lines lead on to, where it fills only a part of the view's box. */
  getOutline(): Point[] | null {
    return null
  }

  /** Where the view's name stands below it. */
  getCaption(): Rect | null {
    return null
  }

  /**
   * Lets that name break into more lines until it covers none of these, as far as it can; a new one is as wide as it may be.
   * Answers whether it has changed.
   */
  breakCaption(_canvas: Canvas, _taken: Rect[], _isNew: boolean): boolean {
    return false
  }

  /** How large the view becomes at least when its name changes. */
  getRoomForName(): [width: number, height: number] | null {
    return null
  }

  /** What is drawn around the views that it contains; texts beside lines keep clear of it. */
  getBorder(): Point[] {
    const { x1, y1, x2, y2 } = this.getBoundingBox()
    return [new Point(x1, y1), new Point(x2, y1), new Point(x2, y2), new Point(x1, y2), new Point(x1, y1)]
  }

  /** Another diagram that this view shows in itself. */
  getInnerDiagram(): Diagram | null {
    return null
  }

  /** Whether a view that lies in the box of this new one belongs above it. */
  goesBeneath(view: View): boolean {
    return this.canContainView(view)
  }

  /** Whether it is drawn around everything on its diagram, and grows with that. */
  isAroundDiagram(): boolean {
    return false
  }

  /** Whether a drag that begins at a point of the view selects an area, as it does on the diagram's ground. */
  isGroundAt(_x: number, _y: number): boolean {
    return false
  }

  /** Whether it lies over what it is drawn around: whatever lies wholly in it is hit before it all the same. */
  isOverlay(): boolean {
    return false
  }

  /** Whether views of that class may be contained here. */
  canContainViewKind(_kind: string): boolean {
    return false
  }

  /** Whether views of that class belong within its border although it doesn't contain them. */
  surroundsViewKind(_kind: string): boolean {
    return false
  }

  canContainView(view: View | null): boolean {
    return (
      !!view &&
      view !== this &&
      !this.isOneOfTheContainerViews(view) &&
      this.canContainViewKind(view.getClassName())
    )
  }

  /** What takes in a view that is dropped here. */
  getReceiver(): View {
    return this
  }

  /** Marks this view as the one that would take in the view being dragged. */
  drawContainingBox(canvas: Canvas): void {
    const box = this.getBoundingBox(canvas)
    GraphicUtils.drawRangeBox(canvas, box.x1 + 1, box.y1 + 1, box.x2 - 1, box.y2 - 1)
  }

  /** The next repaint removes the mark. */
  eraseContainingBox(_canvas: Canvas): void {}
}

export function findFirst(views: View[], search: (view: View) => View | null): View | null {
  for (const view of views) {
    const found = search(view)
    if (found) return found
  }
  return null
}

/** The view of the diagram itself that a part belongs to. */
export function outermost(view: View): View {
  const owner = view._parent as View | null
  return owner?.subViews ? outermost(owner) : view
}
