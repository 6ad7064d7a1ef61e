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
