import { coordTransform2 } from '../core/graphics/coord.js'
import { GridFactor } from '../core/graphics/factors.js'
import { Point } from '../core/graphics/point.js'
import type { Rect } from '../core/graphics/rect.js'
import type { View } from '../core/views/view.js'
import type { CommandManager } from '../engine/command-manager.js'
import { addingBeside } from '../engine/consequences/consequences.js'
import type { Engine } from '../engine/engine.js'
import { isTyped } from '../platform/keys.js'
import { Strings } from '../strings.js'
import { reportFailure } from '../utils/guarded.js'
import { format } from '../utils/string-utils.js'
import type { DiagramEditor } from './diagram-editor.js'
import type { KeymapManager } from './keymap-manager.js'
import { Placement } from './placement.js'
import { viewsAddedBy } from './quickedits/added-views.js'
import type { Component, Quickedit, QuickeditFile } from './quickedits/definitions.js'
import { Popup } from './quickedits/popup.js'
import { areaOf, findQuickedit } from './quickedits/targets.js'

/**
 * Lets people rename and extend elements in place. What comes up over which view, and what it does, stands in the files
 * of the notations. Announces `open` (editor, view) and `close`.
 */
export class QuickeditManager extends Placement {
  keymapManager: KeymapManager
  commandManager: CommandManager
  /** For extensions. */
  engine: Engine

  readonly components = new Map<string, Component>()
  readonly quickedits: Quickedit[] = []
  #popup: Popup | null = null
  /** What a button of the popup has added last. The next letter is for that. */
  #added: View | null = null
  /** End the popup's way along with its view. */
  #following: (() => void)[] = []
  readonly #keys = new Map<string, () => void>()

  /** Registers what a file holds. Its quick edits may use the components of files added before. */
  add({ components, quickedits }: QuickeditFile): void {
    for (const component of components) {
      if (component.id) this.components.set(component.id, component)
      else console.error("Each component in quickedits must have 'id' field.")
    }
    for (const quickedit of quickedits) {
      const complete = quickedit.components.map(each => ({ ...this.components.get(each.id), ...each }))
      this.quickedits.push({ ...quickedit, components: complete })
    }
  }

  /** Opens the quick edit of a view, if it has one. The point says which end of a line was meant. */
  open(view: View, x?: number, y?: number): void {
    this.leave()
    const found = findQuickedit(this.quickedits, view, x, y)
    if (!found) return
    const editor = this.diagramManager.getEditor()
    const { quickedit, view: edited } = found
    const popup = new Popup(quickedit, edited, (component, options) => {
      const added = viewsAddedBy(() => this.executeCommand(component, edited, options))
      const showsText = (each: View) => findQuickedit(this.quickedits, each)
      const hasName = (each: View) => (each.model as any)?.name
      this.#added = added.find(showsText) ?? added.find(hasName) ?? this.#added
    })
    popup.element.addEventListener('beforeinput', this.#onInput)
    popup.element.addEventListener('mousedown', ({ target }) => {
      if ((target as Element).matches('input, textarea')) this.#added = null
    })
    const place = () =>
      popup.place(pageBox(editor, areaOf(quickedit, edited, editor.canvas)), editor.getZoomScale())
    const follow = () => {
      place()
      popup.refresh()
    }
    place()
    this.#following = [
      editor.on('scroll', place),
      editor.on('zoom', place),
      this.diagramManager.on('repaint', follow),
    ]
    this.#popup = popup
    popup.show()
    this.#keys.clear()
    for (const component of quickedit.components) this.bindKey(component)
    this.keymapManager.addGlobalKeydownHook(this.#onKeydown)
    document.addEventListener('focusin', this.#onFocus)
    this.emit('open', editor, edited)
  }

  /** Closes the popup; what was typed is lost unless it is to be applied. A refused text keeps the popup open. */
  close(applyChanges?: boolean): void {
    if (applyChanges === true) this.#popup?.applyTexts()
    if (this.#popup?.isHeld) return
    this.#remove()
    this.diagramManager.getEditor().element.focus({ preventScroll: true })
  }

  /** For whoever goes on elsewhere: what was typed is taken over, and a refused text is gone. The user is told. */
  leave(): void {
    const popup = this.#popup
    if (popup && !popup.applyTexts()) app.toast.error(format(Strings.TEXT_REFUSED, popup.typedText))
    this.#remove()
  }

  #remove(): void {
    const popup = this.#popup
    this.#popup = this.#added = null
    if (!popup) return
    for (const stop of this.#following.splice(0)) stop()
    document.removeEventListener('focusin', this.#onFocus)
    popup.close()
    this.emit('close')
    setTimeout(() => this.diagramManager.repaint([]), 1)
    this.keymapManager.removeGlobalKeydownHook(this.#onKeydown)
  }

  /** Shows a value in a component of the open popup. */
  setComponentValue(component: Component, value: unknown): void {
    this.#popup?.setComponentValue(component, value)
  }

  /** The command may write into the options: an input's text is refused by setting `result` to false. */
  executeCommand(component: Component, view: View, options: Record<string, unknown> = {}): void {
    const { command, property } = component
    const present: View | undefined = app.repository.get(view._id)
    if (!command || !present) return // undone meanwhile
    const model = component['view-only'] ? present : present.model
    Object.assign(options, { view: present, model, property }, component['command-arg'])
    try {
      addingBeside(present, () => this.commandManager.execute(command, options))
    } catch (error) {
      reportFailure(error)
    }
  }

  /** Goes on to what was added, and brings it into sight for that. Answers false when there is nothing. */
  #openAdded(): boolean {
    const view: View | undefined = this.#added && app.repository.get(this.#added._id)
    this.#added = null
    if (!view) return false
    this.diagramManager.bringIntoSight(view.getBoundingBox(this.diagramManager.getEditor().canvas))
    if (view.model) app.modelExplorer.reveal(view.model._id)
    this.open(view)
    if (!this.#popup) app.propertyEditor.edit('name') // as for a pin
    return true
  }

  /** A component's key works while the popup is open, even when the component isn't shown. */
  bindKey(component: Component): void {
    if (!component.key) return
    const popup = this.#popup!
    this.#keys.set(this.keymapManager.normalizeKeyDescriptor(component.key), () => popup.run(component))
  }

  /** Whoever goes on in a panel is done here, and has the keys there. What dialogs ask for may still belong to this. */
  readonly #onFocus = ({ target }: FocusEvent): void => {
    const { element } = this.diagramManager.getEditor()
    const isPart = (target as Element).closest('.modal, .modal-window') || target === element
    if (!isPart) this.leave()
  }

  /** What else changes a text, such as pasting. */
  readonly #onInput = (event: InputEvent): void => {
    const isTyped = event.cancelable && !event.inputType.startsWith('history')
    if (!isTyped || !this.#openAdded()) return
    event.preventDefault()
    document.execCommand('insertText', false, event.data ?? '')
  }

  readonly #onKeydown = (event: KeyboardEvent): boolean | undefined => {
    const { key, shiftKey, ctrlKey, metaKey } = event
    if (this.#popup?.hasOpenList) return undefined
    if (/^(Tab|Home|End|Arrow.+)$/.test(key)) this.#added = null // the user turns to this text again
    if (isTyped(event) && key !== ' ') this.#openAdded() // it goes to the field that has the focus then
    if (key === 'Enter' && !shiftKey) {
      event.preventDefault() // whatever has the focus next would get a line break
      this.close(true)
    } else if (key === 'Escape') {
      if (this.#popup) this.#popup.isHeld = false // also while it shakes
      this.close()
    } else if (/^Arrow(Up|Down)$/.test(key) && (ctrlKey || metaKey)) {
      event.preventDefault()
      event.stopPropagation()
    }
    const run = this.#keys.get(this.keymapManager.translateKeyboardEvent(event))
    if (!run) return false
    event.preventDefault() // it may open the next field, whose text stays selected
    run()
    return true
  }
}

/** What an area of the diagram covers on the page, with a margin of one pixel. */
function pageBox({ element, canvas }: DiagramEditor, area: Rect): Rect {
  const zoom = canvas.zoomFactor.getScale()
  const { left, top } = element.getBoundingClientRect()
  const box = area.copy()
  box.add(new Point(Math.trunc(left / zoom), Math.trunc(top / zoom)))
  coordTransform2(canvas.origin, canvas.zoomFactor, GridFactor.NO_GRID, box)
  box.expand(1)
  return box
}
