/**
 * How a view is made:
 * - A node with compartments derives from `UMLClassifierView` or `UMLGeneralNodeView`, a small one with texts around it
 *   from `UMLFloatingNodeView`, a line from `UMLGeneralEdgeView`, an association's kin from
 *   `UMLUndirectedRelationshipView`. The metamodel names its stored fields and the element that it shows.
 * - Its constructor takes the user's preferences (`takeLook`) and adds its parts (`addPart`), each of which the
 *   metamodel marks as "embedded".
 * - In every pass, `update` sets texts and what is visible from the model, `size…` the minimum size, `arrange…` the places
 *   of the parts; `draw…` paints. Override the one that differs and call the base. A general node has each step once for
 *   all forms ("Common") and once for each: `sizeAsIconicForm`, `drawAsCanonicalForm`.
 * - Shapes are figures: `paint` fills and outlines one in a rectangle, `shade` lets its shadow fall.
 * - Lines end at the box of a node; `getOutline` leads them on to a shape that fills only a part of it.
 * - A look that several classes share is a mixin: see own-icon.ts and the files named after their shapes. A class that
 *   shows a fixed word in the place of the stereotype names it as its static `keyword`.
 * - A compartment with a list, and the items in it, are only static fields: see feature-compartments.ts.
 * `node test/window/uml-gallery.js` shows what they look like; add yours to test/support/uml-sheets.ts.
 */
export * from './activity.js'
export * from './activity-flows.js'
export * from './activity-groups.js'
export * from './annotations.js'
export * from './association.js'
export * from './class.js'
export * from './classifier.js'
export * from './communication.js'
export * from './compartments.js'
export * from './component-deployment.js'
export * from './composite-structure.js'
export * from './diagrams.js'
export * from './feature-compartments.js'
export * from './floating-node.js'
export * from './fragments.js'
export * from './frames.js'
export * from './general-edge.js'
export * from './general-node.js'
export * from './information-flow.js'
export * from './interface.js'
export * from './interval-constraints.js'
export * from './object.js'
export * from './package.js'
export * from './profile.js'
export * from './relationships.js'
export * from './sequence.js'
export * from './statechart.js'
export * from './timing.js'
export * from './undirected-relationship.js'
export * from './use-case.js'
