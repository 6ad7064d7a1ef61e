import { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import { ASIDE, INSET } from './measures.js'
import { isOnSheet } from './sheet.js'

/** A place on a side of a box, with the direction that leads away from there. */
interface Door extends Point {
  right: number
  down: number
}

/** Where a side is left, counted from its middle. */
const PLACES = [0, ASIDE, -ASIDE, 2 * ASIDE, -2 * ASIDE]

/** How far from a box its lines turn. */
const TURNS = [24, 36, 48]

/**
 * The ways at right angles between two boxes that one sees at a glance: straight ones, and those with up to three bends.
 * The short ones come first.
 */
export function simpleWays(tail: Rect, head: Rect, tailHasTips: boolean, headHasTips: boolean): Point[][] {
  const [from, to] = [doorsOf(tail, tailHasTips), doorsOf(head, headHasTips)]
  const ways = from.flatMap(a => to.flatMap(b => waysBetween(a, b, tail, head)))
  return ways
    .filter(way => way.every(isOnSheet))
    .map(way => ({ way, length: lengthOf(way) + 25 * way.length }))
    .sort((a, b) => a.length - b.length)
    .map(({ way }) => way)
}

function doorsOf({ x1, y1, x2, y2 }: Rect, hasTips: boolean): Door[] {
  const [x, y] = [Math.floor((x1 + x2) / 2), Math.floor((y1 + y2) / 2)]
  const places = (length: number) =>
    PLACES.filter(step => step === 0 || (!hasTips && Math.abs(step) <= length / 2 - INSET))
  const door = (x: number, y: number, right: number, down: number) =>
    Object.assign(new Point(x, y), { right, down }) as Door
  return [
    ...places(x2 - x1).flatMap(step => [door(x + step, y1, 0, -1), door(x + step, y2, 0, 1)]),
    ...places(y2 - y1).flatMap(step => [door(x1, y + step, -1, 0), door(x2, y + step, 1, 0)]),
  ]
}

function waysBetween(a: Door, b: Door, tail: Rect, head: Rect): Point[][] {
  const isLevel = a.right !== 0
  if (isLevel !== (b.right !== 0)) {
    const corner = isLevel ? new Point(b.x, a.y) : new Point(a.x, b.y)
    return leads(a, corner) && leads(b, corner) ? [[a, corner, b]] : []
  }
  const over = (at: number) =>
    isLevel ? [a, new Point(at, a.y), new Point(at, b.y), b] : [a, new Point(a.x, at), new Point(b.x, at), b]
  const step = isLevel ? a.right : a.down
  if (step !== (isLevel ? b.right : b.down)) {
    const [start, end] = isLevel ? [a.x, b.x] : [a.y, b.y]
    if ((end - start) * step <= 0) return []
    if (isLevel ? a.y === b.y : a.x === b.x) return [[a, b]]
    const middle = Math.round((start + end) / 2)
    const places = [middle, ...TURNS.flatMap(room => [start + step * room, end - step * room])]
    return places.filter(at => (at - start) * step > 0 && (end - at) * step > 0).map(over)
  }
  const outermost = isLevel
    ? step > 0
      ? Math.max(tail.x2, head.x2)
      : Math.min(tail.x1, head.x1)
    : step > 0
      ? Math.max(tail.y2, head.y2)
      : Math.min(tail.y1, head.y1)
  return TURNS.map(room => over(Math.round(outermost + step * room)))
}

const leads = (door: Door, { x, y }: Point): boolean =>
  (x - door.x) * door.right + (y - door.y) * door.down > 0

const lengthOf = (way: Point[]): number =>
  way.reduce(
    (sum, p, i) => (i > 0 ? sum + Math.abs(p.x - way[i - 1].x) + Math.abs(p.y - way[i - 1].y) : 0),
    0,
  )
