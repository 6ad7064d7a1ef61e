import { Diagram } from '../core/diagram.js'
import { coordTransform2 } from '../core/graphics/coord.js'
import { GridFactor } from '../core/graphics/factors.js'
import { Point } from '../core/graphics/point.js'
import type { Rect } from '../core/graphics/rect.js'
import { NodeView } from '../core/views/node-view.js'
import type { View } from '../core/views/view.js'
import type { CommandManager } from '../engine/command-manager.js'
import { reportFailure } from '../utils/guarded.js'
import type { DiagramEditor } from './diagram-editor.js'
import type { KeymapManager } from './keymap-manager.js'
import { Placement } from './placement.js'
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

  readonly components = new Map<string, Component>()
  readonly quickedits: Quickedit[] = []
  #popup: Popup | null = null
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
    this.close(true)
    if (this.#popup) return // its text was refused, and waits to be mended
    const found = findQuickedit(this.quickedits, view, x, y)
    if (!found) return
    const editor = this.diagramManager.getEditor()
    const { quickedit, view: edited } = found
    const popup = new Popup(quickedit, edited, (component, options) =>
      this.#openAdded(() => this.executeCommand(component, edited, options)),
    )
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

  #remove(): void {
    const popup = this.#popup
    if (!popup) return
    this.#popup = null
    for (const stop of this.#following.splice(0)) stop()
    document.removeEventListener('focusin', this.#onFocus)
    popup.close()
    this.emit('close')
    setTimeout(() => this.diagramManager.repaint(), 1)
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
      this.commandManager.execute(command, options)
    } catch (error) {
      reportFailure(error)
    }
  }

  /** What a command adds to the diagram is selected and named next, and comes into sight for that. */
  #openAdded(command: () => void): void {
    const added: View[] = []
    const isNode = (each: unknown) => each instanceof NodeView && each._parent instanceof Diagram
    const stop = app.repository.on('created', (elements: View[]) => added.push(...elements.filter(isNode)))
    command()
    stop()
    const node = added.find(each => findQuickedit(this.quickedits, each))
    if (!node) return
    queueMicrotask(() => {
      const view: View | undefined = app.repository.get(node._id)
      if (!view) return
      this.diagramManager.bringIntoSight(view.getBoundingBox(this.diagramManager.getEditor().canvas))
      if (view.model) app.modelExplorer.reveal(view.model._id)
      this.open(view)
    })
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
    if (!isPart && this.#popup?.applyTexts()) this.#remove()
  }

  readonly #onKeydown = (event: KeyboardEvent): boolean | undefined => {
    const { key, shiftKey, ctrlKey, metaKey } = event
    if (this.#popup?.hasOpenList) return undefined
    if (key === 'Enter' && !shiftKey) {
      event.preventDefault() // whatever has the focus next would get a line break
      this.close(true)
    } else if (key === 'Escape') {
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
