import { LabelView, NodeView, View } from 'tessaly/core/core.js'
import { Canvas } from 'tessaly/core/graphics.js'

/** One line of a compartment. A click selects the element that it shows. */
export class ItemView extends LabelView {
  selectable = View.SK_YES
  sizable = NodeView.SZ_NONE
  movable = NodeView.MM_NONE

  constructor() {
    super()
    this.horizontalAlignment = Canvas.AL_LEFT
  }
}

/** An item that the user can hide without deleting its element. */
export class HideableItemView extends ItemView {
  canHide(): boolean {
    return true
  }
}
