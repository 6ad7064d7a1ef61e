import { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import { ASIDE, INSET, LEAST_STEP } from './measures.js'
import { EDGE, isOnSheet } from './sheet.js'

/** What a line joins. */
export interface Site {
  box: Rect
  /** A name below it, which lines to the box run through from there. */
  caption: Rect | null
  /** Lines belong to the middles of its sides alone. */
  hasTips: boolean
}

/** A place on a side of a box. */
interface Door {
  place: Point
  isLevel: boolean
  /** Which way it leads: on or back along its axis. */
  step: number
  /** How far it leads through the box's own name. */
  free: number
}

/** Where a side is left, counted from its middle. */
const PLACES = [0, ASIDE, -ASIDE, 2 * ASIDE, -2 * ASIDE]

/** How far from a box its lines turn. */
const TURNS = [24, 36, 48]

/** The ways at right angles between two boxes that one sees at a glance: those with up to two bends, the short ones first. */
export function simpleWays(tail: Site, head: Site): Point[][] {
  const [from, to] = [doorsOf(tail), doorsOf(head)]
  const ways = from.flatMap(a => to.flatMap(b => waysBetween(a, b)))
  return ways
    .filter(way => way.every(isOnSheet))
    .map(way => ({ way, length: lengthOf(way) }))
    .sort((a, b) => a.length - b.length)
    .map(({ way }) => way)
}

function doorsOf({ box: { x1, y1, x2, y2 }, caption, hasTips }: Site): Door[] {
  const [x, y] = [Math.floor((x1 + x2) / 2), Math.floor((y1 + y2) / 2)]
  const places = (length: number) =>
    PLACES.filter(place => place === 0 || (!hasTips && Math.abs(place) <= length / 2 - INSET))
  return [
    ...places(x2 - x1).flatMap(place => [
      { place: new Point(x + place, y1), isLevel: false, step: -1, free: y1 },
      { place: new Point(x + place, y2), isLevel: false, step: 1, free: Math.max(y2, caption?.y2 ?? y2) },
    ]),
    ...places(y2 - y1).flatMap(place => [
      { place: new Point(x1, y + place), isLevel: true, step: -1, free: x1 },
      { place: new Point(x2, y + place), isLevel: true, step: 1, free: x2 },
    ]),
  ]
}

function waysBetween(a: Door, b: Door): Point[][] {
  const [from, to] = [a.place, b.place]
  if (a.isLevel !== b.isLevel) {
    const corner = a.isLevel ? new Point(to.x, from.y) : new Point(from.x, to.y)
    return leads(a, corner) && leads(b, corner) ? [[from, corner, to]] : []
  }
  const over = (at: number) =>
    a.isLevel
      ? [from, new Point(at, from.y), new Point(at, to.y), to]
      : [from, new Point(from.x, at), new Point(to.x, at), to]
  if (a.step === b.step) {
    const outermost = a.step > 0 ? Math.max(a.free, b.free) : Math.min(a.free, b.free)
    return TURNS.map(room => over(Math.max(EDGE, Math.round(outermost + a.step * room))))
  }
  if (!leads(a, to)) return []
  if (Math.abs(a.isLevel ? from.y - to.y : from.x - to.x) < LEAST_STEP)
    return [
      [from, a.isLevel ? new Point(to.x, from.y) : new Point(from.x, to.y)],
      [a.isLevel ? new Point(from.x, to.y) : new Point(to.x, from.y), to],
    ]
  const places = [
    (a.free + b.free) / 2,
    ...TURNS.flatMap(room => [a.free + a.step * room, b.free + b.step * room]),
  ]
  return places
    .filter(at => (at - a.free) * a.step > 0 && (at - b.free) * b.step > 0)
    .map(at => over(Math.round(at)))
}

const leads = ({ place, isLevel, step }: Door, { x, y }: Point): boolean =>
  (isLevel ? x - place.x : y - place.y) * step > 0

/** Each bend counts, too. */
const lengthOf = (way: Point[]): number =>
  way.slice(1).reduce((sum, p, i) => sum + 25 + Math.abs(p.x - way[i].x) + Math.abs(p.y - way[i].y), 0)
