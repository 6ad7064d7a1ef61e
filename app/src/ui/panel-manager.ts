import { find } from './dom.js'
import { buildFragment } from './fragments.js'
import * as Resizer from './resizer.js'

/** Stacks the bottom panels below the diagram area, which takes the room that they leave. */
export class PanelManager {
  #content: HTMLElement
  #diagramArea: HTMLElement
  #isWaitingForPointer = false

  htmlReady(): void {
    this.#content = find(document, '.content')
    this.#diagramArea = find(document, '#diagram-area-wrapper')
    for (const id of ['sidebar', 'navigator', 'toolbar', 'statusbar'])
      this.#listenToResize(find(document, `#${id}`))
    Resizer.on('deprecatedPanelAdded', element => this.#listenToResize(element))
    const onResize = (event: Event) => {
      if (event.target === window) this.#handleWindowResize() // the diagram area's own event passes here, too
    }
    addEventListener('resize', onResize, true)
  }

  /** The newest panel stands right below the diagram area, hidden until the caller shows it. */
  createBottomPanel(_id: string, panel: HTMLElement, minSize?: number): Panel {
    this.#diagramArea.after(panel)
    panel.style.display = 'none'
    this.#updateResizeLimits()
    Resizer.makeResizable(panel, 'vert', 'top', minSize, false, null, true)
    this.#listenToResize(panel)
    return new Panel(panel)
  }

  /** A panel of the usual form: its title, a button that hides it and, below, an empty `.listview`. */
  createListPanel(id: string, title: string): Panel {
    const panel = this.createBottomPanel(id, buildFragment('bottom-panel', { id, title }), 29)
    find(panel.element, '.close').addEventListener('click', () => panel.hide())
    return panel
  }

  _notifyLayoutChange(): void {
    this.#fitDiagramArea()
    this.#updateResizeLimits()
  }

  #listenToResize(element: HTMLElement): void {
    for (const event of ['panelCollapsed', 'panelExpanded', 'panelResizeUpdate'])
      element.addEventListener(event, () => this.#fitDiagramArea())
    for (const event of ['panelCollapsed', 'panelExpanded', 'panelResizeEnd'])
      element.addEventListener(event, () => this.#updateResizeLimits())
  }

  #fitDiagramArea(): void {
    const taken = this.#panels()
      .filter(panel => panel.checkVisibility() && getComputedStyle(panel).position !== 'absolute')
      .reduce((sum, panel) => sum + panel.offsetHeight, 0)
    this.#diagramArea.style.height = `${Math.max(0, this.#content.clientHeight - taken)}px`
    this.#diagramArea.dispatchEvent(new Event('resize'))
  }

  /** A panel grows until nothing is left of the diagram area. */
  #updateResizeLimits(): void {
    const height = this.#diagramArea.offsetHeight
    for (const panel of this.#panels()) panel.dataset.maxsize = String(height + panel.offsetHeight)
  }

  #panels(): HTMLElement[] {
    const siblings = [...this.#diagramArea.parentElement!.children] as HTMLElement[]
    return siblings.filter(element => element !== this.#diagramArea)
  }

  /** The limits matter only when the user drags again, which the next move of the pointer tells. */
  #handleWindowResize(): void {
    this.#fitDiagramArea()
    if (this.#isWaitingForPointer) return
    this.#isWaitingForPointer = true
    const stopWaiting = () => {
      this.#isWaitingForPointer = false
      this.#updateResizeLimits()
    }
    document.addEventListener('pointermove', stopWaiting, { once: true })
  }
}

/** One bottom panel. */
export class Panel {
  constructor(readonly element: HTMLElement) {}

  isVisible(): boolean {
    return Resizer.isVisible(this.element)
  }

  show(): void {
    Resizer.show(this.element)
  }

  hide(): void {
    Resizer.hide(this.element)
  }

  setVisible(visible: boolean): void {
    visible ? this.show() : this.hide()
  }
}
