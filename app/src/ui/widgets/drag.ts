export interface DragSteps {
  /** At every step of the pointer; offsets from where it was pressed, in pixels. */
  move(x: number, y: number, event: PointerEvent): void
  end?(): void
}

/**
 * Follows the pointer from each press on an element to its release, wherever it goes in between.
 * The element needs the style "user-select: none"; else the browser would drag selected text instead.
 */
export function onDrag(handle: HTMLElement, start: (press: PointerEvent) => DragSteps | undefined): void {
  handle.addEventListener('pointerdown', press => {
    const steps = press.button === 0 ? start(press) : undefined
    if (!steps) return
    const listeners = new AbortController()
    const { signal } = listeners
    const move = (event: PointerEvent) => {
      steps.move(event.clientX - press.clientX, event.clientY - press.clientY, event)
    }
    const end = () => {
      listeners.abort()
      steps.end?.()
    }
    addEventListener('pointermove', move, { signal })
    for (const last of ['pointerup', 'pointercancel', 'blur']) addEventListener(last, end, { signal })
  })
}
