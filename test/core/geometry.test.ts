/*
 * Checks the geometry behind diagrams with small worked cases: moving points between diagram and
 * canvas, hit tests, where lines meet boxes, and tidying the courses of lines. Several methods
 * change the object they are given, so the helpers build a fresh point or list for a case and
 * compare its text afterwards. Texts such as 10:20;30:40 serve both as input and as expected
 * result.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Coord, Font, GridFactor, Point, Points, Rect, ZoomFactor } from 'tessaly/core/graphics.js'

const pt = (x: number, y: number) => new Point(x, y)
const rect = (x1: number, y1: number, x2: number, y2: number) => new Rect(x1, y1, x2, y2)
const points = (text: string) => {
  const list = new Points()
  list.__read(text)
  return list
}
const texts = (p: { x: number; y: number }) =>
  `${Math.round(p.x * 1000) / 1000}:${Math.round(p.y * 1000) / 1000}`
const origin = pt(0, 0)
const grid = new GridFactor(8, 8)

test('diagram and canvas coordinates, with a grid and without', () => {
  const at = (change: (p: Point) => void, x: number, y: number) => {
    const p = pt(x, y)
    change(p)
    return texts(p)
  }
  const { NO_GRID } = GridFactor
  const double = new ZoomFactor(2, 1)
  // 13 goes back to the grid line at 8 and doubles to 16; -13 goes to -8, so snapping cuts toward
  // zero.
  assert.equal(
    at(p => Coord.coordTransform(origin, double, grid, p), 13, -13),
    '16:-16',
  )
  assert.equal(
    at(p => Coord.coordTransform(origin, new ZoomFactor(1, 1), NO_GRID, p), 13.7, -13.7),
    '13:-13',
  )
  assert.equal(
    at(p => Coord.coordRevTransform(pt(10, 10), double, NO_GRID, p), 50, 50),
    '15:15',
  )
  // 50 / 2 - 10 is 15 as above, which the grid then cuts to 8.
  assert.equal(
    at(p => Coord.coordRevTransform(pt(10, 10), double, grid, p), 50, 50),
    '8:8',
  )
})

test('points on rectangles and lines', () => {
  const given = rect(10, 10, 0, 0)
  assert(Coord.ptInRect(5, 5, given))
  // The corners are in order after the hit test, so a caller must not count on x1 still being 10.
  assert.deepEqual(given, rect(0, 0, 10, 10))
  const line = rect(0, 0, 100, 0)
  // The reach is 5 and square at the ends: -5,-5 counts although it lies about 7 from the end
  // point.
  const cases: [number, number, boolean][] = [
    [50, 5, true],
    [50, 6, false],
    [105, 0, true],
    [106, 0, false],
    [-5, -5, true],
  ]
  for (const [x, y, on] of cases) assert.equal(Coord.ptInLine(line, pt(x, y)), on, `${x},${y}`)
  // An offset of 4,-3 is exactly 5 at right angles to this line; 5,-4 comes to 6.4.
  const slanted = rect(0, 0, 30, 40)
  assert(Coord.ptInLine(slanted, pt(15 + 4, 20 - 3)))
  assert(!Coord.ptInLine(slanted, pt(15 + 5, 20 - 4)))
})

test('where a line meets a box', () => {
  const box = rect(0, 0, 100, 50)
  // The line aims at the centre, 50:25. From 200:125 the lower side lies a quarter of the way out,
  // at x 50 + 37.5; a point inside the box gives the centre itself.
  const junctions = { '200:25': '100:25', '200:125': '87.5:50', '60:30': '50:25', '-50:-25': '0:0' }
  for (const [from, to] of Object.entries(junctions)) {
    assert.equal(texts(Coord.junction(box, points(from).getPoint(0))), to, from)
  }
  // -100:-100 says that no upright or level line from the point meets the box; the borders still
  // count, as 100:80 shows.
  const straight = { '150:80': '-100:-100', '50:-20': '50:0', '100:80': '100:50', '-9:20': '0:20' }
  for (const [from, to] of Object.entries(straight)) {
    assert.equal(texts(Coord.orthoJunction(box, points(from).getPoint(0))), to, from)
  }
})

test('places beside a line, and back', () => {
  const cases: [Point, Point, number, string][] = [
    [pt(0, 0), pt(100, 0), Math.PI / 2, '0:-10'],
    [pt(0, 0), pt(0, 0), Math.PI / 2, '0:-10'],
    [pt(0, 0), pt(0, 100), 0, '0:10'],
    [pt(100, 0), pt(0, 0), 0, '-10:-1'],
  ]
  for (const [tail, head, alpha, away] of cases) {
    assert.equal(texts(Coord.getPointAwayLine(tail, head, alpha, 10)), away)
  }
  const { alpha, distance } = Coord.getPolar(rect(10, 10, 110, 10), pt(10, 0))
  assert.deepEqual([alpha.toFixed(4), distance], [(Math.PI / 2).toFixed(4), 10])
  assert.equal(texts(Coord.projectPointOnLine(pt(200, 7), pt(0, 0), pt(100, 0))), '100:0')
  assert.equal(Coord.distanceToLine(pt(103, 4), pt(0, 0), pt(100, 0)), 5)
  assert.equal(Coord.distanceToLine(pt(3, 4), pt(0, 0), pt(0, 0)), 5)
})

test('courses of lines', () => {
  const after = (text: string, change: (list: Points) => void) => {
    const list = points(text)
    change(list)
    return list.__write()
  }
  // The level second passage gets a corner too, which leaves 30:20 doubled.
  assert.equal(
    after('0:0;10:20;30:20', list => list.convObliqueToRectilinear()),
    '0:0;0:20;10:20;30:20;30:20',
  )
  assert.equal(
    after('0:0;0:0;0:10;0:20;10:20', list => list.reduceOrthoLine()),
    '0:0;0:20;10:20',
  )
  assert.equal(
    after('0:0;50:3;100:0;100:90', list => list.reduceLine()),
    '0:0;100:0;100:90',
  )
  assert.equal(
    after('2.5:-2.5;1.4:1.6', list => list.quantize()),
    '3:-2;1:2',
  )
  // Right and bottom lie one past the largest coordinates.
  assert.deepEqual(points('5:5;10:2').getBoundingRect(), rect(5, 2, 11, 6))
  assert.deepEqual(points('0:0;5.5:0').getBoundingRect(), rect(0, 0, 6.5, 1))
})

test('stored texts of fonts and points', () => {
  // A question mark, a missing part or an unreadable size leaves the value the font had, here size
  // 11 and bold.
  const fonts: [string, string][] = [
    ['Arial;14;1', 'Arial;14;1'],
    ['?;16;?', 'Inter;16;1'],
    ['Lato;?;?', 'Lato;11;1'],
    ['Lato;big', 'Lato;11;1'],
  ]
  for (const [text, written] of fonts) {
    const font = new Font('Inter', 11, Font.FS_BOLD)
    font.__read(text)
    assert.equal(font.__write(), written)
  }
  assert.equal(new Font('', 0).__write(), 'Arial;12;0')
  for (const text of ['', '10:20;30:40', '0.5:-3']) assert.equal(points(text).__write(), text)
  assert.equal(points('1:2;x:3;4;5:6').__write(), '1:2;5:6')
})
