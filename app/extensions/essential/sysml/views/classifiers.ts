/*
 * Shows SysML classifiers as UML classifier boxes with further lists in them. A class names its
 * lists in `own`, each with the field that hides it, and its constructor has to create a
 * compartment for each key, since the base class looks them up by name. An update binds the lists
 * to the element and sets their visibility before the UML update runs; a draw adds their
 * separators after the UML drawing. One branch puts property values below the UML features, the
 * other gives blocks lists by role in place of the attributes.
 */
import type { Canvas } from 'tessaly/core/core.js'
import { addPart, bindModel, takeDisplay, takeLook } from 'tessaly/notation/notation.js'
import { UMLClassifierView, type UMLCompartmentView } from '../../uml/elements.js'
import { drawSeparator } from '../../uml/views/classifier.js'
import {
  SysMLConstraintCompartmentView,
  SysMLFlowPropertyCompartmentView,
  SysMLParameterCompartmentView,
  SysMLPartCompartmentView,
  SysMLPortCompartmentView,
  SysMLPropertyCompartmentView,
  SysMLReferenceCompartmentView,
  SysMLValueCompartmentView,
} from './compartments.js'
import { SysMLPropertyValueCompartmentView } from './property-values.js'

/** A classifier with compartments of its own, each of which a field of the view hides. */
class OwnCompartmentsView extends UMLClassifierView {
  /** The fields of the compartments and those that hide them, from the top down. */
  static own: Record<string, string> = {}

  getOwnCompartments(): UMLCompartmentView[] {
    // Read from the class of the instance, so a subclass that declares `own` replaces the whole
    // map of its parent, and one that declares none, such as the interface block, inherits it.
    const { own } = this.constructor as typeof OwnCompartmentsView
    const found: UMLCompartmentView[] = []
    for (const field in own) found.push((this as any)[field])
    return found
  }

  update(canvas: Canvas): void {
    const { own } = this.constructor as typeof OwnCompartmentsView
    for (const field in own) {
      const compartment: UMLCompartmentView = (this as any)[field]
      if (this.model) bindModel(compartment, this.model)
      // Worked out anew on each update, so a change to `visible` alone lasts only until the next
      // one; change the hiding field instead. With suppressParts true, partCompartment.visible
      // becomes false.
      compartment.visible = !(this as any)[own[field]]
    }
    super.update(canvas)
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    for (const each of this.getOwnCompartments()) drawSeparator(canvas, each)
  }
}

export interface SysMLClassifierView extends Fields.SysMLClassifierView {}

/** Tells the values of its element's fields, below the features. */
export class SysMLClassifierView extends OwnCompartmentsView {
  /**
   * A single list, which starts out shown unless suppressPropertyValues is set.
   */
  static own = { propertyValueCompartment: 'suppressPropertyValues' }
  /** Stands where the element has no stereotype. */
  static word = ''

  constructor() {
    super()
    this.propertyValueCompartment = addPart(this, new SysMLPropertyValueCompartmentView())
    this.suppressAttributes = true
    this.suppressOperations = true
    this.containerChangeable = false
  }

  getAllCompartments(): UMLCompartmentView[] {
    // Placed after the inherited compartments, so the values come last in the box.
    return [...super.getAllCompartments(), this.propertyValueCompartment]
  }

  getStereotypeLabelText(): string {
    // An empty inherited text counts as none. A stakeholder without a stereotype thus reads
    // «stakeholder», while a class that leaves `word` empty shows nothing here.
    return super.getStereotypeLabelText() || (this.constructor as typeof SysMLClassifierView).word
  }
}

export class SysMLStakeholderView extends SysMLClassifierView {
  static word = '«stakeholder»'
}

export class SysMLViewView extends SysMLClassifierView {
  static word = '«view»'
}

export class SysMLViewpointView extends SysMLClassifierView {
  static word = '«viewpoint»'
}

export class SysMLRequirementView extends SysMLClassifierView {
  static word = '«requirement»'

  constructor() {
    super()
    takeLook(this, 'sysml.requirement')
  }
}

export class SysMLValueTypeView extends SysMLClassifierView {
  /**
   * This sets `keyword` and not `word`, so the fallback in getStereotypeLabelText stays empty for
   * value types.
   */
  static keyword = '«valueType»'

  constructor() {
    super()
    takeLook(this, 'sysml.value-type')
  }
}

/** Lists the features of a block by their roles, each list with its caption, in place of the attributes. */
class BlockShapeView extends OwnCompartmentsView {
  constructor() {
    super()
    this.suppressOperations = true
  }

  /**
   * The captions are switched on before the inherited update, so that it already finds them on.
   * The cast only gives access to the caption flag: the lists are of several classes.
   */
  update(canvas: Canvas): void {
    const { operationCompartment, receptionCompartment } = this
    for (const each of [...this.getOwnCompartments(), operationCompartment, receptionCompartment])
      (each as SysMLPartCompartmentView)._showCompartmentName = true
    super.update(canvas)
    // Comes after the inherited update, which could otherwise leave the attributes visible beside
    // the lists that replace them.
    this.attributeCompartment.visible = false
  }
}

export interface SysMLBlockView extends Fields.SysMLBlockView {}

export class SysMLBlockView extends BlockShapeView {
  static keyword = '«block»'
  /**
   * The order of the keys is the order of the lists in the box, because getAllCompartments takes
   * them as they stand here.
   */
  static own = {
    constraintCompartment: 'suppressConstraints',
    partCompartment: 'suppressParts',
    portCompartment: 'suppressPorts',
    referenceCompartment: 'suppressReferences',
    valueCompartment: 'suppressValues',
    propertyCompartment: 'suppressProperties',
    flowPropertyCompartment: 'suppressFlowProperties',
  }

  constructor() {
    super()
    this.constraintCompartment = addPart(this, new SysMLConstraintCompartmentView())
    this.partCompartment = addPart(this, new SysMLPartCompartmentView())
    this.portCompartment = addPart(this, new SysMLPortCompartmentView())
    this.referenceCompartment = addPart(this, new SysMLReferenceCompartmentView())
    this.valueCompartment = addPart(this, new SysMLValueCompartmentView())
    this.propertyCompartment = addPart(this, new SysMLPropertyCompartmentView())
    this.flowPropertyCompartment = addPart(this, new SysMLFlowPropertyCompartmentView())
    takeLook(this, 'sysml.block')
    // Names six of the seven hiding fields. suppressProperties is not among them, so this call
    // asks for nothing about the list of properties.
    takeDisplay(this, 'sysml.block', {
      suppressConstraints: true,
      suppressParts: true,
      suppressPorts: true,
      suppressReferences: true,
      suppressValues: true,
      suppressFlowProperties: true,
    })
  }

  /**
   * Builds the list afresh instead of extending the inherited one, which keeps the attributes out
   * and puts operations and receptions below the block's own lists.
   */
  getAllCompartments(): UMLCompartmentView[] {
    const { nameCompartment, operationCompartment, receptionCompartment } = this
    return [nameCompartment, ...this.getOwnCompartments(), operationCompartment, receptionCompartment]
  }
}

export class SysMLInterfaceBlockView extends SysMLBlockView {
  static keyword = '«interfaceBlock»'

  constructor() {
    super()
    // The constructor of the block has already taken the look of 'sysml.block', and this call
    // follows it with a key of its own. The display settings remain those taken for 'sysml.block'.
    takeLook(this, 'sysml.interface-block')
  }
}

export interface SysMLConstraintBlockView extends Fields.SysMLConstraintBlockView {}

/** Shows neither operations nor receptions. */
export class SysMLConstraintBlockView extends BlockShapeView {
  static keyword = '«constraint»'
  /**
   * The parameters have no hiding field of their own: suppressProperties, which hides the
   * properties of a block, hides them here.
   */
  static own = { constraintCompartment: 'suppressConstraints', parameterCompartment: 'suppressProperties' }

  constructor() {
    super()
    this.constraintCompartment = addPart(this, new SysMLConstraintCompartmentView())
    this.parameterCompartment = addPart(this, new SysMLParameterCompartmentView())
    takeLook(this, 'sysml.constraint-block')
    // Uses the display key of the block, though the look above has its own key.
    takeDisplay(this, 'sysml.block', { suppressConstraints: true })
  }

  getAllCompartments(): UMLCompartmentView[] {
    return [this.nameCompartment, ...this.getOwnCompartments()]
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    // Has to follow the inherited update, as with the attributes. Since getAllCompartments leaves
    // both lists out as well, clearing suppressOperations does not bring the operations back.
    this.operationCompartment.visible = false
    this.receptionCompartment.visible = false
  }
}
