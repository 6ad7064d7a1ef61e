// Lines that show no relationship, but where an element belongs. Led to another end, they take the element along.
import { EdgeView, type Element, type View } from 'tessaly/core/core.js'
import type { OperationBuilder } from 'tessaly/core/project/operation-builder.js'
import { showsAny } from 'tessaly/notation/parts.js'

/** Leads from an element to its owner. */
export class OwnerLineView extends EdgeView {
  canConnectTo(view: View, isTail: boolean): boolean {
    const [inner, owner] = this.#endsWith(view, isTail)
    const field = inner?.getParentField()
    if (!field) return false
    return inner!._parent === owner || (Array.isArray(owner?.[field]) && !owner.isWithin(inner!))
  }

  recordReconnection(builder: OperationBuilder, end: View, isTail: boolean): void {
    const [inner, owner] = this.#endsWith(end, isTail)
    if (inner!._parent !== owner)
      builder.fieldRelocate(inner!, inner!.getParentField()!, inner!._parent!, owner)
  }

  #endsWith({ model }: View, isTail: boolean): [inner: Element | null | undefined, owner: any] {
    return isTail ? [model, this.head?.model] : [this.tail?.model, model]
  }
}

/** Joins a node to the middle of the line that it stands for. */
export class StandInView extends EdgeView {
  /** The model's fields for the node and for the line, each with what it takes. */
  static sides: [field: string, ...kinds: string[]][]

  lineMode = EdgeView.LM_DOT

  canConnectTo(view: View, isTail: boolean): boolean {
    return showsAny(view, ...this.#sideAt(isTail).slice(1))
  }

  /** The node owns what makes it stand for the line, and maybe that line. */
  recordReconnection(builder: OperationBuilder, end: View, isTail: boolean): void {
    const { model } = this as any
    const [field] = this.#sideAt(isTail)
    const [[node], [line]] = (this.constructor as typeof StandInView).sides
    builder.fieldAssign(model, field, end.model)
    if (field !== node) return
    for (const each of [model, model[line]]) {
      if (each._parent === model[node]) builder.fieldRelocate(each, 'ownedElements', model[node], end.model!)
    }
  }

  #sideAt(isTail: boolean): [field: string, ...kinds: string[]] {
    const end = isTail ? this.tail : this.head
    const { sides } = this.constructor as typeof StandInView
    return sides.find(([field]) => (this.model as any)[field] === end?.model) ?? sides[0]
  }
}
