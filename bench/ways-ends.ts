/** What a reader stumbles over where lines end: at their marks, at tips and middles of boxes, and in names below these. */
import type { Box, Fault, Line, Mark, Picture, Row, Text } from './ways-faults.js'
import {
  type Area,
  betweenAreas,
  distance,
  grown,
  holds,
  lengthOf,
  lineWithin,
  middleOf,
  partsOf,
  type Spot,
  sharedLength,
  stretchWithin,
} from './ways-geometry.js'

/** So far beside a tip or a middle one sees it. */
const BESIDE_TIP = 3
const BESIDE_MIDDLE = 1.5

/** A shorter step looks like a slip. */
const LEAST_STEP = 12

interface End {
  line: Line
  mark: Mark | null
  /** Where it meets the border, and where one sees it begin: below a name that stands there. */
  border: Spot
  place: Spot
  next: Spot
  home: string
  isTail: boolean
}

export function faultsOfEnds({ boxes, lines, texts }: Picture): Fault[] {
  const faults: Fault[] = []
  const byId = new Map(boxes.map(box => [box.id, box]))
  const visible = lines.filter(({ isAxis }) => !isAxis)
  const captions = new Map(texts.filter(({ isCaption }) => isCaption).map(text => [text.owner, text]))
  const ends = visible.flatMap(line => endsOf(line, captions))
  for (const end of ends) {
    const { line, mark, place, next } = end
    const about = `${line.name} ${end.isTail ? 'tail' : 'head'}`
    const note = (row: Row, what: string, other = '') => {
      const where = { x1: place.x - 12, y1: place.y - 12, x2: place.x + 12, y2: place.y + 12 }
      faults.push({
        row,
        about: [line.id, String(end.isTail), other],
        text: `${about} ${what}`,
        place: where,
      })
    }
    const isBent = line.corners.length > 2 && line.tail !== line.head
    if (mark && isBent && line.style !== 'curved' && distance(place, next) < mark.length)
      note('cramped', `turns after ${Math.round(distance(place, next))}, in its mark`)
    for (const other of mark ? visible : []) {
      if (other === line || (other.tree !== undefined && other.tree === line.tree)) continue
      if (ends.some(each => each.line === other && arriveTogether(end, each))) continue
      if (lineWithin(seenFrom(end, other.spots), areaOf(mark!)) > 1)
        note('marked', `has ${other.name} in its mark`, other.id)
    }
    const box = byId.get(end.home)
    if (
      line.style === 'square' &&
      line.tail !== line.head &&
      box?.hasTips &&
      missesTip(end, box, ends, boxes)
    )
      note('tipped', 'misses a free tip')
    const caption = captions.get(end.home)
    if (caption && comesBack(end, caption)) note('turned', `turns in "${caption.text}"`)
    if (line.style === 'square' && caption && place !== end.border && hasFreeWay(line, byId, visible, texts))
      note('named', `runs through "${caption.text}"`)
  }
  for (const line of visible) {
    const middles = wayInLine(line, byId, visible)
    if (!middles) continue
    const [from, to] = middles
    const across = Math.abs(from.x - to.x) < Math.abs(from.y - to.y) ? 'x' : 'y'
    const away = Math.max(...line.spots.map(spot => Math.abs(spot[across] - from[across])))
    if (away <= BESIDE_MIDDLE) continue
    const text = `${line.name} misses the middles by ${Math.round(away)}`
    const place = {
      x1: Math.min(from.x, to.x),
      y1: Math.min(from.y, to.y),
      x2: Math.max(from.x, to.x),
      y2: 0,
    }
    faults.push({ row: 'askew', about: [line.id], text, place: { ...place, y2: Math.max(from.y, to.y) } })
  }
  return faults
}

function endsOf(line: Line, captions: Map<string, Text>): End[] {
  return [true, false].map(isTail => {
    const [border, next] = isTail ? line.corners : line.corners.toReversed()
    const home = isTail ? line.tail : line.head
    const caption = captions.get(home)
    const [, until] = (caption && stretchWithin(border, next, caption)) ?? [0, 0]
    const at = (part: number) => ({
      x: border.x + part * (next.x - border.x),
      y: border.y + part * (next.y - border.y),
    })
    const mark = isTail ? line.marks[0] : line.marks[1]
    return { line, mark, border, place: until > 0 ? at(until) : border, next, home, isTail }
  })
}

/** Whether a line turns within the name below its own symbol, or runs through that later. A slanted one begins below it. */
function comesBack({ line, isTail }: End, caption: Area): boolean {
  const inner = grown(caption, -2)
  const isInside = ({ x, y }: Spot) => holds(inner, { x1: x, y1: y, x2: x, y2: y }, 0)
  const [, ...rest] = isTail ? line.corners : line.corners.toReversed()
  while (line.style !== 'square' && rest.length > 1 && isInside(rest[0])) rest.shift()
  return rest.slice(0, -1).some(isInside) || lineWithin(rest, inner) > 1
}

/** What a mark covers, counted from the end of its line and along that. */
const areaOf = ({ length, half }: Mark): Area => ({ x1: 1, y1: -half, x2: length, y2: half })

function seenFrom({ place, next }: End, spots: Spot[]): Spot[] {
  const length = distance(place, next) || 1
  const [right, down] = [(next.x - place.x) / length, (next.y - place.y) / length]
  return spots.map(({ x, y }) => {
    const [dx, dy] = [x - place.x, y - place.y]
    return { x: dx * right + dy * down, y: dy * right - dx * down }
  })
}

/** Arrows of one kind at one place look like one arrow. Two crow's feet there would look like one relationship. */
const arriveTogether = (a: End, b: End): boolean =>
  a.home === b.home &&
  distance(a.place, b.place) <= 8 &&
  !a.mark!.isCount &&
  a.mark!.length === b.mark?.length

const tipsOf = ({ x1, y1, x2, y2 }: Area): Spot[] => {
  const { x, y } = middleOf({ x1, y1, x2, y2 })
  return [
    { x, y: y1 },
    { x, y: y2 },
    { x: x1, y },
    { x: x2, y },
  ]
}

/** Whether an end lies beside the tips of a box, although one of these is free. */
function missesTip({ line, border }: End, box: Box, ends: End[], boxes: Box[]): boolean {
  const isPlain = line.corners.length === 2 // better a little beside a tip than a step
  const tips = tipsOf(box)
  const least = isPlain ? LEAST_STEP : BESIDE_TIP + 1
  if (tips.some(tip => distance(tip, border) <= least)) return false
  const { x, y } = middleOf(box)
  return tips.some(tip => {
    const isTaken = ends.some(
      end => end.line !== line && end.home === box.id && distance(end.border, tip) < 10,
    )
    const outside = { x: tip.x + 24 * Math.sign(tip.x - x), y: tip.y + 24 * Math.sign(tip.y - y) }
    const isClosed = boxes.some(
      each =>
        each !== box && !each.isOpen && !box.within.includes(each.id) && lineWithin([tip, outside], each) > 0,
    )
    return !isTaken && !isClosed && outside.x > 0 && outside.y > 0
  })
}

/** The straight way between two boxes in line, where nothing but this line needs it. */
function wayInLine(line: Line, boxes: Map<string, Box>, lines: Line[]): [Spot, Spot] | null {
  const [tail, head] = [boxes.get(line.tail), boxes.get(line.head)]
  if (!tail || !head || tail === head || tail.hasAxis || head.hasAxis) return null
  const [from, to] = [middleOf(tail), middleOf(head)]
  const isInLine = Math.abs(from.x - to.x) <= 1 || Math.abs(from.y - to.y) <= 1
  if (!isInLine || betweenAreas(tail, head) < 8) return null
  if (tail.within.includes(head.id) || head.within.includes(tail.id)) return null
  const ends = [line.tail, line.head]
  const others = lines.filter(other => other !== line)
  if (others.some(other => ends.includes(other.tail) && ends.includes(other.head))) return null
  const isInTheWay = (box: Box) =>
    box !== tail &&
    box !== head &&
    !box.isOpen &&
    !tail.within.includes(box.id) &&
    !head.within.includes(box.id) &&
    lineWithin([from, to], grown(box, 6)) > 0
  if ([...boxes.values()].some(isInTheWay)) return null
  const isShared = others.some(other => partsOf(other.spots).some(part => sharedLength([from, to], part) > 4))
  return isShared ? null : [from, to]
}

/** Whether a line could run as simply as it does without meeting a name, a box or another line. */
function hasFreeWay(line: Line, boxes: Map<string, Box>, lines: Line[], texts: Text[]): boolean {
  const [tail, head] = [boxes.get(line.tail), boxes.get(line.head)]
  if (!tail || !head) return false
  const others = lines.filter(other => other !== line).flatMap(other => partsOf(other.spots))
  const isInTheWay = (box: Box) =>
    box !== tail &&
    box !== head &&
    !box.isOpen &&
    !tail.within.includes(box.id) &&
    !head.within.includes(box.id)
  const areas = [...[...boxes.values()].filter(isInTheWay), ...texts.filter(({ owner }) => owner !== line.id)]
  return simpleWays(tail, head).some(
    way =>
      way.length <= line.corners.length &&
      lengthOf(way) <= lengthOf(line.corners) + 40 &&
      way.every(({ x, y }) => x > 4 && y > 4) &&
      areas.every(area => lineWithin(way, grown(area, 4)) === 0) &&
      lineWithin(way, tail) + lineWithin(way, head) < 2 &&
      others.every(part => partsOf(way).every(each => sharedLength(each, part) === 0)),
  )
}

/** Ways at right angles with two bends at most, from the middle of a side to that of another one. */
function simpleWays(tail: Box, head: Box): Spot[][] {
  const [from, to] = [tipsOf(tail), tipsOf(head)]
  const ways: Spot[][] = []
  for (const [i, a] of from.entries()) {
    for (const [j, b] of to.entries()) {
      const [isUpright, endsUpright] = [i < 2, j < 2]
      if (isUpright !== endsUpright) {
        ways.push([a, isUpright ? { x: a.x, y: b.y } : { x: b.x, y: a.y }, b])
        continue
      }
      const [low, high] = isUpright ? [tail.y1, tail.y2] : [tail.x1, tail.x2]
      const [least, most] = isUpright ? [head.y1, head.y2] : [head.x1, head.x2]
      for (const at of [
        Math.min(low, least) - 24,
        Math.max(high, most) + 24,
        (Math.max(low, least) + Math.min(high, most)) / 2,
      ])
        ways.push([
          a,
          isUpright ? { x: a.x, y: at } : { x: at, y: a.y },
          isUpright ? { x: b.x, y: at } : { x: at, y: b.y },
          b,
        ])
    }
  }
  return ways
}
