/*
 * Finds the quick edit for a view that was clicked, and the rectangle that it covers. The view's
 * class name, for some lines with the nearer end added, is compared with the targets in list
 * order, and the first entry whose tests also pass wins. A label may lead to the view that has it,
 * which is then the one to be edited.
 */
import { isA } from '../../core/globals.js'
import type { Canvas } from '../../core/graphics/canvas.js'
import type { Point } from '../../core/graphics/point.js'
import { Rect } from '../../core/graphics/rect.js'
import { valueAt } from '../../core/property-path.js'
import type { EdgeView } from '../../core/views/edge-view.js'
import type { View } from '../../core/views/view.js'
import type { Quickedit } from './definitions.js'

type EdgeEnd = 'end1' | 'end2'

/** The end of the line that was meant, when the point is nearer to it than to the middle. */
export function getEdgeViewEnd(edge: EdgeView, x?: number, y?: number): EdgeEnd | undefined {
  if (x === undefined || y === undefined) return undefined
  const points = edge.points.points
  // Two points give 0, three give 1 and four give 2, so that m + 1 is still a point of the line.
  const m = points.length > 2 ? Math.floor(points.length / 2) : 0
  const middle = new Rect(points[m].x, points[m].y, points[m + 1].x, points[m + 1].y).getCenter()
  const distanceTo = (p: Point) => Math.floor(Math.hypot(p.x - x, p.y - y))
  const [first, last] = [distanceTo(points[0]), distanceTo(points.at(-1)!)]
  // A tie goes to the middle: on a straight line from 0 to 100, x = 25 is 25 from both and gives
  // no end, while x = 20 gives end1.
  if (distanceTo(middle) <= Math.min(first, last)) return undefined
  return first <= last ? 'end1' : 'end2'
}

/** The first quick edit that is meant for the view, and the view that it edits: for a label the one that has it. */
export function findQuickedit(
  quickedits: Quickedit[],
  clicked: View,
  x?: number,
  y?: number,
): { quickedit: Quickedit; view: View } | null {
  let view = clicked
  let name = clicked.getClassName()
  if (clicked instanceof type.EdgeView && clicked.model instanceof type.UndirectedRelationship) {
    const end = getEdgeViewEnd(clicked, x, y)
    // From here on a target with the bare class name no longer matches.
    if (end) name += `:${end}`
  }
  for (const quickedit of quickedits) {
    if (view instanceof type.ParasiticView && isLabelAmong(quickedit, view)) {
      // The owner replaces the label for the rest of the loop, even when the tests of this quick
      // edit fail.
      view = view._parent as View
      name = view.getClassName()
    } else if (!quickedit.targets.includes(name)) {
      continue
    }
    if (passesTests(quickedit, view)) return { quickedit, view }
  }
  return null
}

function isLabelAmong({ targets }: Quickedit, label: View): boolean {
  const owner = label._parent as any
  return targets.some(target => {
    const [className, member] = target.split('.').map(part => part.trim())
    return member !== undefined && owner?.getClassName() === className && owner[member] === label
  })
}

/**
 * Tests that are not given pass; of those given, each has to hold.
 */
function passesTests(quickedit: Quickedit, view: View): boolean {
  const { 'target-diagrams': diagrams = [], 'target-tests': tests = {} } = quickedit
  const diagram = view.getDiagram()
  return (
    diagrams.every(name => isA(diagram, name)) &&
    Object.entries(tests).every(([left, right]) => valueAt(view, left) === valueAt(view, right))
  )
}

/** What a quick edit covers, in diagram coordinates. */
export function areaOf({ area }: Quickedit, view: View, canvas: Canvas): Rect {
  if (!area) return view.getBoundingBox(canvas)
  // A margin is added as it is: x1 at 100 with -5 gives 95, which widens the area.
  const [x1, y1, x2, y2] = (['x1', 'y1', 'x2', 'y2'] as const).map(
    side => valueAt(view, area[side]) + (area[`${side}-margin`] ?? 0),
  )
  return new Rect(x1, y1, x2, y2)
}
