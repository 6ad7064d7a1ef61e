import { onDrag } from './drag.js'

const LEAST_MOVE = 4

/**
 * Lets the user drag the elements of a list into another order; the order is that of the page. With the keyboard,
 * Alt and an arrow key move the focused element.
 */
export function makeSortable(list: HTMLElement, moved?: () => void): void {
  onDrag(list, press => {
    const item = itemAt(list, press)
    if (!item) return
    let dragging = false
    return {
      move(_x, y, event) {
        dragging ||= Math.abs(y) >= LEAST_MOVE
        if (!dragging) return
        item.classList.add('dragged')
        const next =
          [...list.children].find(other => other !== item && event.clientY < middleOf(other)) ?? null
        if (next !== item.nextElementSibling) list.moveBefore(item, next)
      },
      end() {
        item.classList.remove('dragged')
        if (!dragging) return
        addEventListener('click', ignore, { capture: true, once: true })
        setTimeout(() => removeEventListener('click', ignore, { capture: true }))
        moved?.()
      },
    }
  })
  list.addEventListener('keydown', event => {
    const item = itemAt(list, event)
    if (!item || !event.altKey || !/^Arrow(Up|Down)$/.test(event.key)) return
    event.preventDefault()
    const neighbour = event.key === 'ArrowUp' ? item.previousElementSibling : item.nextElementSibling
    if (!neighbour) return
    list.moveBefore(item, event.key === 'ArrowUp' ? neighbour : neighbour.nextElementSibling)
    moved?.()
  })
}

const itemAt = (list: HTMLElement, event: Event) =>
  [...list.children].find(item => item.contains(event.target as Node)) ?? null

function middleOf(element: Element): number {
  const { top, height } = element.getBoundingClientRect()
  return top + height / 2
}

/** The release that ends a drag is no click on what lies under it. */
function ignore(event: Event): void {
  event.stopPropagation()
  event.preventDefault()
}
