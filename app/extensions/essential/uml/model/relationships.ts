/*
 * Joins the core relationship classes with the shared UML texts. Directed and undirected
 * relationships and their ends each apply the mixin to a different core base, so they gain the
 * display methods but not the queries of UMLModelElement.
 */
import type { NodeTextOptions } from 'tessaly/core/element.js'
import { DirectedRelationship, RelationshipEnd, UndirectedRelationship } from 'tessaly/core/model.js'
import { UMLElementMixin } from './element.js'
import { concat } from './texts.js'

export interface UMLDirectedRelationship extends Fields.UMLDirectedRelationship {}

export class UMLDirectedRelationship extends UMLElementMixin(DirectedRelationship) {}

export class UMLGeneralization extends UMLDirectedRelationship {}

/**
 * The stereotype is typed anew because the constructor sets it to null.
 */
export interface UMLRelationshipEnd extends Omit<Fields.UMLRelationshipEnd, 'stereotype'> {
  stereotype: string | null
}

export class UMLRelationshipEnd extends UMLElementMixin(RelationshipEnd) {
  static readonly NK_UNSPECIFIED = 'unspecified'
  static readonly NK_NAVIGABLE = 'navigable'
  static readonly NK_NOTNAVIGABLE = 'notNavigable'

  constructor() {
    super()
    this.stereotype = null
  }

  /** Ends once were navigable or not. */
  modernize(): boolean {
    // Converts a boolean in place: true becomes `navigable`, but false becomes `unspecified`
    // rather than `notNavigable`. Values that are already strings stay as they are.
    const { navigable } = this as { navigable: unknown }
    if (typeof navigable === 'boolean') this.navigable = navigable ? 'navigable' : 'unspecified'
    return false
  }
}

export interface UMLUndirectedRelationship extends Fields.UMLUndirectedRelationship {}

export class UMLUndirectedRelationship extends UMLElementMixin(UndirectedRelationship) {
  getNodeText(options?: NodeTextOptions): string {
    const stereotype = options?.showStereotype !== false && this.getStereotypeString()
    return concat(stereotype, super.getNodeText()).trim()
  }
}
