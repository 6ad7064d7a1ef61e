/*
 * Decides which diagrams and elements a package accepts.
 */
import { UMLModelElement } from './element.js'

const PACKAGE_DIAGRAMS = [
  'UMLClassDiagram',
  'UMLPackageDiagram',
  'UMLObjectDiagram',
  'UMLCompositeStructureDiagram',
  'UMLComponentDiagram',
  'UMLDeploymentDiagram',
  'UMLUseCaseDiagram',
]
const PACKAGEABLE = ['UMLClassifier', 'UMLPackage', 'UMLInstance', 'UMLStateMachine', 'UMLActivity']

export interface UMLPackage extends Fields.UMLPackage {}

export class UMLPackage extends UMLModelElement {
  canContainDiagramKind(kind: string): boolean {
    return PACKAGE_DIAGRAMS.includes(kind)
  }

  /** Elements of other notations may live here too. */
  canContainKind(kind: string): boolean {
    // Kinds are tested with their bases, so listing `UMLClassifier` also admits classes and
    // interfaces. A UML element outside the list is refused, while a kind not based on
    // `UMLModelElement` passes.
    const isKindOf = (base: string) => app.metamodels.isKindOf(kind, base)
    return PACKAGEABLE.some(isKindOf) || !isKindOf('UMLModelElement')
  }
}
