/*
 * Measures in the painted output how far down a vertical line reaches when it ends at nodes of
 * different shape. One helper draws and opens the views, and the test compares its results.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Point } from 'tessaly/core/core.js'
import { open, painted } from '../support/drawn.js'
import { edge, live, make, node, relate } from '../support/sheet.js'

/** How far down an arrow reaches that comes straight from above to a view at 200. */
function landing(kind: string, x: number, fields = {}): number {
  const above = node(make('UMLClass'), x - 40, 0, { width: 80, height: 40 })
  const below = node(make(kind, fields), 0, 200, { width: 200, height: 100 })
  const line = edge(relate('UMLDependency', above.model, below.model), above, below, { lineStyle: 0 })
  line.points.points = [new Point(x, 40), new Point(x, 200)]
  open(above, below, line)
  // Takes the y of each painted "x,y" pair; as y grows downwards, the largest is the tip.
  const heights = painted(live(line)).flatMap(each => [...each.matchAll(/[\d.]+,([\d.]+)/g)])
  return Math.round(Math.max(...heights.map(([, y]) => Number(y))))
}

test('lines lead on to the shape of a node, not only to the box around it', () => {
  const templateParameters = [make('UMLTemplateParameter', { name: 'T' })]
  const found = {
    tab: landing('UMLPackage', 50),
    besideTab: landing('UMLPackage', 150),
    ellipse: landing('UMLUseCase', 20),
    plain: landing('UMLClass', 50),
    template: landing('UMLClass', 50, { templateParameters }),
  }
  // The ellipse has its centre at 100, 250: at x 20 its upper edge is 50 × 0.6 = 30 above that,
  // hence 220.
  assert.deepEqual(found, { tab: 200, besideTab: 214, ellipse: 220, plain: 200, template: 218 })
})
