/** Finds what a reader of a diagram would stumble over, by nothing but the places of boxes, lines and texts. */
import { faultsOfEnds } from './ways-ends.js'
import {
  type Area,
  betweenAreas,
  distance,
  grown,
  holds,
  lengthOf,
  lengthWithin,
  lineWithin,
  middleOf,
  nearestOnLine,
  overlap,
  partsOf,
  type Spot,
  sharedLength,
  shortestWay,
  toLine,
} from './ways-geometry.js'

export interface Box extends Area {
  id: string
  name: string
  /** The boxes in which it lies by its model, or on whose border. */
  within: string[]
  /** Lanes, fragments and the like: lines may run through them. */
  isOpen: boolean
  /** The head of a lifeline: lines end anywhere below it. */
  hasAxis: boolean
  /** Part of an activity or a process: no line runs where the next one begins. */
  isLane: boolean
  /** A diamond or a small symbol: lines at right angles belong to the middles of its sides. */
  hasTips: boolean
}

/** An arrowhead, a crow's foot or the like at the end of a line. */
export interface Mark {
  length: number
  half: number
  /** It tells how many there are. */
  isCount: boolean
}

export interface Line {
  id: string
  name: string
  /** As it is drawn: a curve has many. */
  spots: Spot[]
  corners: Spot[]
  marks: [tail: Mark | null, head: Mark | null]
  tail: string
  head: string
  /** Lines of one tree share their trunk. */
  tree?: string
  /** Nobody takes a text for that of a link to a note, or of a lifeline's axis. */
  canBeNamed: boolean
  isAxis?: boolean
  style: 'square' | 'slanted' | 'curved'
}

export interface Text extends Area {
  id: string
  text: string
  /** The box or the line that it belongs to. */
  owner: string
  /** It stands beside its owner, not in it. */
  isBeside: boolean
  /** It is the name below a symbol, before which that one's lines end. */
  isCaption: boolean
}

export interface Picture {
  boxes: Box[]
  lines: Line[]
  texts: Text[]
}

export const rows = {
  through: 'lines through boxes',
  along: 'lines along a border',
  shared: 'lines on one another',
  outside: 'lines off the sheet',
  around: 'lines far around',
  bent: 'lines with needless bends',
  marked: 'marks with another line in them',
  cramped: 'marks without room',
  tipped: 'lines beside a free tip',
  askew: 'lines beside what is in line',
  named: 'lines through their names',
  turned: 'lines that turn in their names',
  hidden: 'lines on the border of a lane',
  kept: 'lines still bent for what has left',
  copied: 'pasted lines that have changed',
  struck: 'texts struck by a line',
  misread: 'texts at another line or symbol',
  covering: 'texts on something',
  cut: 'texts off the sheet',
  placed: 'new boxes on something',
  strayed: 'new boxes out of lane or system',
  apart: 'new boxes far away or before others',
  sided: 'new ideas on another side or column',
  piled: 'boxes on one another or outside',
  lost: 'edits that undo leaves traces of',
}

export type Row = keyof typeof rows

export interface Fault {
  row: Row
  /** What it is about; the same fault has the same ones after an edit. */
  about: string[]
  text: string
  place: Area
}

export function findFaults(picture: Picture): Fault[] {
  return [
    ...faultsOfLines(picture),
    ...faultsOfEnds(picture),
    ...faultsOfTexts(picture),
    ...faultsOfBoxes(picture),
  ]
}

const boxAround = (spots: Spot[]): Area => ({
  x1: Math.min(...spots.map(({ x }) => x)),
  y1: Math.min(...spots.map(({ y }) => y)),
  x2: Math.max(...spots.map(({ x }) => x)),
  y2: Math.max(...spots.map(({ y }) => y)),
})

/** Whether a box holds an end of a line, not only on its border. */
function holdsEnd(box: Box, line: Line, boxes: Map<string, Box>): boolean {
  return [line.tail, line.head].some(id => {
    const end = boxes.get(id)
    return !!end && end !== box && overlap(grown(box, -8), grown({ ...middleAsArea(end) }, 1))
  })
}

const middleAsArea = (area: Area): Area => {
  const { x, y } = middleOf(area)
  return { x1: x, y1: y, x2: x, y2: y }
}

function runsThrough(line: Line, box: Box, boxes: Map<string, Box>): boolean {
  if (box.isOpen || holdsEnd(box, line, boxes)) return false
  const isEnd = line.tail === box.id || line.head === box.id
  const bears = [line.tail, line.head].some(id => boxes.get(id)?.within.includes(box.id)) // a port on its border
  const [width, height] = [box.x2 - box.x1, box.y2 - box.y1]
  const inner = isEnd
    ? { x1: box.x1 + width / 4, x2: box.x2 - width / 4, y1: box.y1 + height / 4, y2: box.y2 - height / 4 }
    : grown(box, bears ? -8 : -2)
  return lineWithin(line.spots, inner) > 1
}

function faultsOfLines({ boxes, lines, texts }: Picture): Fault[] {
  const faults: Fault[] = []
  const byId = new Map(boxes.map(box => [box.id, box]))
  const visible = lines.filter(({ isAxis }) => !isAxis)
  for (const [index, line] of visible.entries()) {
    const { spots } = line
    const note = (row: Row, text: string, other = '') =>
      faults.push({ row, about: [line.id, other], text: `${line.name} ${text}`, place: boxAround(spots) })
    if (spots.some(({ x, y }) => x < 0 || y < 0)) note('outside', 'leaves the sheet')
    for (const box of boxes) {
      if (runsThrough(line, box, byId)) note('through', `runs through ${box.name}`, box.id)
      else if (!box.isOpen && runsAlong(spots, box))
        note('along', `runs along the border of ${box.name}`, box.id)
      else if (box.isLane && liesOnBorder(spots, box))
        note('hidden', `lies on the border of ${box.name}`, box.id)
    }
    for (const other of visible.slice(index + 1)) {
      if (isTogether(line, other) || [line.tail, line.head].includes(other.id)) continue
      if ([other.tail, other.head].includes(line.id)) continue
      const shared = partsOf(spots).reduce(
        (sum, part) => sum + partsOf(other.spots).reduce((sum, each) => sum + sharedLength(part, each), 0),
        0,
      )
      if (shared > 16) note('shared', `runs on ${other.name} for ${Math.round(shared)}`, other.id)
    }
    if (isFarAround(line, boxes, byId)) note('around', `runs far around: ${Math.round(lengthOf(spots))} long`)
    else if (hasNeedlessBends(line, visible, boxes, texts, byId)) note('bent', 'has needless bends')
  }
  return faults
}

const isTogether = (a: Line, b: Line) => a.tree !== undefined && a.tree === b.tree

/** Whether a line runs on a side of a box. It may cross that as flatly as it likes. */
function liesOnBorder(spots: Spot[], { x1, y1, x2, y2 }: Area): boolean {
  const corners = [
    { x: x1, y: y1 },
    { x: x2, y: y1 },
    { x: x2, y: y2 },
    { x: x1, y: y2 },
    { x: x1, y: y1 },
  ]
  return partsOf(corners).some(side => partsOf(spots).some(part => sharedLength(side, part) > 24))
}

/** Whether a line keeps to a side of a box, so that it can't be told from it. */
function runsAlong(spots: Spot[], { x1, y1, x2, y2 }: Area): boolean {
  const near = 3
  const sides = [
    { x1, y1: y1 - near, x2, y2: y1 + near },
    { x1, y1: y2 - near, x2, y2: y2 + near },
    { x1: x1 - near, y1, x2: x1 + near, y2 },
    { x1: x2 - near, y1, x2: x2 + near, y2 },
  ]
  return sides.some(side => partsOf(spots).some(([a, b]) => lengthWithin(a, b, side) > 24))
}

function isFarAround(line: Line, boxes: Box[], byId: Map<string, Box>): boolean {
  const [tail, head] = [byId.get(line.tail), byId.get(line.head)]
  if (!tail || !head || tail === head || tail.hasAxis || overlap(grown(tail, 2), head)) return false
  const length = lengthOf(line.spots)
  if (length < 1.4 * betweenAreas(tail, head) + 60) return false
  const others = boxes.filter(
    box => box !== tail && box !== head && !box.isOpen && !holdsEnd(box, line, byId),
  )
  return (
    length >
    1.4 *
      shortestWay(
        tail,
        head,
        others.filter(box => !overlap(box, tail) && !overlap(box, head)),
      ) +
      60
  )
}

function hasNeedlessBends(
  line: Line,
  lines: Line[],
  boxes: Box[],
  texts: Text[],
  byId: Map<string, Box>,
): boolean {
  const { corners, tail, head } = line
  const parts = partsOf(corners)
  if (parts.length < 2 || tail === head) return false
  if (line.style !== 'curved' && parts.some(([a, b]) => distance(a, b) < 8)) return true
  const [from, to] = [byId.get(tail), byId.get(head)]
  if (line.style !== 'slanted' || !from || !to) return false
  const straight = [middleOf(from), middleOf(to)]
  const isTwin = (other: Line) => [other.tail, other.head].sort().join() === [tail, head].sort().join()
  const isInTheWay = (box: Box) => box !== from && box !== to && !box.isOpen && !holdsEnd(box, line, byId)
  return !(
    lines.some(other => other !== line && (isTwin(other) || runsBeside(straight, other))) ||
    boxes.some(box => isInTheWay(box) && lineWithin(straight, grown(box, 10)) > 0) ||
    texts.some(({ owner, ...area }) => owner !== line.id && lineWithin(straight, grown(area, 2)) > 0)
  )
}

/** Whether a line comes so near to another one, running nearly the same way, that it had better go elsewhere. */
function runsBeside(straight: Spot[], other: Line): boolean {
  const [a, b] = straight
  return partsOf(other.spots).some(([c, d]) => {
    const [one, two] = [distance(a, b), distance(c, d)]
    const turn = Math.abs((b.x - a.x) * (d.y - c.y) - (b.y - a.y) * (d.x - c.x)) / (one * two || 1)
    return turn < 0.26 && [c, d].some(spot => distance(spot, nearestOnLine(spot, straight)) < 16)
  })
}

function faultsOfTexts({ boxes, lines, texts }: Picture): Fault[] {
  const faults: Fault[] = []
  const byId = new Map(boxes.map(box => [box.id, box]))
  const lineOf = new Map(lines.map(line => [line.id, line]))
  for (const [index, text] of texts.entries()) {
    const note = (row: Row, what: string, other = '') =>
      faults.push({ row, about: [text.id, other], text: `"${text.text}" ${what}`, place: text })
    const inner = grown(text, -1)
    if (text.x1 < 0 || text.y1 < 0) note('cut', 'is cut off')
    const own = lineOf.get(text.owner)
    const home = byId.get(text.owner)
    for (const line of lines) {
      if (home && !text.isBeside && runsThrough(line, home, byId)) continue // one fault is enough
      if (line === own && distance(middleOf(text), nearestOnLine(middleOf(text), line.spots)) < 3) continue // it belongs there
      if (lineWithin(seenPart(line, text), inner) > 3) note('struck', `is struck by ${line.name}`, line.id)
    }
    for (const other of texts.slice(index + 1)) {
      if ((text.isBeside || other.isBeside) && overlap(text, other, 1))
        note('covering', `touches "${other.text}"`, other.id)
    }
    if (!text.isBeside) continue
    const box = boxes.find(box => liesWrongly(text, box, own, byId))
    if (box) note('covering', `lies on ${box.name}`, box.id)
    const nearer = own ? misreadAt(text, own, lines, boxes) : symbolNearer(text, texts, byId)
    if (nearer) note('misread', nearer)
  }
  return faults
}

/** A line ends before the name below its own symbol, but at right angles it may turn there. */
function seenPart({ spots, tail, head, style }: Line, { owner, isCaption }: Text): Spot[] {
  if (!isCaption || (owner !== tail && owner !== head)) return spots
  return style === 'square' ? spots.slice(owner === tail ? 1 : 0, owner === head ? -1 : undefined) : []
}

/** Beside what lies in a box a text may stand there, too, but not on the border, and not in any other one. */
function liesWrongly(text: Text, box: Box, own: Line | undefined, byId: Map<string, Box>): boolean {
  if (box.isOpen || !overlap(text, box, 2)) return false
  if (!holds(box, text, 1)) return true
  const owners = own ? [own.tail, own.head] : [text.owner]
  return !owners.some(id => id !== box.id && byId.has(id) && overlap(box, byId.get(id)!, 2))
}

function misreadAt(text: Text, own: Line, lines: Line[], boxes: Box[]): string | undefined {
  const away = toLine(text, own.spots)
  if (away > 60) return `stands ${Math.round(away)} away from ${own.name}`
  const rival = lines.find(line => line !== own && line.canBeNamed && toLine(text, line.spots) <= away)
  if (rival) return `stands nearer to ${rival.name} than to ${own.name}`
  const middle = middleOf(text)
  const nearest = nearestOnLine(middle, own.spots)
  const wall = boxes.find(
    box =>
      !box.isOpen &&
      ![own.tail, own.head].includes(box.id) &&
      lengthWithin(middle, nearest, box) > 0 &&
      !holds(box, text),
  )
  return wall && `stands behind ${wall.name}`
}

function symbolNearer(text: Text, texts: Text[], byId: Map<string, Box>): string | undefined {
  const own = byId.get(text.owner)
  if (!own) return
  const awayFrom = (box: Box) => [Math.round(betweenAreas(text, box)), betweenAreas(text, middleAsArea(box))]
  const [away, further] = awayFrom(own)
  for (const other of texts) {
    const symbol = other.isBeside && other.owner !== text.owner && byId.get(other.owner)
    if (!symbol) continue
    const [near, nearer] = awayFrom(symbol)
    if (near < away || (near === away && nearer <= further))
      // small ones in a row may both lie beside it
      return `stands nearer to ${symbol.name} than to ${own.name}`
  }
}

function faultsOfBoxes({ boxes }: Picture): Fault[] {
  const faults: Fault[] = []
  for (const [index, box] of boxes.entries()) {
    const note = (text: string, other = '') =>
      faults.push({ row: 'piled', about: [box.id, other], text: `${box.name} ${text}`, place: box })
    if (box.x1 < 0 || box.y1 < 0) note('leaves the sheet')
    const [outer] = boxes.filter(({ id }) => id === box.within[0])
    if (outer && !sitsOnBorder(box, outer) && !holds(outer, box))
      note(`lies outside of ${outer.name}`, outer.id)
    for (const other of boxes.slice(index + 1)) {
      if (box.isOpen || other.isOpen || box.within.includes(other.id) || other.within.includes(box.id))
        continue
      if (overlap(box, other, 2) && !hasRoomFor(box, other) && !hasRoomFor(other, box))
        note(`lies on ${other.name}`, other.id)
    }
  }
  return faults
}

/** Some things are drawn around others that they don't own. */
const hasRoomFor = (outer: Area, inner: Area) => holds(outer, inner, 0) && areaOf(outer) > 3 * areaOf(inner)

const areaOf = ({ x1, y1, x2, y2 }: Area) => (x2 - x1) * (y2 - y1)

/** As ports and pins do. */
function sitsOnBorder(box: Area, outer: Area): boolean {
  const middle = middleAsArea(box)
  return holds(outer, middle, 9) && !holds(outer, middle, -9)
}
