/*
 * Models requirements, the relationships between them, and the views, viewpoints and stakeholders
 * of SysML. The classes add little to their UML bases: mixins read the static keyword and icon
 * from an instance's own class, so a subclass sets its label by overriding a static. Several
 * classes also build a map of property values to show, partly from their own fields and partly
 * from related elements.
 */
import { targetsOf } from 'tessaly/notation/notation.js'
import {
  UMLAbstraction,
  UMLClass,
  UMLClassifier,
  UMLDependency,
  UMLGeneralization,
} from '../../uml/elements.js'
import { namesOf } from '../../uml/model/texts.js'
import { KeywordMixin, quoted, SysMLElementMixin } from './element.js'

export interface SysMLAbstractRequirement extends Fields.SysMLAbstractRequirement {}

export class SysMLAbstractRequirement extends SysMLElementMixin(UMLClass) {}

export class SysMLRequirement extends SysMLAbstractRequirement {
  getPropertyValues(): Map<string, string> {
    // Empty fields are left out: with id R1 and no text, the map holds just id with "R1" in
    // quotation marks.
    return new Map(quoted(this, 'id', 'text'))
  }
}

export class SysMLTrace extends KeywordMixin(UMLAbstraction) {}

export class SysMLCopy extends SysMLTrace {
  static keyword = '«copy»'
}

export class SysMLDeriveReqt extends SysMLTrace {
  static keyword = '«deriveReqt»'
}

export class SysMLVerify extends SysMLTrace {
  static keyword = '«verify»'
}

export class SysMLSatisfy extends SysMLTrace {
  static keyword = '«satisfy»'
}

/**
 * Extends the mixin directly, so unlike copy or verify it isn't a SysMLTrace and tests for that
 * class pass it by.
 */
export class SysMLRefine extends KeywordMixin(UMLAbstraction) {
  static keyword = '«refine»'
}

export interface SysMLStakeholder extends Fields.SysMLStakeholder {}

export class SysMLStakeholder extends SysMLElementMixin(UMLClassifier) {
  static icon = 'UMLClass'

  getPropertyValues(): Map<string, string> {
    return new Map(quoted(this, 'concern'))
  }
}

/** An element; its view is a `SysMLViewView`. */
export class SysMLView extends SysMLElementMixin(UMLClass) {
  static icon = 'UMLClass'

  /** Mostly viewpoints, but the user may draw the relationship to anything. */
  getConforms(): any[] {
    return targetsOf(this, 'SysMLConform')
  }

  getPropertyValues(): Map<string, string> {
    const viewpoints = this.getConforms()
    if (viewpoints.length === 0) return new Map()
    // A conform relationship may end at something without stakeholders, hence the empty list. The
    // set names a stakeholder once even if two viewpoints share it.
    const stakeholders = new Set<SysMLStakeholder>(viewpoints.flatMap(each => each.stakeholders ?? []))
    return new Map([
      ['/viewpoint', namesOf(viewpoints)],
      ['/stakeholder', namesOf([...stakeholders])],
    ])
  }
}

export interface SysMLViewpoint extends Fields.SysMLViewpoint {}

export class SysMLViewpoint extends SysMLElementMixin(UMLClass) {
  static icon = 'UMLClass'

  getPropertyValues(): Map<string, string> {
    const { stakeholders } = this
    // A stakeholder without a concern yields no pair and drops out, so there can be fewer concerns
    // than stakeholders: Owner with "cost" and Driver with none give just "cost".
    const concerns = stakeholders.flatMap(each => quoted(each, 'concern')).map(([, text]) => text)
    return new Map([
      ...(stakeholders.length > 0
        ? ([
            ['/stakeholder', namesOf(stakeholders)],
            ['/concern', concerns.join(', ')],
          ] as const)
        : []),
      ...quoted(this, 'purpose', 'language', 'presentation'),
    ])
  }
}

export class SysMLConform extends KeywordMixin(UMLGeneralization) {
  static keyword = '«conform»'
  /**
   * Replaces the dependency icon that KeywordMixin would give, as this relationship is a
   * generalization.
   */
  static icon = 'UMLGeneralization'
}

export class SysMLExpose extends KeywordMixin(UMLDependency) {
  static keyword = '«expose»'
}
