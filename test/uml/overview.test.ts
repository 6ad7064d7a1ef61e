/*
 * Draws on interaction overview diagrams through ConversationStudio and checks which models and
 * views come of it. The first test goes from tool to view to model, then joins two views with a
 * flow and drops a sequence diagram as a view of its own. The second swaps paintDiagram for a
 * probe that notes where a nested diagram would land.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Canvas } from 'tessaly/core/core.js'
import { ConversationStudio } from '../support/conversation.js'
import { RecordingContext } from '../support/recording-context.js'

test('an overview shows uses of interactions and whole sequence diagrams, and how they follow each other', () => {
  const studio = new ConversationStudio('UMLInteractionOverviewDiagram')
  const { diagram } = studio
  const owners = [diagram._parent, diagram._parent._parent, diagram._parent._parent._parent]
  assert.deepEqual(
    owners.map(each => each.name),
    ['Activity1', 'Interaction1', 'Collaboration1'],
  )
  const use = studio.draw('Interaction Use', { at: [40, 60, 160, 100] })
  assert.equal(use.nameLabel.text, 'Interaction2')
  const inline = studio.draw('Interaction (Inline)', { at: [40, 160, 260, 300] })
  const inner = inline.model.target
  assert.deepEqual([inner.name, inner._parent.name], ['SequenceDiagram1', 'Interaction3'])
  const flow = studio.draw('Control Flow', { tail: use, head: inline })
  assert.deepEqual([flow.model.source, flow.model.target], [use.model, inline.model])
  const dropped = studio.edited(() => studio.drop(inner))
  assert.equal(dropped.getClassName(), 'UMLInteractionInlineView')
})

test('a sequence diagram is made smaller until it fits into its frame', () => {
  const studio = new ConversationStudio('UMLInteractionOverviewDiagram')
  const inline = studio.draw('Interaction (Inline)', { at: [40, 160, 260, 300] })
  const inner = inline.model.target
  // The frame is 400 by 100 and the box 220 by 140, so the width limits the scale: 220 / 400 is
  // less than 140 / 100.
  const frame = studio.factory.createModelAndView({
    ...{ id: 'UMLFrame', diagram: inner, parent: inner._parent, x1: 100, y1: 100, x2: 500, y2: 200 },
  })
  studio.repaint()
  assert.deepEqual([frame.width, frame.height], [400, 100])
  const canvas = new Canvas(new RecordingContext())
  const places: number[][] = []
  inner.paintDiagram = (inside: Canvas) => {
    const scale = inside.zoomFactor.getScale()
    // With a scale of 0.5 the corner (100, 100) lands on (100 + 0) * 0.5 = 50 and (100 + 280) *
    // 0.5 = 190.
    const at = (x: number, y: number) => [(x + inside.origin.x) * scale, (y + inside.origin.y) * scale]
    places.push(at(100, 100), at(500, 200))
  }
  studio.live(inline).draw(canvas)
  assert.deepEqual(places, [
    [50, 190],
    [250, 240],
  ])
  // Origin and zoom have to be restored, or whatever is drawn next on this canvas would be shifted
  // and halved.
  assert.deepEqual([canvas.origin.x, canvas.zoomFactor.getScale()], [0, 1])
})
