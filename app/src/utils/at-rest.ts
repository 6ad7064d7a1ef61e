/** How long nothing may have asked, in milliseconds. */
const REST = 300

/**
 * For large work that nobody waits for, such as painting a small picture of a large diagram: however often it is asked
 * for, the action runs once things have come to rest and the window is idle.
 */
export function atRest(action: () => void): () => void {
  let timer = 0
  return () => {
    clearTimeout(timer)
    timer = window.setTimeout(() => requestIdleCallback(action, { timeout: REST }), REST)
  }
}
