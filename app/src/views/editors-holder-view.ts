import { finishTyping } from '../platform/typing.js'
import { find } from '../ui/dom.js'
import { buildFragment } from '../ui/fragments.js'
import { addScrollerShadow } from '../ui/view-utils.js'
import { slide } from '../ui/widgets/section.js'
import { HideableView } from './hideable-view.js'

/** The area of the style, property and documentation editors, each of which folds. */
export class EditorsHolderView extends HideableView {
  #content: HTMLElement
  #sizes: ResizeObserver

  constructor() {
    super('editors')
  }

  htmlReady(): void {
    super.htmlReady()
    const panel = buildFragment('editors-holder')
    const body = find(panel, '.view-body')
    this.#content = find(panel, '#editors-holder')
    this.element.append(panel)
    addScrollerShadow(body, this.#content, true)
    this.#sizes = new ResizeObserver(() => body.dispatchEvent(new Event('contentChanged')))
    this.#sizes.observe(this.#content)
    this.#leaveKeys()
  }

  /** Adds an editor below the others, folded as the user left it. */
  addEditorView(section: HTMLElement): void {
    const id = section.dataset.id!
    const button = find(section, '.suppress-button')
    const body = find(section, '.editor-view-body')
    const setVisible = (visible: boolean) => {
      body.hidden = !visible
      button.classList.toggle('collapsed', !visible)
      button.ariaExpanded = String(visible)
    }
    setVisible(app.preferences.getViewState(id).visible !== false)
    button.addEventListener('click', async () => {
      if (body.getAnimations().length > 0) return // still on its way
      const visible = body.hidden === true
      await slide(body, visible)
      app.preferences.setViewState(id, { visible })
      setVisible(visible)
    })
    this.#content.append(section)
    this.#sizes.observe(section)
  }

  /** After a click on a button or box, and after Enter in a line, the keys are about the model again: Ctrl+Z, Delete. */
  #leaveKeys(): void {
    const content = this.#content
    const boxes = 'input:is([type="checkbox"], [type="radio"])'
    content.addEventListener('mousedown', event => {
      if (event.defaultPrevented) return // it opens a list of choices, which needs the keys
      if (!(event.target as Element).closest(`button, label:has(input), ${boxes}`)) return
      event.preventDefault()
      finishTyping(content)
    })
    content.addEventListener('click', event => {
      const isChosen = event.composedPath().some(each => (each as Element).classList?.contains('suggestions'))
      if (isChosen) finishTyping(content)
    })
    content.addEventListener('keydown', event => {
      const isInLine = (event.target as Element).matches(`input:not(${boxes})`)
      if (event.key === 'Enter' && isInLine && !event.defaultPrevented) finishTyping(content)
    })
  }
}
