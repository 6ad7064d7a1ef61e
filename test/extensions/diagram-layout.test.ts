/*
 * Checks the automatic layout by the direction from one box to another instead of by exact
 * coordinates. The first test goes through the diagram-layout commands, with a small set of
 * services on app; the others draw in a Studio and call layout() on its diagram. The notations are
 * prepared one after the other before any test is defined.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Canvas, Rect } from 'tessaly/core/core.js'
import { CommandManager } from 'tessaly/engine/command-manager.js'
import { init } from '../../app/extensions/default/diagram-layout/main.js'
import { draw } from '../support/draw.js'
import { settle } from '../support/drawn.js'
import { TestProject } from '../support/project.js'
import { RecordingContext } from '../support/recording-context.js'
import { prepare, Studio } from '../support/studio.js'

for (const notation of ['flowchart', 'bpmn', 'dfd', 'c4', 'erd', 'aws', 'gcp']) await prepare(notation)

test('the current diagram is laid out in the direction that was asked for', () => {
  const { engine, root } = new TestProject()
  let diagram: any = null
  const canvas = new Canvas(new RecordingContext())
  const origins: number[][] = []
  const setOrigin = (...origin: number[]) => void origins.push(origin)
  let area = new Rect(0, 0, 800, 600)
  const diagrams = {
    getCurrentDiagram: () => diagram,
    getEditor: () => ({ diagram, canvas, setOrigin }),
    getDiagramArea: () => area,
    repaint() {},
  }
  Object.assign(app, { engine, commands: new CommandManager(), diagrams })
  init()
  // No diagram is current yet, so this call passes only if the command copes with null.
  app.commands.execute('diagram-layout:auto')

  // Both boxes start at 0,0, so whatever separates them comes from the layout. Here A comes first:
  // for top-bottom, B must have the larger top and the same left, which gives the signs [0, 1].
  const view = draw(root, 'Box A 0,0; Box B 0,0; Line B A')
  diagram = view()
  for (const [command, dx, dy] of [
    ['top-bottom', 0, 1],
    ['bottom-top', 0, -1],
    ['left-right', 1, 0],
    ['right-left', -1, 0],
    ['auto', 0, 1],
  ] as const) {
    app.commands.execute(`diagram-layout:${command}`)
    const [a, b] = [view('A'), view('B')]
    assert.deepEqual([Math.sign(b.left - a.left), Math.sign(b.top - a.top)], [dx, dy], command)
  }
  assert.deepEqual(origins, [])
  // The diagram lies near 0,0 and was in sight of the area of 800 by 600, so no origin was set.
  // Now the area begins at 2000,2000, and exactly one call has to bring the origin back.
  area = new Rect(2000, 2000, 2800, 2600)
  app.commands.execute('diagram-layout:auto')
  assert.deepEqual(origins, [[0, 0]], 'it comes into sight')
})

test('without a direction, what flows runs as people read it', () => {
  // The signs tell where the head lies as seen from the tail: 1, 0 is to the right of it, and 0, 1
  // is below it.
  for (const [kind, node, edge, dx, dy] of [
    ['FCFlowchartDiagram', 'Process', 'Flow', 0, 1],
    ['C4Diagram', 'Container', 'Relationship', 0, 1],
    ['BPMNDiagram', 'Task', 'Sequence Flow', 1, 0],
    ['DFDDiagram', 'Process', 'Data Flow', 1, 0],
    ['AWSDiagram', 'AWS Service', 'AWS Arrow', 0, 1],
    ['GCPDiagram', 'Product', 'Path', 0, 1],
  ] as const) {
    const studio = new Studio(kind)
    const [tail, head] = [studio.draw(node), studio.draw(node)]
    studio.draw(edge, { tail, head })
    studio.diagram.layout()
    assert.deepEqual([Math.sign(head.left - tail.left), Math.sign(head.top - tail.top)], [dx, dy], kind)
  }
})

test('the marks at both ends of a line have room', () => {
  const studio = new Studio('ERDDiagram')
  const [tail, head] = [studio.draw('Entity'), studio.draw('Entity')]
  studio.draw('Many to Many Relationship', { tail, head })
  settle(studio.diagram)
  studio.diagram.layout()
  // In this layout the head lies above the tail, so the gap runs from the head's bottom to the
  // tail's top.
  assert(tail.top - head.bottom >= 58, 'two feet of 29')
})
