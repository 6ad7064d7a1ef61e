import type { Diagram } from '../../core/diagram.js'
import { restoreFrom, textOf } from '../../core/files/value-texts.js'
import type { View } from '../../core/views/view.js'

/**
 * Draws a diagram elsewhere than on screen and then gives its views their places, sizes and texts back: other
 * surfaces measure texts otherwise, and what is saved comes from the screen.
 */
export function keepingViews<T>(diagram: Diagram, draw: () => T): T {
  const inside = diagram.ownedViews.flatMap(view => view.getInnerDiagram()?.ownedViews ?? [])
  const restore = [...diagram.ownedViews, ...inside].flatMap(owned => {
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

/**
 * Takes fields that aren't stored too, such as the least sizes. Elements and lists of them stay as drawing left them.
 * There are many thousand views: two plain lists take a quarter of the time of objects.
 */
function remember(view: View): () => void {
  const fields = view as unknown as Record<string, any>
  const names = Object.keys(fields)
  const values = names.map(name => fields[name])
  const isKept = (value: any) => typeof value !== 'object' || value === null || value.__write
  const texts: [value: any, text: string][] = []
  for (const value of values) if (value?.__write) texts.push([value, textOf(value)])
  return () => {
    for (let i = 0; i < names.length; i++)
      if (fields[names[i]] !== values[i] && isKept(values[i])) fields[names[i]] = values[i]
    for (const [value, text] of texts) restoreFrom(text, value)
  }
}
