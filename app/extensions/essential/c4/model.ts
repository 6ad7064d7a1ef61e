/*
 * Holds the C4 elements, their containers and their diagram, mainly as rules about what may go
 * where. An element decides which diagrams and which kinds of element it can own, while the
 * diagram decides which models can be dropped into it.
 */
import { Diagram, type Element, ExtensibleModel, isA } from 'tessaly/core/core.js'
import { isKindOfAny } from 'tessaly/notation/notation.js'

export interface C4Element extends Fields.C4Element {}

/** May own diagrams in which it is drawn as the boundary around its parts. */
export class C4Element extends ExtensibleModel {
  /**
   * Compares with full names, so 'Class' lets in UMLClassDiagram, while a UMLSequenceDiagram is
   * turned down.
   */
  canContainDiagramKind(kind: string): boolean {
    const structure = [
      'Class',
      'Package',
      'Object',
      'CompositeStructure',
      'Component',
      'Deployment',
      'UseCase',
    ]
    return kind === 'C4Diagram' || structure.some(each => kind === `UML${each}Diagram`)
  }

  /** All but what only makes sense within other UML elements. */
  canContainKind(kind: string): boolean {
    // Kinds outside UML pass at once. A UML kind passes only if it descends from one of these
    // five, so each new exception belongs in this list.
    const uml = ['UMLClassifier', 'UMLPackage', 'UMLInstance', 'UMLStateMachine', 'UMLActivity']
    return !isKindOfAny(kind, 'UMLModelElement') || isKindOfAny(kind, ...uml)
  }
}

export class C4Container extends C4Element {
  /**
   * These values are also the keys under which shapes.ts looks up a container's look. Four have no
   * entry there and get the plain box: server-webapp, blob-store, filesystem and etc.
   */
  static readonly CK_SERVER_WEBAPP = 'server-webapp'
  static readonly CK_CLIENT_WEBAPP = 'client-webapp'
  static readonly CK_DESKTOP_APP = 'desktop-app'
  static readonly CK_MOBILE_APP = 'mobile-app'
  static readonly CK_CONSOLE_APP = 'console-app'
  static readonly CK_SERVERLESS_FUNCTION = 'serverless-function'
  static readonly CK_DATABASE = 'database'
  static readonly CK_BLOB_STORE = 'blob-store'
  static readonly CK_FILESYSTEM = 'filesystem'
  static readonly CK_SHELL_SCRIPT = 'shell-script'
  static readonly CK_ETC = 'etc'
}

export class C4Diagram extends Diagram {
  layoutDirection = Diagram.LD_BT

  canAcceptModel(model: Element): boolean {
    return isA(model, 'Hyperlink', 'Diagram', 'C4Element', 'C4Relationship')
  }
}
