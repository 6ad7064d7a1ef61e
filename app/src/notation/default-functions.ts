/*
 * Builds new diagrams, models and views, puts them into the project and announces them. The
 * creation functions follow one path: check the precondition, build the element detached from the
 * project, run the initializers, add it through the engine, then look up the live element by id
 * and emit an event. The options object is shared state along that path: preconditions and later
 * steps read what earlier ones wrote into it. Dropped elements take other routes, which end in a
 * new view with its edges, a relationship between shown ends, a frame or a link.
 */
import type { Diagram } from '../core/diagram.js'
import { Element } from '../core/element.js'
import { EventEmitter } from '../core/event-emitter.js'
import type { MetamodelManager } from '../core/metamodel-manager.js'
import { endsOf, type Model } from '../core/model.js'
import type { Repository } from '../core/project/repository.js'
import type { View } from '../core/views/view.js'
import type { Engine } from '../engine/engine.js'
import { assignInitObject, type CreationOptions, requireModelAsParent } from './creation-options.js'
import {
  completeModel,
  completeView,
  connectView,
  insertModel,
  insertView,
  joinViews,
  makeNamedModel,
  placeView,
} from './creation-steps.js'

import { dropOn, endAt, showRelationship } from './drops.js'

const FRAME_WIDTH = 700
const FRAME_HEIGHT = 600

export interface FactoryEvents {
  diagramCreated: [diagram: Diagram]
  elementCreated: [model: Model | null, view: View | null]
}

/**
 * The creation functions that suit most elements. Notations register them as they are, or call them from their own.
 * Each makes one step of undo, announces what it made, and answers the element that the project now has.
 */
export abstract class DefaultFunctions extends EventEmitter<FactoryEvents> {
  metamodelManager!: MetamodelManager
  repository!: Repository
  engine!: Engine
  diagramManager: any = null

  /**
   * Keyed by creation id and read when a creation begins, not during construction, since the
   * subclass sets this field after the constructor here has run.
   */
  abstract readonly modelAndViewOptions: Record<string, CreationOptions>
  abstract createModelAndView(options: CreationOptions): any

  readonly assignInitObject = assignInitObject
  readonly _defaultModelPrecondition = requireModelAsParent

  /**
   * The creation functions are arrow functions in fields because registration hands them over
   * detached from the factory; as plain methods they would lose `this`. The name is set before the
   * initializer runs, so an initializer may replace it.
   */
  readonly defaultDiagramFn = (parent: any, options: CreationOptions): any => {
    const { field = 'ownedElements' } = options
    check(options, { parent }, requireModelAsParent)
    const diagram = new type[options.diagramType!]()
    diagram.name = Element.getNewName(parent[field], diagram.getDisplayClassName())
    options.diagramInitializer?.(diagram)
    this.engine.addModel(parent, field, diagram)
    return this.triggerDiagramCreated(diagram)
  }

  readonly defaultModelFn = (parent: any, field: string, options: CreationOptions): any => {
    check(options, { parent }, requireModelAsParent)
    const added = this.engine.addModel(parent, field, makeNamedModel(parent, field, options))
    this.triggerElementCreated(added, null)
    // Returns the model itself, since triggerElementCreated answers the view, which is null here.
    return added
  }

  readonly defaultModelAndViewFn = (parent: any, diagram: Diagram, options: CreationOptions): any => {
    this.#begin(parent, diagram, options, requireModelAsParent)
    const { field = 'ownedElements', containerView = null } = options
    const model = makeNamedModel(parent, field, options)
    // The view needs its model, diagram and container before placeView, as its initial size may
    // depend on them. insertView later reads `_parent` and `containerView` to find the lists it
    // joins.
    const view = Object.assign(new type[options.viewType!](), { model, _parent: diagram, containerView })
    placeView(view, options)
    return this.#add(model, completeView(view, options), options)
  }

  readonly defaultDirectedRelationshipFn = (parent: any, diagram: Diagram, options: CreationOptions): any => {
    this.#begin(parent, diagram, options, requireModelAsParent)
    const model = new type[options.modelType!]()
    // Tail becomes source and head becomes target. They are set before the initializers in
    // #addRelationship, which can therefore still change them.
    model.source = options.tailModel ?? null
    model.target = options.headModel ?? null
    return this.#addRelationship(parent, diagram, model, options)
  }

  readonly defaultUndirectedRelationshipFn = (
    parent: any,
    diagram: Diagram,
    options: CreationOptions,
  ): any => {
    this.#begin(parent, diagram, options, requireModelAsParent)
    const model = new type[options.modelType!]()
    model.end1.reference = options.tailModel ?? null
    model.end2.reference = options.headModel ?? null
    return this.#addRelationship(parent, diagram, model, options)
  }

  readonly defaultViewOnlyFn = (parent: any, diagram: Diagram, options: CreationOptions): any => {
    // Without a fallback, a drawing needs no parent model; a precondition applies only if the
    // options bring one.
    this.#begin(parent, diagram, options)
    const view = new type[options.viewType!]()
    placeView(view, options)
    return this.#addView(diagram, completeView(view, options))
  }

  readonly defaultEdgeViewOnlyFn = (parent: any, diagram: Diagram, options: CreationOptions): any => {
    this.#begin(parent, diagram, options)
    const view = new type[options.viewType!]()
    connectView(view, options)
    return this.#addView(diagram, completeView(view, options))
  }

  /** Shows an element together with its relationships to those that the diagram already shows. */
  createViewAndRelationships(
    editor: any,
    x: number,
    y: number,
    model: any,
    containerView: View | null = null,
    viewType?: any,
  ): any {
    const viewClass = viewType ?? model.getViewType()
    if (!viewClass) return null
    const diagram: Diagram = editor.diagram
    const view = Object.assign(new viewClass(), { model, _parent: diagram, containerView })
    // Starts as an empty box at the drop point, both corners being (x, y).
    view.initialize(null, x, y, x, y)
    // Not all views have this property, hence the `in` test. It is switched on when the element is
    // owned elsewhere than the diagram.
    if ('showNamespace' in view && diagram._parent !== model._parent) view.showNamespace = true

    // The edges are made while the new view is still outside the diagram, so edgesOf does not meet
    // it among the owned views.
    const edges = [
      ...view.getCompanions(diagram),
      ...this.repository.getRelationshipsOf(model).flatMap(each => edgesOf(each, view, diagram)),
    ]
    const added = this.engine.edit('add view with relations', builder => {
      // The view goes in before the edges that end at it, all in one edit, so a single undo
      // removes them together.
      for (const each of [view, ...edges]) insertView(builder, each)
      return view
    })
    return this.triggerElementCreated(null, added)
  }

  /** Shows an element that was dropped on a diagram. Of a relationship, missing ends come first, one each time. */
  readonly defaultViewOnDiagramFn = (model: any, diagram: Diagram, options: CreationOptions): any => {
    const { x = 0, y = 0, editor = this.diagramManager.getEditor() } = options
    const ends = endsOf(model)
    if (ends) {
      const drop = dropOn(diagram, { ...options, editor })
      return showRelationship(
        model,
        ends.map(end => end && endAt(end, drop)),
        drop,
        { isPatient: true },
      )
    }
    // This test must precede the next: a diagram dropped on itself is also a Diagram and would
    // otherwise become a link to itself.
    if (model === diagram) return this.#frameDiagram(diagram, options, x, y)
    if (model instanceof type.Diagram) return this.#linkToDiagram(model, diagram, options, x, y)
    return this.createViewAndRelationships(editor, x, y, model)
  }

  // For creation functions that build elements themselves: call these when they are in the project. Both answer what
  // the project now has.

  triggerDiagramCreated(diagram: Diagram | null): any {
    const live = this.#live(diagram)
    this.emit('diagramCreated', live)
    return live
  }

  triggerElementCreated(model: Element | null, view: View | null): any {
    const [liveModel, liveView] = [this.#live(model), this.#live(view)]
    // Emits nothing when neither element is in the project. Listeners get null for the half that
    // is absent, such as the model of a pure drawing.
    if (liveModel || liveView) this.emit('elementCreated', liveModel, liveView)
    return liveView
  }

  #live(element: Element | null): any {
    return (element && this.repository.get(element._id)) ?? null
  }

  #begin(parent: any, diagram: Diagram, options: CreationOptions, fallback?: Precondition) {
    // Registered options overwrite those of the caller, and must be merged first because they may
    // supply the precondition that check runs.
    Object.assign(options, this.modelAndViewOptions[options.id!])
    check(options, { parent, diagram }, fallback)
  }

  #addRelationship(parent: any, diagram: Diagram, model: any, options: CreationOptions): any {
    model._parent = parent
    completeModel(model, options)
    const view = new type[options.viewType!]()
    Object.assign(view, { model, _parent: diagram })
    // Throws for a line with a loose end and fewer than two points. That happens before #add opens
    // its edit, so a refused relationship leaves the project untouched.
    connectView(view, options)
    return this.#add(model, completeView(view, options), options)
  }

  #add(model: any, view: any, { field }: CreationOptions): any {
    // Model and view share one edit and thus one undo step. With no `field` in the options,
    // insertModel falls back to `ownedElements`.
    this.engine.edit(`Create ${model.getDisplayClassName()}`, builder => {
      insertModel(builder, model, field)
      insertView(builder, view)
    })
    return this.triggerElementCreated(model, view)
  }

  #addView(diagram: Diagram, view: any): any {
    this.engine.addViews(diagram, [view])
    return this.triggerElementCreated(null, view)
  }

  #frameDiagram(diagram: Diagram, options: CreationOptions, x: number, y: number): any {
    // A drop at (10, 20) gives a frame from (10, 20) to (710, 620).
    const place = { x1: x, y1: y, x2: x + FRAME_WIDTH, y2: y + FRAME_HEIGHT }
    Object.assign(options, place, { viewType: this.metamodelManager.getViewTypeOf('Diagram'), diagram })
    // Replaces any initializer in the options. It runs after the view is placed and makes the
    // frame show the diagram itself.
    options.viewInitializer = view => (view.model = diagram)
    return this.defaultViewOnlyFn(diagram._parent, diagram, options)
  }

  #linkToDiagram(target: Diagram, diagram: Diagram, options: CreationOptions, x: number, y: number): any {
    const place = { x1: x, y1: y, x2: x, y2: y }
    // Changes the id and goes back through createModelAndView, so the link gets the function and
    // options registered for `Hyperlink`. The initializer then points it at the dropped diagram.
    Object.assign(options, place, { id: 'Hyperlink', parent: diagram._parent, diagram })
    options.modelInitializer = link => (link.reference = target)
    return this.createModelAndView(options)
  }
}

type Precondition = CreationOptions['precondition']

function check(options: CreationOptions, place: CreationOptions, fallback?: Precondition): void {
  const precondition = options.precondition ?? fallback
  // The optional call skips its arguments too: with no precondition at all, parent and diagram are
  // not written into the options.
  precondition?.(Object.assign(options, place))
}

/** A relationship's edges between a new view of one of its ends and all views of the other. */
function edgesOf(relationship: any, view: any, diagram: Diagram): View[] {
  const [source, target] = endsOf(relationship)!
  const edges = diagram.ownedViews.flatMap(other => {
    // The new view may be either end, and the edge keeps the direction from source to target. If
    // the diagram shows the other end twice, two edges result.
    if (other.model === target && view.model === source) return makeEdge(relationship, diagram, view, other)
    if (other.model === source && view.model === target) return makeEdge(relationship, diagram, other, view)
    return []
  })
  // A relationship from an element to itself also needs a loop on the new view, which the search
  // above cannot find.
  return source === target ? [...edges, ...makeEdge(relationship, diagram, view, view)] : edges
}

/** One edge, or none when nothing shows such relationships. */
function makeEdge(model: any, diagram: Diagram, tail: any, head: any): View[] {
  const viewClass = model.getViewType()
  return viewClass ? [joinViews(new viewClass(), model, diagram, tail, head)] : []
}
