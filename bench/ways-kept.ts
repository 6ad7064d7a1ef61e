/** Whether lines are as they were when an edit has been taken back by hand, and those of copied boxes as their origins. */
import type { Fault, Line, Picture } from './ways-faults.js'
import { distance } from './ways-geometry.js'

/** Lines with more bends than before, as around something that isn't there any more. */
export function faultsOfReturn(before: Picture, after: Picture): Fault[] {
  const bends = new Map(before.lines.map(line => [line.id, countBends(line)]))
  return after.lines
    .filter(line => countBends(line) > (bends.get(line.id) ?? Number.POSITIVE_INFINITY))
    .map(line => noteLine(line, 'kept', `has ${countBends(line)} bends instead of ${bends.get(line.id)}`))
}

/** Lines of a pasted group that run otherwise than those that they were copied from. */
export function faultsOfCopies(before: Picture, after: Picture, copies: Map<string, string>): Fault[] {
  const byId = new Map(before.lines.map(line => [line.id, line]))
  return after.lines.flatMap(line => {
    const origin = byId.get(copies.get(line.id) ?? '')
    return !origin || haveSameShape(origin, line)
      ? []
      : noteLine(line, 'copied', 'runs otherwise than its origin')
  })
}

const noteLine = (line: Line, row: 'kept' | 'copied', what: string): Fault => ({
  ...{ row, about: [line.id], text: `${line.name} ${what}` },
  place: {
    x1: Math.min(...line.corners.map(({ x }) => x)),
    y1: Math.min(...line.corners.map(({ y }) => y)),
    x2: Math.max(...line.corners.map(({ x }) => x)),
    y2: Math.max(...line.corners.map(({ y }) => y)),
  },
})

/** Those that one sees. */
const countBends = ({ corners }: Line): number =>
  corners.filter((spot, i) => {
    const [last, next] = [corners[i - 1], corners[i + 1]]
    return last && next && distance(last, spot) + distance(spot, next) - distance(last, next) > 0.2
  }).length

function haveSameShape({ corners: one }: Line, { corners: other }: Line): boolean {
  const [dx, dy] = [other[0].x - one[0].x, other[0].y - one[0].y]
  return (
    one.length === other.length &&
    one.every(({ x, y }, i) => distance({ x: x + dx, y: y + dy }, other[i]) < 2)
  )
}
