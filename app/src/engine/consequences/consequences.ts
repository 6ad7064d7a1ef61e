import type { Diagram } from '../../core/diagram.js'
import type { Difference } from '../../core/element.js'
import { textOf } from '../../core/files/value-texts.js'
import { type Operation, Operator, type Step } from '../../core/project/operation-builder.js'
import type { Repository } from '../../core/project/repository.js'
import type { EdgeView } from '../../core/views/edge-view.js'
import { outermost, type View } from '../../core/views/view.js'
import { keepWays, rememberWay, WayFinder } from '../../core/ways/ways.js'
import { affectedBy, withContents } from '../affected-views.js'
import { putInPlace } from '../arrangement.js'
import { viewsShowing } from '../views-showing.js'
import { forgetPlaced, rememberPlaced } from './additions.js'
import { breakCaptions } from './captions.js'
import { leadDisturbed } from './disturbed-lines.js'
import { takeBackRoom } from './first-names.js'
import { breakWords, growAway, growForNames, keepOnBorder, makeRoom } from './growing-boxes.js'
import { GrowingHolders } from './growing-holders.js'
import { type ViewEditor, Watch } from './measurement.js'

// Everybody else comes in by this file.
export { addingBeside } from './additions.js'
export { rememberDrawn } from './first-names.js'
export { measure, type ViewEditor } from './measurement.js'

/** What gives way may stick out of something, and that may grow over others. */
const MOST_PASSES = 4

/**
 * Boxes grow with their texts, lines follow the boxes, and labels the lines. From now on, what an edit brings about in
 * this way on any diagram, shown or not, becomes part of it, so that undo restores it.
 */
export function recordConsequences(repository: Repository, editor: ViewEditor): void {
  repository.follow = operation => follow(repository, editor, operation)
}

/** The same for a single edit, whose editor may be another one than that of the shown diagram. */
export function withConsequences(repository: Repository, editor: ViewEditor, edit: () => void): void {
  const { follow } = repository
  recordConsequences(repository, editor)
  try {
    edit()
  } finally {
    repository.follow = follow
  }
}

function follow(repository: Repository, editor: ViewEditor, operation: Operation): (() => void) | null {
  takeBackRoom(repository, operation)
  const showing = viewsShowing(repository, operation, editor.diagram)
  for (const diagram of drawnOn(repository, operation)) if (!showing.has(diagram)) showing.set(diagram, [])
  if (showing.size === 0) return null
  const removed = identifiersIn(operation, Operator.REMOVE)
  const [led, placed] = [givenBy(operation, 'points'), givenBy(operation, 'left', 'top')]
  const followed = [...showing].map(([diagram, views]) => {
    // What showing it would change is no part of the edit.
    if (diagram !== editor.diagram && !diagram.isInPlace) putInPlace(diagram, editor.canvas)
    return followOn(repository, { diagram, canvas: editor.canvas }, views, removed, new Watch(led, placed))
  })
  return () => {
    const given = fieldsIn(operation)
    const created = newViews(repository, operation)
    const differences = followed.flatMap(finish => finish(created, given))
    correct(repository, operation, given)
    const known = fieldsIn(operation) // views may have completed themselves meanwhile
    for (const { elem, f, n, o } of differences) {
      const { _id } = elem
      if (known.get(_id)?.has(f) || repository.get(_id) !== elem) continue
      operation.ops.push({ op: Operator.FIELD_ASSIGN, arg: { _id, f, n, o: o ?? null } })
    }
  }
}

/** Watches what an edit may move on one diagram. What it answers completes the edit there, and tells all that has changed. */
function followOn(
  repository: Repository,
  editor: ViewEditor,
  views: View[],
  removed: Set<string>,
  watch: Watch,
): (added: View[], given: Fields) => Difference[] {
  const diagram = editor.diagram!
  const gone = views.filter(({ _id }) => removed.has(_id))
  const followers = gone.flatMap(view => [...view.getFollowers()])
  const staying = [...views, ...followers].filter(({ _id }) => !removed.has(_id))
  watch.add(affectedBy(diagram, staying))
  return (added, given) => {
    if (!repository.get(diagram._id)) return [] // it has gone with its owner
    const created = withContents(added.filter(view => outermost(view)._parent === diagram))
    watch.add(created)
    const lines = drawnLines(created)
    if (lines.length > 0) {
      watch.settle(editor, false)
      const finder = new WayFinder(diagram)
      finder.leadAll(lines)
      for (const line of lines) finder.aim(line)
      watch.rememberLed(lines)
    }
    let differences = watch.settle(editor)
    for (const [identifier, fields] of given)
      if (placeFields.some(each => fields.has(each))) forgetPlaced(identifier)
    if (breakWords(differences)) differences = watch.settle(editor)
    if (growForNames(differences)) differences = watch.settle(editor)
    if (growAway(watch, differences, created)) differences = watch.settle(editor)
    if (breakCaptions(diagram, editor.canvas, watch, differences)) differences = watch.settle(editor)
    rememberPlaced(created)
    const isPlaced = ({ _id }: View) => ['left', 'top'].some(field => given.get(_id)?.has(field))
    const holders = new GrowingHolders(diagram, created, watch, given)
    for (let pass = 0; pass < MOST_PASSES; pass++) {
      const gaveWay = makeRoom(diagram, editor.canvas, created, watch, differences, holders.isHeld)
      const hasGrown = holders.grow(differences)
      if (!keepOnBorder(watch, differences, isPlaced) && !hasGrown && !gaveWay) break
      differences = watch.settle(editor)
    }
    if (leadDisturbed(diagram, watch, differences, created, gone)) differences = watch.settle(editor)
    keepWays(
      differences,
      ({ _id }) => !!given.get(_id)?.has('points'),
      node => watch.boxBefore(node),
    )
    for (const line of lines) rememberWay(line)
    return differences
  }
}

/** The last step for each field, by elements and names. An edit may have many thousands. */
export type Fields = Map<string, Map<string, Step>>

function fieldsIn({ ops }: Operation): Fields {
  const fields: Fields = new Map()
  for (const step of ops) {
    const { _id, f } = step.arg
    const known = fields.get(_id)
    if (known) known.set(f, step)
    else fields.set(_id, new Map([[f, step]]))
  }
  return fields
}

/** What an edit gives one of some fields, such as the lines that it leads. */
const givenBy = ({ ops }: Operation, ...fields: string[]): Set<string> =>
  new Set(
    ops.flatMap(({ op, arg }) => (op === Operator.FIELD_ASSIGN && fields.includes(arg.f) ? arg._id : [])),
  )

/** Notes what views have made of the places and courses that they were given, as ports that return to their border. */
function correct(repository: Repository, operation: Operation, given: Fields): void {
  const unchanged = new Set<Step>()
  for (const [identifier, fields] of given) {
    const view = repository.get(identifier)
    if (!(view instanceof type.View)) continue
    for (const [f, step] of fields) {
      if (step.op !== Operator.FIELD_ASSIGN) continue
      const { arg } = step
      const value = (view as any)[f]
      const n = value?.__write ? textOf(value) : value
      if (typeof n !== typeof arg.n || typeof n === 'object' || n === arg.n) continue
      arg.n = n
      if (n === arg.o) unchanged.add(step)
    }
  }
  const [order, another] = operation.ops.filter(({ op }) => op === Operator.FIELD_REORDER)
  if (order && !another) {
    const { _id, f, e, oi } = order.arg
    if (repository.get(_id)[f][oi]?._id === e) unchanged.add(order) // messages are listed as they stand
  }
  if (unchanged.size > 0) operation.ops = operation.ops.filter(step => !unchanged.has(step))
}

/** The diagrams that an edit puts views on. */
const drawnOn = (repository: Repository, { ops }: Operation): Set<Diagram> =>
  new Set(
    ops.flatMap(({ op, arg }) =>
      op === Operator.FIELD_INSERT && arg.f === 'ownedViews' ? (repository.get(arg._id) ?? []) : [],
    ),
  )

const newViews = (repository: Repository, operation: Operation): View[] =>
  [...identifiersIn(operation, Operator.INSERT)]
    .map(each => repository.get(each))
    .filter(each => each instanceof type.View)

/** New lines without bends. Those that come together with both their ends, as pasted ones do, keep their way. */
function drawnLines(created: Set<View>): EdgeView[] {
  const isNew = (end: View | null) => !!end && created.has(end.containerView ?? end)
  return [...created]
    .filter((view): view is EdgeView => view instanceof type.EdgeView)
    .filter(edge => edge.points.count() <= (edge.isRectilinear() ? 3 : 2))
    .filter(({ tail, head }) => tail === head || !isNew(tail) || !isNew(head))
}

const placeFields = ['left', 'top', 'width', 'height', 'points']

/** Of the elements that steps of a kind are about. */
const identifiersIn = ({ ops }: Operation, kind: Step['op']) =>
  new Set<string>(ops.flatMap(({ op, arg }) => (op === kind ? arg._id : [])))
