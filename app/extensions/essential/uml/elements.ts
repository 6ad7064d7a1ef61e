/*
 * Gathers the UML model and view classes for import from one place and, on loading, registers
 * those derived from Element.
 */
import { Element, registerTypes } from 'tessaly/core/core.js'
import * as model from './model/index.js'
import * as views from './views/index.js'

export * from './model/index.js'
export * from './views/index.js'

const isElementClass = (each: unknown): each is typeof Element =>
  typeof each === 'function' && each.prototype instanceof Element

registerTypes(...[...Object.values(model), ...Object.values(views)].filter(isElementClass))
