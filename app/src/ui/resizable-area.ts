import { make } from './dom.js'
import { onDrag } from './widgets/drag.js'

export type Direction = 'vert' | 'horz'
export type Position = 'top' | 'bottom' | 'left' | 'right'

export interface AreaOptions {
  direction: Direction
  /** The edge that carries the handle. */
  position: Position
  minSize: number
  collapsible: boolean
  /** The style class of the neighbours, within the same parent, that end where this area begins. */
  forceSize?: string | null
}

/** What outlives the window, as one record under the area's identifier. */
interface AreaState {
  size?: number
  contentSize?: number
  visible?: boolean
}

/** A drag below this many pixels closes an area, one beyond opens it again. */
const COLLAPSE_SIZE = 10
const HANDLE_SIZE = 6
/** How far an arrow key moves the handle. */
const KEY_STEP = 16
const keySteps: Record<string, [x: number, y: number]> = {
  ArrowLeft: [-KEY_STEP, 0],
  ArrowRight: [KEY_STEP, 0],
  ArrowUp: [0, -KEY_STEP],
  ArrowDown: [0, KEY_STEP],
}

const facingEdge = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' } as const
/** The style that places the handle. One at the top edge stays there by itself. */
const handlePlace = { top: 'top', bottom: 'top', left: 'right', right: 'left' } as const

/** An area of the page whose size the user drags. Its element announces each change as an event with the size. */
export class ResizableArea {
  readonly #handle: HTMLElement
  readonly #content: HTMLElement | null
  readonly #state: AreaState
  #firstSize = 0

  constructor(
    readonly element: HTMLElement,
    readonly options: AreaOptions,
  ) {
    this.#handle = make('div', `${options.direction}-resizer`)
    this.#content = element.querySelector('.resizable-content')
    this.#state = element.id ? app.preferences.getViewState(element.id) : {}
    element.style.boxSizing = 'border-box'
    element.prepend(this.#handle)
    this.#handle.role = 'separator'
    this.#handle.tabIndex = 0
    this.#handle.ariaLabel = `Size of ${element.ariaLabel ?? 'the panel'}`
    this.#handle.ariaOrientation = options.direction === 'vert' ? 'horizontal' : 'vertical'
    this.#handle.addEventListener('focus', () => this.#tellSize())
    this.#handle.addEventListener('keydown', event => this.#moveByKey(event))
    onDrag(this.#handle, () => this.#drag())
  }

  /** Brings back what the user left. */
  restore(): void {
    const { size, contentSize, visible } = this.#state
    this.#resize(size, contentSize)
    this.#firstSize = this.size
    if (visible === false) {
      this.hide()
      return
    }
    this.#fitNeighbours(this.size)
    this.#placeHandle(this.size)
  }

  get isVisible(): boolean {
    return this.element.checkVisibility()
  }

  /** The outer width or height. */
  get size(): number {
    return this.#sizeOf(this.element)
  }

  show(): void {
    const size = this.size || this.#state.size || 0
    const contentSize = this.#content ? this.#sizeOf(this.#content) || this.#state.contentSize : 0
    this.#resize(size, contentSize)
    this.element.style.display = ''
    this.#state.visible = true
    if (this.options.collapsible) {
      this.element.prepend(this.#handle)
      this.#handle.style.top = ''
      this.#placeHandle(size)
    }
    this.#fitNeighbours(size)
    this.#announce('panelExpanded', size)
    this.#save()
  }

  hide(): void {
    const { size } = this
    const bottom = this.element.offsetTop + size
    this.element.style.display = 'none'
    this.#state.visible = false
    if (this.options.collapsible) this.#leaveHandle(bottom)
    this.#fitNeighbours(0)
    this.#announce('panelCollapsed', size)
    this.#save()
  }

  /** An arrow key is a short drag. */
  #moveByKey(event: KeyboardEvent): void {
    const step = keySteps[event.key]
    if (!step || event.ctrlKey || event.altKey || event.metaKey) return
    event.preventDefault()
    event.stopPropagation()
    const steps = this.#drag()
    steps.move(...step)
    steps.end()
    this.#handle.focus() // an area that closes or opens takes its handle along
    this.#tellSize()
  }

  #tellSize(): void {
    this.#handle.ariaValueNow = String(this.isVisible ? Math.round(this.size) : 0)
  }

  #drag() {
    const { options } = this
    const startSize = this.isVisible ? this.size : 0
    const grows = options.position === 'top' || options.position === 'left' ? -1 : 1
    let wanted = startSize
    let applied = startSize
    let frame = 0
    let started = false
    let following = true

    const start = (size: number) => {
      if (!started) this.#announce('panelResizeStart', size)
      started = true
    }
    const apply = () => {
      frame = 0
      if (wanted === applied) return
      applied = wanted
      if (!this.isVisible) {
        if (wanted <= COLLAPSE_SIZE) return
        this.#resize(wanted)
        this.show()
        start(wanted)
      } else if (wanted < COLLAPSE_SIZE) {
        this.hide()
        this.#resize(this.#state.size ?? this.#firstSize) // as it will come back
      } else {
        start(wanted)
        this.#resize(wanted, wanted - this.#sizeBesideContent())
        this.#fitNeighbours(wanted)
        this.#announce('panelResizeUpdate', wanted)
      }
    }

    const shield = make('div', `resizing-container ${options.direction}-resizing`)
    document.body.append(shield)
    if (options.collapsible)
      shield.addEventListener('mousedown', () => {
        following = false
        shield.remove()
        this.isVisible ? this.hide() : this.show()
      })

    return {
      move: (x: number, y: number) => {
        if (!following) return
        wanted = this.#within(startSize + grows * (options.direction === 'vert' ? y : x))
        frame ||= requestAnimationFrame(apply)
      },
      end: () => {
        cancelAnimationFrame(frame)
        apply()
        if (this.isVisible) {
          this.#state.size = this.size
          if (this.#content) this.#state.contentSize = this.#sizeOf(this.#content)
          this.#save()
          this.#placeHandle(this.size)
        }
        if (started) this.#announce('panelResizeEnd', this.isVisible ? this.size : 0)
        setTimeout(() => shield.remove()) // so that the click that follows reaches nothing below
      },
    }
  }

  /** The most that there is room for wins over the least that the area wants. */
  #within(size: number): number {
    const most = Number(this.element.dataset.maxsize ?? Number.POSITIVE_INFINITY)
    const room = this.element.parentElement ? this.#sizeOf(this.element.parentElement) : 0
    return Math.min(Math.max(this.options.minSize, size), most, room || Number.POSITIVE_INFINITY)
  }

  /** What the area's other parts take of its size. */
  #sizeBesideContent(): number {
    const others = [...this.element.children].filter(
      child => child !== this.#content && !child.matches('.horz-resizer, .vert-resizer'),
    ) as HTMLElement[]
    return this.#content ? others.reduce((sum, child) => sum + this.#sizeOf(child), 0) : 0
  }

  /** A hidden element has the size that it will be shown at. */
  #sizeOf(element: HTMLElement): number {
    const dimension = this.options.direction === 'vert' ? 'height' : 'width'
    if (element.checkVisibility()) return element.getBoundingClientRect()[dimension]
    return Number.parseFloat(getComputedStyle(element)[dimension]) || 0
  }

  #resize(size?: number, contentSize?: number): void {
    const dimension = this.options.direction === 'vert' ? 'height' : 'width'
    if (size !== undefined) this.element.style[dimension] = `${size}px`
    if (this.#content && contentSize) this.#content.style[dimension] = `${contentSize}px`
  }

  #fitNeighbours(size: number): void {
    const { forceSize, position } = this.options
    if (!forceSize) return
    for (const neighbour of this.element.parentElement!.querySelectorAll<HTMLElement>(`.${forceSize}`))
      neighbour.style[facingEdge[position]] = `${size}px`
  }

  #placeHandle(size: number): void {
    const { position } = this.options
    if (position !== 'top') this.#handle.style[handlePlace[position]] = `${size || 1}px`
  }

  /** The handle of a closed area stays in the page, so that a drag opens it again. */
  #leaveHandle(bottom: number): void {
    const { position } = this.options
    this.element.before(this.#handle)
    const below = this.element.parentElement!.clientHeight - bottom
    if (position === 'top') this.#handle.style.top = `calc(100% - ${below + HANDLE_SIZE}px)`
    else if (position !== 'bottom') this.#handle.style[handlePlace[position]] = '0'
  }

  #announce(event: string, size: number): void {
    this.element.dispatchEvent(new CustomEvent(event, { bubbles: true, detail: size }))
  }

  #save(): void {
    if (this.element.id) app.preferences.setViewState(this.element.id, this.#state)
  }
}
