/*
 * Asks findFreePlace for a place on small diagrams written as text, and compares the upper left
 * corner of the result. The wanted box is passed with its full size, and the optional beside is
 * the box of the node that it is added to.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Rect } from 'tessaly/core/core.js'
import { findFreePlace } from '../../app/extensions/essential/uml/free-space.js'
import { draw } from '../support/draw.js'
import { loadNotation, sketch } from '../support/model.js'
import { TestProject } from '../support/project.js'

// The notation has to be loaded before a test draws anything.
await loadNotation(sketch)

test('a new node goes where it is wanted, else to the nearest place that hides nothing', () => {
  const { root } = new TestProject()
  const drawing = 'Group G 300,0 300x200; Box A 100,100; Box B 320,100 in G; Box C 100,300; Line A C'
  for (const [place, expected] of [
    ['10,10', '10,10'],
    ['100,90', '100,50'], // above A
    ['120,200', '160,200'], // not on the line from A to C
    ['330,110', '330,150'], // below B, and still in the group
  ]) {
    const [x, y] = place.split(',').map(Number)
    // The box is 60 by 40. Wanted at 100,90 it would cover A, so it moves up to 50 and ends at 90,
    // 10 above A.
    const { x1, y1 } = findFreePlace(draw(root, drawing)(), new Rect(x, y, x + 60, y + 40))
    assert.equal(`${x1},${y1}`, expected, place)
  }
})

test('what is added beside a node within something large lies in that or outside, not across its border', () => {
  const { root } = new TestProject()
  const diagram = draw(root, 'Group G 100,0 600x400; Box A 150,100')()
  const beside = new Rect(150, 100, 210, 140)
  const placeOf = (x: number) => {
    const { x1, y1 } = findFreePlace(diagram, new Rect(x, 100, x + 60, 140), { beside })
    return `${x1},${y1}`
  }
  assert.equal(placeOf(0), '0,100', 'outside')
  // From 80 to 140 the box would cross the group's border at 100. It moves left to 20 and ends at
  // 80, clear of it.
  assert.equal(placeOf(80), '20,100')
  assert.equal(placeOf(100), '100,40', 'above the node')
})

test('what finds no room in something large leaves it instead of hiding what lies there', () => {
  const { root } = new TestProject()
  const diagram = draw(root, 'Group G 100,100 200x60; Box A 110,110; Box B 200,110')()
  const beside = new Rect(110, 110, 190, 150)
  const { x1, y1 } = findFreePlace(diagram, new Rect(200, 110, 260, 150), { beside })
  // A and B fill the group, so the box goes above it: from 50 to 90, with the group's top at 100.
  assert.equal(`${x1},${y1}`, '200,50')
})

test('between lifelines without room, a new node covers their axes, but no head', () => {
  const { root } = new TestProject()
  const lefts = Array.from({ length: 20 }, (_, i) => i * 60)
  const view = draw(root, lefts.map(x => `Group ${x} ${x},0 40x900`).join(';'))
  // Only the upper 40 of each lifeline counts as solid; otherwise its whole height of 900 would be
  // in the way.
  for (const x of lefts) Object.assign(view(`${x}`), { getSolidParts: () => [new Rect(x, 0, x + 40, 40)] })
  const { x1, y1 } = findFreePlace(view(), new Rect(550, 0, 650, 50))
  // Gaps of 20 cannot take a width of 100, so the box keeps its x and moves just below the heads.
  assert.equal(`${x1},${y1}`, '550,60')
})
