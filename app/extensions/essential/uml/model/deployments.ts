/*
 * Adds reverse lookups to components and nodes: who realizes a component, and what is deployed on
 * a node.
 */
import { sourcesOf } from 'tessaly/notation/relationships.js'
import { UMLClassifier } from './classifiers.js'

export interface UMLComponent extends Fields.UMLComponent {}

export class UMLComponent extends UMLClassifier {
  getRealizingClassifiers(): any[] {
    return sourcesOf(this, 'UMLComponentRealization')
  }
}

export class UMLNode extends UMLClassifier {
  getDeployedElements(): any[] {
    return sourcesOf(this, 'UMLDeployment')
  }
}
