/** Whether what a button adds stands where one looks for it. */
import type { Box, Fault, Picture, Row } from './ways-faults.js'
import { betweenAreas, holds, middleOf, overlap } from './ways-geometry.js'

/** A button that was pressed on a box, and the boxes that came. */
export interface Press {
  on: string
  hint: string
  made: string[]
}

/** So far from what it belongs to, nobody looks for it. */
const FAR = 160

const lanes = /^(UMLSwimlane|BPMNLane)/
const systems = /^UMLUseCaseSubject/
/** They belong to one element alone, on its border or beside it. */
const companions = /^(UMLNote|UMLConstraint|BPMNTextAnnotation)|BoundaryEvent/

export function faultsOfNeighbours({ boxes, lines }: Picture, presses: Press[]): Fault[] {
  const faults: Fault[] = []
  const byId = new Map(boxes.map(box => [box.id, box]))
  const homeOf = (box: Box, kinds: RegExp) =>
    boxes.find(each => kinds.test(each.name) && each !== box && holds(each, { ...pointOf(box) }, 0))
  const joinedWith = ({ id }: Box) =>
    lines
      .flatMap(({ tail, head }) => (tail === id ? head : head === id ? tail : []))
      .map(each => byId.get(each))
  for (const [index, { on, hint, made }] of presses.entries()) {
    const pressed = byId.get(on)
    if (!pressed) continue
    const isAmongUseCases = /^UMLActor/.test(pressed.name) && homeOf(pressed, systems) // somebody has put it there
    const earlier = presses.slice(0, index).filter(each => each.on === on && each.hint === hint)
    const before = earlier.flatMap(each => each.made).map(id => byId.get(id))
    for (const [place, box] of made.map(id => byId.get(id)!).entries()) {
      if (companions.test(box.name) || box.within.includes(on)) continue
      const note = (row: Row, text: string) =>
        faults.push({ row, about: [on, String(index)], text: `${box.name} ${text}`, place: box })
      const lane = homeOf(pressed, lanes)
      if (lane && !holds(lane, box)) note('strayed', `leaves ${lane.name}`)
      const neighbours = isUseCase(pressed)
        ? [pressed] // somebody may have put it outside
        : joinedWith(pressed).filter(each => each && isUseCase(each) && !made.includes(each.id))
      const system = neighbours.map(each => homeOf(each!, systems)).find(Boolean)
      if (isUseCase(box) && system && !holds(system, box)) note('strayed', `leaves ${system.name}`)
      if (/^UMLActor/.test(box.name) && homeOf(box, systems) && !isAmongUseCases)
        note('strayed', 'stands in a system')
      if (/^MM/.test(box.name)) {
        if (!isOnSide(box, pressed, hint)) note('sided', `isn't where "${hint}" puts it`)
        else if (before.some(each => each && !areInColumn(each, box))) note('sided', 'leaves its column')
      }
      const near = [pressed, ...before, ...joinedWith(pressed)].filter(each => each && each !== box)
      const away = Math.min(...near.map(each => betweenAreas(withAxis(each!), box)))
      if (away > FAR) note('apart', `stands ${Math.round(away)} away`)
      const last = byId.get(earlier.at(-1)?.made[place] ?? '') // a second sign stands beside the first, not behind its steps
      if (last && standsBefore(box, last, pressed)) note('apart', `stands before ${last.name}`)
    }
  }
  return faults
}

const isOnSide = (box: Box, pressed: Box, hint: string) =>
  hint.endsWith('Right') ? box.x1 > pressed.x2 : box.x2 < pressed.x1

const areInColumn = (a: Box, b: Box) => Math.abs(a.x1 - b.x1) < 8 || Math.abs(a.x2 - b.x2) < 8

const isUseCase = ({ name }: Box) => /^UMLUseCase\b/.test(name)

/** What belongs to a lifeline stands anywhere beside its axis. */
const withAxis = (box: Box) => (box.hasAxis ? { ...box, y2: Number.POSITIVE_INFINITY } : box)

const pointOf = (box: Box) => {
  const { x, y } = middleOf(box)
  return { x1: x, y1: y, x2: x, y2: y }
}

/** Rows grow to the right, columns downwards. */
function standsBefore(box: Box, last: Box, pressed: Box): boolean {
  const spread = { ...pressed, y1: Number.NEGATIVE_INFINITY, y2: Number.POSITIVE_INFINITY }
  const areInColumn = overlap({ ...box, y1: 0, y2: 1 }, { ...last, y1: 0, y2: 1 })
  const areInRow = overlap({ ...box, x1: 0, x2: 1 }, { ...last, x1: 0, x2: 1 })
  const isBeside = !overlap(spread, last)
  return (isBeside && areInColumn && box.y1 < last.y1) || (areInRow && box.x1 < last.x1)
}
