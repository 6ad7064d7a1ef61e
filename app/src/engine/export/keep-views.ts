import type { Diagram } from '../../core/diagram.js'
import type { View } from '../../core/views/view.js'

/**
 * Draws a diagram elsewhere than on screen and then gives its views their places, sizes and texts back: other
 * surfaces measure texts otherwise, and what is saved comes from the screen.
 */
export function keepingViews<T>(diagram: Diagram, draw: () => T): T {
  const restore = diagram.ownedViews.flatMap(owned => {
    const restores: (() => void)[] = []
    owned.traverse((view: View) => restores.push(remember(view)))
    return restores
  })
  try {
    return draw()
  } finally {
    for (const each of restore) each()
  }
}

/** Takes fields that aren't stored too, such as the least sizes. Elements and lists of them stay as drawing left them. */
function remember(view: View): () => void {
  const fields = view as unknown as Record<string, any>
  const plain: Record<string, unknown> = {}
  const texts: [value: any, text: string][] = []
  for (const [name, value] of Object.entries(fields)) {
    if (typeof value !== 'object' || value === null) plain[name] = value
    else if (value.__write) {
      plain[name] = value
      texts.push([value, value.__write()])
    }
  }
  return () => {
    Object.assign(fields, plain)
    for (const [value, text] of texts) value.__read(text)
  }
}
