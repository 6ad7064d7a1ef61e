/*
 * Decides which elements each kind of diagram takes in, and how some of them lay themselves out.
 * `canAcceptModel` tests an element against the `accepted` list of the diagram's own class;
 * sequence, communication and timing diagrams then let in roles too, and certain elements that
 * aren't on the diagram yet. A sequence diagram also arranges itself in passes: each reads the
 * messages into a new `Conversation`, puts them in order, counts them and arranges the views,
 * until a pass moves nothing that matters. A communication diagram instead widens a partial
 * arrangement to all its messages.
 */
import { type Canvas, Diagram, type Element, isA, type View } from 'tessaly/core/core.js'
import type { ViewClass } from 'tessaly/core/diagram.js'
import type { Bands } from 'tessaly/core/views/node-view.js'
import { UMLSwimlaneView } from './activity-groups.js'
import { UMLCommMessageView } from './communication.js'
import { Conversation } from './conversation.js'
import { UMLSeqLifelineView, UMLSeqMessageView } from './sequence.js'

const LINKED = ['Hyperlink', 'Diagram']
const STRUCTURE = [
  ...LINKED,
  'UMLConstraint',
  'UMLPackage',
  'UMLClassifier',
  'UMLAttribute',
  'UMLOperation',
  'UMLReception',
  'UMLGeneralization',
  'UMLDependency',
  'UMLAssociation',
  'UMLLink',
  'UMLConnector',
]
const CLASS_STRUCTURE = [...STRUCTURE, 'UMLInstance', 'UMLEnumerationLiteral', 'UMLSlot']

export class UMLDiagram extends Diagram {
  /** The elements that may be dropped here, by their classes. */
  static accepted: string[] = []

  constructor() {
    super()
    this.name = null as unknown as string // its kind stands for the name until someone gives one
  }

  getDisplayClassName(): string {
    // Cuts off three characters, so `UMLClassDiagram` becomes `ClassDiagram`. This relies on class
    // names that begin with `UML`.
    return this.getClassName().slice('UML'.length)
  }

  canAcceptModel(model: Element): boolean {
    // The list is read from the class of this very object, so the static `accepted` of a subclass
    // replaces the empty one here.
    return isA(model, ...(this.constructor as typeof UMLDiagram).accepted)
  }
}

export class UMLClassDiagram extends UMLDiagram {
  static accepted = CLASS_STRUCTURE
}

export class UMLPackageDiagram extends UMLDiagram {
  static accepted = [
    ...LINKED,
    'UMLConstraint',
    'UMLPackage',
    'UMLClassifier',
    'UMLInstance',
    'UMLDependency',
  ]
}

export class UMLCompositeStructureDiagram extends UMLDiagram {
  static accepted = [...STRUCTURE, 'UMLEnumerationLiteral', 'UMLCollaborationUse']
}

export class UMLObjectDiagram extends UMLDiagram {
  static accepted = [
    ...LINKED,
    'UMLConstraint',
    'UMLClassifier',
    'UMLInstance',
    'UMLSlot',
    'UMLDependency',
    'UMLLink',
  ]
}

export class UMLComponentDiagram extends UMLDiagram {
  static accepted = [...STRUCTURE, 'UMLInstance', 'UMLEnumerationLiteral']
}

export class UMLDeploymentDiagram extends UMLDiagram {
  static accepted = [...STRUCTURE, 'UMLInstance', 'UMLEnumerationLiteral']
}

export class UMLUseCaseDiagram extends UMLDiagram {
  static accepted = [...STRUCTURE, 'UMLInstance', 'UMLUseCaseSubject', 'UMLExtensionPoint']

  layoutDirection = Diagram.LD_RL

  /** Ports are attributes, but have no place here. */
  canAcceptModel(model: Element): boolean {
    // The list can only let classes in, so an exception has to be taken out afterwards.
    return super.canAcceptModel(model) && !isA(model, 'UMLPort')
  }
}

export class UMLStatechartDiagram extends UMLDiagram {
  static accepted = [
    ...LINKED,
    'UMLConstraint',
    'UMLState',
    'UMLPseudostate',
    'UMLConnectionPointReference',
    'UMLStateMachine',
  ]

  layoutDirection = Diagram.LD_RL

  /** The first region of its machine. */
  getOwnerOnGround(): Element | undefined {
    // Undefined when the diagram has no parent, or the parent has no regions.
    return (this._parent as any)?.regions?.[0]
  }
}

export class UMLActivityDiagram extends UMLDiagram {
  static accepted = [
    ...LINKED,
    'UMLConstraint',
    'UMLActivity',
    'UMLActivityNode',
    'UMLActivityPartition',
    'UMLPin',
  ]

  layoutDirection = Diagram.LD_BT

  /** Swimlanes, unless they cross. */
  getBands(): Bands | null {
    // `filter` makes a new array, so the sort below leaves the order of `ownedViews` alone.
    const views = this.ownedViews.filter(view => view instanceof UMLSwimlaneView)
    const [first] = views
    // Upright and flat lanes share no axis along which they could be sorted, so one that differs
    // from the first rules out bands.
    if (!first || views.some(each => each.isVertical !== first.isVertical)) return null
    const side = first.isVertical ? 'left' : 'top'
    views.sort((a, b) => a[side] - b[side])
    // `first` was picked before the sort, so `bandHeader` comes from the lane that is first in
    // `ownedViews`, which needn't be the leftmost or topmost.
    return { views, areUpright: first.isVertical, header: 0, bandHeader: first.header }
  }
}

export class UMLInteractionOverviewDiagram extends UMLDiagram {
  static accepted = [...LINKED, 'UMLInteractionUse', 'UMLInteraction']

  layoutDirection = Diagram.LD_BT
}

export class UMLInformationFlowDiagram extends UMLDiagram {
  static accepted = [...CLASS_STRUCTURE, 'UMLInformationFlow']
}

export class UMLProfileDiagram extends UMLDiagram {
  static accepted = [
    ...LINKED,
    'UMLConstraint',
    'UMLMetaClass',
    'UMLStereotype',
    'UMLEnumeration',
    'UMLGeneralization',
    'UMLDependency',
    'UMLAssociation',
  ]
}

/** Lines reach for messages, and these for the lines; a few passes bring both to rest. */
const MOST_PASSES = 6

export interface UMLSequenceDiagram extends Fields.UMLSequenceDiagram {}

export class UMLSequenceDiagram extends UMLDiagram {
  static readonly SN_AUTO = 'auto'
  static readonly SN_CUSTOM = 'custom'

  static accepted = [...LINKED, 'UMLConstraint', 'UMLClassifier']

  /**
   * Null until someone asks for it or the first pass begins; after that each pass replaces it.
   */
  #conversation: Conversation | null = null
  /** The messages as their texts count them. */
  #counted = new Map<Element, number>()

  /** What the messages say, as it was when the last pass began. */
  get conversation(): Conversation {
    // Made on demand, for callers that come before any arrangement. Later calls get the same
    // object, so what moves in the meantime doesn't show in it until the next pass.
    return (this.#conversation ??= this.#listen())
  }

  #listen(): Conversation {
    return new Conversation(this.ownedViews.filter(view => view instanceof UMLSeqMessageView))
  }

  canAcceptModel(model: Element): boolean {
    return (
      super.canAcceptModel(model) ||
      isRole(model, this) ||
      (isA(model, ...SHOWN_ONCE) && !isShown(model, this))
    )
  }

  /** Below its end, a line is still there for what looks for a lifeline: it will grow. */
  getViewAt(
    canvas: Canvas,
    x: number,
    y: number,
    shallow?: boolean,
    kind?: ViewClass | null,
    except?: ReadonlySet<View>,
  ): View | null {
    const found = super.getViewAt(canvas, x, y, shallow, kind, except)
    // The search further down is for callers that want exactly this class; others get the plain
    // answer, even if it is null.
    if (found || kind !== UMLSeqLifelineView) return found
    const isAbove = (view: View) =>
      view instanceof UMLSeqLifelineView &&
      view.visible &&
      view.left <= x &&
      x <= view.getRight() &&
      view.top <= y
    // Where lifelines overlap, the last in `ownedViews` wins. One that spans x from 100 to 180
    // with its top at 40 is found at (150, 900), however short it is, but not at (150, 30).
    return this.ownedViews.findLast(isAbove) ?? null
  }

  /** Where a message has moved past others, these need another number, too. */
  arrangeDiagram(canvas: Canvas, only?: ReadonlySet<View>, giveWay?: (owner: View) => void): void {
    // The limit ends the loop even if lines and messages keep pushing each other.
    for (let pass = 0; pass < MOST_PASSES; pass++) {
      // Stored before the views are arranged, so that whatever reads `conversation` during this
      // pass gets the state from its beginning.
      const conversation = (this.#conversation = this.#listen())
      // Has to run before `#recount`, which replaces the map that tells new messages from known
      // ones. While that map is still empty, as on the first arrangement, no message counts as
      // new.
      conversation.putInOrder(this, message => this.#counted.size > 0 && !this.#counted.has(message))
      const recounted = this.#recount()
      // Without `only`, everything is arranged anyway. Otherwise the messages with a changed place
      // join the set, or they would keep their old numbers.
      super.arrangeDiagram(canvas, only && new Set([...only, ...recounted]), giveWay)
      // Levels and reaches are compared with those from the start of the pass. If they are the
      // same, another pass would start from the same measures.
      if (conversation.isStill()) return
    }
  }

  /** Answers the messages whose place among the others has changed. */
  #recount(): View[] {
    // With A, B and C counted as 0, 1 and 2, moving C before B gives A 0, C 1 and B 2, so C and B
    // are returned. A new message has no earlier place and is returned too; a removed one drops
    // out of the map.
    const before = this.#counted
    const messages = this.ownedViews.filter(view => view instanceof UMLSeqMessageView)
    this.#counted = new Map(messages.map((view, place) => [view, place]))
    return messages.filter((view, place) => before.get(view) !== place)
  }

  /** The views place themselves. */
  layout(): void {}
}

/**
 * Read when `canAcceptModel` runs, by which time the whole module has been evaluated, so it can
 * stand below the class that uses it.
 */
const SHOWN_ONCE = [
  'UMLMessageEndpoint',
  'UMLMessage',
  'UMLCombinedFragment',
  'UMLStateInvariant',
  'UMLInteraction',
  'UMLInteractionUse',
  'UMLContinuation',
]

export interface UMLCommunicationDiagram extends Fields.UMLCommunicationDiagram {}

export class UMLCommunicationDiagram extends UMLDiagram {
  static accepted = [...LINKED, 'UMLConstraint', 'UMLClassifier']

  canAcceptModel(model: Element): boolean {
    if (super.canAcceptModel(model) || isRole(model, this)) return true
    if (!isA(model, 'UMLLifeline', 'UMLConnector', 'UMLMessage') || isShown(model, this)) return false
    // A message needs both its ends on the diagram, so its source and target have to be shown
    // first.
    return !(model instanceof type.UMLMessage) || (isShown(model.source, this) && isShown(model.target, this))
  }

  /** Messages give way to whatever comes near. */
  arrangeDiagram(canvas: Canvas, only?: ReadonlySet<View>, giveWay?: (owner: View) => void): void {
    const isOther = (view: View) => view instanceof UMLCommMessageView && !only?.has(view)
    // Empty without `only`, since the full arrangement includes the messages already.
    const others = only ? this.ownedViews.filter(isOther) : []
    // Each one is reported before the arrangement can move it, and then joins the set that is
    // arranged.
    for (const message of others) giveWay?.(message)
    super.arrangeDiagram(canvas, only && new Set([...only, ...others]), giveWay)
  }
}

export class UMLTimingDiagram extends UMLDiagram {
  static accepted = [...LINKED, 'UMLClassifier']

  canAcceptModel(model: Element): boolean {
    return (
      super.canAcceptModel(model) ||
      isRole(model, this) ||
      (isA(model, 'UMLLifeline') && !isShown(model, this))
    )
  }

  /** Places are times and states here. */
  layout(): void {}
}

/** Whether the element is a role in the classifier whose interaction the diagram shows. */
const isRole = (element: Element, diagram: Diagram) =>
  isA(element, 'UMLAttribute') && !!element._parent && element._parent === diagram._parent?._parent

/**
 * Compares by identity, and with the models of the views in `ownedViews` alone.
 */
const isShown = (element: Element | null, diagram: Diagram) =>
  diagram.ownedViews.some(view => view.model === element)
