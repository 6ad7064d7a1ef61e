import type { CreationOptions } from 'tessaly/notation/creation-options.js'
import { addLink, addNode, isIncoming, isOutgoing, neighboursOf } from 'tessaly/notation/neighbours.js'
import { placeBeside, placeNear } from 'tessaly/notation/places.js'
import type { Size } from 'tessaly/notation/sites.js'

/** A sign beside the view where the way parts or meets, with two further steps. */
export interface Branch {
  sign: string
  size: Size
  signOptions?: CreationOptions
  step: string
  edge: string
  /** The ways meet above the view; else they part below it. */
  meets?: boolean
  /** How far the steps lie from the sign: the left one from its left side, the right one from its right, and the height. */
  offsets: [left: number, right: number, down: number]
}

/** Both actions and states are that large while they are new. */
const STEP: Size = { width: 60, height: 40 }

/** Takes six steps of undo. Nothing hides another node, or comes to where nobody can scroll. */
export const addBranch =
  ({ sign, size, signOptions, step, edge, meets = false, offsets: [left, right, down] }: Branch) =>
  ({ view }: any): void => {
    const present = neighboursOf(view, edge, meets ? isIncoming : isOutgoing)
    const join = (from: any, to: any) => (meets ? addLink(edge, to, from) : addLink(edge, from, to))
    const center = addNode(sign, {
      ...placeBeside(view, meets ? 'above' : 'below', present, { node: sign, size, margin: 40 }),
      ...signOptions,
    })
    join(view, center)
    const y = meets ? center.top + down : center.getBottom() + down
    for (const x of [center.left + left, center.getRight() + right])
      join(center, addNode(step, { ...placeNear(center, step, [x, y], STEP) }))
  }
