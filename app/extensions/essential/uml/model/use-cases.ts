/*
 * Answers which use cases and actors belong together by reading the relationships in the model.
 * Includes are followed from this use case to their targets, extends are asked for by their
 * sources, and actors and use cases find each other through association ends filtered by class.
 * The extension point only puts together its text.
 */
import { reachable, sourcesOf, targetsOf } from 'tessaly/notation/relationships.js'
import { UMLClassifier } from './classifiers.js'
import { UMLModelElement } from './element.js'
import { concat, type DisplayOptions, enclose, showsStereotype } from './texts.js'

export interface UMLExtensionPoint extends Fields.UMLExtensionPoint {}

export class UMLExtensionPoint extends UMLModelElement {
  getString(options?: DisplayOptions): string {
    // Parts that are false or empty drop out: a point named Pay with the location login reads
    // `Pay: login`, and without a location just `Pay`.
    return concat(
      showsStereotype(options) && this.getStereotypeString(),
      this.name,
      enclose(': ', this.location),
      options?.showProperty && enclose(' ', this.getPropertyString()),
    )
  }
}

export interface UMLUseCase extends Fields.UMLUseCase {}

export class UMLUseCase extends UMLClassifier {
  getIncludedUseCases(): any[] {
    return targetsOf(this, 'UMLInclude')
  }

  /** The included use cases of every level; itself too when it includes itself on some way. */
  getAllIncludedUseCases(): any[] {
    // The direct includes start the walk and each element found supplies the next level; one
    // without this method adds nothing further.
    return reachable(this.getIncludedUseCases(), each => each.getIncludedUseCases?.() ?? [])
  }

  getExtendingUseCases(): any[] {
    return sourcesOf(this, 'UMLExtend')
  }

  getActors(): UMLActor[] {
    return associated(this, UMLActor)
  }
}

export class UMLActor extends UMLClassifier {
  getUseCases(): UMLUseCase[] {
    return associated(this, UMLUseCase)
  }
}

/**
 * Goes through the far ends of the associations and keeps what is an instance of the class, so an
 * actor associated with another actor does not turn up among its use cases.
 */
function associated<T>(classifier: UMLClassifier, kind: new () => T): T[] {
  return classifier
    .getAssociationEnds(true)
    .map(end => end.reference)
    .filter(each => each instanceof kind)
}

export interface UMLUseCaseSubject extends Fields.UMLUseCaseSubject {}

/** The boundary of the system that the use cases belong to. */
export class UMLUseCaseSubject extends UMLModelElement {}
