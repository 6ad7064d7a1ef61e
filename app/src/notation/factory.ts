import type { Diagram } from '../core/diagram.js'
import type { Canvas } from '../core/graphics/canvas.js'
import { Point } from '../core/graphics/point.js'
import type { Model } from '../core/model.js'
import { EdgeView } from '../core/views/edge-view.js'
import { NodeView } from '../core/views/node-view.js'
import { View } from '../core/views/view.js'
import type {
  CreationOptions,
  DiagramFunction,
  ModelAndViewFunction,
  ModelFunction,
  ViewOfFunction,
} from './creation-options.js'
import { DefaultFunctions } from './default-functions.js'

type Table<Value> = Record<string, Value>

/**
 * Creates diagrams, models and views by identifier. The notations register how; toolbox, menus, quick edits and the
 * explorer ask for it here.
 */
export class Factory extends DefaultFunctions {
  readonly diagramFn: Table<DiagramFunction> = Object.create(null)
  readonly modelFn: Table<ModelFunction> = Object.create(null)
  readonly modelAndViewFn: Table<ModelAndViewFunction> = Object.create(null)
  readonly modelAndViewOptions: Table<CreationOptions> = Object.create(null)
  /** How a diagram shows an existing element, by the diagram's class name. */
  readonly viewOfFn: Table<ViewOfFunction> = Object.create(null)

  createDiagram(options: CreationOptions): any {
    const create = find(this.diagramFn, options.id, 'createDiagram(): No such function of options.id')
    if (!create) return null
    options.factory = this
    options.diagramType ??= options.id
    return create(options.parent, options)
  }

  createModel(options: CreationOptions): any {
    const create = find(this.modelFn, options.id, 'createModel(): No such function of options.id')
    if (!create) return null
    options.factory = this
    options.field ??= 'ownedElements'
    options.modelType ??= options.id
    return create(options.parent as Model, options.field, options)
  }

  createModelAndView(options: CreationOptions): any {
    const create = find(this.modelAndViewFn, options.id, 'createModelAndView(): No such function of id')
    if (!create) return null
    options.factory = this
    options.modelType ??= options.id!
    options.viewType ??= this.metamodelManager.getViewTypeOf(options.modelType)
    let refusal: string | undefined
    for (const attempt of attempts(options)) {
      this.#findPlace(attempt)
      try {
        return create(attempt.parent as Model, attempt.diagram!, attempt)
      } catch (reason) {
        if (typeof reason !== 'string') throw reason
        refusal ??= reason
      }
    }
    throw refusal
  }

  /** Shows an existing element on a diagram. */
  createViewOf(options: CreationOptions): any {
    const diagramType = options.diagram!.getClassName()
    const problem = 'createViewOf(): No function is registered for diagram type'
    const create = find(this.viewOfFn, diagramType, problem)
    if (!create) return null
    options.factory = this
    return create(options.model!, options.diagram!, options)
  }

  registerDiagramFn(id: string, fn: DiagramFunction): void {
    register(this.diagramFn, id, fn, 'registerDiagramFn(): Already registered id')
  }

  registerModelFn(id: string, fn: ModelFunction): void {
    register(this.modelFn, id, fn, 'registerModelFn(): Already registered id')
  }

  /** The default options win over those of each creation. */
  registerModelAndViewFn(id: string, fn: ModelAndViewFunction, defaultOptions?: CreationOptions): void {
    const isNew = register(this.modelAndViewFn, id, fn, 'registerModelAndViewFn(): Already registered id')
    if (isNew && defaultOptions) this.modelAndViewOptions[id] = defaultOptions
  }

  registerViewOfFn(diagramType: string, fn: ViewOfFunction): void {
    register(this.viewOfFn, diagramType, fn, 'registerViewOfFn(): Already registered diagram type')
  }

  getDiagramIds(): string[] {
    return Object.keys(this.diagramFn)
  }

  getModelIds(): string[] {
    return Object.keys(this.modelFn)
  }

  getModelAndViewIds(): string[] {
    return Object.keys(this.modelAndViewFn)
  }

  /** Refuses a creation with a text for the user. */
  assert(condition: unknown, message?: string): asserts condition {
    if (!condition) throw message || 'Assertion failed'
  }

  /** The view under a point; the classes named first are looked for first. */
  getViewByTypes(diagram: Diagram, canvas: Canvas, x: number, y: number, viewTypes: any[]): View | null {
    for (const viewType of viewTypes) {
      const view = diagram.getViewAt(canvas, x, y, true, viewType)
      if (view) return view
    }
    return null
  }

  /** Follows what a toolbox item says about containers, ends and the least size. */
  #findPlace(options: CreationOptions): void {
    const { x1 = 0, y1 = 0, x2 = 0, y2 = 0 } = options
    const { from = new Point(x1, y1), to = new Point(x2, y2) } = options
    const containers = classesOf(options['container-views'])
    const diagram = options.diagram!
    const home = boxAt(options, options.headView, options.to) ?? this.#containerAround(options, containers)
    if (options.parasitic || containers.some(each => home instanceof each)) {
      options.containerView = home
      options.parent = home?.model ?? null
    }
    if (options['connectable-views']?.length) {
      const { canvas } = options.editor!
      const connectable = classesOf(options['connectable-views'])
      options.tailView = this.getViewByTypes(diagram, canvas, from.x, from.y, connectable)
      options.headView = this.getViewByTypes(diagram, canvas, to.x, to.y, connectable)
      options.tailModel = options.tailView?.model ?? null
      options.headModel = options.headView?.model ?? null
    }
    if (options['self-connection']) {
      options.tailModel = options.headModel
      options.tailView = options.headView
    }
    const { 'min-width': minWidth, 'min-height': minHeight } = options
    if (minWidth) options.x2 = Math.max(x2, x1 + minWidth)
    if (minHeight) options.y2 = Math.max(y2, y1 + minHeight)
  }

  /** A box that fills a container up to its corner keeps to the grid, while the pointer may have ended just outside. */
  #containerAround({ diagram, editor, x1, y1, x2, y2 }: CreationOptions, containers: any[]): View | null {
    if (!diagram || !editor || x1 === x2 || y1 === y2) return null
    const { canvas } = editor
    const found = this.getViewByTypes(diagram, canvas, x2!, y2!, containers)
    return found?.containsPoint(canvas, x1!, y1!) ? found : null
  }
}

/**
 * What the user may have meant, for one creation after another until none is refused: at first what was found under the
 * pointer, then the box beneath a line or just beside the pointer.
 */
function* attempts(options: CreationOptions): Iterable<CreationOptions> {
  const given = { ...options }
  yield options
  const { from, to, tailView, headView } = given
  if (!from || !to) return
  const tails = new Set([tailView, boxAt(given, tailView, from) ?? boxBeside(given, from)])
  const heads = new Set([headView, boxAt(given, headView, to) ?? boxBeside(given, to)])
  for (const tail of tails) {
    for (const head of heads) {
      if (tail === tailView && head === headView) continue
      const ends = {
        tailView: tail,
        tailModel: tail?.model ?? null,
        headView: head,
        headModel: head?.model ?? null,
      }
      yield { ...given, ...ends }
    }
  }
}

/** A press that has just missed a box is as near to it as a press on its handles. */
const boxBeside = ({ diagram, editor }: CreationOptions, { x, y }: Point): View | null =>
  diagram!.ownedViews.findLast(
    (view: View) =>
      view instanceof NodeView &&
      view.visible &&
      view.selectable === View.SK_YES &&
      view.isOnHandles(editor!.canvas, x, y),
  ) ?? null

/** What was found under the pointer, or the box beneath it if it is a line. */
function boxAt(
  { diagram, editor }: CreationOptions,
  found: View | null = null,
  pointer?: Point,
): View | null {
  if (!pointer || !(found instanceof EdgeView)) return found
  return diagram!.getViewAt(editor!.canvas, pointer.x, pointer.y, true, NodeView)
}

const classesOf = (names: string[] = []) => names.flatMap(name => type[name] ?? [])

function find<Value>(table: Table<Value>, key: string | undefined, problem: string): Value | null {
  const found = table[key!]
  if (!found) console.error(`Factory.${problem}: ${key}`)
  return found ?? null
}

/** The first registration stays. */
function register<Value>(table: Table<Value>, key: string, value: Value, problem: string): boolean {
  if (table[key]) console.error(`Factory.${problem}: ${key}`)
  else table[key] = value
  return table[key] === value
}
