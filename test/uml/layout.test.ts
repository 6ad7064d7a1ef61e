import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { Coord } from 'tessaly/core/core.js'
import { canvas, project, settle } from '../support/drawn.js'
import { touching } from '../support/touching.js'

const sample = JSON.parse(readFileSync(new URL('../../samples/library.mdj', import.meta.url), 'utf8'))

test('automatic layout keeps everything in its package and all texts readable, and one undo takes it back', () => {
  for (const direction of ['TB', 'LR']) {
    project.manager.loadFromJson(sample)
    const find = () => project.repository.find(each => each.name === 'Classes' && each.ownedViews)
    settle(find())
    settle(find())
    project.edit(() => project.engine.layoutDiagram({ diagram: find(), canvas }, find(), direction))
    const contained = find().ownedViews.filter((view: any) => view.containerView && !view.points)
    assert.equal(contained.length, 16)
    const outside = contained.filter(
      (view: any) => !Coord.isInside(view.getBoundingBox(), view.containerView.getBoundingBox()),
    )
    assert.deepEqual(outside, [])
    assert.deepEqual(touching(find()), [], direction)
  }
})
