import type { Difference } from '../core/element.js'
import { type Operation, Operator } from '../core/project/operation-builder.js'
import type { Repository } from '../core/project/repository.js'
import type { NodeView } from '../core/views/node-view.js'

type Size = Pick<NodeView, 'width' | 'height'>

/** A box that the user has drawn, as large as that, and has yet to name. */
interface DrawnBox {
  view: string
  drawn: Size
  /** What it has grown to, for the name that stands in it at first. */
  grown: Size
  placeholder: unknown
}

/** By their elements. */
const boxes = new Map<string, DrawnBox>()

/** Remembers a new box with the size that was drawn: with its first name it takes back what only the placeholder needed. */
export function rememberDrawn({ _id, model, width, height }: NodeView, drawn: Size): void {
  if (!model || (drawn.width >= width && drawn.height >= height)) return
  boxes.set(model._id, { view: _id, drawn, grown: { width, height }, placeholder: (model as any).name })
}

/** Makes it part of an edit that gives a drawn box its first name. One that was resized meanwhile keeps its size. */
export function takeBackRoom(repository: Repository, { ops }: Operation): void {
  for (const { op, arg } of [...ops]) {
    const box = op === Operator.FIELD_ASSIGN && arg.f === 'name' ? boxes.get(arg._id) : undefined
    const view: NodeView | undefined = box && repository.get(box.view)
    if (!box || !view || arg.o !== box.placeholder) continue
    const { drawn, grown } = box
    if (view.width !== grown.width || view.height !== grown.height) continue
    for (const f of ['width', 'height'] as const)
      if (drawn[f] < view[f])
        ops.push({ op: Operator.FIELD_ASSIGN, arg: { _id: view._id, f, n: drawn[f], o: view[f] } })
  }
}

/** New boxes that stand at the left of others, by their elements, and what these were called at first. */
const leftward = new Map<string, { view: string; placeholder: unknown }>()

/** Lets a new box grow to the left with its first name, and not over what stands at its right. */
export function growLeftward({ _id, model }: NodeView): void {
  if (model) leftward.set(model._id, { view: _id, placeholder: (model as any).name })
}

/** Puts back the right sides that an edit with such a first name has moved. Answers whether there were any. */
export function putBackRightSides({ ops }: Operation, differences: Difference[]): boolean {
  const held = ops.flatMap(({ op, arg }) => {
    const box = op === Operator.FIELD_ASSIGN && arg.f === 'name' ? leftward.get(arg._id) : undefined
    return box && arg.o === box.placeholder ? [box.view] : []
  })
  const widened = differences.filter(({ elem, f }) => f === 'width' && held.includes(elem._id))
  for (const { elem, n, o } of widened) {
    const view = elem as NodeView
    view.left = Math.max(0, view.left + Number(o) - Number(n))
  }
  return widened.length > 0
}
