/*
 * Models the contents of activities: nodes, the groups around them and the edges between them.
 * Nodes keep no list of edges here but look them up among the relationships that point to or from
 * them. Containers decide by kind, through the metamodel, what may be put into them. The rest
 * turns fields into what is shown, namely icon names and one-line texts.
 */
import { relationshipsFrom, relationshipsTo } from 'tessaly/notation/relationships.js'
import { UMLModelElement } from './element.js'
import { UMLDirectedRelationship } from './relationships.js'
import { concat, enclose, getVarName } from './texts.js'

/**
 * Reads app only when called, so this module can load before the metamodels are there.
 */
const isActivityNode = (kind: string) => app.metamodels.isKindOf(kind, 'UMLActivityNode')

/** Whatever flows can connect, pins aside. */
export class UMLActivityNode extends UMLModelElement {
  getIncomingEdges(): UMLActivityEdge[] {
    return relationshipsTo(this, 'UMLActivityEdge')
  }

  getOutgoingEdges(): UMLActivityEdge[] {
    return relationshipsFrom(this, 'UMLActivityEdge')
  }
}

/**
 * The keys are the values of UMLAction's ACK_ constants, and a new kind needs an entry in both
 * places. The compiler won't notice a missing one, because the type promises a string for any key.
 */
const ACTION_ICONS: Record<string, string> = {
  opaque: 'UMLAction',
  create: 'UMLAction',
  destroy: 'UMLAction',
  read: 'UMLAction',
  write: 'UMLAction',
  insert: 'UMLAction',
  delete: 'UMLAction',
  sendSignal: 'UMLSendSignal',
  acceptSignal: 'UMLAcceptSignal',
  triggerEvent: 'UMLSendSignal',
  acceptEvent: 'UMLAcceptSignal',
  structured: 'UMLAction',
  timeEvent: 'UMLAcceptTimeEvent',
  callBehavior: 'UMLAction',
  callOperation: 'UMLAction',
}

/**
 * Merges with the class of the same name and gives it typed fields without declaring them there.
 * It leaves no trace at run time, so only what the constructor sets has a value from the start.
 */
export interface UMLAction extends Fields.UMLAction {}

export class UMLAction extends UMLActivityNode {
  static readonly ACK_OPAQUE = 'opaque'
  static readonly ACK_CREATE = 'create'
  static readonly ACK_DESTROY = 'destroy'
  static readonly ACK_READ = 'read'
  static readonly ACK_WRITE = 'write'
  static readonly ACK_INSERT = 'insert'
  static readonly ACK_DELETE = 'delete'
  static readonly ACK_SENDSIGNAL = 'sendSignal'
  static readonly ACK_ACCEPTSIGNAL = 'acceptSignal'
  static readonly ACK_TRIGGEREVENT = 'triggerEvent'
  static readonly ACK_ACCEPTEVENT = 'acceptEvent'
  static readonly ACK_STRUCTURED = 'structured'
  static readonly ACK_TIMEEVENT = 'timeEvent'
  static readonly ACK_CALLBEHAVIOR = 'callBehavior'
  static readonly ACK_CALLOPERATION = 'callOperation'

  constructor() {
    super()
    this.body = ''
  }

  getNodeIcon(): string {
    // A kind of 'timeEvent' gives 'tessaly-icon icon-UMLAcceptTimeEvent'.
    return enclose('tessaly-icon icon-', ACTION_ICONS[this.kind])
  }
}

export interface UMLStructuredActivityNode extends Fields.UMLStructuredActivityNode {}

export class UMLStructuredActivityNode extends UMLAction {
  /**
   * Expansion regions inherit this. Partitions and interruptible regions repeat it, since they
   * descend from UMLActivityGroup, which has no such rule.
   */
  canContainKind(kind: string): boolean {
    return isActivityNode(kind)
  }

  /**
   * Needed because the inherited method goes by kind and would show a plain action even for
   * 'structured'.
   */
  getNodeIcon(): string {
    return 'tessaly-icon icon-UMLStructuredActivityNode'
  }
}

export interface UMLExpansionRegion extends Fields.UMLExpansionRegion {}

export class UMLExpansionRegion extends UMLStructuredActivityNode {
  static readonly EK_PARALLEL = 'parallel'
  static readonly EK_ITERATIVE = 'iterative'
  static readonly EK_STREAM = 'stream'

  getNodeIcon(): string {
    return 'tessaly-icon icon-UMLExpansionRegion'
  }
}

export interface UMLObjectNode extends Fields.UMLObjectNode {}

export class UMLObjectNode extends UMLActivityNode {
  static readonly ONOK_UNORDERED = 'unordered'
  static readonly ONOK_ORDERED = 'ordered'
  static readonly ONOK_LIFO = 'LIFO'
  static readonly ONOK_FIFO = 'FIFO'

  constructor() {
    super()
    this.ordering = UMLObjectNode.ONOK_FIFO
  }

  getTypeString(): string | null {
    return getVarName(this.type)
  }

  getString(): string {
    // The type may be null, so the colon is passed along as a prefix instead of being added here.
    return this.name + enclose(': ', this.getTypeString())
  }
}

export interface UMLActivityGroup extends Fields.UMLActivityGroup {}

export class UMLActivityGroup extends UMLModelElement {}

/** Shown as a swimlane. */
export class UMLActivityPartition extends UMLActivityGroup {
  canContainKind(kind: string): boolean {
    return isActivityNode(kind)
  }

  getNodeIcon(): string {
    return 'tessaly-icon icon-UMLSwimlaneVert'
  }
}

export class UMLInterruptibleActivityRegion extends UMLActivityGroup {
  canContainKind(kind: string): boolean {
    return isActivityNode(kind)
  }
}

export interface UMLActivityEdge extends Fields.UMLActivityEdge {}

export class UMLActivityEdge extends UMLDirectedRelationship {
  getString(): string {
    // The blanks belong to the prefixes, so they come with their part: guard x > 0 and weight 2
    // add ' [x > 0]' and ' {weight=2}' to the name.
    return concat(this.name, enclose(' [', this.guard, ']'), enclose(' {weight=', this.weight, '}'))
  }
}
