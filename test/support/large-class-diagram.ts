import type { View } from 'tessaly/core/core.js'
import { associate, edge, make, node } from './sheet.js'

/**
 * The views of 2,000 classes in rows, each with three attributes and two operations, and of 3,000 associations to their
 * neighbours at the right and below; every third one has texts at an end.
 */
export function makeLargeClassDiagram(columns = 50, rows = 40): View[] {
  const types = ['Integer', 'String', 'Date'].map(name => make('UMLDataType', { name }))
  const boxes = Array.from({ length: columns * rows }, (_, i) => {
    const attributes = types.map((type, j) =>
      make('UMLAttribute', { name: `value${j}`, type, visibility: 'private' }),
    )
    const operations = ['open', 'close'].map(name =>
      make('UMLOperation', {
        name,
        parameters: [make('UMLParameter', { name: 'at', type: types[0] })],
      }),
    )
    const model = make('UMLClass', { name: `Element${i}`, attributes, operations })
    return node(model, (i % columns) * 200 + 20, Math.floor(i / columns) * 180 + 20)
  })
  const lines: View[] = []
  for (const distance of [1, columns]) {
    for (let i = 0; i + distance < boxes.length && lines.length < boxes.length * 1.5; i++) {
      const [tail, head] = [boxes[i], boxes[i + distance]]
      const number = lines.length
      const end = number % 3 ? {} : { name: 'part', multiplicity: '0..*', navigable: 'navigable' }
      const line = associate(tail.model, head.model, { name: number % 10 ? '' : `line${number}` }, {}, end)
      lines.push(edge(line, tail, head, { lineStyle: number % 2 }))
    }
  }
  return [...boxes, ...lines]
}
