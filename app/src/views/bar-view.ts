import type { PreferenceManager } from '../core/preference-manager.js'
import { find } from '../ui/dom.js'
import { HideableView } from './hideable-view.js'

/** A bar of fixed size along an edge of the window. What lies beside it moves up to the edge when it is hidden. */
export class BarView extends HideableView {
  preferenceManager: PreferenceManager

  constructor(
    id: string,
    commandName: string,
    readonly edge: 'right' | 'bottom',
    /** Selects what lies beside the bar. */
    readonly neighbour: string,
  ) {
    super(id, commandName)
  }

  /** The bar is as the user left it. */
  htmlReady(): void {
    super.htmlReady()
    if (this.preferenceManager.getViewState(this.id).visible === false) this.hide()
    else this.show()
  }

  show(): void {
    this.#setVisible(true)
  }

  hide(): void {
    this.#setVisible(false)
  }

  #setVisible(visible: boolean): void {
    const { element, edge } = this
    element.hidden = false
    const size = edge === 'right' ? element.offsetWidth : element.offsetHeight
    element.hidden = !visible
    const room = visible ? size : 0
    find(document, this.neighbour).style[edge] = `${room}px`
    this.preferenceManager.setViewState(this.id, { size, visible })
    element.dispatchEvent(new CustomEvent(visible ? 'panelExpanded' : 'panelCollapsed', { detail: room }))
  }
}
