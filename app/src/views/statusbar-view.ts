import type { Element } from '../core/element.js'
import type { Model } from '../core/model.js'
import { find, make } from '../ui/dom.js'
import { buildFragment } from '../ui/fragments.js'
import { BarView } from './bar-view.js'

/** Tells where the selected element stands, whether the model is valid, and the zoom. */
export class StatusbarView extends BarView {
  #path: HTMLElement
  /** What the path shows, as text. */
  #shown = ''
  #zoom: HTMLElement
  #validity: HTMLElement

  constructor() {
    super('statusbar', 'Toggle Statusbar', 'bottom', '.main-view')
  }

  htmlReady(): void {
    const bar = buildFragment('statusbar')
    this.#path = find(bar, '.selected-element')
    this.#zoom = find(bar, '.zoom')
    this.#validity = find(bar, '.validation i')
    find(document, '#statusbar').append(bar)
    this.setElement(null)
    super.htmlReady()
  }

  /** Shows an element below all its owners, the project first. Every edit asks for it, so the same path stays as it is. */
  setElement(elem: Element | null): void {
    const path: { icon: string; text?: string }[] = []
    for (let each = elem; each; each = each._parent) {
      const { name } = each as Model
      const detail = each === elem ? ` [${each.getClassName()}]` : ''
      const text = each === elem || !(each instanceof type.Project) ? `${name ?? ''}${detail}` : undefined
      path.unshift({ icon: each.getNodeIcon(), text })
    }
    const shown = JSON.stringify(path)
    if (shown === this.#shown) return
    this.#shown = shown
    const entries = path.map(({ icon, text }) =>
      make('div', 'path-entry', make('i', icon), ...(text === undefined ? [] : [make('span', '', text)])),
    )
    if (elem) this.#path.replaceChildren(...entries)
    else this.#path.textContent = '\u00a0'
  }

  setZoomLevel(value: number): void {
    this.#zoom.textContent = `${Math.round((value || 1) * 100)}%`
  }

  setValidity(ok: boolean): void {
    this.#validity.classList.toggle('icon-tool-validation-ok', ok)
    this.#validity.classList.toggle('icon-tool-validation-error', !ok)
  }
}
