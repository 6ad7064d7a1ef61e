import type { Diagram } from '../core/diagram.js'
import { WayFinder } from '../core/layout/layout.js'
import { type Operation, Operator, type Step } from '../core/project/operation-builder.js'
import type { Repository } from '../core/project/repository.js'
import type { EdgeView } from '../core/views/edge-view.js'
import type { View } from '../core/views/view.js'
import { affectedBy, outermost, textsBeside, viewsOf, withContents } from './affected-views.js'
import { putBackRightSides, takeBackRoom } from './drawn-boxes.js'
import { type ViewEditor, Watch } from './measurement.js'

/**
 * Boxes grow with their texts, lines follow the boxes, and labels the lines. From now on, what an edit brings about in
 * this way on the shown diagram becomes part of it, so that undo restores it.
 */
export function recordConsequences(repository: Repository, editor: ViewEditor): void {
  const watched = new WeakMap<Operation, Watch>()
  repository.on('beforeExecuteOperation', (operation: Operation) => {
    const { diagram } = editor
    if (!diagram || operation.bypass) return
    takeBackRoom(repository, operation)
    const touched = repository.extractChanged(operation)
    const removed = identifiersIn(operation, Operator.REMOVE)
    const views = [...viewsOf(repository, diagram, touched)]
    const led = views.filter(({ _id }) => removed.has(_id)).flatMap(view => [...view.getFollowers()])
    const staying = [...views, ...led].filter(({ _id }) => !removed.has(_id))
    const watch = new Watch()
    watch.add(affectedBy(diagram, [...staying, ...hostsOfNew(repository, diagram, operation)]))
    if (removed.size > 0) watch.add(textsBeside(diagram, views, removed))
    watched.set(operation, watch)
  })
  repository.on('operationExecuted', (operation: Operation) => {
    const watch = watched.get(operation)
    if (!watch) return // undo and redo are announced, too
    watched.delete(operation)
    const created = withContents(newViews(repository, operation, editor.diagram))
    watch.add(created)
    watch.add(textsBeside(editor.diagram, created))
    const lines = drawnLines(created)
    if (lines.length > 0) {
      watch.settle(editor)
      const finder = new WayFinder(editor.diagram!)
      for (const line of lines) finder.leadFreely(line)
    }
    let differences = watch.settle(editor)
    if (putBackRightSides(operation, differences)) differences = watch.settle(editor)
    const recorded = new Set(operation.ops.map(({ arg }) => `${arg._id} ${arg.f}`))
    operation.ops.push(...corrections(repository, operation))
    for (const { elem, f, n, o } of differences) {
      const { _id } = elem
      if (recorded.has(`${_id} ${f}`) || repository.get(_id) !== elem) continue
      operation.ops.push({ op: Operator.FIELD_ASSIGN, arg: { _id, f, n, o: o ?? null } })
    }
  })
}

/** Where views haven't kept the place or course that they were given, as ports that return to their border: redo needs it. */
function corrections(repository: Repository, { ops }: Operation): Step[] {
  const given = new Map(
    ops.filter(({ op }) => op === Operator.FIELD_ASSIGN).map(({ arg }) => [`${arg._id} ${arg.f}`, arg]),
  )
  return [...given.values()].flatMap(({ _id, f, n: o }) => {
    const view = repository.get(_id)
    const value = (view as any)?.[f]
    const n = value?.__write?.() ?? value
    if (!(view instanceof type.View) || typeof n !== typeof o || typeof o === 'object' || n === o) return []
    return [{ op: Operator.FIELD_ASSIGN, arg: { _id, f, n, o } }]
  })
}

/** Those on other diagrams, as on one that is being generated, find their places when that is shown. */
function newViews(repository: Repository, operation: Operation, diagram: Diagram | null): View[] {
  const inserted = [...identifiersIn(operation, Operator.INSERT)].map(each => repository.get(each))
  return inserted.filter(each => each instanceof type.View && outermost(each)._parent?._id === diagram?._id)
}

/** New lines without bends. Those that come together with both their ends, as pasted ones do, keep their way. */
function drawnLines(created: Set<View>): EdgeView[] {
  const isNew = (end: View | null) => !!end && created.has(end.containerView ?? end)
  return [...created]
    .filter((view): view is EdgeView => view instanceof type.EdgeView)
    .filter(edge => edge.points.count() <= (edge.isRectilinear() ? 3 : 2))
    .filter(({ tail, head }) => tail === head || !isNew(tail) || !isNew(head))
}

/** What new views name as their ends, hosts and containers: these may grow to them. */
function hostsOfNew(repository: Repository, diagram: Diagram, { ops }: Operation): View[] {
  const named = ops.flatMap(({ op, arg }) =>
    op === Operator.INSERT ? [arg.tail, arg.head, arg.hostEdge, arg.containerView] : [],
  )
  const views = named
    .flatMap(each => repository.get(each?.$ref) ?? [])
    .filter(each => each instanceof type.View)
  return [...viewsOf(repository, diagram, views)]
}

/** Of the elements that steps of a kind are about. */
const identifiersIn = ({ ops }: Operation, kind: Step['op']) =>
  new Set<string>(ops.flatMap(({ op, arg }) => (op === kind ? arg._id : [])))
