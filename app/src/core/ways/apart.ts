// How lines between the same two views keep apart.
import { distance, grown, normalizeRect, wayInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import { EdgeParasiticView, findAnchor } from '../views/parasitic-views.js'
import { ALIKE, INSET } from './measures.js'
import { isOnSheet } from './sheet.js'

/** How far lines between the same two views run apart, so that a name has room between them. */
const APART = 30

/** How far from its ends such a line turns, where it is long enough: there it has its marks. */
const LEAST_END = 20

/** The same at right angles, where the sides that they leave from are long enough. */
const SQUARE_APART = 26
const LEAST_APART = 12

export function meets(edge: EdgeView, boxes: Rect[]): boolean {
  const course = edge.getCourse()
  return boxes.some(each => wayInRect(course, each))
}

/** Whether two lines between the same views can't be told apart. */
export function liesOn(edge: EdgeView, other: EdgeView): boolean {
  const [course, beside] = [edge.getCourse(), other.getCourse()]
  if (!edge.isRectilinear()) return wayInRect(beside, squareAround(halfwayOn(course), APART / 2))
  return partsOf(beside).some(part => wayInRect(course, grown(part, ALIKE)))
}

/** Gives a line two bends, so that it runs beside the straight way. Answers whether there was room. */
export function bow(edge: EdgeView, others: EdgeView[], obstacles: Rect[]): boolean {
  const [from, to] = [edge.points.points[0], edge.points.points.at(-1)!]
  const length = distance(from, to) || 1
  const [right, down] = [(to.x - from.x) / length, (to.y - from.y) / length]
  const at = (along: number, away: number) =>
    new Point(from.x + along * right + away * down, from.y + along * down - away * right)
  const sideOf = ({ x, y }: Point) => Math.sign(Math.round((x - from.x) * down - (y - from.y) * right))
  const fuller = others.reduce((sum, other) => sum + sideOf(halfwayOn(other.getCourse())), 0)
  const sides = fuller > 0 ? [-1, 1] : [1, -1]
  const ways = others.flatMap((_, i) => sides.map(side => side * APART * (i + 1)))
  const turn = Math.min(length / 3, Math.max(length / 4, LEAST_END))
  return ways.some(away => {
    edge.points.points = [from, at(turn, away), at(length - turn, away), to]
    edge.recalcPoints(null)
    return !others.some(other => liesOn(edge, other)) && !meets(edge, obstacles) && isWhole(edge)
  })
}

/** Whether all of a line can be seen. */
export const isWhole = ({ points }: EdgeView): boolean => points.points.every(isOnSheet)

/** Where a line can't run if it is to be told apart from another one. */
export function areasBeside(other: EdgeView, edge: EdgeView): Rect[] {
  if (!edge.isRectilinear()) return [squareAround(halfwayOn(other.getCourse()), APART - 1)]
  const ends = [edge.tail!, edge.head!].map(end => end.getBoundingBox())
  return partsOf(other.getCourse()).map(part => {
    const isLevel = part.y1 === part.y2
    if (!isLevel && part.x1 !== part.x2) return squareAround(part.getCenter(), LEAST_APART)
    const side = Math.min(...ends.map(end => (isLevel ? end.getHeight() : end.getWidth())))
    const away = Math.max(LEAST_APART, Math.min(SQUARE_APART, Math.floor(side / 2) - INSET)) - 1
    const [x, y] = isLevel ? [0, away] : [away, 0]
    return new Rect(part.x1 - x, part.y1 - y, part.x2 + x, part.y2 + y)
  })
}

const halfwayOn = (course: Point[]): Point =>
  findAnchor(course, EdgeParasiticView.EP_MIDDLE)?.[0] ?? course[0]

/** The straight parts of a line. */
export function partsOf(course: Point[]): Rect[] {
  return course.slice(1).map((p, i) => {
    const part = new Rect(course[i].x, course[i].y, p.x, p.y)
    normalizeRect(part)
    return part
  })
}

const squareAround = ({ x, y }: Point, half: number) => new Rect(x - half, y - half, x + half, y + half)
