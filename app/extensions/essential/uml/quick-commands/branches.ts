import { NodeView, Rect, type View } from 'tessaly/core/core.js'
import type { CreationOptions } from 'tessaly/notation/creation-options.js'
import { addLink, addNode, isIncoming, isOutgoing, neighboursOf } from 'tessaly/notation/neighbours.js'
import { currentDiagram } from 'tessaly/notation/picks.js'
import { NEW_SIZE, placeBeside } from 'tessaly/notation/places.js'
import { findFreePlace } from '../free-space.js'

/** A sign beside the view where the way parts or meets, with two further steps. */
export interface Branch {
  sign: string
  signOptions?: CreationOptions
  step: string
  edge: string
  /** The ways meet above the view; else they part below it. */
  meets?: boolean
  /** How far the steps lie from the sign: the left one from its left side, the right one from its right, and the height. */
  offsets: [left: number, right: number, down: number]
}

/** Takes six steps of undo. Nothing hides another node, or comes to where nobody can scroll. */
export const addBranch =
  ({ sign, signOptions, step, edge, meets = false, offsets: [left, right, down] }: Branch) =>
  ({ view }: any): void => {
    const present = neighboursOf(view, edge, meets ? isIncoming : isOutgoing)
    const join = (from: any, to: any) => (meets ? addLink(edge, to, from) : addLink(edge, from, to))
    const center = addNode(sign, {
      ...placeBeside(view, meets ? 'above' : 'below', present, { node: sign, margin: 40 }),
      ...signOptions,
    })
    join(view, center)
    const y = meets ? center.top + down : center.getBottom() + down
    for (const x of [center.left + left, center.getRight() + right]) join(center, addStep(step, x, y, center))
  }

function addStep(id: string, x: number, y: number, sign: NodeView): any {
  const [left, top] = [Math.max(0, x), Math.max(0, y)]
  const wanted = new Rect(left, top, left + NEW_SIZE.width, top + NEW_SIZE.height)
  const { x1, y1 } = findFreePlace(currentDiagram()!, wanted, {
    beside: sign.getBoundingBox(),
    counts: (view: View) => view instanceof NodeView,
  })
  return addNode(id, { x1, y1, x2: x1, y2: y1 })
}
