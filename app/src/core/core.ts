// Everything that a notation builds on, by one name. The drawing classes come first: metamodels need their types.
export * from './graphics.js'

import { Diagram } from './diagram.js'
import { Element } from './element.js'
import { isA, registerTypes } from './globals.js'
import { IdGenerator } from './id-generator.js'
import {
  DirectedRelationship,
  ExtensibleModel,
  Hyperlink,
  Model,
  Project,
  Relationship,
  RelationshipEnd,
  Tag,
  UndirectedRelationship,
} from './model.js'
import { EdgeView, FreelineEdgeView } from './views/edge-view.js'
import { LabelView } from './views/label-view.js'
import { NodeView } from './views/node-view.js'
import {
  EdgeLabelView,
  EdgeNodeView,
  EdgeParasiticView,
  NodeLabelView,
  NodeNodeView,
  NodeParasiticView,
  ParasiticView,
} from './views/parasitic-views.js'
import { View } from './views/view.js'

// Runs once, when this module is first loaded. The list names base classes before those derived
// from them.
registerTypes(
  IdGenerator,
  Element,
  Model,
  Tag,
  Hyperlink,
  ExtensibleModel,
  Relationship,
  DirectedRelationship,
  RelationshipEnd,
  UndirectedRelationship,
  View,
  NodeView,
  EdgeView,
  FreelineEdgeView,
  LabelView,
  ParasiticView,
  NodeParasiticView,
  EdgeParasiticView,
  NodeLabelView,
  EdgeLabelView,
  NodeNodeView,
  EdgeNodeView,
  Diagram,
  Project,
)

/** Registers all element classes that some modules export. */
export function registerClassesOf(...modules: object[]): void {
  // Lets helpers and constants among the exports drop out: an arrow function has no prototype, and
  // that of a plain function doesn't descend from Element. Element itself doesn't pass either, as
  // its prototype is no instance of it.
  const isElementClass = (each: unknown): each is typeof Element =>
    typeof each === 'function' && each.prototype instanceof Element
  // The exports of a module namespace come sorted by name, so a derived class may well precede its
  // base here.
  registerTypes(...modules.flatMap(each => Object.values(each)).filter(isElementClass))
}

/**
 * Whoever imports from here can count on the registration above having run, import cycles aside.
 */
export {
  Diagram,
  DirectedRelationship,
  EdgeLabelView,
  EdgeNodeView,
  EdgeParasiticView,
  EdgeView,
  Element,
  ExtensibleModel,
  FreelineEdgeView,
  Hyperlink,
  IdGenerator,
  isA,
  LabelView,
  Model,
  NodeLabelView,
  NodeNodeView,
  NodeParasiticView,
  NodeView,
  ParasiticView,
  Project,
  Relationship,
  RelationshipEnd,
  registerTypes,
  Tag,
  UndirectedRelationship,
  View,
}
