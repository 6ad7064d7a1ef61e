/*
 * Supplies the texts, icons and dependency queries that UML elements share. The display methods
 * sit in a mixin because relationships and their ends extend other core classes and cannot inherit
 * from UMLModelElement. Subclasses override getString, getPropertyString or textualNotation and
 * usually call super for the common part, so a change here reaches most labels.
 */
import type { NodeTextOptions } from 'tessaly/core/element.js'
import { ExtensibleModel } from 'tessaly/core/model.js'
import { sourcesOf, targetsOf } from 'tessaly/notation/relationships.js'
import { concat, type DisplayOptions, enclose, getVarName } from './texts.js'

const VISIBILITY_SYMBOLS: Record<string, string> = { public: '+', protected: '#', private: '-', package: '~' }

/** What all UML elements show of themselves, the relationships and their ends included. */
export function UMLElementMixin<B extends new (...args: any[]) => ExtensibleModel>(Base: B) {
  return class extends Base {
    declare visibility: string

    getDisplayClassName(): string {
      // Cuts three characters without checking them, so every class that uses this must have a
      // name starting with `UML`: `UMLLifeline` becomes `Lifeline`.
      return this.getClassName().slice('UML'.length)
    }

    getVisibilityString(): string {
      return VISIBILITY_SYMBOLS[this.visibility] ?? ''
    }

    getString(options?: DisplayOptions): string {
      return concat(options?.showVisibility && this.getVisibilityString(), this.name)
    }

    getStereotypeString(): string {
      // A stereotype is either a model element, shown by its name, or free text.
      const { stereotype } = this as any
      if (stereotype instanceof ExtensibleModel) return `«${stereotype.name}»`
      return enclose('«', stereotype, '»')
    }

    getNamespaceString(): string {
      return enclose('(from ', this._parent ? (this._parent as any).name : 'Root', ')')
    }

    /** The tags that views show. */
    getTagStringArray(): string[] {
      // Tags whose text is empty are dropped, so the join in getPropertyString leaves no empty
      // places between commas.
      return this.tags.map(tag => tag.toString()).filter(Boolean)
    }

    getPropertyString(): string {
      return enclose('{', this.getTagStringArray().join(', '), '}')
    }

    /** The line that quick edits show and read back. */
    get textualNotation(): string {
      // Uses plain `<<` and `>>`, which can be typed, where getStereotypeString uses guillemets.
      return concat(enclose('<<', getVarName((this as any).stereotype), '>>'), this.name)
    }
  }
}

export interface UMLModelElement extends Fields.UMLModelElement {}

/** The root of all UML elements but the relationships and their ends. */
export class UMLModelElement extends UMLElementMixin(ExtensibleModel) {
  static readonly VK_PUBLIC = 'public'
  static readonly VK_PROTECTED = 'protected'
  static readonly VK_PRIVATE = 'private'
  static readonly VK_PACKAGE = 'package'

  getNodeText(options?: NodeTextOptions): string {
    return concat(options?.showStereotype !== false && this.getStereotypeString(), super.getNodeText())
  }

  getNodeIcon(): string {
    const { stereotype } = this
    // A stereotype given as text, or one whose small icon is missing or blank, falls back to the
    // icon of the element's class.
    const hasIcon = stereotype instanceof type.UMLStereotype && stereotype.icon?.smallIcon?.trim()
    return hasIcon ? stereotype.getIconClass() : super.getNodeIcon()
  }

  /** What this element depends on; twice when by two relationships. */
  getDependencies(): any[] {
    return targetsOf(this, 'UMLDependency')
  }

  getDependants(): any[] {
    return sourcesOf(this, 'UMLDependency')
  }

  getConstraints(): any[] {
    return this.ownedElements.filter(each => each instanceof type.UMLConstraint)
  }
}
