/*
 * Defines the relationships that join two elements without a direction (associations, links and
 * connectors) and the small elements that tie a class or an object to one of them. Each
 * relationship's constructor hands createEnds its own end class, right after super(), so an
 * association gets association ends and a link gets link ends. An association end reaches its
 * partner through its parent association, so it depends on that parent being set.
 */
import type { NodeTextOptions } from 'tessaly/core/element.js'
import { createEnds } from 'tessaly/notation/relationships.js'
import { UMLModelElement } from './element.js'
import { UMLRelationshipEnd, UMLUndirectedRelationship } from './relationships.js'
import { concat, type DisplayOptions, listValueProperties } from './texts.js'

export interface UMLAssociationEnd extends Fields.UMLAssociationEnd {}

export class UMLAssociationEnd extends UMLRelationshipEnd {
  getPropertyString(): string {
    return listValueProperties(this)
  }

  /**
   * Compares by identity: asked on end1 it answers end2, and in any other case end1. An end
   * without a parent gives null.
   */
  getOppositeEnd(): any {
    const association = this._parent as UMLAssociation | null
    if (!association) return null
    return association.end1 === this ? association.end2 : association.end1
  }
}

export interface UMLAssociation extends Fields.UMLAssociation {}

export class UMLAssociation extends UMLUndirectedRelationship {
  constructor() {
    super()
    createEnds(this, UMLAssociationEnd)
  }

  /**
   * The slash of a derived association depends on showVisibility and precedes the inherited text,
   * so a derived public `owns` reads `/+owns`.
   */
  getString(options?: DisplayOptions): string {
    return concat(options?.showVisibility && this.isDerived && '/', super.getString(options))
  }
}

export interface UMLAssociationClassLink extends Fields.UMLAssociationClassLink {}

/** Ties the class of an association class to its association. */
export class UMLAssociationClassLink extends UMLModelElement {
  /**
   * Only a missing class or a null name turns into `(?)`; an empty name gives `()`.
   */
  getNodeText(_options?: NodeTextOptions): string {
    return `(${this.classSide?.name ?? '?'})`
  }
}

export class UMLLinkEnd extends UMLRelationshipEnd {
  getPropertyString(): string {
    return listValueProperties(this)
  }
}

export interface UMLLink extends Fields.UMLLink {}

export class UMLLink extends UMLUndirectedRelationship {
  constructor() {
    super()
    createEnds(this, UMLLinkEnd)
  }
}

export interface UMLLinkObjectLink extends Fields.UMLLinkObjectLink {}

/** Ties the object of a link object to its link. */
export class UMLLinkObjectLink extends UMLModelElement {
  getNodeText(_options?: NodeTextOptions): string {
    return `(${this.objectSide?.name ?? '?'})`
  }
}

export class UMLConnectorEnd extends UMLRelationshipEnd {}

export interface UMLConnector extends Fields.UMLConnector {}

export class UMLConnector extends UMLUndirectedRelationship {
  static readonly CK_ASSEMBLY = 'assembly'
  static readonly CK_DELEGATION = 'delegation'

  constructor() {
    super()
    createEnds(this, UMLConnectorEnd)
  }
}
