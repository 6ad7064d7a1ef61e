import { find, make } from '../ui/dom.js'
import { HideableView } from './hideable-view.js'

export interface Tool {
  /** Names the command `<id>:toggle` and the item `view.<id>` of the View menu. */
  id: string
  commandName: string
  /** The identifier of its button beside the diagram, the text that comes up there, and the name of the icon. */
  button: string
  title: string
  icon: string
  /** The preference that remembers whether the tool is shown. */
  preference: string
  /** Whether a new user sees it. */
  isShownAtFirst?: boolean
}

/**
 * A tool that the user shows and hides: with its key, its button beside the diagram or the View menu. It comes back as it
 * was left. What it shows is drawn by `refresh`: once a frame at most, and only while it can be seen.
 */
export abstract class ToolView extends HideableView {
  readonly #button: HTMLElement
  #isShown = false
  #frame = 0

  constructor(
    readonly element: HTMLElement,
    readonly tool: Tool,
  ) {
    super(tool.id)
    app.commands.register(`${tool.id}:toggle`, () => this.toggle(), tool.commandName)
    this.#button = makeToolButton(tool, () => this.toggle())
    find(document, '#toolbar .buttons').append(this.#button)
    this.follow('panelExpanded', () => this.#setShown(true))
    this.follow('panelCollapsed', () => this.#setShown(false))
  }

  /** Brings the contents up to date. */
  protected abstract refresh(): void

  /** For the end of a tool's construction. */
  restore(): void {
    const { preference, isShownAtFirst = false } = this.tool
    if (app.preferences.get(preference, isShownAtFirst) === true) this.show()
    else this.hide()
  }

  isVisible(): boolean {
    return this.#isShown
  }

  /** Says that the contents are out of date. A hidden tool does nothing: it catches up when it is shown. */
  readonly outdated = (): void => {
    if (!this.#isShown || this.#frame) return
    this.#frame = requestAnimationFrame(() => {
      this.#frame = 0
      if (this.#isShown) this.refresh()
    })
  }

  #setShown(shown: boolean): void {
    this.#isShown = shown
    this.#button.classList.toggle('selected', shown)
    this.#button.ariaPressed = String(shown)
    this.updateMenu()
    const { preference } = this.tool
    if (app.preferences.get(preference) !== shown) app.preferences.set(preference, shown)
    this.outdated()
  }
}

function makeToolButton({ button: id, title, icon }: Tool, toggle: () => void): HTMLElement {
  const button = make('button', 'icon-button', make('i', `tessaly-icon icon-tool-${icon}`))
  Object.assign(button, { id, title })
  button.addEventListener('click', toggle)
  return button
}
