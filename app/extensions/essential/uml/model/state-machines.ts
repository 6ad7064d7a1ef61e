/*
 * Models regions, the vertices inside them and the transitions between them. Vertices find their
 * transitions by querying relationships in either direction, whereas a state finds its internal
 * ones in the lists of its own regions. A transition builds its label and its quick-edit line with
 * the same describe method, and differs between them in the name and in how many effects it
 * passes.
 */
import { relationshipsFrom, relationshipsTo } from 'tessaly/notation/relationships.js'
import { UMLModelElement } from './element.js'
import { UMLDirectedRelationship } from './relationships.js'
import { concat, enclose, namesOf } from './texts.js'

export interface UMLRegion extends Fields.UMLRegion {}

export class UMLRegion extends UMLModelElement {
  canContainKind(kind: string): boolean {
    return app.metamodels.isKindOf(kind, 'UMLVertex')
  }
}

/** Whatever transitions can connect. */
export class UMLVertex extends UMLModelElement {
  getIncomingTransitions(): UMLTransition[] {
    return relationshipsTo(this, 'UMLTransition')
  }

  getOutgoingTransitions(): UMLTransition[] {
    return relationshipsFrom(this, 'UMLTransition')
  }
}

/**
 * The keys must match the PSK values of UMLPseudostate, since getNodeIcon looks the icon up by
 * kind.
 */
const PSEUDOSTATE_ICONS: Record<string, string> = {
  initial: 'UMLInitialState',
  deepHistory: 'UMLDeepHistory',
  shallowHistory: 'UMLShallowHistory',
  join: 'UMLJoin',
  fork: 'UMLFork',
  junction: 'UMLJunction',
  choice: 'UMLChoice',
  entryPoint: 'UMLEntryPoint',
  exitPoint: 'UMLExitPoint',
  terminate: 'UMLTerminate',
}

export interface UMLPseudostate extends Fields.UMLPseudostate {}

export class UMLPseudostate extends UMLVertex {
  static readonly PSK_INITIAL = 'initial'
  static readonly PSK_DEEPHISTORY = 'deepHistory'
  static readonly PSK_SHALLOWHISTORY = 'shallowHistory'
  static readonly PSK_JOIN = 'join'
  static readonly PSK_FORK = 'fork'
  static readonly PSK_JUNCTION = 'junction'
  static readonly PSK_CHOICE = 'choice'
  static readonly PSK_ENTRYPOINT = 'entryPoint'
  static readonly PSK_EXITPOINT = 'exitPoint'
  static readonly PSK_TERMINATE = 'terminate'

  constructor() {
    super()
    this.kind = UMLPseudostate.PSK_INITIAL
  }

  getNodeIcon(): string {
    return enclose('tessaly-icon icon-', PSEUDOSTATE_ICONS[this.kind])
  }
}

export interface UMLState extends Fields.UMLState {}

export class UMLState extends UMLVertex {
  /** The transitions that the state runs without being left. */
  getInternalTransitions(): UMLTransition[] {
    // The kind alone is not enough: source and target must both be this state. That leaves out
    // internal transitions drawn on vertices nested in its regions.
    return this.regions
      .flatMap(region => region.transitions)
      .filter(each => each.source === this && each.target === this && each.kind === UMLTransition.TK_INTERNAL)
  }
}

export interface UMLTransition extends Fields.UMLTransition {}

export class UMLTransition extends UMLDirectedRelationship {
  static readonly TK_EXTERNAL = 'external'
  static readonly TK_INTERNAL = 'internal'
  static readonly TK_LOCAL = 'local'

  /** `t1 : e1, e2 [x > 0] / log` */
  getString(): string {
    // Names all effects, where textualNotation takes the first one. With no triggers, guard or
    // effects the course is empty and the bare name is shown without a colon.
    const course = this.describe(namesOf(this.effects))
    return course ? enclose('', this.name, ' : ') + course : this.name
  }

  /**
   * Leaves out the transition's name. Without effects the argument is undefined, but describe then
   * skips the slash part, so the word `undefined` is not printed.
   */
  get textualNotation(): string {
    return this.describe(this.effects[0]?.name)
  }

  /** There is a slash as soon as there are effects, named or not. */
  private describe(effects: string | undefined): string {
    // Trigger `e1`, guard `x > 0` and effect `log` give `e1 [x > 0] / log`. The slash depends on
    // the number of effects and not on the text passed in, so one unnamed effect still leaves its
    // mark.
    return concat(
      namesOf(this.triggers),
      enclose(' [', this.guard, ']'),
      this.effects.length > 0 && ` / ${effects}`,
    )
  }
}
