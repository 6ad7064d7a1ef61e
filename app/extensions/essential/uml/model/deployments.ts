import { UMLClassifier } from './classifiers.js'
import { sourcesOf } from './queries.js'

export interface UMLArtifact extends Fields.UMLArtifact {}

export class UMLArtifact extends UMLClassifier {}

export interface UMLComponent extends Fields.UMLComponent {}

export class UMLComponent extends UMLClassifier {
  getRealizingClassifiers(): any[] {
    return sourcesOf(this, 'UMLComponentRealization')
  }
}

export class UMLSubsystem extends UMLComponent {}

export class UMLNode extends UMLClassifier {
  getDeployedElements(): any[] {
    return sourcesOf(this, 'UMLDeployment')
  }
}
