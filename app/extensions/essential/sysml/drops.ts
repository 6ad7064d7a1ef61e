// What SysML's diagrams do with elements that are dropped on them.
import { Element } from 'tessaly/core/core.js'
import {
  addDrawn,
  type Drop,
  dropOn,
  refuse,
  showDropped,
  type ViewOfFunction,
} from 'tessaly/notation/notation.js'
import { UMLFrameView } from '../uml/elements.js'
import { viewForGeneralDiagramFn } from '../uml/factory/drops.js'
import {
  SysMLBlock,
  SysMLBlockView,
  SysMLConstraintBlock,
  SysMLConstraintParameterView,
  SysMLConstraintPropertyView,
  SysMLPartView,
  SysMLPort,
  SysMLProperty,
} from './elements.js'

/**
 * A port is shown only on a view of the block that owns it. Other elements follow the general
 * rules of UML's diagrams.
 */
export const viewForBlockDefinitionDiagramFn: ViewOfFunction = (model, diagram, options) => {
  if (!(model instanceof SysMLPort)) return viewForGeneralDiagramFn(model, diagram, options)
  const { containerView: home } = options
  // Without a view under the pointer, home fails the instanceof test and the drop is refused like
  // one on a foreign block.
  if (home instanceof SysMLBlockView && home.model === model._parent)
    return showDropped(model, dropOn(diagram, options), home)
  return refuse("Port should be dropped on it's parent Block")
}

export const viewForInternalBlockDiagramFn: ViewOfFunction = (model, diagram, options) => {
  const drop = dropOn(diagram, options)
  if (model instanceof SysMLProperty) return showProperty(model, drop)
  if (model instanceof SysMLPort) return showPort(model, drop)
  // Must come before the general function: a dropped block isn't shown itself but becomes the type
  // of a new part.
  if (model instanceof SysMLBlock) return addPart(model, drop)
  return viewForGeneralDiagramFn(model, diagram, options)
}

function showProperty(property: SysMLProperty, drop: Drop): any {
  const { diagram, editor, x, y, containerView: home } = drop
  const { _parent: owner } = property
  const showAs = (view?: typeof SysMLConstraintPropertyView | typeof SysMLConstraintParameterView) =>
    app.factory.createViewAndRelationships(editor, x, y, property, home, view)
  // The diagram's parent is the block whose inside it shows, so its own properties need no
  // particular view beneath them.
  if (owner === diagram._parent) {
    // Parts and constraints share the class SysMLProperty; only the owner's list tells them apart.
    // Without a view class the factory chooses one.
    const isConstraint = (owner as SysMLBlock).constraints.includes(property)
    return showAs(isConstraint ? SysMLConstraintPropertyView : undefined)
  }
  if (!(owner instanceof SysMLConstraintBlock && owner.parameters.includes(property)))
    return refuse('Only part in the block context can be dropped')
  // A parameter belongs to the constraint block, but what is drawn is a property typed with it. A
  // parameter of Force can thus go on the view of a constraint property whose type is Force.
  if (home instanceof SysMLConstraintPropertyView && home.model?.type === owner)
    return showAs(SysMLConstraintParameterView)
  return refuse("Constraint Parameter should be dropped on a it's parent Constraint Parameter")
}

function showPort(port: SysMLPort, drop: Drop): any {
  const { containerView: home } = drop
  // Compares the part's type and not the part, since the port belongs to the block that types it.
  const isPart = home instanceof SysMLPartView && home.model?.type === port._parent
  if (isPart || home instanceof UMLFrameView) return showDropped(port, drop, home)
  return refuse("Port should be dropped on a part whose type is the port's parent Block")
}

/** Inside a block, another one takes part as the type of a new part. */
function addPart(type: SysMLBlock, { diagram, x, y, viewInitializer }: Drop): any {
  const block = diagram._parent as SysMLBlock
  // Worked out from the parts already listed, before the new one joins them.
  const name = Element.getNewName(block.parts, 'Part')
  // Setting _parent doesn't put the part into the block's list; the field name 'parts' goes to
  // addDrawn at the end for that.
  const part = Object.assign(new SysMLProperty(), { name, type, aggregation: 'composite', _parent: block })
  const view = Object.assign(new SysMLPartView(), { model: part, _parent: diagram })
  // Both corners are the drop point, as no rectangle was dragged. The caller's initializer runs
  // afterwards and can still change the result.
  view.initialize(null, x, y, x, y)
  viewInitializer?.(view)
  return addDrawn(part, view, 'parts')
}
