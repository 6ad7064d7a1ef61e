/*
 * Builds the explorer text of constraints and gives interval constraints the same icon as plain
 * ones.
 */
import type { NodeTextOptions } from 'tessaly/core/element.js'
import { UMLModelElement } from './element.js'
import { concat, enclose } from './texts.js'

export interface UMLConstraint extends Fields.UMLConstraint {}

export class UMLConstraint extends UMLModelElement {
  /** Names the owner's list as well, since constraints of several meanings stand side by side. */
  getNodeText(options?: NodeTextOptions): string {
    const field = this.getParentField()
    return concat(
      options?.showStereotype !== false && enclose('', this.getStereotypeString(), ' '),
      super.getNodeText({ showStereotype: false }),
      field !== 'ownedElements' && enclose(' <@', field, '>'),
    )
  }
}

export interface UMLIntervalConstraint extends Fields.UMLIntervalConstraint {}

export class UMLIntervalConstraint extends UMLConstraint {
  getNodeIcon(): string {
    return 'tessaly-icon icon-UMLConstraint'
  }
}
