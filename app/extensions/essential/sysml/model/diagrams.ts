import { Diagram, type Element, isA } from 'tessaly/core/core.js'
import { Named } from './element.js'

const LINKED = ['Hyperlink', 'Diagram', 'UMLConstraint']
const STRUCTURE = [
  ...LINKED,
  'UMLPackage',
  'UMLClassifier',
  'UMLGeneralization',
  'UMLDependency',
  'UMLAssociation',
]

export class SysMLDiagram extends Named(Diagram) {
  /** The elements that may be dropped here, by their classes. */
  static accepted: string[] = []

  canAcceptModel(model: Element): boolean {
    return isA(model, ...(this.constructor as typeof SysMLDiagram).accepted)
  }
}

export class SysMLRequirementDiagram extends SysMLDiagram {
  static accepted = STRUCTURE
}

export class SysMLBlockDefinitionDiagram extends SysMLDiagram {
  static accepted = [...STRUCTURE, 'UMLInstance', 'SysMLPort']
}

/** The parts of the block that owns it, and what flows between them. */
export class SysMLInternalBlockDiagram extends SysMLDiagram {
  static accepted = [...LINKED, 'SysMLProperty', 'SysMLPort', 'SysMLBlock', 'UMLInstance']
}

export class SysMLParametricDiagram extends SysMLInternalBlockDiagram {}
