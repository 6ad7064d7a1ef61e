/** Runs in the program's window: draws a sheet with the program's own tools, edits it, and answers what went wrong. */
import { Canvas, EdgeLabelView, EdgeView, LabelView, NodeLabelView, NodeView } from 'tessaly/core/core.js'
import { encodeIdentifier, IdGenerator } from 'tessaly/core/id-generator.js'
import { SelectHandler } from 'tessaly/ui/diagram-editor.js'
import { seededRandom } from '../test/support/random.js'
import {
  type Fault,
  findFaults,
  type Line,
  type Mark,
  type Picture,
  type Row,
  type Text,
} from './ways-faults.js'
import { type Area, distance, grown, holds, middleOf, overlap, partsOf, type Spot } from './ways-geometry.js'
import { faultsOfCopies, faultsOfReturn } from './ways-kept.js'
import { faultsOfNeighbours, type Press } from './ways-neighbours.js'
import { drawSheet, type Edit, type Sheet, type Size } from './ways-sheets.js'

/** What an edit, or the drawing itself, has brought. */
export interface Finding {
  /**
   * The kind and number of the sheet, such as "classes 3", as judge() puts them together for its
   * title.
   */
  sheet: string
  /**
   * Either "drawn" for a fault of the drawing itself, or what the edit is called in Edit, such as
   * "taken back".
   */
  step: string
  row: Row
  /**
   * What was done, as edit() tells it, then a colon and the text of the fault.
   */
  text: string
  /** How the diagram was drawn. */
  steps?: string[]
  /** The diagram with a mark around the fault, as a data URL. */
  picture?: string
}

/**
 * Class names of views that others may lie on. readNode() marks their boxes as open, and
 * hasRoom(), putOn() and insert() then let a box go there.
 */
const background =
  /Frame|Fragment|Timing(Lifeline|State)|Swimlane|BPMN(Lane|Participant|Group)|Region|CommMessage|TimeSegment/
const lane = /Swimlane|BPMNLane/
const tips = /Decision|Merge|Choice|Junction|Gateway|Event|(Initial|Final)(State|Node)/
/**
 * One handler serves for each drag without a tool, so selecting, moving, enlarging and leading a
 * line elsewhere all go through it.
 */
const pointer = new SelectHandler()

app.quickedits.open = () => {} // nobody types here
app.dialogs.refuse = () => {} // nor answers

/** Identifiers have a say in which text gives way, so each sheet has the same ones in each run. */
let made = 0
// The multiplication runs first and counts up, so the first identifier after a reset gets
// 1_800_000_000_000 and 1, the second one 17 more and 2. judge() sets the count back to 0 before
// it makes a project.
IdGenerator.generateGuid = () => encodeIdentifier(1_800_000_000_000 + 17 * made++, made & 0xffff, 0)

/**
 * Asked anew each time and not kept, since judge() makes another diagram for each sheet.
 */
const diagramNow = () => app.diagrams.getCurrentDiagram() as any
/**
 * Takes what draw() noted for a stroke. Without an identifier it answers nothing, so callers can
 * pass on a refused stroke as it is and test the result.
 */
const present = (id: string | undefined): any => id && app.repository.get(id)

/** Presses at the first place and releases at the second one, with a tool or the pointer in hand. */
function drag(from: Spot, to: Spot, tool?: string): void {
  const editor = app.diagrams.getEditor()
  const { canvas } = editor
  const handler = tool ? app.toolbox.getHandler(tool)! : pointer
  // Places are counted in the diagram's own coordinates, and the origin of the canvas is added
  // here, so no caller has to do that.
  const event = ({ x, y }: Spot, leftButtonDown: boolean) => ({
    ...{ x: x + canvas.origin.x, y: y + canvas.origin.y, button: 0, count: 1, leftButtonDown },
    ...{ shiftDown: false, altDown: false, ctrlDown: false, middleButtonDown: false },
  })
  handler.mouseDown(editor, canvas, event(from, true))
  // Without a distance there is no move between press and release, which makes a click.
  // Pen.point() relies on this with equal places for from and to.
  if (from.x !== to.x || from.y !== to.y) {
    // Two moves, half way and all the way: from 0, 0 to 80, 40 the pointer passes 40, 20 and
    // arrives at 80, 40 before the button is let go.
    for (const part of [0.5, 1]) {
      const between = { x: from.x + part * (to.x - from.x), y: from.y + part * (to.y - from.y) }
      handler.mouseMove(editor, canvas, event(between, true))
    }
  }
  handler.mouseUp(editor, canvas, event(to, false))
}

/** A place of a view that no other one covers, as near to its middle as there is. */
function placeOn(view: any, y?: number): Spot {
  const { canvas } = app.diagrams.getEditor()
  if (view.points) {
    const { points } = view.points
    // A line is taken in the middle of its middle part. Four points give 2, so the part from the
    // second to the third; two points give 1, so the one part there is.
    const middle = Math.floor(points.length / 2)
    const [a, b] = [points[middle - 1], points[middle]]
    return { x: Math.round((a.x + b.x) / 2), y: Math.round((a.y + b.y) / 2) }
  }
  const box = boxOf(view)
  const middle = middleOf(box)
  // With a height given, the place isn't checked for other views: a message has to begin and end
  // at its own height, wherever that is on the lifeline.
  if (y !== undefined) return { x: Math.round(middle.x), y }
  const [width, height] = [box.x2 - box.x1, box.y2 - box.y1]
  // Seven steps across and seven down make 49 places. They reach 0.45 of the width and height from
  // the middle, so all lie inside the border.
  const places = [0, 0.2, -0.2, 0.35, -0.35, 0.45, -0.45].flatMap(right =>
    [0, 0.2, -0.2, 0.35, -0.35, 0.45, -0.45].map(down => ({
      away: Math.abs(right) + Math.abs(down),
      x: Math.round(middle.x + right * width),
      y: Math.round(middle.y + down * height),
    })),
  )
  places.sort((a, b) => a.away - b.away)
  // The places are sorted by now, so the first one at which the diagram finds this very view is
  // the nearest. If it is covered at all of them, the middle has to do.
  return places.find(({ x, y }) => diagramNow().getViewAt(canvas, x, y, true) === view) ?? places[0]
}

const boxOf = ({ left, top, width, height }: any): Area => ({
  ...{ x1: left, y1: top, x2: left + width, y2: top + height },
})

// What the diagram looks like.

function nameOf(view: any): string {
  // The kind has to come first, because faultsOfNeighbours() tests how names begin. A box reads
  // like UMLClass "order 0", and a line has its ends behind it, each by the name of its model or
  // else by its class.
  const kind = view.getClassName().replace(/View$/, '')
  const ends = view.points ? [view.tail, view.head].map(end => end?.model?.name || end?.getClassName()) : []
  const name = view.model?.name
  return [kind, name && `"${name}"`, ends.length > 0 && `${ends[0]} → ${ends[1]}`].filter(Boolean).join(' ')
}

/**
 * A picture holds copied numbers and texts and no views, so the one from before an edit stays as
 * it was while the diagram changes. judge() also compares two of them as JSON, where the order of
 * the views counts.
 */
function readPicture(): Picture {
  const picture: Picture = { boxes: [], lines: [], texts: [] }
  for (const view of diagramNow().ownedViews) {
    // What is hidden is left out together with its texts.
    if (!view.visible) continue
    if (view instanceof EdgeView) picture.lines.push(readLine(view))
    else if (view instanceof NodeView) readNode(view, picture)
    for (const part of view.subViews) readTexts(part, view, picture.texts)
  }
  return picture
}

function readLine(edge: any): Line {
  // Square generalizations or realizations of one class that lead to the same head get the same
  // text as their tree, so that those that share a trunk can be told from others.
  const isTree = /Generalization|Realization/.test(edge.getClassName()) && edge.isRectilinear()
  return {
    id: edge._id,
    name: nameOf(edge),
    spots: spotsOf(edge.getCourse()),
    corners: spotsOf(edge.points.points),
    marks: [markOf(edge.tailEndStyle), markOf(edge.headEndStyle)],
    tail: topOf(edge.tail)?._id,
    head: topOf(edge.head)?._id,
    tree: isTree ? `${edge.getClassName()} ${edge.head._id}` : undefined,
    canBeNamed: edge.subViews.length > 0,
    style: edge.isRectilinear() ? 'square' : edge.lineStyle === EdgeView.LS_CURVE ? 'curved' : 'slanted',
  }
}

/** As they are drawn, with a stump behind an arrowhead. */
function markOf(style: number): Mark | null {
  // Looks for the constant that has this number, since the name tells more about the shape than
  // the number does. The exclamation mark claims that there is one: the next line needs a name.
  const name = Object.keys(EdgeView).find(
    each => each.startsWith('ES_') && (EdgeView as any)[each] === style,
  )!
  if (name === 'ES_FLAT') return null
  const isCount = name.includes('CROWFOOT')
  const isLong = /TRIANGLE|DIAMOND|CROWFOOT_ZERO/.test(name)
  // A triangle or diamond is 22 long and 5 to each side, a crowfoot with a zero 29 and 7, another
  // crowfoot 16 and 7, and whatever else is left 14 and 5.
  return { length: isLong ? (isCount ? 29 : 22) : isCount ? 16 : 14, half: isCount ? 7 : 5, isCount }
}

const spotsOf = (points: Spot[]) => points.map(({ x, y }) => ({ x, y }))

/** The diagram's own view to which one belongs. */
const topOf = (view: any): any => (!view || view._parent === diagramNow() ? view : topOf(view._parent))

function readNode(view: any, { boxes, lines }: Picture): void {
  // A view with such a part has an axis. Its box is then the name compartment alone and the axis
  // becomes a line of its own; otherwise the whole height would count as covered and messages
  // would seem to run through boxes.
  const axis = view.subViews.find((part: any) => part.getClassName() === 'UMLLinePartView')
  const area = boxOf(axis ? view.nameCompartment : view)
  const within: string[] = []
  // From the inside outwards, so the first entry is the nearest holder. hasRoom() relies on that
  // order when it takes within[0].
  for (let outer = view.containerView; outer; outer = outer.containerView) within.push(topOf(outer)._id)
  const isOpen = background.test(view.getClassName())
  boxes.push({
    ...area,
    id: view._id,
    name: nameOf(view),
    within,
    isOpen,
    isLane: lane.test(view.getClassName()),
    hasAxis: !!axis,
    hasTips: tips.test(view.getClassName()),
  })
  if (!axis) return
  const spots = [
    { x: axis.left, y: axis.top },
    { x: axis.left, y: axis.top + axis.height },
  ]
  // Both ends are the box itself, so the axis counts as joined to the box that it hangs from.
  const ends = { tail: view._id, head: view._id, canBeNamed: false, isAxis: true, style: 'slanted' as const }
  lines.push({
    ...ends,
    id: `axis of ${view._id}`,
    name: `the axis of ${nameOf(view)}`,
    spots,
    corners: spots,
    marks: [null, null],
  })
}

function readTexts(part: any, top: any, texts: Text[]): void {
  // A hidden part ends the descent here, so whatever is inside it is left out, too.
  if (!part.visible) return
  const isBeside = part instanceof EdgeLabelView || part instanceof NodeLabelView
  if (part.text && (isBeside || part instanceof LabelView)) {
    // Labels of a node that sits on a line belong to that line and not to the node, except those
    // of the class EdgeLabelView. All others belong to the diagram's own view that they are part
    // of.
    const owner = part.getClassName() !== 'EdgeLabelView' && top.hostEdge ? top.hostEdge._id : top._id
    const isCaption = part instanceof NodeLabelView && top.getCaption() !== null
    texts.push({ ...writtenIn(part), id: part._id, text: part.text, owner, isBeside, isCaption })
  }
  for (const inner of part.subViews) readTexts(inner, top, texts)
}

/** A label may be wider than its text. */
function writtenIn(label: any): Area {
  const { left, top, width, height, horizontalAlignment: side } = label
  if (label.direction === LabelView.DK_VERT) {
    const { x, y } = middleOf(boxOf(label)) // lanes have their names in the middle
    const [across, down] = [label.minWidth / 2, label.minHeight / 2]
    return { x1: x - across, y1: y - down, x2: x + across, y2: y + down }
  }
  // Wrapped text has its own measured width. Where that isn't known yet, the whole label counts as
  // written.
  const written = label.wordWrap ? (label.textWidth ?? width) : label.minWidth
  // What the text leaves free goes to one side or is halved. A label at 100 with a width of 120
  // and a text of 60 has 60 free: centred, the text runs from 130 to 190, at the right from 160 to
  // 220, at the left from 100 to 160. Text that is wider than its label counts as wide as the
  // label.
  const free = Math.max(0, width - written)
  const before = side === Canvas.AL_CENTER ? free / 2 : side === Canvas.AL_RIGHT ? free : 0
  return { x1: left + before, y1: top, x2: left + width - (free - before), y2: top + height }
}

// What people do.

/** One that no diagram shows. */
function addElement(kind: string): any {
  const element = Object.assign(new type[kind](), { name: 'Kind' })
  return app.engine.addModel(app.project.getProject()!, 'ownedElements', element)
}

/**
 * Waits for one turn of the event loop, so that what the program has put off until after an action
 * can run before a picture is read.
 */
const tick = () => new Promise(resolve => setTimeout(resolve))

function draw(sheet: Sheet): { drawn: (string | undefined)[]; steps: string[] } {
  // One entry for each stroke, undefined for a refused one. Strokes and edits point at each other
  // by these numbers, so leaving one out would shift all that follow.
  const drawn: (string | undefined)[] = []
  const steps: string[] = []
  for (const { tool, from, to, on, ends, y, name, field = 'name', type: kind } of sheet.strokes) {
    const before = new Set(diagramNow().ownedViews.map(({ _id }: any) => _id))
    const views = ends?.map(end => present(drawn[end]))
    // Without "on" the index is -1, which finds nothing, and the places are then counted from the
    // diagram's own corner.
    const corner = present(drawn[on ?? -1]) ?? { left: 0, top: 0 }
    const [start, end] = views
      ? views.map(view => view && placeOn(view, y))
      : [from!, to!].map(([x, y]) => ({ x: x + corner.left, y: y + corner.top }))
    const isNew = (view: any) => !before.has(view._id)
    // If one of its ends was refused, a line isn't tried at all. It is then told as refused
    // itself, with "nothing" for the missing end.
    if (start && end) drag(start, end, tool)
    // A tool may bring more than one view. The last new one stands for the stroke.
    const made = diagramNow().ownedViews.findLast(isNew)
    drawn.push(made?._id)
    const places = views ? views.map(view => (view ? nameOf(view) : 'nothing')) : [from, to].map(String)
    steps.push(`${tool} ${name ? `"${name}" ` : ''}${places.join(' – ')}${made ? '' : ': refused'}`)
    // The name is given afterwards, as nobody types into the editor that a tool would open.
    // Nothing is set when the model has that name already.
    if (made?.model && name && name !== made.model[field]) app.engine.setProperty(made.model, field, name)
    if (kind && made?.model) app.engine.setProperty(made.model, 'type', addElement(kind))
  }
  return { drawn, steps }
}

/** Does an edit, and answers how somebody would tell of it, or nothing when there was nothing to do. */
function edit(edit: Edit, drawn: (string | undefined)[]): string | undefined {
  if (edit.what === 'laid out') {
    app.commands.execute('diagram-layout:auto')
    return 'Layout > Auto'
  }
  const view = present(drawn[edit.thing])
  if (!view) return
  // Read before anything is done, so a renamed box is told by its old name.
  const name = nameOf(view)
  if (edit.what === 'moved' || edit.what === 'enlarged') {
    // The first of the planned ways that has room is taken. If none has, the edit is left out.
    const way = edit.ways.find(way => hasRoom(view, way, edit.what === 'moved'))
    if (!way) return
    const [x, y] = way
    app.diagrams.getEditor().selectView(view)
    const corner = { x: view.left + view.width, y: view.top + view.height }
    const from = edit.what === 'moved' ? placeOn(view) : corner
    drag(from, { x: from.x + x, y: from.y + y })
    return `${name} ${edit.what} by ${way}`
  }
  if (edit.what === 'renamed') {
    // A view without a model has a text of its own and no name, so that is changed instead.
    app.engine.setProperty(view.model ?? view, view.model ? 'name' : 'text', edit.name)
    return `${name} renamed to "${edit.name}"`
  }
  if (edit.what === 'added') {
    const buttons = buttonsOf(view)
    // The chance from 0 to 1 is spread over the buttons that this view has: 0.5 with five buttons
    // gives the third one. Without buttons the index is 0 and finds nothing.
    const button = buttons[Math.floor(edit.button * buttons.length)]
    if (!button) return
    for (let time = 0; time < edit.times; time++) press(button, view)
    return `${name}: ${edit.times} × "${button.hint}"`
  }
  if (edit.what === 'continued') {
    const told: string[] = []
    let last = view
    for (const chance of edit.buttons) {
      const buttons = buttonsOf(last)
      const button = buttons[Math.floor(chance * buttons.length)]
      if (!button) break
      told.push(`"${button.hint}"`)
      const made = press(button, last)
      // The next button is pressed on the box that has just come, which makes a chain. When none
      // came, the same box is pressed again.
      last = present(made[0]) ?? last
    }
    return told.length > 0 ? `${name}: ${told.join(', ')}` : undefined
  }
  if (edit.what === 'branched') {
    // Numbers in the branches point into this list. 0 is the node that was there, 1 the one that
    // the first branch brought, and so on, so each branch may lean on those before it.
    const nodes = [view._id]
    for (const [from, side] of edit.branches) {
      const pressed = present(nodes[from])
      nodes.push(
        press(
          buttonsOf(pressed).find(({ hint }) => hint.endsWith(side)),
          pressed,
        )[0],
      )
    }
    return `${name}: ${edit.branches.map(([from, side]) => `${from} ${side}`).join(', ')}`
  }
  if (edit.what === 'taken back') return takeBack(view, edit)
  if (edit.what === 'copied') return copy()
  if (edit.what === 'aligned') return align(view)
  if (edit.what === 'inserted') return insert(view, edit)
  // What is left now is "rejoined": the head of a line is led to another box. Nothing is done if
  // that box is an end of the line already.
  const end = present(drawn[edit.end])
  if (!end || [view.tail, view.head].includes(end)) return
  app.diagrams.getEditor().selectView(view)
  const { x, y } = view.points.points.at(-1)
  // On a sequence lifeline the height of the message is kept, so it is led sideways and isn't
  // drawn to the middle of the axis.
  drag({ x, y }, placeOn(end, /Seq/.test(end.getClassName()) ? y : undefined))
  return `${name} led to ${nameOf(end)}`
}

const idsOfNodes = (): string[] =>
  diagramNow()
    .ownedViews.filter((view: any) => view instanceof NodeView)
    .map(({ _id }: any) => _id)

/** The buttons pressed by the last edit. */
let presses: Press[] = []

/** Answers the boxes that have come, the nearest ones first. */
function press(button: any, view: any): string[] {
  // What a button has made is found by comparing the nodes before and after, whatever the command
  // answers. The press is noted even if nothing came.
  const before = new Set(idsOfNodes())
  app.quickedits.executeCommand(button, view)
  const made = idsOfNodes().filter(id => !before.has(id))
  presses.push({ on: view._id, hint: button.hint, made })
  return made
}

/** Brings the ends of a line in line, if they have room there. */
function align(line: any): string | undefined {
  const ends = [line.tail, line.head].map(topOf)
  if (ends.some(end => !(end instanceof NodeView) || end.containedViews.includes(ends[0]))) return
  const [a, b] = ends.map(boxOf)
  // The space between the two boxes, across and down, negative where they overlap. From 0 to 100
  // and from 150 to 250 gives 50 across; at the same height of 50 it is -50 down, so these two are
  // a row and get the same middle height.
  const gaps = [Math.max(a.x1, b.x1) - Math.min(a.x2, b.x2), Math.max(a.y1, b.y1) - Math.min(a.y2, b.y2)]
  if (Math.max(...gaps) < 24) return
  const isRow = gaps[0] > gaps[1]
  const [one, other] = [middleOf(a), middleOf(b)]
  const step: [number, number] = isRow ? [0, one.y - other.y] : [one.x - other.x, 0]
  // The way is the one that the head's box would go to come in line with the tail's box, and room
  // is asked for that box alone.
  if (!hasRoom(ends[1], step, true)) return
  const editor = app.diagrams.getEditor()
  editor.selectView(ends[0])
  editor.selectAdditionalView(ends[1])
  app.commands.execute(isRow ? 'alignment:align-middle' : 'alignment:align-center')
  return `${ends.map(nameOf).join(' and ')}: ${isRow ? 'Align Middle' : 'Align Center'}`
}

/** Puts something on a line, or where it isn't meant to be, and takes it away by hand. */
function takeBack(view: any, { how, node, size, ways }: Edit & { what: 'taken back' }): string | undefined {
  if (how === 'moved back' || how === 'made small again') {
    const isMoved = how === 'moved back'
    const way = ways.find(way => hasRoom(view, way, isMoved))
    if (!way) return
    // The same drag there and back: 40, -16 and then -40, 16. The place to take it by is read anew
    // each time, because the view has moved or grown in between.
    for (const [x, y] of [way, way.map(each => -each)]) {
      app.diagrams.getEditor().selectView(view)
      const from = isMoved ? placeOn(view) : { x: view.left + view.width, y: view.top + view.height }
      drag(from, { x: from.x + x, y: from.y + y })
    }
    return `${nameOf(view)} ${isMoved ? 'moved' : 'enlarged'} by ${way} and ${how}`
  }
  const made = putOn(view, node, size)
  if (!made) return
  const told = `${nameOf(made)} put on ${nameOf(view)}, and ${how}`
  app.diagrams.getEditor().selectView(made)
  if (how === 'deleted') app.commands.execute('edit:delete-from-model')
  else {
    const from = placeOn(made)
    // The way down is chosen so that the top ends up 80 below the lowest box. With that at 400 and
    // the top at 120 it is 360, and the box lands at 480, straight below where it was.
    drag(from, {
      x: from.x,
      y: from.y + Math.max(...readPicture().boxes.map(({ y2 }) => y2)) + 80 - made.top,
    })
  }
  return told
}

/** Draws a box in the middle of the longest part of a line, if there is room. */
function putOn(line: any, node: string, [width, height]: Size): any {
  // Sorted by length, the longest part comes first, as that is where a box finds room most easily.
  const [a, b] = partsOf(line.points.points).toSorted(
    (one, other) => distance(...other) - distance(...one),
  )[0]
  // Rounded to steps of 8: with the middle at 203 and a width of 104 the corner would be at 151
  // and comes to 152.
  const corner = {
    x: 8 * Math.round(((a.x + b.x) / 2 - width / 2) / 8),
    y: 8 * Math.round(((a.y + b.y) / 2 - height / 2) / 8),
  }
  const place = { x1: corner.x, y1: corner.y, x2: corner.x + width, y2: corner.y + height }
  if (place.x1 < 8 || place.y1 < 8) return
  // A closed box nearer than 8 is in the way, unless it holds the whole place, as a system or node
  // with others inside does.
  if (readPicture().boxes.some(box => !box.isOpen && !holds(box, place) && overlap(grown(place, 8), box)))
    return
  const before = new Set(idsOfNodes())
  drag(corner, { x: place.x2, y: place.y2 }, node)
  return present(idsOfNodes().find(id => !before.has(id)))
}

/** The lines that were pasted last, each with the one that it is a copy of. */
let copies = new Map<string, string>()

/** Copies all that is there, and drags the copy, which comes to lie on it, to free ground. */
function copy(): string | undefined {
  const { commands, diagrams } = app
  const idsOfLines = (): string[] =>
    diagramNow().ownedViews.flatMap((view: any) => (view instanceof EdgeView ? view._id : []))
  const [nodes, lines] = [new Set(idsOfNodes()), idsOfLines()]
  // Measured before pasting, so that the copy itself has no say in where free ground begins.
  const bottom = Math.max(...readPicture().boxes.map(({ y2 }) => y2))
  diagrams.selectAll()
  commands.execute('edit:copy')
  commands.execute('edit:paste')
  const made = idsOfNodes()
    .filter(id => !nodes.has(id))
    .map(present)
  const pasted = idsOfLines().filter(id => !lines.includes(id))
  if (made.length === 0 || pasted.length !== lines.length) return
  // Pairs the lines by their order, which holds as long as a paste adds them in the order of their
  // origins. That is why the numbers of both have to agree first.
  copies = new Map(pasted.map((id, index) => [id, lines[index]]))
  const from = placeOn(made.at(-1))
  drag(from, { x: from.x, y: from.y + bottom + 80 - Math.min(...made.map(({ top }) => top)) })
  return 'all copied, pasted and dragged to free ground'
}

/** Draws a box in the middle of a line, and leads that through it. */
function insert(line: any, { node, size, line: tool }: Edit & { what: 'inserted' }): string | undefined {
  // Kept before the line is led elsewhere: afterwards its head is the new box, and the second line
  // still has to go to the old one.
  const { head } = line
  const ends = [line.tail, head]
  if (ends.some(end => !(topOf(end) instanceof NodeView)) || ends[0] === ends[1]) return
  const [one, other] = ends.map(boxOf).map(middleOf)
  const corner = {
    x: 8 * Math.round(((one.x + other.x) / 2 - size[0] / 2) / 8),
    y: 8 * Math.round(((one.y + other.y) / 2 - size[1] / 2) / 8),
  }
  const place = { x1: corner.x, y1: corner.y, x2: corner.x + size[0], y2: corner.y + size[1] }
  const { boxes } = readPicture()
  if (place.x1 < 8 || place.y1 < 8) return
  // More distance than in putOn(), as two lines will have to end at this box.
  if (boxes.some(box => !box.isOpen && !holds(box, place) && overlap(grown(place, 24), box))) return
  const before = new Set(idsOfNodes())
  drag(corner, { x: place.x2, y: place.y2 }, node)
  const made = present(idsOfNodes().find(id => !before.has(id)))
  if (!made) return
  app.diagrams.getEditor().selectView(line)
  const { x, y } = line.points.points.at(-1)
  drag({ x, y }, placeOn(made))
  drag(placeOn(made), placeOn(head), tool)
  return `${nameOf(made)} inserted before ${nameOf(head)}`
}

/** Whether a box can go there, or grow so far, without covering another one: people look for that. */
function hasRoom(view: any, [x, y]: [number, number], isMoved: boolean): boolean {
  const box = boxOf(view)
  // Growing moves the right and lower sides only, moving all four. For a box from 100 to 200 and a
  // way of 40 across that is 100 to 240 or 140 to 240.
  const grownBy = { ...box, x2: box.x2 + x, y2: box.y2 + y }
  const place = isMoved ? { ...grownBy, x1: box.x1 + x, y1: box.y1 + y } : grownBy
  if (place.x1 < 8 || place.y1 < 8) return false
  const { boxes } = readPicture()
  const own = boxes.find(({ id }) => id === view._id)!
  // A box that lies in another one has to stay inside the nearest of them, or it would change its
  // holder as well as its place.
  const outer = boxes.find(({ id }) => id === own.within[0])
  if (outer && (place.x1 < outer.x1 || place.y1 < outer.y1 || place.x2 > outer.x2 || place.y2 > outer.y2))
    return false
  // Not in the way are the box itself, open ones, those inside it and those around it. All others
  // need 16 between them and the new place.
  return boxes.every(
    other =>
      other.id === view._id ||
      other.isOpen ||
      other.within.includes(view._id) ||
      own.within.includes(other.id) ||
      !overlap(grown(place, 16), other),
  )
}

/** The buttons of a view's quick edit that add something. */
function buttonsOf(view: any): any[] {
  // The first quick edit for this class of view counts. If it names diagrams, the current one has
  // to be an instance of each; if it names none, it fits everywhere.
  const found = app.quickedits.quickedits.find(
    ({ targets, 'target-diagrams': diagrams }) =>
      targets.includes(view.getClassName()) &&
      (diagrams ?? []).every(name => diagramNow() instanceof type[name]),
  )
  // Takes "Add Note" but not "Add Attribute": the listed words make something inside the box or a
  // part of it, where no new neighbour is to be looked for. They are beginnings, so longer words
  // that start so are left out as well.
  const addsBeside =
    /^Add (?!Attribute|Operation|Reception|Template|Slot|Literal|Column|Region|Operand|Trigger|.* Event Def|.* Activity|Internal|Effect|Extension|Tab|Lane|Value|Property|Flow P)/
  return (found?.components ?? []).filter(
    ({ hint, type }) => type === 'button' && addsBeside.test(hint ?? ''),
  )
}

/**
 * The text isn't part of the key, since numbers in it may change while it is still the same fault
 * about the same things.
 */
const keyOf = ({ row, about }: Fault) => `${row} ${about}`

/** Draws a sheet, does each of its edits and undoes it again. */
export async function judge(
  kind: string,
  number: number,
  seed: number,
  withPictures: boolean,
): Promise<Finding[]> {
  const sheet = drawSheet(kind, number, seed)
  // Set for both cases, as the choice of the sheet before would hold on otherwise.
  app.preferences.set('view.lineStyle', sheet.isAtRightAngles ? EdgeView.LS_RECTILINEAR : EdgeView.LS_OBLIQUE)
  made = 0
  Math.random = seededRandom(seed) // some buttons leave the place of a part to chance
  app.project.newProject()
  const parent = sheet.owner ? addElement(sheet.owner) : app.project.getProject()
  app.factory.createDiagram({ id: sheet.diagram, parent })
  const { drawn, steps } = draw(sheet)
  await tick()
  const findings: Finding[] = []
  const title = `${kind} ${number}`
  // The picture is painted at the moment of noting, so this has to be called while the fault is
  // still on the diagram, before the edit is undone.
  const note = (step: string, told: string, { row, text, place }: Fault) =>
    findings.push({
      ...{ sheet: title, step, row, text: `${told}: ${text}` },
      ...(withPictures && { steps, picture: paint(place) }),
    })
  const drawnFaults = findFaults(readPicture())
  for (const fault of drawnFaults) note('drawn', 'drawn', fault)
  // Faults that the drawing had already are told once, under "drawn", and not again after each
  // edit.
  const known = new Set(drawnFaults.map(keyOf))
  // All views of the drawn sheet, lines included. Whatever isn't among them later has come by an
  // edit.
  const ids = new Set<string>(diagramNow().ownedViews.map(({ _id }: any) => _id))
  for (const each of sheet.edits) {
    const before = readPicture()
    // One edit may leave several entries on the stack, such as four presses of a button, so it is
    // undone until the stack is as high as it was.
    const count = app.repository._undoStack.items.length
    presses = []
    copies = new Map()
    const told = edit(each, drawn)
    await tick()
    if (!told) continue
    const picture = readPicture()
    for (const fault of faultsAfter(each, before, picture)) {
      if (known.has(keyOf(fault)) || isOfUser(fault, each, drawn, ids)) continue
      note(each.what, told, { ...fault, row: rowOfNew(fault, ids) })
    }
    // Relies on each undo taking an entry off the stack.
    while (app.repository._undoStack.items.length > count) app.repository.undo()
    await tick()
    if (JSON.stringify(readPicture()) !== JSON.stringify(before)) {
      note(each.what, told, {
        row: 'lost',
        about: [],
        text: 'undo leaves traces',
        place: { x1: 0, y1: 0, x2: 9, y2: 9 },
      })
    }
  }
  return findings
}

/** Whoever copies something copies its faults, too. */
function faultsAfter({ what }: Edit, before: Picture, after: Picture): Fault[] {
  // The general faults aren't looked for here. Pasted lines have no entry among the bends from
  // before, so faultsOfReturn() speaks of the old lines alone.
  if (what === 'copied') return [...faultsOfCopies(before, after, copies), ...faultsOfReturn(before, after)]
  const returned = what === 'taken back' ? faultsOfReturn(before, after) : []
  return [...findFaults(after), ...faultsOfNeighbours(after, presses), ...returned]
}

/** A line that somebody has put a box onto stays: the box may be on its way. So does what lies there. */
function isOfUser(
  { row, about }: Fault,
  edit: Edit,
  drawn: (string | undefined)[],
  ids: Set<string>,
): boolean {
  if (edit.what !== 'moved' && edit.what !== 'inserted') return false
  // After a move it is the moved box, after an insertion whatever wasn't on the drawn sheet. An
  // empty identifier names nothing and is left out.
  const isPut = (id: string) => (edit.what === 'moved' ? id === drawn[edit.thing] : id !== '' && !ids.has(id))
  if (row === 'piled') return edit.what === 'inserted' && about.some(isPut)
  if (row !== 'through' && row !== 'along') return false
  const [line, box] = about
  const { tail, head } = present(line)
  // The excuse is for boxes that lie on a line by chance. If the box is an end of that line, the
  // line had to be led anew, and the fault stands.
  return isPut(box) && tail?._id !== box && head?._id !== box
}

/** Whoever presses a button looks first at where the new box has come. */
function rowOfNew({ row, about }: Fault, ids: Set<string>): Row {
  // Asks for the view itself, so this has to run before the undo takes the new box away.
  const isNewBox = (id: string) => id !== '' && !ids.has(id) && present(id) instanceof NodeView
  const isOldLine = row === 'through' && ids.has(about[0])
  return (row === 'piled' || isOldLine) && about.some(isNewBox) ? 'placed' : row
}

function paint({ x1, y1, x2, y2 }: Area): string {
  const { canvas: own } = app.diagrams.getEditor()
  const { x2: right, y2: bottom } = diagramNow().getBoundingBox(own)
  const edge = 100
  // Wide enough for the fault, even if that lies beyond all views, with 100 free on each side: for
  // a right side of 500 the canvas is 700 wide.
  const size = { width: Math.max(right, x2) + 2 * edge, height: Math.max(bottom, y2) + 2 * edge }
  const element = Object.assign(document.createElement('canvas'), size)
  const context = element.getContext('2d')!
  context.fillStyle = '#ffffff'
  context.fillRect(0, 0, size.width, size.height)
  const canvas = new Canvas(context)
  canvas.ratio = 1
  canvas.origin.setPoint(edge, edge)
  diagramNow().paintDiagram(canvas)
  // The frames below add the edge themselves, so nothing that painting has set may shift or scale
  // them once more.
  context.resetTransform()
  context.strokeStyle = '#2060ff'
  context.strokeRect(edge, edge, size.width, size.height) // the sheet begins there
  context.strokeStyle = '#ff2020'
  context.lineWidth = 2
  // The mark stands 6 off the fault on each side, hence 12 more in width and height.
  context.strokeRect(edge + x1 - 6, edge + y1 - 6, x2 - x1 + 12, y2 - y1 + 12)
  return element.toDataURL()
}
