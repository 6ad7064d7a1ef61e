// What the views of a diagram lie in without being contained there.
import type { Diagram } from '../core/diagram.js'
import { gapBetween, isInside, ptInRect2, rectInRect } from '../core/graphics/coord.js'
import type { Rect } from '../core/graphics/rect.js'
import { NodeView } from '../core/views/node-view.js'
import { withContents } from './affected-views.js'

export const framesOf = ({ ownedViews }: Diagram): NodeView[] =>
  ownedViews.filter((view): view is NodeView => view.isAroundDiagram())

/**
 * What is drawn around a view, but for frames, the innermost first: what a new one of a kind beside the view lies in, too,
 * and what has no room for such, as the subject of use cases has none for actors. In lanes and systems, which contain
 * nothing, lies whatever has its middle there.
 */
export function findAround(
  diagram: Diagram,
  view: NodeView,
  kind: string,
  boxOf = (each: NodeView): Rect => each.getBoundingBox(),
): { holders: NodeView[]; others: NodeView[] } {
  const box = boxOf(view)
  const lanes = diagram.getBands()?.views ?? []
  const isLoose = (each: NodeView) => lanes.includes(each) || each.surroundsViewKind(view.getClassName())
  const around = diagram.ownedViews
    .filter((each): each is NodeView => each instanceof NodeView && each !== view && !each.isAroundDiagram())
    .map(each => ({ each, area: boxOf(each) }))
    .filter(({ each, area }) =>
      isLoose(each) ? ptInRect2(box.getCenter(), area) : isInside(box, area) && !isInside(area, box),
    )
    .sort((a, b) => (isInside(a.area, b.area) ? -1 : 1))
    .map(({ each }) => each)
  const isAlike = view.getClassName() === kind
  const canHold = (each: NodeView) =>
    isAlike || each.surroundsViewKind(kind) || each.find(part => part.canContainViewKind(kind)) !== null
  const first = around.findIndex(canHold)
  return first < 0
    ? { holders: [], others: around }
    : { holders: around.slice(first), others: around.slice(0, first) }
}

/**
 * Where a new one of a kind belongs, but not the view beside which it is added: among the use cases of an actor, else in the
 * nearest system.
 */
export function findBeyond(diagram: Diagram, view: NodeView, kind: string): NodeView | undefined {
  const systems = diagram.ownedViews.filter(
    (each): each is NodeView =>
      each instanceof NodeView &&
      each.surroundsViewKind(kind) &&
      !each.surroundsViewKind(view.getClassName()),
  )
  const joined = diagram.edgesAt(view).flatMap(({ tail, head }) => [tail, head])
  const alike = joined.filter((each): each is NodeView => each?.getClassName() === kind)
  const holdsAny = (system: NodeView) =>
    alike.some(each => ptInRect2(each.getCenter(), system.getBoundingBox()))
  const own = view.getBoundingBox()
  const awayFrom = (system: NodeView) => gapBetween(own, system.getBoundingBox())
  return systems.find(holdsAny) ?? systems.toSorted((a, b) => awayFrom(a) - awayFrom(b))[0]
}

/** Whether a holder would grow over nothing but what gives way, or sticks out of it already. */
export function canGrow(
  { ownedViews }: Diagram,
  holder: NodeView,
  grown: Rect,
  givesWay: (view: NodeView) => boolean = () => false,
): boolean {
  const box = holder.getBoundingBox()
  const own = withContents([holder])
  return !ownedViews.some(view => {
    if (!(view instanceof NodeView) || own.has(view) || givesWay(view)) return false
    const other = view.getBoundingBox()
    return rectInRect(other, grown) && !rectInRect(other, box)
  })
}
