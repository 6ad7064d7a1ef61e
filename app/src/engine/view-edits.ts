/*
 * Turns requests to move, resize, reconnect, restyle or lay out views into named operations on the
 * repository. Each public method first checks its arguments and gives up without an edit when they
 * don't fit, then hands a function that changes the views directly to the private change step.
 * That step measures what the function does to the affected views and records the resulting field
 * values in one operation. Changes to the model, such as a new container or a new relationship
 * end, are recorded in the same operation through an extra callback.
 */
import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import type { Points } from '../core/graphics/points.js'
import type { Separations } from '../core/layout/layout.js'
import type { OperationBuilder } from '../core/project/operation-builder.js'
import type { EdgeView } from '../core/views/edge-view.js'
import type { NodeView } from '../core/views/node-view.js'
import type { ParasiticView } from '../core/views/parasitic-views.js'
import { outermost, type View } from '../core/views/view.js'
import { forgetWay, isLed, leadAnew, rememberWay, WayFinder } from '../core/ways/ways.js'
import { addInnerEdges, affectedBy, leadersOf, move, withContents } from './affected-views.js'
import { measure, type ViewEditor, withConsequences } from './consequences/consequences.js'
import { recordContainerChange } from './containers.js'
import { Edits, given, hasField } from './edits.js'

/** Undoable edits of how views look and where they lie. */
export class ViewEdits extends Edits {
  /** Edges between moved views keep their shape. */
  moveViews(editor: ViewEditor, views: View[], dx: number, dy: number): void {
    if (!given('moveView', 'editor or views', editor, views)) return
    if (!numbers('moveView', 'dx and dy', dx, dy)) return
    const diagram = editor.diagram
    // The same set says which views are shifted and which are measured, so the inner edges have to
    // be in it before the change starts.
    const moving = withContents(views)
    addInnerEdges(diagram, moving)
    this.#change('move views', editor, moving, () => move(editor.canvas, moving, dx, dy))
  }

  /**
   * Moves views into a container, or with null onto the diagram's ground. Their models move to the container's model,
   * unless a view has its own way of changing containers. What follows other views stays with these.
   */
  moveViewsChangingContainer(
    editor: ViewEditor,
    views: View[],
    dx: number,
    dy: number,
    containerView: View | null,
    containerModel: Element | null,
  ): void {
    if (!given('moveViewsChangingContainer', 'editor, views', editor, views)) return
    if (!numbers('moveViewsChangingContainer', 'dx and dy', dx, dy)) return
    const diagram = editor.diagram
    // Two sets with different tasks: these views change their container, while those in moving are
    // shifted.
    const moved = leadersOf(views)
    const moving = withContents(views)
    // Unlike in moveViews, the condition admits just edges that start and end at the same view.
    addInnerEdges(diagram, moving, edge => edge.head === edge.tail)
    this.#change(
      'move views',
      editor,
      moving,
      () => move(editor.canvas, moving, dx, dy),
      builder => recordContainerChange(builder, diagram!, moved, containerView, containerModel),
    )
  }

  moveParasiticView(editor: ViewEditor, view: ParasiticView, alpha: number, distance: number): void {
    if (!given('moveParasiticView', 'editor or view', editor, view)) return
    if (!numbers('moveParasiticView', 'alpha and distance', alpha, distance)) return
    this.#change('move parasitic view', editor, [view], () => Object.assign(view, { alpha, distance }))
  }

  resizeNode(
    editor: ViewEditor,
    node: NodeView,
    left: number,
    top: number,
    right: number,
    bottom: number,
  ): void {
    if (!given('resizeNode', 'editor or node', editor, node)) return
    if (!numbers('resizeNode', 'left, top, right and bottom', left, top, right, bottom)) return
    this.#change('resize node', editor, [node], () => node.reshape(left, top, right, bottom))
  }

  modifyEdge(editor: ViewEditor, edge: EdgeView, points: Points): void {
    if (!given('modifyEdge', 'editor, edge, or points', editor, edge, points)) return
    // The points are copied into the edge's own Points object, so the caller's object doesn't
    // become part of the view.
    this.#change('modify edge', editor, [edge], () => edge.points.assign(points))
    // This stands outside the measured change, so it is no part of what the operation records.
    forgetWay(edge)
  }

  /** Lets an edge end at another view, and the relationship that it shows at that view's model. */
  reconnectEdge(
    editor: ViewEditor,
    edge: EdgeView,
    points: Points,
    newParticipant: View,
    newParticipantModel: Element | null,
    isTailSide: boolean,
  ): void {
    const names = 'editor, edge, points, or newParticipant'
    if (!given('reconnectEdge', names, editor, edge, points, newParticipant)) return
    // Anything but true means the head, also undefined. The name then serves as the key for
    // reading, setting and recording the end.
    const side = isTailSide === true ? 'tail' : 'head'
    const connect = () => {
      const { [side]: before } = edge
      // This has to be asked before the points and the end are replaced, because it is about the
      // line as it lay until now.
      const isFree = isLed(edge)
      edge.points.assign(points)
      edge[side] = newParticipant
      // Without a diagram, or when the edge now leads from a view to itself, the given points stay
      // as they are.
      if (editor.diagram && edge.tail !== edge.head) {
        const finder = new WayFinder(editor.diagram)
        edge.recalcPoints(editor.canvas)
        // A line that was led gets a new way to the new end. One that somebody has bent is only
        // kept apart from others.
        if (isFree) leadAnew([edge], finder)
        else finder.keepApart(edge)
      }
      // Puts back the end but not the points. The callback below assigns the new end itself, while
      // the points are recorded as measured differences.
      return () => (edge[side] = before)
    }
    const views = [edge, outermost(newParticipant)] // some ends move or grow to what is led there
    this.#change('reconnect edge', editor, views, connect, builder => {
      builder.fieldAssign(edge, side, newParticipant)
      // Without a model on either side only the view is reconnected, and the relationship keeps
      // its ends.
      if (edge.model && newParticipantModel) {
        recordNewEnd(builder, edge.model, newParticipantModel, side === 'tail')
      }
      edge.recordReconnection(builder, newParticipant, side === 'tail')
    })
  }

  /** Only edges have one. Between right angles and slanted lines, those that nobody has bent find new ways. */
  setLineStyle(editor: ViewEditor, views: View[], lineStyle: number): void {
    if (!given('setLineStyle', 'editor, or views', editor, views)) return
    const edges = views.filter((view): view is EdgeView => view instanceof type.EdgeView)
    this.#change('change line style', editor, edges, () => {
      // Both lists must be made before the loop assigns the new style, as afterwards the former
      // shape can't be told any more. Edges from a view to itself are never counted as free.
      const wereSquare = new Set(edges.filter(edge => edge.isRectilinear()))
      const free = edges.filter(edge => edge.tail !== edge.head && isLed(edge))
      for (const edge of edges) edge.lineStyle = lineStyle
      // Only edges that switch between right angles and slanted lines need new points. One that
      // was rectilinear and still is gets just the new lineStyle.
      const turned = edges.filter(
        edge => edge.points.count() > 1 && edge.isRectilinear() !== wereSquare.has(edge),
      )
      if (!editor.diagram || turned.length === 0) return
      // All turned edges get their points before the finder is made, so it starts from a diagram
      // that shows them in their new style.
      for (const edge of turned) edge.recalcPoints(editor.canvas)
      const finder = new WayFinder(editor.diagram)
      leadAnew(
        free.filter(edge => turned.includes(edge)),
        finder,
      )
      // The first edge speaks for all, since all have just received the same style. Edges that
      // aren't free, among them those from a view to itself, are led only towards right angles;
      // slanted ones keep their recalculated points.
      if (turned[0].isRectilinear()) finder.leadAll(turned.filter(edge => !free.includes(edge)))
    })
  }

  layoutDiagram(
    editor: ViewEditor,
    diagram: Diagram,
    direction?: string | null,
    separations?: Separations | null,
    edgeLineStyle?: number | null,
  ): void {
    if (!given('layoutDiagram', 'editor, or diagram', editor, diagram)) return
    this.#change('layout diagram', editor, diagram.ownedViews, () => {
      diagram.layout(direction, separations, edgeLineStyle)
      // This must follow the layout, so that the way remembered is the one just laid out.
      for (const view of diagram.ownedViews) if (view instanceof type.EdgeView) rememberWay(view as EdgeView)
    })
  }

  setFillColor(editor: ViewEditor, views: View[], color: string): void {
    if (!given('setFillColor', 'editor, views or color', editor, views, color)) return
    this.#assign('change fill color', editor, views, { fillColor: color })
  }

  setLineColor(editor: ViewEditor, views: View[], color: string): void {
    if (!given('setLineColor', 'editor, views or color', editor, views, color)) return
    this.#assign('change line color', editor, views, { lineColor: color })
  }

  setFontColor(editor: ViewEditor, views: View[], color: string): void {
    if (!given('setFontColor', 'editor, views or color', editor, views, color)) return
    this.#assign('change font color', editor, views, { fontColor: color })
  }

  /** Each view keeps its font style; with the size 0 its whole font. */
  setFont(editor: ViewEditor, views: View[], face: string, size: number, color: string): void {
    if (!given('setFont', 'editor, views, face, or color', editor, views, face, color)) return
    if (!numbers('setFont', 'size', size)) return
    // A font is written as face, size and style, where a question mark leaves a part as it is:
    // Arial and 12 give "Arial;12;?". For size 0 there is no font entry at all, so only the color
    // is assigned.
    const font = size === 0 ? {} : { font: `${face};${size};?` }
    this.#assign('change font', editor, views, { ...font, fontColor: color })
  }

  setFontFace(editor: ViewEditor, views: View[], fontFace: string): void {
    if (!given('setFontFace', 'editor, views or fontFace', editor, views, fontFace)) return
    this.#assign('change font face', editor, views, { font: `${fontFace};?;?` })
  }

  setFontSize(editor: ViewEditor, views: View[], fontSize: number): void {
    if (!given('setFontSize', 'editor, or views', editor, views)) return
    if (!numbers('setFontSize', 'fontSize', fontSize)) return
    this.#assign('change font size', editor, views, { font: `?;${fontSize};?` })
  }

  setStereotypeDisplay(editor: ViewEditor, views: View[], stereotypeDisplay: string): void {
    const names = 'editor, views, or stereotypeDisplay'
    if (!given('setStereotypeDisplay', names, editor, views, stereotypeDisplay)) return
    this.#assign('change stereotype display', editor, views, { stereotypeDisplay })
  }

  setAutoResize(editor: ViewEditor, views: View[], autoResize: boolean): void {
    // The flag itself isn't checked, as false is a proper value for it.
    if (!given('setAutoResize', 'editor, or views', editor, views)) return
    this.#assign('change auto resize', editor, views, { autoResize })
  }

  /** Views without a field are left alone. With another look they may need another size. */
  #assign(name: string, editor: ViewEditor, views: View[], values: Record<string, unknown>): void {
    this.#change(name, editor, views, () => {
      for (const view of views as any[]) {
        for (const [field, value] of Object.entries(values)) {
          // A field that can read a text, such as a font, takes the value in itself, so a partial
          // value like "?;12;?" can be merged with what it holds. Other fields are simply
          // replaced.
          if (typeof view[field]?.__read === 'function') view[field].__read(value)
          else if (hasField(view, field)) view[field] = value
        }
      }
    })
  }

  /** Records what the change does to the views and to those that go along at once. The rest follows from it. */
  #change(
    name: string,
    editor: ViewEditor,
    views: Iterable<View>,
    change: () => unknown,
    record?: (builder: OperationBuilder) => void,
  ): void {
    // The measuring comes first and covers more than the given views, because others may change
    // along with them. The differences are therefore complete before the operation begins.
    const differences = measure(affectedBy(editor.diagram, views), change)
    withConsequences(this.repository, editor, () =>
      this.edit(name, builder => {
        // A view whose left went from 100 to 110 yields one assignment of 110. What the callback
        // records comes after these assignments, within the same operation, so both are undone
        // together.
        for (const { elem, f, n } of differences) builder.fieldAssign(elem, f, n)
        record?.(builder)
      }),
    )
  }
}

/**
 * Number.isFinite converts nothing: "5", null, NaN and Infinity fail, while 0 and negative numbers
 * pass. A failure is logged, not thrown, and the caller has to stop on false.
 */
function numbers(operation: string, names: string, ...values: unknown[]): boolean {
  const correct = values.every(Number.isFinite)
  if (!correct) console.error(`Engine.${operation}(): ${names} should be number type`)
  return correct
}

/** A relationship that its source owns moves on to the new source. */
function recordNewEnd(builder: OperationBuilder, relationship: any, participant: any, isTail: boolean): void {
  // A directed relationship holds its ends itself, in source and target. An undirected one has an
  // object for each end, whose reference names the participant. For any other kind nothing is
  // recorded.
  let [end, field] = [relationship, isTail ? 'source' : 'target']
  if (relationship instanceof type.UndirectedRelationship) {
    end = isTail ? relationship.end1 : relationship.end2
    field = 'reference'
  } else if (!(relationship instanceof type.DirectedRelationship)) {
    return
  }
  const list = relationship.getParentField()!
  // Only a new source can bring a new owner, and only if the relationship lies in its former
  // source. One that is kept elsewhere, or whose source stays the same, isn't relocated.
  const ownedBySource = isTail && relationship._parent === end[field] && end[field] !== participant
  builder.fieldAssign(end, field, participant)
  // The new source needs a list of the same name. If A holds the relationship in ownedElements and
  // B has such a list, it goes from A to B; otherwise it stays in A. The former owner is read from
  // the end after the assignment was recorded, which counts on the builder not applying it at
  // once.
  if (ownedBySource && Array.isArray(participant[list])) {
    builder.fieldRelocate(relationship, list, end[field], participant)
  }
}
