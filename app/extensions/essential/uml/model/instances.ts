/*
 * Builds the texts of instances and of the slots that hold their values. An instance shows its
 * classifier after its name. A slot mixes two sources: name, type, multiplicity and properties
 * come from the defining feature when there is one, while stereotype, visibility and value are its
 * own.
 */
import { UMLModelElement } from './element.js'
import type { UMLStructuralFeature } from './features.js'
import { concat, type DisplayOptions, enclose, getVarName, showsStereotype } from './texts.js'

export interface UMLInstance extends Fields.UMLInstance {}

export class UMLInstance extends UMLModelElement {
  constructor() {
    super()
    this.classifier = ''
  }

  getTypeString(): string | null {
    return getVarName(this.classifier)
  }

  getString(options?: DisplayOptions): string {
    return this.name + enclose(': ', options?.showType && this.getTypeString())
  }

  get textualNotation(): string {
    return super.textualNotation + enclose(': ', this.getTypeString())
  }
}

export interface UMLSlot extends Fields.UMLSlot {}

/** The value that an instance gives to a feature; the defining feature, when known, speaks for the slot. */
export class UMLSlot extends UMLModelElement {
  constructor() {
    super()
    this.type = ''
  }

  getTypeString(): string | null {
    return getVarName(this.type)
  }

  getString(options?: DisplayOptions): string {
    const feature: UMLStructuralFeature | null = this.definingFeature
    // Both candidates offer name, getTypeString and getPropertyString, so one variable can stand
    // for either. Multiplicity is read from the feature alone and is absent without one.
    const shown = feature ?? this
    return concat(
      showsStereotype(options) && this.getStereotypeString(),
      options?.showVisibility && this.getVisibilityString(),
      shown.name,
      options?.showType && enclose(': ', shown.getTypeString()) + enclose('[', feature?.multiplicity, ']'),
      enclose(' = ', this.value),
      options?.showProperty && enclose(' ', shown.getPropertyString()),
    )
  }

  /**
   * Uses the slot's own name and type even when a defining feature is set, so this line can differ
   * from the one getString shows.
   */
  get textualNotation(): string {
    return concat(super.textualNotation, enclose(': ', this.getTypeString()), enclose(' = ', this.value))
  }
}
