/*
 * Defines the classes of the BPMN model that carry rules, constants or starting values, on top of
 * the core's elements, relationships and diagrams. Inheritance matters more than the often empty
 * bodies, since containment, menus and diagrams ask for kinds by the names of base classes.
 * Interfaces with the name of a class merge the types of its fields into it and produce no code.
 */
import { Diagram, DirectedRelationship, type Element, ExtensibleModel, isA } from 'tessaly/core/core.js'
import { isKindOfAny } from 'tessaly/notation/notation.js'

/**
 * Empty, but its name is what the menus and the rules for links ask for.
 */
export class BPMNBaseElement extends ExtensibleModel {}

export class BPMNParticipant extends BPMNBaseElement {
  /**
   * Activities and gateways need no mention, as they descend from BPMNFlowElement.
   */
  canContainKind(kind: string): boolean {
    return isKindOfAny(kind, 'BPMNLane', 'BPMNFlowElement', 'BPMNItemAwareElement')
  }
}

export class BPMNLane extends BPMNBaseElement {
  /**
   * Unlike a participant, a lane takes no further lanes.
   */
  canContainKind(kind: string): boolean {
    return isKindOfAny(kind, 'BPMNFlowElement', 'BPMNItemAwareElement')
  }
}

export class BPMNRootElement extends BPMNBaseElement {}

export class BPMNProcess extends BPMNRootElement {
  static readonly PT_NONE = 'none'
  static readonly PT_PUBLIC = 'public'
  static readonly PT_PRIVATE = 'private'
}

export class BPMNFlowElement extends BPMNBaseElement {}

export interface BPMNActivity extends Fields.BPMNActivity {}

export class BPMNActivity extends BPMNFlowElement {
  static readonly MIB_NONE = 'none'
  static readonly MIB_ONE = 'one'
  static readonly MIB_ALL = 'all'
  static readonly MIB_COMPLEX = 'complex'
}

export interface BPMNChoreographyActivity extends Fields.BPMNChoreographyActivity {}

export class BPMNChoreographyActivity extends BPMNFlowElement {
  static readonly LT_NONE = 'none'
  static readonly LT_STANDARD = 'standard'
  static readonly LT_MULTIINSTANCE_SEQUENTIAL = 'multiInstanceSequential'
  static readonly LT_MULTIINSTANCE_PARALLEL = 'multiInstanceParallel'
}

export interface BPMNGateway extends Fields.BPMNGateway {}

export class BPMNGateway extends BPMNFlowElement {
  static readonly GD_UNSPECIFIED = 'unspecified'
  static readonly GD_CONVERGING = 'converging'
  static readonly GD_DIVERGING = 'diverging'
  static readonly GD_MIXED = 'mixed'

  constructor() {
    super()
    // The merged interface gives the field only a type, so the value comes from here. Event-based
    // gateways inherit it.
    this.gatewayDirection = BPMNGateway.GD_UNSPECIFIED
  }
}

export class BPMNEventBasedGateway extends BPMNGateway {
  static readonly EGT_PARALLEL = 'parallel'
  static readonly EGT_EXCLUSIVE = 'exclusive'
}

export class BPMNAssociation extends DirectedRelationship {
  static readonly AD_NONE = 'none'
  static readonly AD_ONE = 'one'
  static readonly AD_BOTH = 'both'
}

export interface BPMNSequenceFlow extends Fields.BPMNSequenceFlow {}

export class BPMNSequenceFlow extends DirectedRelationship {
  constructor() {
    super()
    // Starts as an empty text instead of undefined, so that it can be read as a string from the
    // beginning.
    this.condition = ''
  }
}

export class BPMNDiagram extends Diagram {
  /**
   * Assigned after the constructor of Diagram has run, so it replaces a direction set there.
   */
  layoutDirection = Diagram.LD_RL

  canAcceptModel(model: Element): boolean {
    const steps = ['BPMNActivity', 'BPMNEvent', 'BPMNGateway', 'BPMNSequenceFlow']
    const others = ['BPMNParticipant', 'BPMNLane', 'BPMNMessage', 'BPMNMessageFlow']
    // Base classes stand for their descendants: an event-based gateway is accepted as a
    // BPMNGateway.
    return isA(model, 'Hyperlink', 'Diagram', ...steps, ...others)
  }
}
