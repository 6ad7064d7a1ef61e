/** Diagrams by chance, as people draw them, and what they do with them afterwards. The same seed gives the same ones. */
import { seededRandom } from '../test/support/random.js'

type Place = [x: number, y: number]
export type Size = [width: number, height: number]

/** Something to draw: in a box or at a place, or as a line between two things that were drawn before. */
export interface Stroke {
  /**
   * The name of a toolbox handler, which drag() looks up.
   */
  tool: string
  name?: string
  /** Which field of the model takes the name. */
  field?: string
  /** The class of an element that becomes its type: only such parts have ports. */
  type?: string
  /**
   * Two corners of a box, or twice the same place for a click. A stroke has either these or
   * "ends".
   */
  from?: Place
  to?: Place
  /** The places are counted from the corner of this one. */
  on?: number
  /**
   * Numbers of earlier strokes. Later ones can't be used, because draw() goes through the list
   * once and knows only what is there by then.
   */
  ends?: [tail: number, head: number]
  /** The height at which a message runs. */
  y?: number
}

/** Each is about one of the strokes. What chance decides at the last moment is a number from 0 to 1. */
export type Edit =
  | { what: 'moved'; thing: number; ways: Place[] }
  | { what: 'enlarged'; thing: number; ways: Place[] }
  | { what: 'renamed'; thing: number; name: string }
  | { what: 'added'; thing: number; button: number; times: number }
  | { what: 'rejoined'; thing: number; end: number }
  | { what: 'aligned'; thing: number }
  | { what: 'inserted'; thing: number; node: string; size: Size; line: string }
  | { what: 'continued'; thing: number; buttons: number[] }
  | { what: 'branched'; thing: number; branches: Branch[] }
  | { what: 'taken back'; thing: number; how: TakingBack; node: string; size: Size; ways: Place[] }
  | { what: 'copied'; thing: number }
  | { what: 'laid out' }

/** A node of a mind map that gets another one: how many came before it, and on which side. */
type Branch = [node: number, side: 'Left' | 'Right']

/** What somebody has put on a line and takes away from there, or a box that is moved or enlarged and then as it was. */
export type TakingBack = 'deleted' | 'dragged away' | 'moved back' | 'made small again'

export interface Sheet {
  kind: string
  number: number
  diagram: string
  /** The class of the element whose inside the diagram shows. */
  owner?: string
  /**
   * Decides the line style that judge() sets before it draws.
   */
  isAtRightAngles: boolean
  strokes: Stroke[]
  edits: Edit[]
}

interface Kind {
  diagram: string
  owner?: string
  /** Tools with the size of what they draw; those named first come more often. */
  nodes: Record<string, Size>
  /**
   * The first one comes more often, and it is also the one with which an inserted box is joined.
   */
  lines: string[]
  /** What may hold some of the nodes, with the room for its own texts. */
  holder?: { tool: string; room: Size }
  /** Lanes side by side, or below each other. */
  lanes?: { tool: string; around?: string; areAcross: boolean }
  /**
   * The field of a line's model that takes its name; without it draw() uses "name".
   */
  field?: string
  isAtRightAngles?: boolean
  /** Draws something else than nodes in rows with lines between them. */
  draw?(pen: Pen): void
  /**
   * Leaves out the edit that runs the automatic layout.
   */
  hasNoLayout?: boolean
}

const classes: Kind = {
  diagram: 'UMLClassDiagram',
  nodes: { UMLClass: [104, 56], UMLInterface: [24, 40] },
  lines: ['UMLAssociation', 'UMLGeneralization', 'UMLDependency', 'UMLDirectedAssociation'],
}

/**
 * A kind without "draw" goes through drawNodes(), which needs at least one node and one line.
 * Those with "draw" leave both empty, and planEdits() then skips the edits that take a tool from
 * there.
 */
const drawnKinds: Record<string, Kind> = {
  classes,
  packages: { diagram: 'UMLPackageDiagram', nodes: { UMLPackage: [112, 64] }, lines: ['UMLDependency'] },
  'use cases': {
    diagram: 'UMLUseCaseDiagram',
    nodes: { UMLUseCase: [120, 48], UMLActor: [48, 72] },
    lines: ['UMLAssociation', 'UMLDependency'],
    holder: { tool: 'UMLUseCaseSubject', room: [24, 40] },
  },
  objects: { diagram: 'UMLObjectDiagram', nodes: { UMLObject: [104, 48] }, lines: ['UMLLink'] },
  components: {
    diagram: 'UMLComponentDiagram',
    nodes: { UMLComponent: [120, 56], UMLArtifact: [80, 56] },
    lines: ['UMLDependency'],
    holder: { tool: 'UMLComponent', room: [24, 48] },
  },
  deployment: {
    diagram: 'UMLDeploymentDiagram',
    nodes: { UMLNode: [120, 72] },
    lines: ['UMLCommunicationPath', 'UMLDependency'],
    holder: { tool: 'UMLNode', room: [24, 48] },
  },
  states: {
    diagram: 'UMLStatechartDiagram',
    nodes: { UMLState: [96, 48], UMLChoice: [24, 24], UMLFinalState: [24, 24] },
    lines: ['UMLTransition'],
    holder: { tool: 'UMLCompositeState', room: [24, 40] },
  },
  activities: {
    diagram: 'UMLActivityDiagram',
    nodes: { UMLAction: [104, 40], UMLDecisionNode: [32, 24], UMLActivityFinalNode: [24, 24] },
    lines: ['UMLControlFlow'],
  },
  'activities in lanes': {
    diagram: 'UMLActivityDiagram',
    nodes: { UMLAction: [104, 40], UMLDecisionNode: [32, 24] },
    lines: ['UMLControlFlow'],
    lanes: { tool: 'UMLSwimlaneVert', areAcross: false },
  },
  'activities in rows': {
    diagram: 'UMLActivityDiagram',
    nodes: { UMLAction: [104, 40], UMLDecisionNode: [32, 24] },
    lines: ['UMLControlFlow'],
    lanes: { tool: 'UMLSwimlaneHorz', areAcross: true },
  },
  'object flows': { diagram: 'UMLActivityDiagram', nodes: {}, lines: [], draw: drawPins },
  flowcharts: {
    diagram: 'FCFlowchartDiagram',
    nodes: { FCProcess: [104, 48], FCDecision: [96, 56], FCTerminator: [88, 32] },
    lines: ['FCFlow'],
  },
  'data flows': {
    diagram: 'DFDDiagram',
    nodes: { DFDProcess: [104, 56], DFDExternalEntity: [96, 48], DFDDataStore: [104, 40] },
    lines: ['DFDDataFlow'],
  },
  entities: {
    diagram: 'ERDDiagram',
    nodes: { ERDEntity: [112, 64] },
    lines: ['ERDRelationship', 'ERDRelationshipOneToMany'],
  },
  processes: {
    diagram: 'BPMNDiagram',
    nodes: { BPMNTask: [104, 48], BPMNExclusiveGateway: [40, 40], BPMNIntermediateThrowEvent: [32, 32] },
    lines: ['BPMNSequenceFlow'],
  },
  'processes in lanes': {
    diagram: 'BPMNDiagram',
    nodes: { BPMNTask: [104, 48], BPMNExclusiveGateway: [40, 40] },
    lines: ['BPMNSequenceFlow'],
    lanes: { tool: 'BPMNLane', around: 'BPMNParticipant', areAcross: true },
  },
  c4: {
    diagram: 'C4Diagram',
    nodes: { C4Container: [152, 96], C4SoftwareSystem: [152, 96], C4Person: [152, 120] },
    lines: ['C4Relationship'],
    field: 'description',
    holder: { tool: 'C4SoftwareSystem', room: [32, 88] },
  },
  aws: {
    diagram: 'AWSDiagram',
    nodes: { AWSService: [48, 48], AWSResource: [48, 48] },
    lines: ['AWSArrow'],
    holder: { tool: 'AWSGroup', room: [32, 48] },
  },
  gcp: {
    diagram: 'GCPDiagram',
    nodes: { GCPProduct: [128, 56], GCPService: [128, 56] },
    lines: ['GCPPath'],
    holder: { tool: 'GCPZone', room: [32, 48] },
  },
  'mind maps': { diagram: 'MMMindmapDiagram', nodes: { MMNode: [104, 40] }, lines: ['MMEdge'] },
  requirements: {
    diagram: 'SysMLRequirementDiagram',
    nodes: { SysMLRequirement: [144, 72] },
    lines: ['SysMLDeriveReqt', 'SysMLCopy', 'UMLContainment'],
  },
  blocks: {
    diagram: 'SysMLBlockDefinitionDiagram',
    nodes: { SysMLBlock: [112, 64] },
    lines: ['UMLAssociation', 'UMLComposition', 'UMLGeneralization'],
  },
  'insides of classes': {
    diagram: 'UMLCompositeStructureDiagram',
    nodes: {},
    lines: [],
    draw: pen => drawInsides(pen, 'UMLClass', 'UMLPart', 'UMLPort', 'UMLConnector'),
  },
  'insides of blocks': {
    diagram: 'SysMLInternalBlockDiagram',
    owner: 'SysMLBlock',
    nodes: {},
    lines: [],
    draw: pen => drawInsides(pen, 'SysMLPart', 'SysMLPart', 'SysMLPort', 'SysMLConnector'),
  },
  constraints: {
    diagram: 'SysMLParametricDiagram',
    owner: 'SysMLBlock',
    nodes: {},
    lines: [],
    draw: pen =>
      drawInsides(pen, 'SysMLConstraintProperty', 'SysMLValue', 'SysMLConstraintParameter', 'SysMLConnector'),
  },
  sequences: { diagram: 'UMLSequenceDiagram', nodes: {}, lines: [], draw: drawSequence, hasNoLayout: true },
  communication: {
    diagram: 'UMLCommunicationDiagram',
    nodes: {},
    lines: [],
    draw: drawCommunication,
  },
  timing: { diagram: 'UMLTimingDiagram', nodes: {}, lines: [], draw: drawTiming, hasNoLayout: true },
}

/** It grows by its buttons. */
const grownMap: Kind = {
  diagram: 'MMMindmapDiagram',
  nodes: {},
  lines: [],
  draw: pen => pen.box('MMNode', [pen.number(400, 640, 8), pen.number(240, 400, 8)], [104, 40]),
}

/** Many people draw these so. */
const square = [
  ...['classes', 'use cases', 'components', 'states', 'activities', 'activities in lanes'],
  ...['flowcharts', 'entities', 'data flows'],
]
/**
 * The square ones are copies under a longer name, such as "classes at right angles". The grown map
 * goes in as the same object, since planEdits() knows it by identity.
 */
const kinds: Record<string, Kind> = {
  ...drawnKinds,
  ...Object.fromEntries(
    square.map(name => [`${name} at right angles`, { ...drawnKinds[name], isAtRightAngles: true }]),
  ),
  'grown mind maps': grownMap,
}

export const kindNames = Object.keys(kinds)

const words = 'order customer stock payment shelf invoice return delivery price branch'.split(' ')
const longNames = [
  'everything that belongs to it',
  'customers of the shop',
  'what comes back from there',
  'orders: OrderService of shop',
]

/** Draws by chance. */
class Pen {
  /**
   * In the order in which they are drawn. The index of a stroke is its number everywhere else: in
   * ends, in "on" and in the edits.
   */
  readonly strokes: Stroke[] = []
  /** By their numbers among the strokes. */
  readonly nodes: number[] = []
  /**
   * Numbers of the strokes that edits may pick as lines. Some drawings take theirs out again.
   */
  readonly lines: number[] = []
  readonly random: () => number

  constructor(
    readonly kind: Kind,
    seed: number,
  ) {
    // One sequence for the whole sheet, drawing and edits alike. A call more or less anywhere
    // changes everything that comes after it, for every seed.
    this.random = seededRandom(seed)
  }

  /** A whole number from the first to the last, in steps. */
  number(first: number, last: number, step = 1): number {
    // From 16 to 40 in steps of 8 there are four numbers: 16, 24, 32 and 40. If the steps don't
    // fit, the last one isn't reached: from 0 to 20 gives 0, 8 or 16.
    return first + step * Math.floor(this.random() * (Math.floor((last - first) / step) + 1))
  }

  pick<Item>(items: readonly Item[]): Item {
    // An item that is listed more than once comes more often. An empty list gives undefined, so
    // callers make sure that there is something to pick.
    return items[Math.floor(this.random() * items.length)]
  }

  happens(part: number): boolean {
    return this.random() < part
  }

  name(): string {
    // The number of strokes so far is the index that the new stroke is about to get, so no two of
    // these names are the same on a sheet.
    return `${this.pick(words)} ${this.strokes.length}`
  }

  box(tool: string, [x, y]: Place, [width, height]: Size, name = this.name()): number {
    // push() answers the new length, and one less is the index of what was added.
    const number = this.strokes.push({ tool, name, from: [x, y], to: [x + width, y + height] }) - 1
    this.nodes.push(number)
    return number
  }

  /** A click on something, counted from its corner. */
  point(tool: string, on: number, place: Place): number {
    // Not noted among the nodes, so pins, ports and the like aren't picked for edits.
    return this.strokes.push({ tool, name: this.name(), on, from: place, to: place }) - 1
  }

  sizeOf(number: number): Size {
    const { from, to } = this.strokes[number]
    // For strokes made by box() alone: a line has no corners, and a point has no size.
    return [to![0] - from![0], to![1] - from![1]]
  }

  line(tool: string, tail: number, head: number, name?: string, more?: Partial<Stroke>): number {
    // What comes in "more" is laid over the stroke, such as the height of a message or the field
    // for the name.
    const number = this.strokes.push({ tool, name, ends: [tail, head], ...more }) - 1
    this.lines.push(number)
    return number
  }
}

/** Where nodes stand, in columns and rows that begin at zero. */
const arrangements: ((index: number) => Place)[] = [
  index => [0, index], // a column
  index => [index, 0], // a row
  index => [index % 3, Math.floor(index / 3)],
  index => [index % 4, Math.floor(index / 4)],
  index => (index === 0 ? [1.5, 0] : index < 4 ? [index - 0.5, 1] : [index - 4, 2]), // a tree
  index =>
    index === 0
      ? [1, 1]
      : [[0, 1, 2, 2, 2, 1, 0, 0][(index - 1) % 8], [0, 0, 0, 1, 2, 2, 2, 1][(index - 1) % 8]], // a star
]

export function drawSheet(kindName: string, number: number, seed: number): Sheet {
  const kind = kinds[kindName]
  const pen = new Pen(kind, seed)
  // Even sheets begin close to the upper left edge, at 16 to 40, where lines and boxes have little
  // room to give way. Odd ones have at least 160 free at the left and 120 above.
  const isAtEdge = number % 2 === 0
  const corner: Place = isAtEdge
    ? [pen.number(16, 40, 8), pen.number(16, 40, 8)]
    : [pen.number(160, 320, 8), pen.number(120, 240, 8)]
  if (kind.draw) kind.draw(pen)
  else drawNodes(pen, corner)
  const { diagram, owner, isAtRightAngles = false } = kind
  // The edits are planned after the drawing, since they pick from the nodes and lines that the pen
  // has noted by then.
  return {
    kind: kindName,
    number,
    diagram,
    owner,
    isAtRightAngles,
    strokes: pen.strokes,
    edits: planEdits(pen),
  }
}

function drawNodes(pen: Pen, [left, top]: Place): void {
  const { nodes, lines, holder, lanes, field } = pen.kind
  const tools = Object.keys(nodes)
  const count = pen.number(5, 9)
  const isScattered = pen.happens(0.2)
  // Lanes need nodes spread in both directions, so they always get the grid with three columns.
  const place = lanes ? arrangements[2] : pen.pick(arrangements)
  const sizes = Object.values(nodes)
  const gap = pen.number(40, 120, 8)
  // The distance from one column to the next: the widest tool and the gap. With 120 and 64 it is
  // 184, so unshifted neighbours never touch.
  const across = Math.max(...sizes.map(([width]) => width)) + gap
  const down = Math.max(...sizes.map(([, height]) => height)) + gap
  const isHeld = !!holder && pen.happens(0.5)
  // Free space at the left and above for the texts of the holder or the heads of the lanes. All
  // nodes are shifted by it, also those that end up outside the holder.
  const room: Size = isHeld ? holder.room : lanes ? [lanes.areAcross ? 72 : 32, 56] : [0, 0]
  const places = Array.from({ length: count }, (_, index): Place => {
    const [column, row] = place(index)
    // Up to half a gap either way. Each call takes another number, so across and down differ.
    const shift = () => (isScattered ? pen.number(-gap / 2, gap / 2, 8) : 0)
    const [x, y] = [left + room[0] + column * across + shift(), top + room[1] + row * down + shift()]
    // Rounded to steps of 8, but never back into the room that the holder or lane keeps for its
    // texts.
    return [Math.max(left + room[0], 8 * Math.round(x / 8)), Math.max(top + room[1], 8 * Math.round(y / 8))]
  })
  const width = Math.max(...places.map(([x]) => x)) + across - left
  const height = Math.max(...places.map(([, y]) => y)) + down - top
  if (isHeld) {
    // The holder ends half a gap behind the cell of the middle node, the fourth of seven, so its
    // border runs between two columns and two rows.
    const [x, y] = places[Math.floor(count / 2)] // what lies right of it or below stays outside
    pen.box(holder.tool, [left, top], [x + across - gap / 2 - left, y + down - gap / 2 - top])
  } else if (lanes) {
    drawLanes(pen, lanes, [left, top], [width, height], lanes.areAcross ? down : across)
  }
  // The holder or the lanes have taken the first numbers. Lines count the nodes from zero, so this
  // is added to get to the strokes.
  const first = pen.strokes.length
  for (const at of places) {
    // The first tool also takes part in the second draw: with three tools it comes in about 73 of
    // 100 cases.
    const tool = pen.happens(0.6) ? tools[0] : pen.pick(tools)
    const [w, h] = nodes[tool]
    // Small symbols keep their size. Larger ones are up to 16 narrower and up to 40 taller, but
    // never by more than half a gap, so that the row below stays free.
    const grows = w > 48
    pen.box(
      tool,
      at,
      grows ? [w - pen.number(0, 16, 8), h + pen.number(0, Math.min(40, gap / 2), 8)] : [w, h],
    )
  }
  const add = (tail: number, head: number) => {
    // A kind with a field of its own gets a longer text there, which needs more room beside the
    // line.
    const name = pen.happens(0.4) ? (field ? 'orders drinks and cakes' : pen.pick(words)) : undefined
    pen.line(pen.happens(0.6) ? lines[0] : pen.pick(lines), first + tail, first + head, name, { field })
  }
  // Each node after the first is joined to an earlier one, mostly the one just before it. So all
  // of them hang together, whatever chance decides.
  for (let index = 1; index < count; index++) {
    const other = pen.happens(0.6) ? index - 1 : pen.number(0, index - 1)
    // Three in ten lines run from the later node to the earlier one, against the order of the
    // places.
    add(...(pen.happens(0.7) ? ([other, index] as const) : ([index, other] as const)))
  }
  for (let more = pen.number(1, Math.ceil(count / 2)); more > 0; more--) {
    const tail = pen.number(0, count - 1)
    // Goes on by at least one and less than the whole count, so a line never returns to its own
    // node: of five nodes, from 3 on by 4 gives 2. It may double a line that is there.
    add(tail, (tail + pen.number(1, count - 1)) % count)
  }
}

function drawLanes(
  pen: Pen,
  { tool, around, areAcross }: NonNullable<Kind['lanes']>,
  [left, top]: Place,
  [width, height]: Size,
  breadth: number,
): void {
  if (around) pen.box(around, [left, top], [width, height])
  // The first 24 of the participant stay free for its own name, and the lanes begin behind it.
  const start = around ? left + 24 : left
  const count = Math.max(1, Math.floor((areAcross ? height : width) / breadth))
  // Rounded up to steps of 8, so the lanes together are never smaller than the space. With 500 to
  // fill and a breadth of 112 there are four lanes of 128, which makes 512.
  const part = 8 * Math.ceil((areAcross ? height : width) / count / 8)
  for (let lane = 0; lane < count; lane++) {
    // Shorter by the part that was left free, so lanes and participant end at the same right side.
    if (areAcross) pen.box(tool, [start, top + lane * part], [width - start + left, part])
    else pen.box(tool, [start + lane * part, top], [part, height])
  }
  // Has to happen before the nodes are drawn, as it empties the whole list.
  pen.nodes.length = 0 // people move what lies in them
}

/** Two or three actions with pins at the sides that face each other, and flows between these. */
function drawPins(pen: Pen): void {
  const gap = pen.number(120, 320, 8)
  const flows = pen.number(1, 4)
  const [left, top] = [pen.number(24, 160, 8), pen.number(24, 160, 8)]
  // Grows with the number of flows so that each pin finds its place: three flows have pins at 16,
  // 40 and 64, and the action is at least 88 high.
  const [width, height] = [pen.number(96, 144, 8), 24 * flows + pen.number(16, 48, 8)]
  for (let action = pen.number(2, 3); action > 0; action--) {
    // The nodes drawn so far tell the column, so the actions stand in a row from left to right
    // with the gap between them.
    const x = left + pen.nodes.length * (width + gap)
    pen.box('UMLAction', [x, top + pen.number(0, 48, 8)], [width, height])
  }
  // The first action is skipped, so the index is that of the neighbour to the left. Its pins are
  // on the right border, those of the current action on the left one, each pair at the same depth.
  for (const [index, action] of pen.nodes.slice(1).entries()) {
    for (let flow = 0; flow < flows; flow++) {
      const tail = pen.point('UMLOutputPin', pen.nodes[index], [width, 16 + 24 * flow])
      pen.line('UMLObjectFlow', tail, pen.point('UMLInputPin', action, [0, 16 + 24 * flow]))
    }
  }
}

/** A large box with parts in rows and ports on its border, another one beside it, and connectors. */
function drawInsides(pen: Pen, holder: string, part: string, port: string, connector: string): void {
  const [columns, rows] = [pen.number(1, 3), pen.number(1, 2)]
  const [across, down] = [pen.number(128, 168, 8), pen.number(80, 120, 8)]
  const [left, top] = [pen.number(24, 120, 8), pen.number(24, 120, 8)]
  // Only a class has its parts inside. For the others the parts stand to the right of the outer
  // box, in its place in the row.
  const holdsParts = holder === 'UMLClass'
  const outer = pen.box(
    holder,
    [left, top],
    holdsParts ? [columns * across + 56, rows * down + 96] : [144, 120],
  )
  const [width, height] = pen.sizeOf(outer)
  // Holders that aren't listed here get undefined, and draw() then adds no type.
  const type = { SysMLPart: 'SysMLBlock', SysMLConstraintProperty: 'SysMLConstraintBlock' }[holder]
  const [x, y] = holdsParts ? [left + 40, top + 80] : [left + width + 80, top]
  const parts = Array.from({ length: columns * rows }, (_, index) =>
    pen.box(part, [x + (index % columns) * across, y + Math.floor(index / columns) * down], [88, 40]),
  )
  const other = pen.box(holder, [x + columns * across + 80, top + pen.number(0, 80, 8)], [128, 120])
  // Set afterwards, since box() knows nothing of types. It works because strokes are drawn only
  // once the whole sheet is planned.
  for (const each of [outer, other]) pen.strokes[each].type = type
  const far = pen.point(port, other, [0, pen.number(32, 96, 8)])
  for (let index = pen.number(1, 3); index > 0; index--) {
    // On the right border at 28, 56 or 84, or on the lower one at 32, 64 or 96. The index makes
    // them differ, so no two ports of this box share a place.
    const end = pen.point(port, outer, pen.happens(0.7) ? [width, 28 * index] : [32 * index, height])
    if (pen.happens(0.6)) pen.line(connector, end, far)
    if (pen.happens(0.7))
      pen.line(connector, pen.pick(parts), end, pen.happens(0.3) ? pen.pick(words) : undefined)
  }
  // Joins neighbours in the order of drawing: the index is that of the part before. The last of
  // one row may so be joined to the first of the next.
  for (const [index, each] of parts.slice(1).entries())
    if (pen.happens(0.7)) pen.line(connector, parts[index], each)
}

function drawSequence(pen: Pen): void {
  const count = pen.number(3, 6)
  const distance = pen.number(120, 200, 8)
  const messages = pen.number(4, 14)
  const step = pen.number(24, 48, 8)
  // The lifelines have to come first, since the messages below use their index as the number of a
  // stroke. They are long enough for all: the last message runs at least 48 above their lower end.
  for (let index = 0; index < count; index++)
    pen.box('UMLLifeline', [32 + index * distance, 40], [pen.number(80, 104, 8), 120 + step * messages])
  // Plain messages are listed three times and so make up half of all.
  const tools = ['Message', 'Message', 'Message', 'AsyncMessage', 'ReplyMessage', 'SelfMessage']
  const ways: number[][] = []
  for (let index = 0; index < messages; index++) {
    const tool = pen.pick(tools)
    const tail = pen.number(0, count - 1)
    // The neighbour to one side. The first lifeline has none to the left and the last none to the
    // right, so those two have no choice.
    const beside = tail === 0 || (tail < count - 1 && pen.happens(0.5)) ? tail + 1 : tail - 1
    const other = pen.happens(0.7) ? beside : (tail + pen.number(1, count - 1)) % count
    const head = tool === 'SelfMessage' ? tail : other
    ways.push([tail, head])
    const name = pen.happens(0.7) ? pen.pick(words) : 'ask for what is there'
    pen.line(`UML${tool}`, tail, head, name, { y: 112 + step * index })
  }
  if (pen.happens(0.6)) {
    // There are at least four messages, so three in a row always exist from here on.
    const first = pen.number(0, messages - 3)
    const inner = ways.slice(first, first + 3).flat()
    const [from, to] = [Math.min(...inner), Math.max(...inner)]
    // The frame begins 40 above the first of the three messages and ends 32 below the last one.
    // Across, it goes from the leftmost to the rightmost lifeline that they touch.
    const corner: Place = [24 + from * distance, 72 + step * first]
    pen.box('UMLCombinedFragment', corner, [(to - from) * distance + 136, 2 * step + 72])
    // Taken out again, so that no edit picks the fragment.
    pen.nodes.pop()
  }
  if (pen.happens(0.4)) annotate(pen, [64 + count * distance, pen.number(80, 200, 8)], pen.pick(pen.lines))
}

/** People move what they have drawn, and seldom the notes. */
function annotate(pen: Pen, place: Place, about: number): void {
  // The note is drawn first, as the link needs its number. Its name is empty, so draw() sets none.
  pen.line('NoteLink', pen.box('Note', place, [96, 48], ''), about)
  pen.nodes.pop()
  pen.lines.pop()
}

function drawCommunication(pen: Pen): void {
  // A plain column or row is left out, which leaves the two grids, the tree and the star.
  const place = pen.pick(arrangements.slice(2))
  const [across, down] = [pen.number(184, 264, 8), pen.number(96, 160, 8)]
  const [left, top] = [pen.number(24, 120, 8), pen.number(40, 120, 8)]
  for (let index = pen.number(3, 5); index > 0; index--) {
    const [column, row] = place(pen.nodes.length)
    pen.box('UMLLifeline', [left + column * across, top + row * down], [96, 40])
  }
  for (const index of pen.nodes.slice(1)) {
    // Lifelines are the first strokes here, so one less than an index is the lifeline drawn before
    // it. As each is joined to an earlier one, all hang together.
    const connector = pen.line('UMLConnector', pen.happens(0.5) ? index - 1 : pen.number(0, index - 1), index)
    for (let message = pen.number(1, 3); message > 0; message--) {
      const tool = pen.happens(0.6) ? 'UMLForwardMessage' : 'UMLReverseMessage'
      // Both ends are the connector. placeOn() gives the same place for each, so drag() makes a
      // click in its middle.
      pen.line(tool, connector, connector, pen.pick(words))
      // Edits are to pick the connectors and not the messages on them.
      pen.lines.pop()
    }
  }
}

function drawTiming(pen: Pen): void {
  const segments: number[] = []
  let bottom = 40
  for (let row = pen.number(1, 3); row > 0; row--) {
    const states = pen.number(2, 3)
    const lifeline = pen.box('UMLLifeline', [8, bottom], [640, 24 + 32 * states])
    // Each lifeline begins where the one above it ends. With two states it is 88 high, with three
    // 120.
    bottom += 24 + 32 * states
    for (let state = 0; state < states; state++) pen.point('UMLTimingState', lifeline, [96, 16 + 25 * state])
    for (let segment = 0; segment < 3; segment++) {
      // Three segments, 120 apart, each at the height of a state that chance picks. The states lie
      // 25 apart, as above.
      const place: Place = [200 + 120 * segment, 32 + 25 * pen.number(0, states - 1)]
      segments.push(pen.point('UMLTimeSegment', lifeline, place))
    }
  }
  annotate(pen, [pen.number(80, 480, 8), bottom + 64], pen.pick(segments))
}

/** What is done once everything is drawn. Each edit is undone before the next one. */
function planEdits(pen: Pen): Edit[] {
  const { nodes, lines } = pen
  // Twelve ways to try, since many lead onto other boxes. edit() and takeBack() take the first
  // with room, or leave the edit out if there is none.
  const ways = (least: number, most: number) =>
    Array.from({ length: 12 }, (): Place => [pen.number(least, most, 8), pen.number(least, most, 8)])
  const name = () => (pen.happens(0.5) ? pen.pick(longNames) : `${pen.pick(words)} of ${pen.pick(words)}`)
  const edits: Edit[] = [
    { what: 'moved', thing: pen.pick(nodes), ways: ways(-160, 160) },
    { what: 'moved', thing: pen.pick(nodes), ways: ways(-320, 320) },
    { what: 'enlarged', thing: pen.pick(nodes), ways: ways(16, 96) },
    { what: 'renamed', thing: pen.pick(nodes), name: name() },
    { what: 'renamed', thing: pen.pick(nodes), name: name() },
    { what: 'added', thing: pen.pick(nodes), button: pen.random(), times: pen.number(1, 4) },
    { what: 'added', thing: pen.pick(nodes), button: pen.random(), times: pen.number(1, 2) },
  ]
  // Timing diagrams and grown mind maps have no lines to pick here.
  if (lines.length > 0) {
    edits.push({ what: 'rejoined', thing: pen.pick(lines), end: pen.pick(nodes) })
    edits.push({ what: 'rejoined', thing: pen.pick(lines), end: pen.pick(nodes) })
  }
  if (!pen.kind.draw) {
    // The first tool of the kind with its full size. It is what gets put onto a line.
    const [[node, size]] = Object.entries(pen.kind.nodes)
    const [line] = pen.kind.lines
    for (let time = 0; time < 3; time++) edits.push({ what: 'aligned', thing: pen.pick(lines) })
    for (let time = 0; time < 2; time++)
      edits.push({ what: 'inserted', thing: pen.pick(lines), node, size, line })
    const buttons = () => Array.from({ length: pen.number(3, 5) }, () => pen.random())
    for (let time = 0; time < 2; time++)
      edits.push({ what: 'continued', thing: pen.pick(nodes), buttons: buttons() })
  }
  if (!pen.kind.hasNoLayout) edits.push({ what: 'laid out' })
  // Compared as an object, so a copy of this kind wouldn't get these edits. Its one node is the
  // root that all branches start from.
  if (pen.kind === grownMap)
    for (let time = 0; time < 4; time++)
      edits.push({ what: 'branched', thing: nodes[0], branches: branches(pen) })
  if (!pen.kind.draw) {
    const [[node, size]] = Object.entries(pen.kind.nodes)
    for (const how of ['deleted', 'dragged away'] as const)
      edits.push({ what: 'taken back', thing: pen.pick(lines), how, node, size, ways: [] })
    for (const how of ['moved back', 'made small again'] as const) {
      // A move may go any way, while growing needs positive numbers, as takeBack() pulls at the
      // lower right corner.
      const [least, most] = how === 'moved back' ? [-240, 240] : [24, 160]
      edits.push({ what: 'taken back', thing: pen.pick(nodes), how, node, size, ways: ways(least, most) })
    }
    // The node has no say in what is copied, which is everything. It is there because edit() looks
    // for a thing before it goes on.
    edits.push({ what: 'copied', thing: pen.pick(nodes) })
  }
  return edits
}

/** A topic gets its ideas, mostly before the next one comes. */
function branches(pen: Pen): Branch[] {
  const found: Branch[] = []
  const sides = ['Right', 'Left'] as const
  const main = pen.pick(sides)
  for (let topic = pen.number(2, 6); topic > 0; topic--) {
    const side = pen.happens(0.7) ? main : pen.pick(sides)
    // The new length is the number that this topic gets in edit(), because 0 is the root there.
    // The first topic is 1; with two ideas, which become 2 and 3, the next topic is 4.
    const place = found.push([0, side])
    // Ideas go on to the same side as their topic, away from the root.
    for (let idea = pen.number(0, 4); idea > 0; idea--) found.push([place, side])
  }
  return found
}
