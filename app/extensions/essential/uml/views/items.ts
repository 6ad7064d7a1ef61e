import { Canvas, LabelView, NodeView, View } from 'tessaly/core/core.js'
import { setText } from 'tessaly/notation/parts.js'
import type { DisplayOptions } from '../model/texts.js'

/**
 * One line of a compartment: the text of an element, which a click selects. The node that owns the compartment says
 * what the text shows, when it is of the class `flagged` or one derived from it; else the item's class says it.
 */
export class ItemView extends LabelView {
  static flags: DisplayOptions = {}
  static flagged = 'UMLClassifierView'

  selectable = View.SK_YES
  sizable = NodeView.SZ_NONE
  movable = NodeView.MM_NONE

  constructor() {
    super()
    this.horizontalAlignment = Canvas.AL_LEFT
  }

  update(canvas: Canvas): void {
    const model = this.model as any
    if (model) {
      setText(this, model.getString(this.getDisplayOptions()))
      this.underline = model.isStatic === true
    }
    super.update(canvas)
  }

  getDisplayOptions(): DisplayOptions {
    const { flags, flagged } = this.constructor as typeof ItemView
    const node = this._parent?._parent
    return node instanceof type[flagged] ? (node as DisplayOptions) : flags
  }
}

/** An item that the user can hide without deleting its element. */
export class HideableItemView extends ItemView {
  canHide(): boolean {
    return true
  }
}
