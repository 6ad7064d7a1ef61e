import { Canvas, LabelView, NodeView, View } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { setText } from 'tessaly/notation/notation.js'
import { UMLListCompartmentView } from '../../uml/elements.js'

export interface SysMLPropertyValueCompartmentItemView extends Fields.SysMLPropertyValueCompartmentItemView {}

/** A line such as `id = "R1"`, which the user can hide or let wrap. */
export class SysMLPropertyValueCompartmentItemView extends LabelView {
  selectable = View.SK_YES
  sizable = NodeView.SZ_NONE
  movable = NodeView.MM_NONE

  constructor() {
    super()
    setInitialValues(this)
    this.horizontalAlignment = Canvas.AL_LEFT
  }

  update(canvas: Canvas): void {
    if (this.model) setText(this, `${this.property} = ${this.value || '<none>'}`)
    super.update(canvas)
  }

  /** Its own setting, or that of the whole node. */
  wraps(): boolean {
    const node = this._parent?._parent as { wordWrap?: boolean } | null | undefined
    return this.wordWrap || node?.wordWrap === true
  }

  canHide(): boolean {
    return true
  }
}

/** What the element tells of itself, a line for each key. */
export class SysMLPropertyValueCompartmentView extends UMLListCompartmentView {
  /** The lines show no elements of their own. */
  getItems(): null {
    return null
  }

  update(canvas: Canvas): void {
    const { repository } = app
    const values: Map<string, string> | undefined = (this.model as any)?.getPropertyValues()
    const isInProject = repository.get(this._id) === this // else the next pass tries again
    if (values && isInProject) this.#show(values, canvas)
    super.update(canvas)
  }

  #show(values: Map<string, string>, canvas: Canvas): void {
    const { repository } = app
    const lines = () => this.subViews as SysMLPropertyValueCompartmentItemView[]
    for (const line of [...lines()])
      if (!values.has(line.property)) repository.bypassRemove(this, 'subViews', line)
    for (const [property, value] of values) {
      const line = lines().find(each => each.property === property) ?? this.#add(property, canvas)
      line.value = value
    }
    const order = [...values.keys()]
    lines().sort((a, b) => order.indexOf(a.property) - order.indexOf(b.property))
  }

  #add(property: string, canvas: Canvas): SysMLPropertyValueCompartmentItemView {
    const line = new SysMLPropertyValueCompartmentItemView()
    Object.assign(line, { model: this.model, property, _parent: this })
    app.repository.bypassInsert(this, 'subViews', line)
    const added = app.repository.get(line._id)
    added.setup(canvas) // the pass has set up the other ones
    return added
  }
}
