import type { Diagram } from '../core/diagram.js'
import { Element } from '../core/element.js'
import { isA } from '../core/globals.js'
import type { Point } from '../core/graphics/point.js'
import { Model } from '../core/model.js'
import type { View } from '../core/views/view.js'
import type { ViewEditor } from '../engine/consequences/consequences.js'
import type { Factory } from './factory.js'

/** The diagram editor, as far as creations need it. */
export interface DrawingEditor extends ViewEditor {
  selectView?(view: View): void
  selectAdditionalView?(view: View): void
}

/**
 * What is known about one creation. The caller begins the record, the factory and the creation function complete it,
 * so make a new one each time. Files of toolboxes and quick edits use the same names.
 */
export interface CreationOptions {
  /** Which creation function to run; usually the class name of what is made. */
  id?: string
  factory?: Factory

  parent?: Element | null
  /** The parent's list that takes a new model; "ownedElements" without one. */
  field?: string
  diagram?: Diagram | null
  /** The editor in which the user works. */
  editor?: DrawingEditor
  /** Where the gesture began and ended, in diagram coordinates. */
  x1?: number
  y1?: number
  x2?: number
  y2?: number
  /** Where the pointer was then. The coordinates may lie on the grid, beside what the user pointed at. */
  from?: Point
  to?: Point
  /** The top-level views under the pointer, and what they show. */
  tailView?: View | null
  headView?: View | null
  tailModel?: Element | null
  headModel?: Element | null
  containerView?: View | null

  /** An existing element to be shown at a point. */
  model?: Element
  x?: number
  y?: number

  /** Class names of what is made. */
  modelType?: string
  viewType?: string | null
  diagramType?: string

  /** Refuses the creation by throwing a text for the user. */
  precondition?: (options: CreationOptions) => void
  /** These complete new elements before they join the project. */
  diagramInitializer?: (diagram: Diagram) => void
  modelInitializer?: (model: any) => void
  viewInitializer?: (view: any) => void
  'model-init'?: object
  'view-init'?: object
  /** The name of a new model without its number. */
  'generate-name'?: string

  /** The new view lives on the view under the end point. */
  parasitic?: boolean
  /** Classes of views that may contain the new one. */
  'container-views'?: string[]
  /** Classes of views that a new edge may join. */
  'connectable-views'?: string[]
  /** Both ends of a new edge join the view under the end point. */
  'self-connection'?: boolean
  'min-width'?: number
  'min-height'?: number
  [more: string]: unknown
}

/** Copies values into an element; objects and lists are merged into what it has there. */
export function assignInitObject(elem: any, initObj: any): void {
  if (!elem || !initObj) return
  for (const [name, value] of Object.entries(initObj)) {
    if (isObject(value) && isObject(elem[name]) && !(value instanceof Element))
      assignInitObject(elem[name], value)
    else elem[name] = value
  }
}

const isObject = (value: unknown) => typeof value === 'object' && value !== null

/** What the user reads when something is created where it can't be. */
export const invalidParent = (kind?: string | null) => `${kind} cannot be placed here.`
export const invalidLink = (kind?: string | null) => `Invalid connection (${kind})`

/** The precondition of creations that name none. */
export function requireModelAsParent({ parent, modelType, diagramType }: CreationOptions): void {
  if (!(parent instanceof Model)) throw invalidParent(modelType ?? diagramType)
}

/** The classes of the elements at the tail and at the head of a link, or the one class of both. */
export type Ends = ClassName | [tail: ClassName, head: ClassName]

export function joinsAny(allowed: Ends[], { tailModel, headModel }: CreationOptions): boolean {
  return allowed.some(ends => {
    const [tail, head] = typeof ends === 'string' ? [ends, ends] : ends
    return isA(tailModel, tail) && isA(headModel, head)
  })
}

export type DiagramFunction = (parent: Element | null | undefined, options: CreationOptions) => Diagram | null
export type ModelFunction = (parent: Model, field: string, options: CreationOptions) => Element | null
/** Answers the new view; the new model when there is none. */
export type ModelAndViewFunction = (
  parent: Model,
  diagram: Diagram,
  options: CreationOptions,
) => Element | null | undefined
export type ViewOfFunction = (
  model: Element,
  diagram: Diagram,
  options: CreationOptions,
) => View | null | undefined
