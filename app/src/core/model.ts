import type { Diagram } from './diagram.js'
import { Element, type NodeTextOptions } from './element.js'
import { setInitialValues } from './initial-values.js'

export interface Model extends Fields.Model {}

/** The base of everything that the explorer lists. */
export class Model extends Element {
  constructor() {
    super()
    this.name = ''
    this.ownedElements = []
  }

  /** The view class that shows elements of this class. */
  getViewType(): any {
    const view = app.metamodels.getViewTypeOf(this.getClassName())
    return (view && type[view]) ?? null
  }

  /** The owners from the top down, then this element; with a base, only what lies below it. */
  getPath(base?: Element | null): any[] {
    const path: Element[] = []
    for (let each: Element | null = this; each && each !== base; each = each._parent) path.unshift(each)
    return path
  }

  /** The names below the project, joined by "::". */
  getPathname(): string {
    const names = this.getPath().map(each => each.name)
    return (names.length > 1 ? names.slice(1) : names).join('::')
  }

  canContain(element: Element | null): boolean {
    return element instanceof type.Diagram
      ? this.canContainDiagram(element as Diagram)
      : super.canContain(element)
  }

  canContainDiagramKind(_kind: string): boolean {
    return false
  }

  canContainDiagram(diagram: Diagram): boolean {
    return this.canContainDiagramKind(diagram.getClassName())
  }

  canRelocateTo(model: Model): boolean {
    return model.canContain(this)
  }
}

export interface Tag extends Fields.Tag {}

/** A named extra value of an element; `kind` tells which field holds it. */
export class Tag extends Model {
  static readonly TK_STRING = 'string'
  static readonly TK_REFERENCE = 'reference'
  static readonly TK_BOOLEAN = 'boolean'
  static readonly TK_NUMBER = 'number'
  static readonly TK_ENUM = 'enum'

  constructor() {
    super()
    this.kind = Tag.TK_STRING
    this.value = ''
    this.reference = null
    this.checked = false
    this.number = 0
    this.options = ''
    this.hidden = false
  }

  /** The tag as views show it; nothing for a hidden one unless asked for. */
  toString(showHidden = false): any {
    // Older files marked hidden tags by their kind.
    if (this.kind === 'hidden') {
      this.kind = Tag.TK_STRING
      this.hidden = true
    }
    const value = this.getValueString()
    return value === null || (this.hidden && !showHidden) ? undefined : `${this.name}=${value}`
  }

  getValueString(): string | null {
    switch (this.kind) {
      case Tag.TK_STRING:
      case 'hidden':
        return `"${this.value}"`
      case Tag.TK_REFERENCE:
        return this.reference instanceof Model ? this.reference.name : 'null'
      case Tag.TK_BOOLEAN:
        return this.checked ? 'true' : 'false'
      case Tag.TK_NUMBER:
        return String(this.number)
      case Tag.TK_ENUM:
        return this.value
      default:
        return null
    }
  }
}

export interface Hyperlink extends Fields.Hyperlink {}

/** A link to another element or to an address. */
export class Hyperlink extends Model {
  constructor() {
    super()
    this.reference = null
    this.url = ''
  }

  getNodeText(_options?: NodeTextOptions): string {
    if (this.reference instanceof Model) return `(link to ${this.reference.name})`
    return this.url ? `(link to ${this.url})` : '(none)'
  }
}

export interface ExtensibleModel extends Fields.ExtensibleModel {}

/** A model element with documentation and tags: the base of every notation's elements. */
export class ExtensibleModel extends Model {
  constructor() {
    super()
    this.documentation = ''
    this.tags = []
    setInitialValues(this)
  }

  hasTag(name: string): boolean {
    return this.getTag(name) !== undefined
  }

  getTag(name: string): Tag | undefined {
    return this.tags.find(tag => tag.name === name)
  }

  /** The `value` text of the tag, whatever its kind. */
  getTagValue(name: string): string | undefined {
    return this.getTag(name)?.value
  }
}

export class Relationship extends ExtensibleModel {}

export interface DirectedRelationship extends Fields.DirectedRelationship {}

/** Leads from its source, the tail of its edge, to its target. */
export class DirectedRelationship extends Relationship {
  constructor() {
    super()
    this.source = null
    this.target = null
  }

  getNodeText(_options?: NodeTextOptions): string {
    if (!this.source || !this.target) {
      console.error('source or target is not assigned', this)
      return '(?→?)'
    }
    return named(this, `(${this.source.name}→${this.target.name})`)
  }
}

export interface RelationshipEnd extends Fields.RelationshipEnd {}

export class RelationshipEnd extends ExtensibleModel {
  constructor() {
    super()
    this.reference = null
  }

  canDelete(): boolean {
    return false
  }
}

export interface UndirectedRelationship extends Fields.UndirectedRelationship {}

/** Owns its two ends; notations create them, `end1` at the tail of the edge. */
export class UndirectedRelationship extends Relationship {
  constructor() {
    super()
    this.end1 = null
    this.end2 = null
  }

  getNodeText(_options?: NodeTextOptions): string {
    const [from, to] = [this.end1, this.end2].map(end => end?.reference?.name ?? '?')
    return named(this, `(${from}—${to})`)
  }
}

/** What a relationship joins, beginning at the tail of its edge; null for any other element. */
export function endsOf(element: unknown): [tail: any, head: any] | null {
  if (element instanceof DirectedRelationship) return [element.source, element.target]
  if (element instanceof UndirectedRelationship) return [element.end1?.reference, element.end2?.reference]
  return null
}

export interface Project extends Fields.Project {}

/** The root of every project. */
export class Project extends ExtensibleModel {
  constructor() {
    super()
    this.name = 'Untitled'
    this.author = ''
    this.company = ''
    this.copyright = ''
    this.version = ''
  }

  canCopy(): boolean {
    return false
  }

  /** The open project stays; one that was imported into it may go again. */
  canDelete(): boolean {
    return !!this._parent
  }
}

function named(model: Model, text: string): string {
  return model.name ? `${model.name} ${text}` : text
}
