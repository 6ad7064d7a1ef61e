// The lists of a block: each has its class, and so have its lines, by which quick edits know them.
import { UMLAttributeView, UMLListCompartmentView } from '../../uml/elements.js'

/**
 * Adds nothing to an attribute line but its class, which is what tells a constraint from the lines
 * of the other lists.
 */
export class SysMLConstraintCompartmentItemView extends UMLAttributeView {}

export class SysMLConstraintCompartmentView extends UMLListCompartmentView {
  static list = 'constraints'
  /**
   * Repeats the name of the line class above as a string, so the two have to be renamed together.
   * The same holds for each list below.
   */
  static item = 'SysMLConstraintCompartmentItemView'
  static caption = 'constraints'
}

export class SysMLPartCompartmentItemView extends UMLAttributeView {}

export class SysMLPartCompartmentView extends UMLListCompartmentView {
  static list = 'parts'
  static item = 'SysMLPartCompartmentItemView'
  static caption = 'parts'
}

export class SysMLPortCompartmentItemView extends UMLAttributeView {}

export class SysMLPortCompartmentView extends UMLListCompartmentView {
  static list = 'ports'
  static item = 'SysMLPortCompartmentItemView'
  static caption = 'ports'
}

export class SysMLReferenceCompartmentItemView extends UMLAttributeView {}

export class SysMLReferenceCompartmentView extends UMLListCompartmentView {
  static list = 'references'
  static item = 'SysMLReferenceCompartmentItemView'
  static caption = 'references'
}

export class SysMLValueCompartmentItemView extends UMLAttributeView {}

export class SysMLValueCompartmentView extends UMLListCompartmentView {
  static list = 'values'
  static item = 'SysMLValueCompartmentItemView'
  static caption = 'values'
}

export class SysMLPropertyCompartmentItemView extends UMLAttributeView {}

/**
 * Blocks hide this list by suppressProperties, the same field that hides the parameters of a
 * constraint block.
 */
export class SysMLPropertyCompartmentView extends UMLListCompartmentView {
  static list = 'properties'
  static item = 'SysMLPropertyCompartmentItemView'
  static caption = 'properties'
}

export class SysMLFlowPropertyCompartmentItemView extends UMLAttributeView {}

export class SysMLFlowPropertyCompartmentView extends UMLListCompartmentView {
  /**
   * Key and caption differ here: the key is one word in camel case, 'flowProperties', while the
   * caption is written with a space.
   */
  static list = 'flowProperties'
  static item = 'SysMLFlowPropertyCompartmentItemView'
  static caption = 'flow properties'
}

export class SysMLParameterCompartmentItemView extends UMLAttributeView {}

/**
 * Constraint blocks create this list, as the second one below their constraints; blocks have none.
 */
export class SysMLParameterCompartmentView extends UMLListCompartmentView {
  static list = 'parameters'
  static item = 'SysMLParameterCompartmentItemView'
  static caption = 'parameters'
}
