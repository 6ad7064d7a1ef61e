import type { Diagram } from '../core/diagram.js'
import { Element } from '../core/element.js'
import { type AnyName, isA } from '../core/globals.js'
import { DirectedRelationship } from '../core/model.js'
import { EdgeView } from '../core/views/edge-view.js'
import {
  type CreationOptions,
  type DiagramFunction,
  type Ends,
  invalidLink,
  joinsAny,
  type ModelAndViewFunction,
  type ModelFunction,
  type ViewOfFunction,
} from './creation-options.js'
import { makeFrame } from './creation-steps.js'

/**
 * How the elements of a notation come into being. Toolboxes, menus and quick edits ask for them by these identifiers,
 * which are class names wherever the element has a class of its own. All members may be missing.
 */
export interface Creations {
  /** Where a new diagram goes, by its class: the first place that fits the element it is made for. */
  diagrams?: Partial<Record<ClassName, DiagramPlace[]>>
  /** Elements made without a view, by menus; where needed in a way of their own. */
  models?: (AnyName | [id: string, create: ModelFunction])[]
  /** Elements drawn as a node, where needed with what is to hold for each new one. */
  nodes?: (AnyName | [id: string, always: CreationOptions])[]
  /** Relationships, with the elements that each may join. They belong to the one at their tail. */
  links?: Partial<Record<ClassName, Ends[]>>
  /** Views that show no element, with their classes. */
  drawings?: Record<string, ClassName>
  /** Whatever is drawn in a way of its own. */
  functions?: Record<string, ModelAndViewFunction>
  /** What diagrams do with a dropped element, by their class, if they don't simply show it with its relationships. */
  drops?: Partial<Record<ClassName, ViewOfFunction>>
}

export interface DiagramPlace {
  /** The class of the element that the diagram is made for. */
  for: ClassName
  /** Classes of elements to be made around the diagram, the outermost first. */
  inside?: ClassName[]
  /** How names begin, by class, if not with that of the class. */
  names?: Partial<Record<ClassName, string>>
  /** Whether the diagram's number says which one it is in its new owner; else it counts beside that owner. */
  countsInside?: boolean
  /** What new elements begin with, by class, such as a frame or a region. They are not in the project yet. */
  begins?: Partial<Record<ClassName, (element: any) => void>>
}

/** A diagram that begins with a frame around it. */
export const beginWithFrame = (diagram: Diagram) => void diagram.ownedViews.push(makeFrame(diagram))

/** Call it once, when the notation loads. */
export function registerCreations(creations: Creations): void {
  const { factory } = app
  const { diagrams = {}, models = [], nodes = [], links = {} } = creations
  const { drawings = {}, functions = {}, drops = {} } = creations
  for (const [id, places] of Object.entries(diagrams)) {
    factory.registerDiagramFn(id, diagramFn(places))
    factory.registerViewOfFn(id, drops[id as ClassName] ?? factory.defaultViewOnDiagramFn)
  }
  for (const model of models) {
    const [id, create] = typeof model === 'string' ? [model, factory.defaultModelFn] : model
    factory.registerModelFn(id, create)
  }
  for (const node of nodes) {
    const [id, always] = typeof node === 'string' ? [node] : node
    factory.registerModelAndViewFn(id, factory.defaultModelAndViewFn, always)
  }
  for (const [id, ends] of Object.entries(links)) {
    const precondition = (options: CreationOptions) => {
      if (!joinsAny(ends, options)) throw invalidLink(options.modelType)
    }
    factory.registerModelAndViewFn(id, linkFn(id), { precondition })
  }
  for (const [id, viewType] of Object.entries(drawings)) {
    const isEdge = type[viewType].prototype instanceof EdgeView
    const create = isEdge ? factory.defaultEdgeViewOnlyFn : factory.defaultViewOnlyFn
    factory.registerModelAndViewFn(id, create, { viewType })
  }
  for (const [id, create] of Object.entries(functions)) factory.registerModelAndViewFn(id, create)
}

function linkFn(id: string): ModelAndViewFunction {
  const { defaultDirectedRelationshipFn, defaultUndirectedRelationshipFn } = app.factory
  const isDirected = type[id].prototype instanceof DirectedRelationship
  const create = isDirected ? defaultDirectedRelationshipFn : defaultUndirectedRelationshipFn
  return (_parent, diagram, options) => create(options.tailModel, diagram, options)
}

function diagramFn(places: DiagramPlace[]): DiagramFunction {
  return (given, options) => {
    const parent = given ?? app.project.getProject()
    const place = places.find(each => isA(parent, each.for))
    if (!place) return null
    const diagram = new type[options.diagramType!]()
    const made = [...(place.inside ?? []).map(kind => new type[kind]()), diagram]
    let owner = parent
    for (const element of made) {
      const kind = element.getClassName() as ClassName
      const siblings = element === diagram && !place.countsInside ? parent.ownedElements : owner.ownedElements
      const prefix = place.names?.[kind] ?? element.getDisplayClassName()
      element.name = Element.getNewName(siblings, prefix)
      element._parent = owner
      if (owner !== parent) owner.ownedElements.push(element)
      place.begins?.[kind]?.(element)
      owner = element
    }
    options.diagramInitializer?.(diagram)
    app.engine.addModel(parent, 'ownedElements', made[0])
    return app.factory.triggerDiagramCreated(diagram)
  }
}
