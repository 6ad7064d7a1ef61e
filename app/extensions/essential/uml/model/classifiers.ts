/*
 * Answers what a classifier inherits, realizes and is associated with, by following relationships
 * rather than stored lists. One-level queries name the relationship kinds to follow, and the
 * ancestor and descendant queries repeat them through reachable. Inherited attributes and
 * operations are then gathered from the ancestors found that way. The includeInterfaces flag has
 * to be passed down through every step, or the levels of one walk would follow different
 * relationships.
 */
import { reachable, sourcesOf, targetsOf } from 'tessaly/notation/relationships.js'
import { UMLModelElement } from './element.js'
import type { UMLAttribute, UMLOperation } from './features.js'
import { concat, type DisplayOptions, enclose, getVarName, listProperties, showsStereotype } from './texts.js'

export interface UMLClassifier extends Fields.UMLClassifier {}

/** The base of every type that has features. The queries count realized interfaces only when asked to. */
export class UMLClassifier extends UMLModelElement {
  getPropertyString(): string {
    return listProperties(this, { leaf: this.isLeaf })
  }

  getGeneralElements(includeInterfaces = false): any[] {
    return targetsOf(this, ...generalizing(includeInterfaces))
  }

  getSpecialElements(includeInterfaces = false): any[] {
    return sourcesOf(this, ...generalizing(includeInterfaces))
  }

  /** The general elements of every level, the nearest first. */
  getAncestors(includeInterfaces = false): any[] {
    // The optional call and `?? []` end the walk at an element that lacks this query, instead of
    // failing there.
    return reachable(
      this.getGeneralElements(includeInterfaces),
      each => each.getGeneralElements?.(includeInterfaces) ?? [],
    )
  }

  getDescendants(includeInterfaces = false): any[] {
    return reachable(
      this.getSpecialElements(includeInterfaces),
      each => each.getSpecialElements?.(includeInterfaces) ?? [],
    )
  }

  isGeneralElement(element: unknown, includeInterfaces = false): boolean {
    return this.getGeneralElements(includeInterfaces).includes(element)
  }

  isSpecialElement(element: unknown, includeInterfaces = false): boolean {
    return this.getSpecialElements(includeInterfaces).includes(element)
  }

  /**
   * Looks through all levels, while isGeneralElement looks at one. The walk is repeated on each
   * call, so keep the list from getAncestors when testing many elements.
   */
  isAncestor(element: unknown, includeInterfaces = false): boolean {
    return this.getAncestors(includeInterfaces).includes(element)
  }

  isDescendant(element: unknown, includeInterfaces = false): boolean {
    return this.getDescendants(includeInterfaces).includes(element)
  }

  /**
   * Attributes come grouped by ancestor, in the order of getAncestors. Those of equal name are all
   * kept, and an ancestor without attributes adds nothing.
   */
  getInheritedAttributes(includeInterfaces = false): UMLAttribute[] {
    return this.getAncestors(includeInterfaces).flatMap(each => each.attributes ?? [])
  }

  /** An operation may be listed more than once. */
  getInheritedOperations(includeInterfaces = false): UMLOperation[] {
    return inheritedOperations(this, includeInterfaces, [this])
  }

  getInterfaces(): any[] {
    return targetsOf(this, 'UMLInterfaceRealization')
  }

  getComponents(): any[] {
    return targetsOf(this, 'UMLComponentRealization')
  }

  getDeploymentTargets(): any[] {
    return targetsOf(this, 'UMLDeployment')
  }

  /** One end of each association here: the one at this classifier, or the opposite one. */
  getAssociationEnds(opposite = false): any[] {
    // The two comparisons choose the end together. If end1 refers to this classifier, the default
    // picks end1 and opposite picks end2; if it does not, the choices swap. An association from a
    // classifier to itself counts end1 as the near end and still yields one end.
    return app.repository
      .getRelationshipsOf(this, (each: unknown) => each instanceof type.UMLAssociation)
      .map(({ end1, end2 }: any) => ((end1.reference === this) === (opposite === true) ? end2 : end1))
  }
}

const generalizing = (includeInterfaces: boolean) =>
  includeInterfaces ? ['UMLGeneralization', 'UMLInterfaceRealization'] : ['UMLGeneralization']

/** Interfaces may realize each other; one that the path has come through is not entered again. */
function inheritedOperations(
  classifier: UMLClassifier,
  includeInterfaces: boolean,
  path: UMLClassifier[],
): UMLOperation[] {
  // flatMap makes a new array, so the pushes below leave the model's own lists alone. If a class
  // realizes an interface with the operation `run`, the ancestors already supply `run` here and
  // the loop adds it a second time.
  const inherited = classifier.getAncestors(includeInterfaces).flatMap(each => each.operations ?? [])
  if (!includeInterfaces) return inherited
  // Each branch gets its own copy of the path. That stops endless recursion between interfaces
  // that realize each other, yet lets two separate branches both visit the same interface.
  for (const each of classifier.getInterfaces()) {
    if (!path.includes(each))
      inherited.push(...inheritedOperations(each, true, [...path, each]), ...each.operations)
  }
  return inherited
}

export interface UMLTemplateParameter extends Fields.UMLTemplateParameter {}

export class UMLTemplateParameter extends UMLClassifier {
  constructor() {
    super()
    this.parameterType = ''
    this.defaultValue = ''
  }

  getString(options?: DisplayOptions): string {
    return concat(
      this.getStereotypeString(),
      this.name,
      options?.showType && enclose(': ', getVarName(this.parameterType)),
      enclose(' = ', getVarName(this.defaultValue)),
    )
  }

  /**
   * Unlike getString, this gives the type whatever the display options say, because quick edits
   * read the line back.
   */
  get textualNotation(): string {
    return concat(
      super.textualNotation,
      enclose(': ', getVarName(this.parameterType)),
      enclose(' = ', getVarName(this.defaultValue)),
    )
  }
}

export interface UMLClass extends Fields.UMLClass {}

export class UMLClass extends UMLClassifier {}

export class UMLInterface extends UMLClassifier {
  getImplementingClassifiers(): any[] {
    return sourcesOf(this, 'UMLInterfaceRealization')
  }
}

export class UMLSignal extends UMLClassifier {}

export class UMLDataType extends UMLClassifier {}

export class UMLEnumerationLiteral extends UMLModelElement {
  getString(options?: DisplayOptions): string {
    return concat(
      showsStereotype(options) && this.getStereotypeString(),
      this.name,
      options?.showProperty && enclose(' ', this.getPropertyString()),
    )
  }
}
