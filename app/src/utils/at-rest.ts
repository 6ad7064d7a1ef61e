/** How long nothing may have asked, in milliseconds. */
const REST = 300

/** What waits for the release; null while no button of the mouse is held. */
let held: (() => void)[] | null = null
let isWatching = false

function watchButtons(): void {
  if (isWatching) return
  isWatching = true
  const follow = ({ type, buttons }: PointerEvent) => {
    if (buttons > 0 && type !== 'pointercancel') {
      held ??= []
    } else if (held) {
      const waiting = held
      held = null
      for (const ask of waiting) ask()
    }
  }
  for (const event of ['pointerdown', 'pointermove', 'pointerup', 'pointercancel'] as const)
    window.addEventListener(event, follow, true)
}

/**
 * Calls back in an idle moment of the window, after the given milliseconds in a busy one, too; but not while a button of
 * the mouse is held: a drag would falter.
 */
export function whenIdle(action: () => void, timeout: number): void {
  watchButtons()
  const ask = () => requestIdleCallback(() => (held ? held.push(ask) : action()), { timeout })
  ask()
}

/**
 * For large work that nobody waits for, such as painting a small picture of a large diagram: however often it is asked
 * for, the action runs once things have come to rest and the window is idle.
 */
export function atRest(action: () => void): () => void {
  let timer = 0
  return () => {
    clearTimeout(timer)
    timer = window.setTimeout(() => whenIdle(action, REST), REST)
  }
}
