import type { Element } from './element.js'
import type { Canvas } from './graphics/canvas.js'
import { grown, isInside, normalizeRect, ptInRect, rectInRect, unionRect } from './graphics/coord.js'
import { DEFAULT_HIGHLIGHTER_SIZE } from './graphics/graphic-utils.js'
import { Rect } from './graphics/rect.js'
import { paintSharply, visibleArea } from './graphics/screen.js'
import { layout, type Separations } from './layout/layout.js'
import { ExtensibleModel } from './model.js'
import { isOwn } from './own-classes.js'
import { FreeTexts } from './texts/texts.js'
import { Derived } from './views/derived.js'
import { EdgeView } from './views/edge-view.js'
import { Nearby } from './views/nearby.js'
import type { Bands } from './views/node-view.js'
import { Reaches } from './views/reaches.js'
import { findFirst, View } from './views/view.js'

export type ViewClass = abstract new (...args: any[]) => View

/** How a view names another one that its place follows from. */
const ties = ['tail', 'head', 'hostEdge', 'hostNode']

export interface Diagram extends Fields.Diagram {}

/** Owns the views drawn on it; draws them, selects them and finds the one under the mouse. */
export class Diagram extends ExtensibleModel {
  /** For `layout`: the first rank lies at the top, at the bottom, at the left or at the right. */
  static readonly LD_TB = 'TB'
  static readonly LD_BT = 'BT'
  static readonly LD_LR = 'LR'
  static readonly LD_RL = 'RL'

  /** Where `layout` puts the first rank, which the heads of the edges are in, unless it is told otherwise. */
  layoutDirection: string = Diagram.LD_TB

  /** In the order of their selection; never stored. Each of them has `selected` set. */
  selectedViews: View[]

  /** Whether all views have found their places since the diagram was made or opened. */
  isInPlace = false

  #byDrawing = new Derived(['zIndex'], views => views.toSorted((a, b) => a.zIndex - b.zIndex))
  #byHit = new Derived(['selectZIndex'], views => views.toSorted((a, b) => a.selectZIndex - b.selectZIndex))
  #edges = new Derived([], views => views.filter(view => view instanceof EdgeView))
  #byEnds = new Derived<Map<View, EdgeView[]>, EdgeView>(['tail', 'head'], views =>
    groupBy(views, ['tail', 'head']),
  )
  #attached = new Derived(ties, views => groupBy(views, ties))
  #strange = new Derived([], views => views.filter(view => !isOwn(view)))
  /** Of the views in their order, those that come before one that their place follows from, and what follows them. */
  #early = new Derived(ties, views => {
    const places = new Map<unknown, number>(views.map((view, place) => [view, place]))
    const early = new Set<unknown>()
    for (const [place, view] of views.entries()) {
      const hosts = ties.map(tie => (view as any)[tie])
      if (hosts.some(host => places.get(host)! > place || early.has(host))) early.add(view)
    }
    return early
  })
  /** The views as they were arranged last. */
  #arranged: View[] = []
  readonly #reaches = new Reaches()
  readonly #nearby = new Nearby()
  readonly #texts = new FreeTexts()
  #edgesAt: Map<View, EdgeView[]> | null = null

  constructor() {
    super()
    this.visible = true
    this.defaultDiagram = false
    this.ownedViews = []
    this.selectedViews = []
  }

  /** The element that owns what lies on the diagram itself; undefined when nothing there can have an owner. */
  getOwnerOnGround(): Element | null | undefined {
    return this._parent
  }

  traverse(visitor: (element: any) => void): void {
    visitor(this)
    for (const view of this.ownedViews) view.traverse(visitor)
  }

  traverseDepthFirst(visitor: (element: any) => void): void {
    for (const view of this.ownedViews) view.traverseDepthFirst(visitor)
    visitor(this)
  }

  /** The first element that satisfies the predicate: the diagram, then each view before its sub-views. */
  find(predicate: (element: any) => boolean): any {
    return predicate(this) ? this : findFirst(this.ownedViews, view => view.find(predicate))
  }

  findDepthFirst(predicate: (element: any) => boolean): any {
    return (
      findFirst(this.ownedViews, view => view.findDepthFirst(predicate)) ?? (predicate(this) ? this : null)
    )
  }

  /** Selects those of a view and its sub-views that touch the rectangle and have a style of their own. */
  selectViewByRect(canvas: Canvas, view: View, rect: Rect): void {
    this.#select(freeViewsIn(canvas, view, rect))
  }

  selectView(view: View): void {
    if (isSelectable(view)) this.#select([view])
  }

  deselectView(view: View): void {
    if (!isSelectable(view)) return
    view.selected = false
    this.selectedViews = this.selectedViews.filter(each => each !== view)
  }

  /**
   * Brings the views up to date with the model, and puts everything in its place; or only some of its own views. Texts of
   * others may give way to these, which somebody may want to know before.
   */
  arrangeDiagram(canvas: Canvas, only?: ReadonlySet<View>, giveWay?: (owner: View) => void): void {
    this.#edgesAt = null
    if (!only) this.isInPlace = true
    const views = this.#byDrawing.of(this.ownedViews)
    if (!only || views !== this.#arranged) this.#reaches.forgetAll()
    this.#arranged = views
    const chosen = only ? views.filter(view => only.has(view)) : views
    const early = this.#early.of(views)
    const again = early.size > 0 ? chosen.filter(view => early.has(view)) : []
    // Labels follow a line one pass later.
    forEach(canvas, [...chosen, ...again, ...again], view => {
      this.#forgetReach(view)
      arrange(view, canvas)
    })
    this.#texts.place(views, chosen, owner => {
      this.#forgetReach(owner)
      giveWay?.(owner)
    })
  }

  #forgetReach(view: View): void {
    this.#reaches.forget(view)
    this.#nearby.forget(view)
  }

  /**
   * Does something, such as showing the diagram for the first time, before its texts look for their places: those of a large
   * one take long. Answers whether they still have to, which the next pass lets them.
   */
  beforePlacingTexts(action: () => void): boolean {
    return this.#texts.stayDuring(action, this.ownedViews)
  }

  /** Arranges and paints the views, then the marks of the selected ones. */
  drawDiagram(canvas: Canvas, drawSelection = true): void {
    this.arrangeDiagram(canvas)
    this.paintDiagram(canvas)
    this.#reaches.forgetAll()
    this.#texts.forget() // views may get back the places that they had
    if (drawSelection !== false) this.paintSelection(canvas)
  }

  /** Paints the views where the last pass has put them, without the marks of the selected ones; or those in an area. */
  paintDiagram(canvas: Canvas, within?: Rect): void {
    const area = visibleArea(canvas, within)
    const views = area ? this.#reaches.into(area, this.#arranged) : this.#arranged
    paintSharply(canvas, () => forEach(canvas, views, view => paint(view, canvas)))
  }

  /** Where the diagram may look different since the last call, after views have been arranged. */
  takeChangedArea(): Rect {
    return this.#reaches.takeChanged()
  }

  /** Paints the marks of the selected views, if there are any. */
  paintSelection(canvas: Canvas): boolean {
    const area = visibleArea(canvas)
    forEach(canvas, this.selectedViews, view => {
      if (!area || rectInRect(view.getReach(), area)) view.drawSelection(canvas)
    })
    return this.selectedViews.length > 0
  }

  /** The edges that end at a view, for views that are being arranged. */
  edgesAt(view: View): EdgeView[] {
    this.#edgesAt ??= this.#byEnds.of(this.#edges.of(this.ownedViews))
    return this.#edgesAt.get(view) ?? []
  }

  /** The diagram's own views by those that they end at or keep beside. */
  getAttached(): Map<View, View[]> {
    return this.#attached.of(this.ownedViews)
  }

  /** The diagram's own views that an extension of the user has brought. What their place follows from, only they know. */
  getStrangeViews(): View[] {
    return this.#strange.of(this.ownedViews)
  }

  addOwnedView(view: View): void {
    this.ownedViews.push(view)
    view._parent = this
  }

  removeOwnedView(view: View): void {
    const index = this.ownedViews.indexOf(view)
    if (index >= 0) this.ownedViews.splice(index, 1)
    view._parent = null
  }

  getOwnedViewById(id: string): View | null {
    return this.ownedViews.find(view => view._id === id) ?? null
  }

  /**
   * The view under a point; a shallow search finds top-level views only, of the type if one is given. Some of the
   * diagram's own views may be looked through.
   */
  getViewAt(
    canvas: Canvas,
    x: number,
    y: number,
    shallow = false,
    viewType?: ViewClass | null,
    except?: ReadonlySet<View>,
  ): View | null {
    const views = this.#findReachable(canvas, this.#byHit.of(this.ownedViews), new Rect(x, y, x, y))
    let overlay: View | null = null
    let found: View | null = null
    for (let i = views.length - 1; i >= 0; i--) {
      const view = views[i]
      if (!view.visible || view.selectable === View.SK_NO || except?.has(view)) continue
      const hit = shallow ? hitItself(view, canvas, x, y, viewType) : view.getViewAt(canvas, x, y)
      if (!hit || (overlay && !liesWithin(hit, overlay))) continue
      found = hit
      if (!view.isOverlay()) break
      overlay = view
    }
    return found
  }

  /** The handles of selected ones are the larger, the smaller the scale is. */
  #findReachable(canvas: Canvas | null, views: View[], area: Rect): View[] {
    const scale = canvas?.zoomFactor.getScale() ?? 1
    return this.#nearby.of(views, grown(area, DEFAULT_HIGHLIGHTER_SIZE / scale))
  }

  /** The diagram's own views without those that are far away from an area. */
  getViewsNear(area: Rect): View[] {
    return this.#nearby.of(this.ownedViews, area)
  }

  /** The innermost view under a point, of the first top-level view that has one. */
  getBottomViewAt(canvas: Canvas, x: number, y: number): View | null {
    return findFirst(this.ownedViews, view =>
      view.findDepthFirst(
        (each: View) => each.visible && each.selectable !== View.SK_NO && each.containsPoint(canvas, x, y),
      ),
    )
  }

  getViewOf(model: Element, viewType?: ViewClass | null): any {
    return findFirst(this.ownedViews, view =>
      view.find((each: View) => each.model === model && (!viewType || each instanceof viewType)),
    )
  }

  /** Without a selection an inverted rectangle, which covers nothing. */
  getSelectedBoundingBox(canvas?: Canvas | null): Rect {
    return this.selectedViews
      .map(view => view.getBoundingBox(canvas))
      .reduce(unionRect, new Rect(10000, 10000, -10000, -10000))
  }

  getBoundingBox(canvas?: Canvas | null): Rect {
    if (this.ownedViews.length === 0) return new Rect(0, 0, 0, 0)
    const box = this.ownedViews[0].getBoundingBox(canvas)
    for (const view of this.ownedViews) cover(box, view, canvas)
    return box
  }

  containsPoint(canvas: Canvas, x: number, y: number): boolean {
    return ptInRect(x, y, this.getBoundingBox(canvas))
  }

  selectArea(canvas: Canvas, x1: number, y1: number, x2: number, y2: number): void {
    const rect = new Rect(x1, y1, x2, y2)
    normalizeRect(rect)
    this.#select(
      this.#findReachable(canvas, this.ownedViews, rect).flatMap(view => {
        const free = freeViewsIn(canvas, view, rect)
        return isSelectable(view) && view.overlapRect(canvas, rect) ? [view, ...free] : free
      }),
    )
  }

  selectAll(): void {
    const views = this.ownedViews.filter(isSelectable)
    for (const owned of this.ownedViews) {
      owned.traverse((view: View) => isSelectable(view) && !view.parentStyle && views.push(view))
    }
    this.#select(views)
  }

  deselectAll(): void {
    for (const view of this.selectedViews) view.selected = false
    this.selectedViews = []
  }

  canContainKind(kind: string): boolean {
    return app.metamodels.isKindOf(kind, 'Tag')
  }

  canPaste(_kind: string, _copyContext: { field: string }): boolean {
    return false
  }

  /** The selected views without those that go along with another one, as a label does with its line. */
  getIndependentViews(): View[] {
    return this.selectedViews.filter(view => !isOwnerSelected(view))
  }

  canCopyViews(): boolean {
    return this.getIndependentViews().every(view => view.canCopy())
  }

  canDeleteViews(): boolean {
    return this.getIndependentViews().every(view => view.canDelete())
  }

  canHideViews(): boolean {
    return this.getIndependentViews().every(view => view.canHide())
  }

  /** Whether the metamodel allows views of all these classes here. */
  canPasteViews(views: View[]): boolean {
    const classes = app.metamodels
      .getAvailableViewTypes(this.getClassName())
      .flatMap(name => type[name] ?? [])
    return views.every(view => classes.some(each => view instanceof each))
  }

  /** Whether a model dragged here from the explorer may be shown. */
  canAcceptModel(_model: Element): boolean {
    return false
  }

  /** What divides the ground, for automatic layout. */
  getBands(): Bands | null {
    return null
  }

  /** Arranges nodes and edges in ranks, the heads of the edges first. */
  layout(direction?: string | null, separations?: Separations | null, edgeLineStyle?: number | null): void {
    const { ownedViews, layoutDirection } = this
    layout(ownedViews, direction || layoutDirection, separations, edgeLineStyle, this.getBands())
  }

  #select(views: View[]): void {
    for (const view of views) view.selected = true
    this.selectedViews = [...new Set([...this.selectedViews, ...views])]
  }
}

function hitItself(view: View, canvas: Canvas, x: number, y: number, type?: ViewClass | null): View | null {
  const isMeant = view.selectable === View.SK_YES && (!type || view instanceof type)
  if (!isMeant || !view.containsPoint(canvas, x, y)) return null
  return view.selected && !view.coversPoint(canvas, x, y) ? null : view // a line doesn't end at a handle
}

function liesWithin(inner: View, outer: View): boolean {
  const [box, around] = [inner.getBoundingBox(), outer.getBoundingBox()]
  return isInside(box, around) && !isInside(around, box)
}

/** What a hidden view owns is hidden with it, and may lie anywhere. */
function cover(box: Rect, view: View, canvas?: Canvas | null): void {
  if (!view.visible) return
  box.union(view.getBoundingBox(canvas))
  for (const each of view.subViews) cover(box, each, canvas)
}

/** The views by those that they name in some fields. */
function groupBy<Kind extends View>(views: Kind[], fields: string[]): Map<View, Kind[]> {
  const groups = new Map<View, Kind[]>()
  for (const view of views) {
    for (const field of fields) {
      const other: View | null | undefined = (view as any)[field]
      if (!other) continue
      const group = groups.get(other)
      if (!group) groups.set(other, [view])
      else if (group.at(-1) !== view) group.push(view) // both its ends may be there
    }
  }
  return groups
}

function isSelectable(view: View): boolean {
  return view.visible && view.enabled && view.selectable === View.SK_YES
}

function isOwnerSelected({ _parent }: View): boolean {
  return _parent instanceof View && (_parent.selected || isOwnerSelected(_parent))
}

function freeViewsIn(canvas: Canvas, view: View, rect: Rect): View[] {
  const found: View[] = []
  view.traverse((each: View) => {
    if (isSelectable(each) && !each.parentStyle && each.overlapRect(canvas, rect)) found.push(each)
  })
  return found
}

function arrange(view: View, canvas: Canvas): void {
  view.setup(canvas)
  view.update(canvas)
  view.size(canvas)
  view.arrange(canvas)
}

function paint(view: View, canvas: Canvas): void {
  if (view.showShadow) view.drawShadow(canvas)
  view.draw(canvas)
}

/** A view that fails is left out; the others are drawn as if it weren't there. */
function forEach(canvas: Canvas, views: View[], step: (view: View) => void): void {
  for (const view of views) {
    const { stateStack, lineWidth, alpha } = canvas
    const depth = stateStack.length
    try {
      step(view)
    } catch (error) {
      console.error(`${view.getClassName()} ${view._id} can't be drawn:`, error)
      stateStack.length = depth
      Object.assign(canvas, { lineWidth, alpha })
    }
  }
}
