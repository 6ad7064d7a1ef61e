import { Canvas, LabelView, NodeView, View } from 'tessaly/core/core.js'
import type { DisplayOptions } from '../model/texts.js'

/**
 * One line of a compartment: the text of an element, which a click selects. A class of items says in `flags` what its
 * texts show; a node of the class `flagged`, or one derived from it, answers the same flags for its own items.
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
      this.text = model.getString(displayOptions(this))
      this.underline = model.isStatic === true
    }
    super.update(canvas)
  }
}

/** An item that the user can hide without deleting its element. */
export class HideableItemView extends ItemView {
  canHide(): boolean {
    return true
  }
}

function displayOptions(item: ItemView): DisplayOptions {
  const { flags, flagged } = item.constructor as typeof ItemView
  const node = item._parent?._parent as any
  if (!(node instanceof type[flagged])) return flags
  const options: any = {}
  for (const flag in flags) options[flag] = node[flag]
  return options
}
