import type { Diagram } from 'tessaly/core/diagram.js'
import { grown, isInside, rectInRect, wayInRect } from 'tessaly/core/graphics/coord.js'
import type { Point } from 'tessaly/core/graphics/point.js'
import { Rect } from 'tessaly/core/graphics/rect.js'
import { EdgeView } from 'tessaly/core/views/edge-view.js'
import type { NodeView } from 'tessaly/core/views/node-view.js'
import type { View } from 'tessaly/core/views/view.js'
import { textsIn } from 'tessaly/core/views/written-texts.js'

/** What a new node keeps free around itself. */
const GAP = 8

/** How far from its place another one is looked for, and in which steps. */
const FARTHEST = 400
const STEP = 20

/** Whether an area touches neither a box nor a line. */
export function isClear(area: Rect, boxes: Rect[], lines: Point[][]): boolean {
  return !boxes.some(each => rectInRect(each, area)) && !lines.some(line => wayInRect(line, area))
}

interface Circumstances {
  /** What the new node belongs to: it may leave what lies around that, but not lie across its border. */
  beside?: Rect
  /** Lines that aren't on the diagram yet. */
  lines?: Point[][]
  /** Which views may not be hidden; all without it. */
  counts?: (view: View) => boolean
}

/**
 * The place nearest to the one wanted where a new node hides nothing on the diagram, or at least no box; that one if there is
 * none. What lies within something large stays there as long as that has room.
 */
export function findFreePlace(diagram: Diagram, wanted: Rect, circumstances: Circumstances = {}): Rect {
  const find = (partsOf: (node: NodeView) => Rect[]) => findBeside(diagram, wanted, circumstances, partsOf)
  return find(node => [node.getBoundingBox()]) ?? find(node => node.getSolidParts()) ?? wanted
}

function findBeside(
  { ownedViews }: Diagram,
  wanted: Rect,
  { beside = wanted, lines = [], counts = () => true }: Circumstances,
  partsOf: (node: NodeView) => Rect[],
): Rect | undefined {
  const boxes: Rect[] = []
  const around: Rect[] = []
  const borders: Rect[] = []
  const courses = [...lines]
  for (const view of ownedViews) {
    if (!view.visible || !counts(view)) continue
    if (view instanceof EdgeView) {
      courses.push(view.getCourse())
      for (const text of view.subViews) if (text.visible) boxes.push(text.getBoundingBox())
      continue
    }
    for (const part of partsOf(view as NodeView)) {
      const holds = isInside(beside, part)
      ;(!holds ? boxes : isInside(wanted, part) ? around : borders).push(part)
      boxes.push(...(holds ? textsIn(view) : [view.getCaption() ?? []].flat()))
    }
  }
  const find = (inner: Rect[], outer: Rect[]) => {
    for (const [dx, dy] of shifts) {
      const { x1, y1, x2, y2 } = wanted
      const place = new Rect(x1 + dx, y1 + dy, x2 + dx, y2 + dy)
      if (place.x1 < 0 || place.y1 < 0 || !inner.every(each => isInside(place, each))) continue
      const area = grown(place, GAP)
      const outside = outer.filter(each => !isInside(area, each))
      if (isClear(area, [...boxes, ...outside], courses)) return place
    }
  }
  return find(around, borders) ?? find([], [...borders, ...around])
}

/** Steps in all directions, the shortest first. */
const shifts = steps()
  .flatMap(dx => steps().map(dy => [dx, dy] as const))
  .toSorted(([ax, ay], [bx, by]) => Math.hypot(ax, ay) - Math.hypot(bx, by))

function steps(): number[] {
  return Array.from({ length: (2 * FARTHEST) / STEP + 1 }, (_, i) => i * STEP - FARTHEST)
}
