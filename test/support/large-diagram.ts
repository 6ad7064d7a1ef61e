import type { Diagram } from 'tessaly/core/diagram.js'
import {
  type SketchBox,
  SketchBoxView,
  SketchDiagram,
  type SketchLine,
  SketchLineView,
} from './notation/elements.js'

const COLUMNS = 50
const ROWS = 40
const LINES = 3000

/**
 * 2,000 boxes in rows, and 3,000 lines to their neighbours at the right and below, every other one rectilinear and
 * every tenth one with a name. It is 8,000 pixels wide and 5,000 high. The diagram owns what it shows.
 */
export function makeLargeDiagram(): Diagram {
  const diagram = new SketchDiagram()
  const boxes: SketchBoxView[] = []
  for (let i = 0; i < COLUMNS * ROWS; i++) {
    const box = Object.assign(new SketchBoxView(), { model: own(diagram, 'SketchBox', `Element ${i}`) })
    const [left, top] = [(i % COLUMNS) * 160 + 20, Math.floor(i / COLUMNS) * 125 + 20]
    box.initialize(null, left, top, left + 100, top + 50)
    diagram.addOwnedView(box)
    boxes.push(box)
  }
  const connect = (tail: SketchBoxView, head: SketchBoxView, number: number) => {
    const line = Object.assign(new SketchLineView(), { tail, head, lineStyle: number % 2 })
    line.model = Object.assign(own(diagram, 'SketchLine', number % 10 === 0 ? `line ${number}` : ''), {
      source: tail.model,
      target: head.model,
    })
    line.initialize(null, 0, 0, 0, 0)
    diagram.addOwnedView(line)
  }
  let count = 0
  for (const distance of [1, COLUMNS + 1]) {
    for (let i = 0; i + distance < boxes.length && count < LINES; i++)
      connect(boxes[i], boxes[i + distance], count++)
  }
  return diagram
}

function own(diagram: Diagram, kind: 'SketchBox' | 'SketchLine', name: string): SketchBox | SketchLine {
  const model = Object.assign(new type[kind](), { name, _parent: diagram })
  diagram.ownedElements.push(model)
  return model
}
