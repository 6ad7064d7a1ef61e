/*
 * Makes parts and ports as attributes of a classifier, together with their views. Both exported
 * functions come from one builder and differ in their classes, their name prefix and preset
 * fields. A call finds the owning classifier, fills in the feature, places its view and inserts
 * the two in one edit.
 */
import { Element } from 'tessaly/core/core.js'
import { invalidParent, type ModelAndViewFunction } from 'tessaly/notation/creation-options.js'
import { insertModel, insertView, placeView } from 'tessaly/notation/creation-steps.js'
import { UMLAttribute, UMLClassifier, UMLPartView, UMLPort, UMLPortView } from '../elements.js'

/**
 * featureFn can be called above its definition only because function declarations are hoisted; as
 * a const arrow function it would fail when the module loads.
 */
export const partFn = featureFn('Part', UMLAttribute, UMLPartView, 'internal Parts', {
  aggregation: 'composite',
})
export const portFn = featureFn('Port', UMLPort, UMLPortView, 'Ports')

/** On a part, the new feature belongs to the part's type. */
function featureFn(
  name: string,
  Feature: typeof UMLAttribute,
  FeatureView: typeof UMLPartView | typeof UMLPortView,
  plural: string,
  fields?: object,
): ModelAndViewFunction {
  return (parent, diagram, options) => {
    const isPart = parent instanceof UMLAttribute
    // Drawn on a part whose type is class Engine, the feature lands in Engine's attributes, and so
    // belongs to every other part of that type too.
    const owner = isPart ? parent.type : parent
    if (!(owner instanceof UMLClassifier)) {
      throw isPart ? `Type should be assigned to have ${plural}` : invalidParent(Feature.name)
    }
    const feature = Object.assign(new Feature(), fields)
    feature.name = Element.getNewName(owner.attributes, name)
    feature._parent = owner
    // The initializer runs after name and parent are set, so it can read them or replace them.
    options.modelInitializer?.(feature)
    const { containerView = null } = options
    const view = Object.assign(new FeatureView(), { model: feature, _parent: diagram, containerView })
    placeView(view, options)
    options.viewInitializer?.(view)
    app.engine.edit(`Create ${name}`, builder => {
      insertModel(builder, feature, 'attributes')
      insertView(builder, view)
    })
    return app.factory.triggerElementCreated(feature, view)
  }
}
