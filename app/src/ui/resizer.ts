import { EventEmitter } from '../core/event-emitter.js'
import { type Direction, type Position, ResizableArea } from './resizable-area.js'

export const DIRECTION_VERTICAL = 'vert'
export const DIRECTION_HORIZONTAL = 'horz'
export const POSITION_TOP = 'top'
export const POSITION_RIGHT = 'right'

/** The least size of an area for which none is given. */
export const DEFAULT_MIN_SIZE = 100

const areas = new WeakMap<HTMLElement, ResizableArea>()
const announcer = new EventEmitter()

/** Listens to `deprecatedPanelAdded` (element). */
export const on = announcer.on.bind(announcer)

/** Lets the user drag an edge of the element; its size and visibility come back at the next start. */
export function makeResizable(
  element: HTMLElement,
  direction: Direction,
  position: Position,
  minSize = DEFAULT_MIN_SIZE,
  collapsible = false,
  forceSize?: string | null,
  createdByPanelManager = false,
): void {
  const area = new ResizableArea(element, { direction, position, minSize, collapsible, forceSize })
  if (!createdByPanelManager && element.parentElement?.matches('.content')) {
    console.warn(
      'Bottom panels come from createBottomPanel of the panel manager; this will stop working:',
      element,
    )
    announcer.emit('deprecatedPanelAdded', element)
  }
  areas.set(element, area)
  area.restore()
}

export function show(element: HTMLElement): void {
  areas.get(element)?.show()
}

export function hide(element: HTMLElement): void {
  areas.get(element)?.hide()
}

export function toggle(element: HTMLElement): void {
  isVisible(element) ? hide(element) : show(element)
}

/** Whether the element and all that it lies in are displayed. */
export function isVisible(element: HTMLElement): boolean {
  return element.checkVisibility()
}

/** Makes the areas that the page marks resizable. */
export function htmlReady(): void {
  makeMarkedResizable('vert', 'top', 'bottom')
  makeMarkedResizable('horz', 'left', 'right')
}

function makeMarkedResizable(direction: Direction, ...positions: Position[]): void {
  for (const element of document.querySelectorAll<HTMLElement>(`.${direction}-resizable`)) {
    const position = positions.find(each => element.classList.contains(`${each}-resizer`))
    const { minsize, forcesize } = element.dataset
    const collapsible = element.classList.contains('collapsible')
    if (position)
      makeResizable(
        element,
        direction,
        position,
        minsize ? Number(minsize) : undefined,
        collapsible,
        forcesize,
      )
  }
}
