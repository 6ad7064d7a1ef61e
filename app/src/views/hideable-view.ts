import { EventEmitter } from '../core/event-emitter.js'
import { find } from '../ui/dom.js'
import * as Resizer from '../ui/resizer.js'

/**
 * An area of the window that the user shows and hides: by dragging its edge, with a key or in the View menu, whose
 * check mark follows. Announces `resize` when it leaves the others more or less room.
 */
export class HideableView extends EventEmitter {
  protected element: HTMLElement

  /** The identifier of the page's element names the command and the menu item, too. */
  constructor(
    readonly id: string,
    readonly commandName?: string,
  ) {
    super()
  }

  htmlReady(): void {
    this.element = find(document, `#${this.id}`)
    app.commands.register(`view:${this.id}`, () => this.toggle(), this.commandName)
    this.follow('panelResizeEnd', () => this.resized())
    for (const event of ['panelCollapsed', 'panelExpanded'])
      this.follow(event, () => {
        this.updateMenu()
        this.resized()
      })
  }

  appReady(): void {
    this.updateMenu()
  }

  toggle(): void {
    if (this.isVisible()) this.hide()
    else this.show()
  }

  show(): void {
    Resizer.show(this.element)
  }

  hide(): void {
    Resizer.hide(this.element)
  }

  isVisible(): boolean {
    return Resizer.isVisible(this.element)
  }

  updateMenu(): void {
    app.menu.updateStates(null, null, { [`view.${this.id}`]: this.isVisible() })
  }

  resized(): void {
    this.emit('resize')
  }

  /** Listens to the area's own events; those of areas inside it pass by, too. */
  protected follow(event: string, listener: () => void): void {
    this.element.addEventListener(event, ({ target }) => {
      if (target === this.element) listener()
    })
  }
}
