/*
 * Describes as data what each button adds beside a selected view, and leaves the work to
 * neighbourCommands. An entry gives the kind of the new node, the side it goes to and the edge
 * that ties it to the view. `incoming` turns that edge round: a subclass is the source of its
 * generalization and the class at hand the target, while a superclass needs no such mark. Entries
 * may also fix a size, or decide for themselves which neighbours count as alike.
 */
import { isOutgoing, type Neighbour, neighbourCommands } from 'tessaly/notation/neighbours.js'

/**
 * The three association commands differ only in the aggregation, which is given to `end1` of the
 * new association through `model-init`. The same value serves as the test for neighbours below, so
 * the two must stay in step.
 */
const association = (aggregation: string): Neighbour => ({
  node: 'UMLClass',
  side: 'right',
  edge: 'UMLAssociation',
  edgeOptions: { 'model-init': { end1: { aggregation } } },
  // They all share one kind of edge, so the kind alone cannot tell them apart. With two shared
  // aggregations and one composition going out from a class, only the first two are alike for
  // `uml:add-aggregated-class`.
  alike: (edge, view) => isOutgoing(edge, view) && edge.model.end1.aggregation === aggregation,
})

/** With its name. */
const ACTOR = { width: 60, height: 80 }

/** What the buttons beside a class, a package, a node or an actor add to the diagram. */
export const neighbours = neighbourCommands({
  'uml:add-subclass': { node: 'UMLClass', side: 'below', edge: 'UMLGeneralization', incoming: true },
  'uml:add-superclass': { node: 'UMLClass', side: 'above', edge: 'UMLGeneralization' },
  'uml:add-subinterface': { node: 'UMLInterface', side: 'below', edge: 'UMLGeneralization', incoming: true },
  'uml:add-superinterface': { node: 'UMLInterface', side: 'above', edge: 'UMLGeneralization' },
  'uml:add-realizing-class': {
    node: 'UMLClass',
    side: 'below',
    edge: 'UMLInterfaceRealization',
    incoming: true,
  },
  'uml:add-associated-class': association('none'),
  'uml:add-aggregated-class': association('shared'),
  'uml:add-composited-class': association('composite'),
  'uml:add-linked-object': { node: 'UMLObject', side: 'right', edge: 'UMLLink' },

  'uml:add-subpackage': {
    node: 'UMLPackage',
    side: 'below',
    edge: 'UMLContainment',
    incoming: true,
    inside: true,
  },
  'uml:add-dependant-package': { node: 'UMLPackage', side: 'below', edge: 'UMLDependency', incoming: true },
  'uml:add-depending-package': { node: 'UMLPackage', side: 'above', edge: 'UMLDependency' },

  'uml:add-communicating-node': {
    node: 'UMLNode',
    side: 'right',
    edge: 'UMLCommunicationPath',
    // A communication path has no direction that matters here, so nodes at either end count as
    // neighbours, not just those at outgoing paths.
    alike: () => true,
  },
  'uml:add-deployed-artifact': { node: 'UMLArtifact', side: 'below', edge: 'UMLDeployment', incoming: true },
  'uml:add-deployed-component': {
    node: 'UMLComponent',
    side: 'below',
    edge: 'UMLDeployment',
    incoming: true,
  },

  'uml:add-associated-actor': { node: 'UMLActor', size: ACTOR, side: 'left', edge: 'UMLAssociation' },
  'uml:add-included-usecase': { node: 'UMLUseCase', side: 'below', edge: 'UMLInclude' },
  'uml:add-extended-usecase': { node: 'UMLUseCase', side: 'below', edge: 'UMLExtend', incoming: true },
  'uml:add-subactor': {
    node: 'UMLActor',
    size: ACTOR,
    side: 'below',
    edge: 'UMLGeneralization',
    incoming: true,
  },
  'uml:add-superactor': { node: 'UMLActor', size: ACTOR, side: 'above', edge: 'UMLGeneralization' },
  'uml:add-associated-usecase': { node: 'UMLUseCase', side: 'right', edge: 'UMLAssociation' },

  'uml:add-stereotype': { node: 'UMLStereotype', side: 'below', edge: 'UMLExtension', incoming: true },
  'uml:add-substereotype': {
    node: 'UMLStereotype',
    side: 'below',
    edge: 'UMLGeneralization',
    incoming: true,
  },
  'uml:add-superstereotype': { node: 'UMLStereotype', side: 'above', edge: 'UMLGeneralization' },
})
