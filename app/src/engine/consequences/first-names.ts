import { type Operation, Operator } from '../../core/project/operation-builder.js'
import type { Repository } from '../../core/project/repository.js'
import type { NodeView } from '../../core/views/node-view.js'

type Size = Pick<NodeView, 'width' | 'height'>

interface DrawnBox {
  view: string
  /** What its element is called until the user names it. */
  placeholder: unknown
  drawn: Size
  /** What it has grown to for the placeholder. */
  grown: Size
}

/** By their elements. */
const boxes = new Map<string, DrawnBox>()

/** Remembers a new box with the size that was drawn: with its first name it takes back what only the placeholder needed. */
export function rememberDrawn({ _id, model, width, height }: NodeView, drawn: Size): void {
  if (!model || (drawn.width >= width && drawn.height >= height)) return
  boxes.set(model._id, { view: _id, placeholder: (model as any).name, drawn, grown: { width, height } })
}

/** Those that an edit gives their first name. */
function namedBy({ ops }: Operation): DrawnBox[] {
  return ops.flatMap(({ op, arg }) => {
    const box = op === Operator.FIELD_ASSIGN && arg.f === 'name' ? boxes.get(arg._id) : undefined
    return box && arg.o === box.placeholder ? box : []
  })
}

/** Makes it part of an edit that gives a drawn box its first name. One that was resized meanwhile keeps its size. */
export function takeBackRoom(repository: Repository, operation: Operation): void {
  for (const { view: identifier, drawn, grown } of namedBy(operation)) {
    const view: NodeView | undefined = repository.get(identifier)
    if (!view || view.width !== grown.width || view.height !== grown.height) continue
    for (const f of ['width', 'height'] as const)
      if (drawn[f] < view[f])
        operation.ops.push({
          op: Operator.FIELD_ASSIGN,
          arg: { _id: view._id, f, n: drawn[f], o: view[f] },
        })
  }
}
