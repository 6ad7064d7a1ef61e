import { Diagram, type Element, isA, View } from 'tessaly/core/core.js'
import type { Separations } from 'tessaly/core/layout/layout.js'

/** A diagram that can be generated for a package. */
export interface Kind {
  /** In the command's name, in the name of the diagram, and in the request for a package. */
  title: string
  name: string
  called: string
  diagram: string
  /** The elements that it shows, in this order. */
  contents(base: any): Element[]
  /** The classes of relationships that it shows, in this order. Without any, lines lead to the owners. */
  relationships: string[]
  /** Whether classes keep their compartments. */
  expanded?: boolean
  direction?: string
  separations?: Separations
}

const overview: Kind = {
  title: 'Overview',
  name: 'Overview',
  called: 'overview',
  diagram: 'UMLClassDiagram',
  contents: base => base.ownedElements.filter((each: Element) => !isA(each, 'Relationship')),
  relationships: ['Relationship'],
}

export const kinds: Record<string, Kind> = {
  overview,
  'overview-expanded': { ...overview, title: 'Overview Expanded', expanded: true },
  'type-hierarchy': {
    title: 'Type Hierarchy',
    name: 'Type Hierarchy',
    called: 'type hierarchy',
    diagram: 'UMLClassDiagram',
    contents: base => below(base, 'UMLClass', 'UMLInterface', 'UMLEnumeration', 'UMLSignal', 'UMLDataType'),
    relationships: ['UMLGeneralization', 'UMLInterfaceRealization'],
    direction: Diagram.LD_LR,
    separations: { node: 10, edge: 10, rank: 100 },
  },
  'package-structure': {
    title: 'Package Structure',
    name: 'Package Structure',
    called: 'package structure',
    diagram: 'UMLPackageDiagram',
    contents: base => below(base, 'UMLPackage'),
    relationships: [],
  },
}

/** Each after its owner. */
function below(owner: Element, ...classes: string[]): Element[] {
  const models = owner.getChildren().filter(each => !(each instanceof View))
  return models.flatMap(each => [...(isA(each, ...classes) ? [each] : []), ...below(each, ...classes)])
}
