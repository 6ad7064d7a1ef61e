/*
 * Paints a small picture of the current diagram and lets the user scroll by dragging on it. There
 * are two canvases: `#paintPicture` draws the diagram on a hidden one and sets `#scale`, and
 * `refresh` copies that to the visible one and adds the frame. Changes to the diagram go through
 * `#changed`, which asks for both steps, while scrolling and zooming ask for the second alone.
 * `#scale` links them all: it places the frame, turns pointer positions into diagram positions,
 * and is zero as long as there is nothing to show.
 */
import { Canvas } from 'tessaly/core/core.js'
import { find, make } from 'tessaly/ui/dom.js'
import { atRest } from 'tessaly/utils/at-rest.js'
import { onScreenChange } from 'tessaly/utils/screen-change.js'
import { ToolView } from 'tessaly/views/tool-view.js'

const MINIMAP_WIDTH = 120
const MINIMAP_HEIGHT = 90

/**
 * The whole current diagram in the corner of the diagram area, with a frame around the part that the editor shows. The
 * picture is painted when the diagram has come to rest; scrolling only moves the frame.
 */
export class Minimap extends ToolView {
  /**
   * `declare` narrows the type without making a field; a real one could be set up after `super()`
   * and wipe out the canvas stored there.
   */
  declare readonly element: HTMLCanvasElement
  readonly #picture = new Canvas(make('canvas').getContext('2d')!)
  /** Of the picture; zero while there is none. */
  #scale = 0
  readonly #paintAtRest = atRest(() => this.#paintPicture())
  #isDragging = false

  constructor() {
    super(make('canvas'), {
      id: 'minimap',
      commandName: 'Toggle Minimap View',
      button: 'toolbar-minimap',
      title: 'Minimap',
      icon: 'minimap',
      preference: 'view.minimap.visibility',
      isShownAtFirst: true,
    })
    this.element.id = 'minimap'
    this.element.ariaLabel = 'Minimap'
    find(document, '#diagram-area').append(this.element)
    this.#fitScreen()
    onScreenChange(() => {
      this.#fitScreen()
      this.#changed()
    })
    this.#followPointer()
    const { diagrams } = app
    diagrams.on('repaint', (_editor, isOnlySelection) => isOnlySelection || this.#changed())
    diagrams.on('currentDiagramChanged', () => {
      // Otherwise the picture of the previous diagram would stay, with a frame that belongs to the
      // new one, until the next painting.
      this.#scale = 0
      this.#changed()
    })
    for (const event of ['scroll', 'zoom'] as const) diagrams.getEditor().on(event, this.outdated)
    find(document, '#diagram-area-wrapper').addEventListener('resize', () => this.#changed())
    this.restore()
  }

  /** Gives the pictures as many pixels as the screen has there. */
  #fitScreen(): void {
    const ratio = window.devicePixelRatio || 1
    this.#picture.ratio = ratio
    // Setting the size empties a canvas, so a change of screen has to be followed by a new
    // painting. At a ratio of 2 each has 240 by 180 pixels, and the style still shows 120 by 90.
    for (const canvas of [this.element, this.#picture.context.canvas as HTMLCanvasElement]) {
      canvas.width = MINIMAP_WIDTH * ratio
      canvas.height = MINIMAP_HEIGHT * ratio
    }
    this.element.style.width = `${MINIMAP_WIDTH}px`
    this.element.style.height = `${MINIMAP_HEIGHT}px`
  }

  show(): void {
    // Has to come before `#changed`, which does nothing while the view isn't visible. The call
    // then makes up for changes skipped in the meantime.
    this.#setHidden(false)
    this.#changed()
  }

  hide(): void {
    this.#setHidden(true)
  }

  #setHidden(hidden: boolean): void {
    this.element.hidden = hidden
    this.element.dispatchEvent(new Event(hidden ? 'panelCollapsed' : 'panelExpanded'))
  }

  #changed(): void {
    if (!this.isVisible()) return
    this.outdated()
    this.#paintAtRest()
  }

  protected refresh(): void {
    const context = this.element.getContext('2d')!
    // The scale set below outlasts the call and would add up from one refresh to the next.
    context.resetTransform()
    context.clearRect(0, 0, this.element.width, this.element.height)
    if (!this.#scale) return
    // Copied pixel for pixel, hence before the scale is set: the picture already has the ratio in
    // it, but the frame comes in displayed pixels.
    context.drawImage(this.#picture.context.canvas as HTMLCanvasElement, 0, 0)
    context.scale(this.#picture.ratio, this.#picture.ratio)
    context.strokeStyle = '#4f99ff'
    context.strokeRect(...this.#frame())
  }

  /** In displayed pixels. Half a pixel further, its lines lie on whole ones. */
  #frame(): [x: number, y: number, width: number, height: number] {
    const { diagrams } = app
    const scale = this.#scale
    const { x, y } = diagrams.getEditor().getOrigin()
    const size = diagrams.getViewportSize()
    // The viewport is measured as displayed, so zooming in makes the frame smaller: 800 wide at
    // zoom 2 and scale 0.05 gives 20.
    const zoom = diagrams.getZoomLevel()
    return [
      Math.floor(-x * scale) + 0.5,
      Math.floor(-y * scale) + 0.5,
      Math.min(Math.floor((size.x * scale) / zoom), MINIMAP_WIDTH - 1),
      Math.min(Math.floor((size.y * scale) / zoom), MINIMAP_HEIGHT - 1),
    ]
  }

  #paintPicture(): void {
    const canvas = this.#picture
    const context = canvas.context as CanvasRenderingContext2D
    context.clearRect(0, 0, context.canvas.width, context.canvas.height)
    const { diagrams } = app
    const diagram = diagrams.getCurrentDiagram()
    if (diagram) {
      const { x, y } = diagrams.getViewportSize()
      const { x2, y2 } = diagram.getBoundingBox(diagrams.getEditor().canvas)
      // The tighter direction decides, and a diagram smaller than the viewport isn't enlarged to
      // fill the map. With 2400 by 900 to show, 120 / 2400 = 0.05 wins over 90 / 900 = 0.1.
      this.#scale = Math.min(MINIMAP_WIDTH / Math.max(x2, x), MINIMAP_HEIGHT / Math.max(y2, y))
      canvas.zoomFactor.setScale(this.#scale)
      diagram.paintDiagram(canvas) // the editor has arranged it
    }
    this.outdated()
  }

  #followPointer(): void {
    const { element } = this
    const scroll = ({ offsetX, offsetY }: MouseEvent) => {
      const scale = this.#scale
      // A captured pointer also reports places beyond the right and lower edges; they count as the
      // edge.
      const [x, y] = [Math.min(offsetX, MINIMAP_WIDTH), Math.min(offsetY, MINIMAP_HEIGHT)]
      if (scale) app.diagrams.scrollTo(Math.floor(x / scale), Math.floor(y / scale))
    }
    // The button may be let go outside the window.
    element.addEventListener('pointerdown', ({ pointerId }) => element.setPointerCapture(pointerId))
    element.addEventListener('mousedown', event => {
      event.preventDefault() // the keyboard stays where it is
      this.#isDragging = true
      scroll(event)
    })
    element.addEventListener('mousemove', event => {
      if (this.#isDragging) scroll(event)
      event.stopPropagation()
    })
    element.addEventListener('mouseup', event => {
      if (this.#isDragging) scroll(event)
      this.#isDragging = false
    })
  }
}
