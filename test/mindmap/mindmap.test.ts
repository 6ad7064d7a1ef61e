/*
 * Tests the mindmap notation in a simulated studio: creation and joining of ideas, the menus that
 * offer maps, and the layout after a name grows. Each test starts with a new studio.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { recordConsequences } from 'tessaly/engine/consequences/consequences.js'
import { prepare, Studio } from '../support/studio.js'

await prepare('mindmap')

test('a map has its diagram, and only ideas are joined', () => {
  const studio = new Studio('MMMindmapDiagram')
  studio.edit(() => studio.run('factory:create-diagram', { id: 'MMMindmapDiagram', parent: studio.root }))
  const map = studio.root.ownedElements.at(-1)
  assert.deepEqual([map.name, map.ownedElements[0].name], ['Mindmap1', 'MMMindmapDiagram1'])
  assert.equal(studio.run('factory:create-model', { id: 'MMMindmap', parent: map }).name, 'MMMindmap1')

  const [node, note] = [studio.draw('Node'), studio.draw('Note')]
  assert.equal(studio.draw('Edge', { tail: node, head: node }).model._parent, node.model)
  assert.equal(studio.refusal('Edge', node, note), 'Invalid connection (MMEdge)')
  // An edge without a tail is refused just like one that ends at a note.
  assert.equal(studio.refusal('Edge', null, node), 'Invalid connection (MMEdge)')
})

test('maps are offered where they can be', () => {
  const studio = new Studio('MMMindmapDiagram')
  // Gathers the labels of both menus, diagrams first. With nothing selected only the diagram is
  // offered, and on a diagram only the map.
  const offered = (element: any) =>
    ['model.add-diagram', 'model.add'].flatMap(menu =>
      studio.offers(menu, element).filter(label => label.startsWith('Mindmap')),
    )
  assert.deepEqual(offered(null), ['Mindmap Diagram'])
  assert.deepEqual(offered(studio.home), ['Mindmap Diagram', 'Mindmap'])
  assert.deepEqual(offered(studio.diagram), ['Mindmap'])
  assert.deepEqual(offered(studio.draw('Edge', ends(studio)).model), ['Mindmap Diagram', 'Mindmap'])
})

const ends = (studio: Studio) => ({ tail: studio.draw('Node'), head: studio.draw('Node') })

test('a long name and the room that it takes are one step', () => {
  const studio = new Studio('MMMindmapDiagram')
  // Connects the layout that follows an edit to that edit; the test then expects a single step for
  // the name and the moved node.
  recordConsequences(studio.repository, studio.editor)
  const [idea, below, aside] = [
    studio.draw('Node', { at: [0, 0, 80, 30] }),
    studio.draw('Node', { at: [0, 40, 80, 70] }),
    studio.draw('Node', { at: [200, 40, 280, 70] }),
  ]
  const tops = () => [below, aside].map(each => studio.live(each).top)
  const [before] = tops()
  const steps = studio.steps.length
  const value = 'bread cheese olives tomatoes lemons apples'
  studio.edit(() => studio.run('mindmap:set-name', { view: idea, model: idea.model, value }))
  assert.equal(studio.steps.length, steps + 1)
  // The lower node began 10 below the idea and must keep at least that distance as the idea grows.
  // The one at 200 lies beside it and stays at 40.
  assert.ok(studio.live(below).top >= studio.live(idea).getBottom() + 10 && tops()[0] > before)
  assert.equal(tops()[1], 40)
})
