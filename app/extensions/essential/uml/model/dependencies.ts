/*
 * Defines the directed dependencies, from plain ones down to interface realizations, along with
 * template bindings and information flows. The inheritance chain matters to queries by kind, since
 * an interface realization is also a realization, an abstraction and a dependency. A template
 * binding builds its text from the notation of its substitutions.
 */
import type { NodeTextOptions } from 'tessaly/core/element.js'
import { UMLModelElement } from './element.js'
import { UMLDirectedRelationship } from './relationships.js'
import { concat, enclose, hasValue, namesOf } from './texts.js'

export interface UMLDependency extends Fields.UMLDependency {}

export class UMLDependency extends UMLDirectedRelationship {}

export class UMLAbstraction extends UMLDependency {}

export class UMLRealization extends UMLAbstraction {}

export class UMLInterfaceRealization extends UMLRealization {}

export interface UMLRoleBinding extends Fields.UMLRoleBinding {}

export class UMLRoleBinding extends UMLDependency {}

export interface UMLTemplateBinding extends Fields.UMLTemplateBinding {}

export class UMLTemplateBinding extends UMLDirectedRelationship {
  /** `b <T -> int, U -> String>` */
  getBindingInfo(): string {
    // Substitutions that lack a formal or an actual side give an empty notation; filtering them
    // out first keeps stray commas from the joined list.
    const substitutions = this.parameterSubstitutions.map(each => each.textualNotation).filter(hasValue)
    return concat(enclose('', this.name, ' '), enclose('<', substitutions.join(', '), '>'))
  }
}

export interface UMLTemplateParameterSubstitution extends Fields.UMLTemplateParameterSubstitution {}

/** Binds a value to a template parameter. */
export class UMLTemplateParameterSubstitution extends UMLModelElement {
  constructor() {
    super()
    this.actual = ''
  }

  get textualNotation(): string {
    if (!this.formal || !this.actual) return ''
    // The actual value is either a model element, shown by its name, or plain text, shown as
    // typed.
    const actual = typeof this.actual === 'object' ? (this.actual as UMLModelElement).name : this.actual
    return `${this.formal.name} -> ${actual}`
  }

  getNodeText(_options?: NodeTextOptions): string {
    return this.textualNotation
  }
}

export interface UMLInformationFlow extends Fields.UMLInformationFlow {}

export class UMLInformationFlow extends UMLDirectedRelationship {
  getConveyedString(): string {
    return namesOf(this.conveyed)
  }
}
