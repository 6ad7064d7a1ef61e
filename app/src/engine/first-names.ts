// What a new box does with its first name.
import type { Difference } from '../core/element.js'
import { type Operation, Operator } from '../core/project/operation-builder.js'
import type { Repository } from '../core/project/repository.js'
import type { NodeView } from '../core/views/node-view.js'

type Size = Pick<NodeView, 'width' | 'height'>

interface NewBox {
  view: string
  /** What its element is called until the user names it. */
  placeholder: unknown
  /** What the user has drawn, and what it has grown to for the placeholder. A box without these grows to the left. */
  sizes?: { drawn: Size; grown: Size }
}

/** By their elements. */
const boxes = new Map<string, NewBox>()

function remember({ _id, model }: NodeView, sizes?: NewBox['sizes']): void {
  if (model) boxes.set(model._id, { view: _id, placeholder: (model as any).name, sizes })
}

/** Remembers a new box with the size that was drawn: with its first name it takes back what only the placeholder needed. */
export function rememberDrawn(view: NodeView, drawn: Size): void {
  const { width, height } = view
  if (drawn.width < width || drawn.height < height) remember(view, { drawn, grown: { width, height } })
}

/** Lets a new box grow to the left with its first name, and not over what stands at its right. */
export function growLeftward(view: NodeView): void {
  remember(view)
}

/** Those that an edit gives their first name. */
function namedBy({ ops }: Operation): NewBox[] {
  return ops.flatMap(({ op, arg }) => {
    const box = op === Operator.FIELD_ASSIGN && arg.f === 'name' ? boxes.get(arg._id) : undefined
    return box && arg.o === box.placeholder ? box : []
  })
}

/** Makes it part of an edit that gives a drawn box its first name. One that was resized meanwhile keeps its size. */
export function takeBackRoom(repository: Repository, operation: Operation): void {
  for (const { view: identifier, sizes } of namedBy(operation)) {
    const view: NodeView | undefined = repository.get(identifier)
    if (!view || !sizes) continue
    const { drawn, grown } = sizes
    if (view.width !== grown.width || view.height !== grown.height) continue
    for (const f of ['width', 'height'] as const)
      if (drawn[f] < view[f])
        operation.ops.push({
          op: Operator.FIELD_ASSIGN,
          arg: { _id: view._id, f, n: drawn[f], o: view[f] },
        })
  }
}

/** Puts back the right sides that an edit with such a first name has moved. Answers whether there were any. */
export function putBackRightSides(operation: Operation, differences: Difference[]): boolean {
  const leftward = namedBy(operation).flatMap(({ view, sizes }) => (sizes ? [] : view))
  if (leftward.length === 0) return false
  const widened = differences.filter(({ elem, f }) => f === 'width' && leftward.includes(elem._id))
  for (const { elem, n, o } of widened) {
    const view = elem as NodeView
    view.left = Math.max(0, view.left + Number(o) - Number(n))
  }
  return widened.length > 0
}
