const DURATION = 500
const gliding = new WeakMap<HTMLElement, number>()

/** Scrolls to a place in half a second, however far it is. A later call or the user's own scrolling takes over. */
export function glide(scroller: HTMLElement, top: number): void {
  cancelAnimationFrame(gliding.get(scroller) ?? 0)
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) {
    scroller.scrollTop = top
    return
  }
  const from = scroller.scrollTop
  const start = performance.now()
  const step = (now: number) => {
    const part = Math.min(1, Math.max(0, now - start) / DURATION)
    scroller.scrollTop = from + (top - from) * (1 - (1 - part) ** 3)
    if (part < 1) gliding.set(scroller, requestAnimationFrame(step))
  }
  gliding.set(scroller, requestAnimationFrame(step))
  const stop = () => cancelAnimationFrame(gliding.get(scroller) ?? 0)
  scroller.addEventListener('wheel', stop, { once: true, passive: true })
  scroller.addEventListener('pointerdown', stop, { once: true })
}
