/*
 * Keeps a window's place and size as JSON in the store, and falls back to fixed bounds when what
 * it reads back is unusable.
 */
import type { Bounds } from '../platform/browser.js'
import type { StoreFile } from '../platform/store.js'

const NAME = 'windowState.main'
const firstBounds = { x: 0, y: 0, width: 1200, height: 900 }

/** Where the last window was left. Whatever else stands in the store, the next one opens. */
export function lastBounds(store: StoreFile): Bounds {
  const { x, y, width, height } = readBounds(store.get(NAME))
  // A window left at x = -8 opens at 0, as wide as before.
  return { left: Math.max(x, 0), top: Math.max(y, 0), width, height }
}

export function rememberBounds(store: StoreFile, bounds: Bounds, isMaximized: boolean): void {
  const { left: x, top: y, width, height } = bounds
  store.set(NAME, JSON.stringify({ x, y, width, height, isMaximized }))
}

function readBounds(text: string | null): typeof firstBounds {
  try {
    // A store without the record gives "{}", and missing keys come from firstBounds.
    const bounds = { ...firstBounds, ...JSON.parse(text ?? '{}') }
    const { x, y, width, height } = bounds
    const isPlace = [x, y, width, height].every(each => Number.isInteger(each) && Math.abs(each) < 100_000)
    if (isPlace && Math.min(width, height) >= 100) return bounds
  } catch {}
  return firstBounds
}
