import { isMac } from '../platform/keys.js'
import type { DiagramEditor } from './diagram-editor.js'
import {
  CLICK_DISTANCE,
  CURSOR_DEFAULT,
  CURSOR_MOVE,
  diagramPoint,
  type MouseEvent as Gesture,
  MOUSE_BUTTON1,
  MOUSE_BUTTON2,
  MOUSE_BUTTON3,
  pointerOn,
} from './mouse-handlers/gestures.js'
import type { Handler } from './mouse-handlers/handler.js'

const ZOOM_STEP = 0.1
/** In page pixels: touchpads report many small turns, which make a step together. */
const ZOOM_TURN = 20
/** In milliseconds: after it, even a small turn is a notch of a wheel. */
const ZOOM_PAUSE = 200
/** In page pixels for each picture, while a gesture goes on outside the canvas. */
const MOST_SCROLL = 16
/** In milliseconds: whoever only passes by there, or lets go at once, means the place where the pointer is. */
const SCROLL_DELAY = 300

/**
 * Passes what the pointer does on an editor's canvas to the active tool, or moves and zooms the view. Who gets a press
 * also gets the moves and the release that belong to it, wherever the pointer is and whatever keys are held by then.
 */
export class PointerInput {
  #editor: DiagramEditor
  #pressed: { event: MouseEvent; button: number; movesView: boolean; tool: Handler | null } | null = null
  #last: MouseEvent
  /** What the wheel has turned since the last step of zooming. */
  #turned = 0
  #lastZoom = Number.NEGATIVE_INFINITY
  /** Whether one of the last clicks in a row was a drag. */
  #hasDragged = false
  #isFollowing = false
  /** Whether the last press was meant for the canvas. */
  #isMeant = false
  /** Whether it was the rest of a double click on something above the canvas, which has closed since. */
  #isStray = false

  constructor(editor: DiagramEditor) {
    this.#editor = editor
    const { element } = editor
    // A gesture goes on outside the canvas, and may end outside the window.
    element.addEventListener('pointerdown', ({ pointerId }) => element.setPointerCapture(pointerId))
    element.addEventListener('mousedown', event => this.#press(event))
    window.addEventListener('mousedown', event => this.#judge(event), true)
    window.addEventListener('blur', () => (this.#isMeant = false)) // menus are a page of their own
    window.addEventListener('mousemove', event => this.#concerns(event) && this.#move(event), true)
    window.addEventListener('mouseup', event => this.#concerns(event) && this.#release(event), true)
    element.addEventListener('wheel', event => this.#turnWheel(event))
    element.addEventListener('dblclick', event => this.#doubleClick(event))
    element.addEventListener('dragover', event => event.preventDefault())
    element.addEventListener('drop', event => this.#drop(event))
  }

  #concerns(event: MouseEvent): boolean {
    return this.#pressed !== null || event.target === this.#editor.element
  }

  #judge({ target, detail }: MouseEvent): void {
    const isHere = target === this.#editor.element
    this.#isStray = isHere && detail > 1 && !this.#isMeant
    this.#isMeant = isHere && !this.#isStray
  }

  #press(event: MouseEvent): void {
    const editor = this.#editor
    const button = buttonOf(event)
    event.preventDefault() // the page would start to scroll, or to select texts
    if (this.#isStray) return
    // A text field elsewhere takes over its text before anything else happens.
    editor.element.focus({ preventScroll: true })
    if (this.#pressed && isHeld(event, this.#pressed.event.button)) return
    this.cancel()
    if (event.detail <= 1) this.#hasDragged = false
    const isCommand = button === event.button && hasCommandKey(event)
    const movesView = button === MOUSE_BUTTON2 || (button === MOUSE_BUTTON1 && isCommand)
    const tool = movesView || isCommand ? null : editor.activeHandler
    this.#pressed = { event, button, movesView, tool }
    this.#last = event
    if (movesView) editor.setCursor(CURSOR_MOVE)
    tool?.mouseDown(editor, editor.canvas, this.#describe(event))
  }

  /** Ends the gesture under way; its release does nothing any more. */
  cancel(): void {
    const { tool } = this.#pressed ?? {}
    this.#pressed = null
    tool?.cancel?.(this.#editor)
    this.#editor.eraseRubberband()
  }

  #move(event: MouseEvent): void {
    const editor = this.#editor
    const start = this.#pressed?.event
    if (start && !isHeld(event, start.button)) this.cancel() // another window has taken the release
    if (start && Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY) > CLICK_DISTANCE)
      this.#hasDragged = true
    if (this.#pressed?.movesView) {
      const { clientX, clientY } = this.#last
      const zoom = editor.getZoomScale()
      this.#last = event
      editor.moveOnPixels((event.clientX - clientX) / zoom, (event.clientY - clientY) / zoom)
      return
    }
    const tool = this.#pressed ? this.#pressed.tool : hasCommandKey(event) ? null : editor.activeHandler
    tool?.mouseMove(editor, editor.canvas, this.#describe(event))
    this.#last = event
    if (this.#isFollowing || !tool || !this.#getStepOutside().some(Boolean)) return
    this.#isFollowing = true
    setTimeout(this.#follow, SCROLL_DELAY)
  }

  /** Whoever drags something out of sight sees where it goes: the view comes along, the faster the farther outside. */
  readonly #follow = (): void => {
    const editor = this.#editor
    const tool = this.#pressed?.tool
    const [dx, dy] = this.#getStepOutside()
    this.#isFollowing = tool != null && (dx !== 0 || dy !== 0)
    if (!tool || !this.#isFollowing) return
    const zoom = editor.getZoomScale()
    editor.moveOnPixels(-dx / zoom, -dy / zoom)
    tool.mouseMove(editor, editor.canvas, this.#describe(this.#last))
    requestAnimationFrame(this.#follow)
  }

  #getStepOutside(): number[] {
    const { element, canvas } = this.#editor
    const { x, y } = pointerOn(element, this.#last)
    const step = (at: number, size: number, origin: number) => {
      const beyond = at < 0 ? Math.max(at, origin) : Math.max(at - size, 0)
      return Math.max(-MOST_SCROLL, Math.min(beyond / 4, MOST_SCROLL))
    }
    return [step(x, element.clientWidth, canvas.origin.x), step(y, element.clientHeight, canvas.origin.y)]
  }

  #release(event: MouseEvent): void {
    if (this.#isStray) return
    const editor = this.#editor
    const gesture = this.#describe(event)
    if (this.#pressed?.event.button === event.button) {
      const { movesView, tool } = this.#pressed
      this.#pressed = null
      if (movesView) editor.setCursor(CURSOR_DEFAULT)
      tool?.mouseUp(editor, editor.canvas, gesture)
    } else if (event.target !== editor.element) {
      return
    }
    editor.mouseDown(gesture)
  }

  #turnWheel(event: WheelEvent): void {
    event.preventDefault() // the page would zoom, or go back to another one
    const editor = this.#editor
    const { deltaX, deltaY } = event
    if (hasCommandKey(event)) {
      if (this.#isZoomStep(event)) editor.setZoomScale(editor.getZoomScale() - Math.sign(deltaY) * ZOOM_STEP)
    } else if (event.shiftKey && deltaX === 0) {
      editor.moveOnPixels(-deltaY, 0)
    } else {
      editor.moveOnPixels(-deltaX, -deltaY)
    }
  }

  #isZoomStep({ deltaY, timeStamp }: WheelEvent): boolean {
    if (deltaY === 0) return false
    const isFirst = timeStamp - this.#lastZoom > ZOOM_PAUSE
    this.#lastZoom = timeStamp
    this.#turned = isFirst ? 0 : this.#turned + deltaY
    const isStep = isFirst || Math.abs(this.#turned) >= ZOOM_TURN
    this.#turned %= ZOOM_TURN
    return isStep
  }

  #doubleClick(event: MouseEvent): void {
    const { diagram, canvas } = this.#editor
    if (!diagram || this.#hasDragged || this.#isStray) return
    const { x, y } = this.#placeOf(event)
    this.#editor.viewDoubleClicked(diagram.getViewAt(canvas, x, y), x, y)
  }

  #drop(event: DragEvent): void {
    event.preventDefault()
    const { x, y } = this.#placeOf(event)
    this.#editor.fileDrop([...(event.dataTransfer?.files ?? [])], x, y)
  }

  /** The diagram point under the pointer. */
  #placeOf(event: MouseEvent): { x: number; y: number } {
    const { element, canvas } = this.#editor
    const { x, y } = pointerOn(element, event)
    return diagramPoint(canvas, x, y)
  }

  #describe(event: MouseEvent): Gesture {
    const { x, y } = pointerOn(this.#editor.element, event)
    const { shiftKey, altKey, ctrlKey } = event
    const pressed = this.#pressed
    const isMove = event.type === 'mousemove'
    const button = !isMove && pressed?.event.button === event.button ? pressed.button : event.button
    const isDown = (each: number) => isMove && pressed?.button === each
    return {
      x,
      y,
      button,
      count: 1,
      shiftDown: shiftKey,
      altDown: altKey,
      ctrlDown: ctrlKey,
      leftButtonDown: isDown(MOUSE_BUTTON1),
      middleButtonDown: isDown(MOUSE_BUTTON2),
    }
  }
}

const hasCommandKey = (event: MouseEvent) => event.ctrlKey || event.metaKey

/** What a press stands for: on a Mac, a click with Ctrl is a right click. */
function buttonOf({ button, ctrlKey }: MouseEvent): number {
  const isRight = button === MOUSE_BUTTON1 && ctrlKey && isMac()
  return isRight ? MOUSE_BUTTON3 : button
}

/** Pages number the buttons in two ways. */
const isHeld = (event: MouseEvent, button: number) => (event.buttons & [1, 4, 2][button]) !== 0
