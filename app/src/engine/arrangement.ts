import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import type { Canvas } from '../core/graphics/canvas.js'
import type { NodeView } from '../core/views/node-view.js'
import { outermost, type View } from '../core/views/view.js'
import { affectedBy } from './affected-views.js'

const MOST_PASSES = 6

/**
 * Puts everything on the diagram in its place. After a change of a few views only what that may have moved is arranged;
 * one of anything else may show anywhere.
 */
export function putInPlace(diagram: Diagram, canvas: Canvas, changed?: Element[]): void {
  const isPart = changed?.every(isView) && changed.length < diagram.ownedViews.length / 2
  const only = isPart ? new Set([...affectedBy(diagram, changed)].map(outermost)) : undefined
  const needsRoom = () => (only ? [...only] : diagram.ownedViews).some(isTooSmall)
  const held = only ? [...only].filter(({ containerView }) => containerView) : []
  // A node that has come to need more room takes it one pass later, and its lines follow in the next. What holds others
  // may have asked for their least sizes before they knew them.
  let wasGrowing = needsRoom()
  let least = leastSizes(held)
  for (let pass = 0; pass < MOST_PASSES; pass++) {
    diagram.arrangeDiagram(canvas, only)
    const now = leastSizes(held)
    const isGrowing = needsRoom() || now !== least
    if (!isGrowing && !wasGrowing) return
    wasGrowing = isGrowing
    least = now
  }
}

const leastSizes = (nodes: View[]): string =>
  nodes.map(({ minWidth, minHeight }: any) => `${minWidth} ${minHeight}`).join()

const isView = (element: Element): element is View => element instanceof type.View

function isTooSmall(view: View): boolean {
  const { minWidth, minHeight, width, height } = view as NodeView // edges have none of these
  return minWidth > width || minHeight > height
}
