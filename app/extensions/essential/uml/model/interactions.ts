/*
 * Builds the texts of lifelines and messages and defines the fragments of interactions. A
 * message's label is put together in order: sequence number, guard and iteration, then the
 * assignment target, then the call. numberAs finds the number through the parent's message list,
 * and describeCall takes the call's name from the signature if that is an operation or a signal,
 * or else from the message.
 */
import type { NodeTextOptions } from 'tessaly/core/element.js'
import { UMLBehavior } from './behaviors.js'
import { UMLModelElement } from './element.js'
import { UMLDirectedRelationship } from './relationships.js'
import { concat, type DisplayOptions, enclose, getVarName } from './texts.js'

/** What an interaction is made of: itself, its fragments and their operands. */
export class UMLInteractionFragment extends UMLBehavior {}

export interface UMLCombinedFragment extends Fields.UMLCombinedFragment {}

export class UMLCombinedFragment extends UMLInteractionFragment {
  static readonly IOK_ALT = 'alt'
  static readonly IOK_OPT = 'opt'
  static readonly IOK_PAR = 'par'
  static readonly IOK_LOOP = 'loop'
  static readonly IOK_CRITICAL = 'critical'
  static readonly IOK_NEG = 'neg'
  static readonly IOK_ASSERT = 'assert'
  static readonly IOK_STRICT = 'strict'
  static readonly IOK_SEQ = 'seq'
  static readonly IOK_IGNORE = 'ignore'
  static readonly IOK_CONSIDER = 'consider'
  static readonly IOK_BREAK = 'break'

  constructor() {
    super()
    this.interactionOperator = UMLCombinedFragment.IOK_SEQ
  }
}

/** Whatever messages can connect. */
export class UMLMessageEndpoint extends UMLModelElement {}

export interface UMLLifeline extends Fields.UMLLifeline {}

export class UMLLifeline extends UMLMessageEndpoint {
  /** The type of the feature that the lifeline stands for. */
  getTypeString(): string | null {
    // A lifeline that represents nothing passes undefined on instead of failing.
    return getVarName(this.represent?.type)
  }

  getString(options?: DisplayOptions): string {
    return concat(
      this.name,
      enclose('[', this.selector, ']'),
      enclose(': ', options?.showType && this.getTypeString()),
    )
  }

  getNodeText(options?: NodeTextOptions): string {
    const text = concat(
      options?.showStereotype !== false && this.getStereotypeString(),
      this.name,
      enclose(': ', this.getTypeString()),
    )
    // With no stereotype, name or type to show, the class name in parentheses, `(Lifeline)`, keeps
    // the entry visible.
    return text || `(${this.getDisplayClassName()})`
  }

  get textualNotation(): string {
    return concat(
      super.textualNotation,
      enclose('[', this.selector, ']'),
      enclose(': ', this.getTypeString()),
    )
  }
}

export interface UMLMessage extends Fields.UMLMessage {}

export class UMLMessage extends UMLDirectedRelationship {
  static readonly MS_SYNCHCALL = 'synchCall'
  static readonly MS_ASYNCHCALL = 'asynchCall'
  static readonly MS_ASYNCHSIGNAL = 'asynchSignal'
  static readonly MS_CREATEMESSAGE = 'createMessage'
  static readonly MS_DELETEMESSAGE = 'deleteMessage'
  static readonly MS_REPLY = 'reply'

  /** `3 [ready] : sum = getTotal(cart)` */
  getString(options?: DisplayOptions): string {
    // The condition is built first because the colon after it belongs to all three parts and must
    // vanish when all are empty. Number 3 and guard `ready` give `3 [ready] `, and the colon
    // follows. Concurrent iteration changes the opening from `*[` to `*||[`.
    const condition = concat(
      options?.showSequenceNumber && enclose('', this.numberAs(options.sequenceNumbering), ' '),
      enclose('[', this.guard, '] '),
      enclose(this.isConcurrentIteration ? '*||[' : '*[', this.iteration, '] '),
    )
    return concat(
      enclose('', condition, ': '),
      enclose('', this.assignmentTarget, ' = '),
      this.describeCall(options),
    )
  }

  get textualNotation(): string {
    return concat(
      enclose('<<', getVarName(this.stereotype), '>>'),
      enclose('', this.assignmentTarget, ' = '),
      this.name,
      enclose('(', this.arguments, ')'),
    )
  }

  /**
   * Automatic numbers are the position in the parent's list plus one, so reordering messages
   * renumbers them. Any numbering other than `auto` or `custom`, or a parent without messages,
   * gives no number.
   */
  private numberAs(numbering: string | undefined): string {
    const messages: UMLMessage[] | undefined = (this._parent as any)?.messages
    if (!messages) return ''
    if (numbering === 'auto') return String(messages.indexOf(this) + 1)
    return numbering === 'custom' ? this.sequenceNumber : ''
  }

  private describeCall(options?: DisplayOptions): string {
    const { signature } = this
    const passed = options?.showSignature && enclose('(', this.arguments, ')')
    // Without an operation as signature there are no declared parameters to fall back on, so only
    // the message's own arguments can follow the name.
    if (!(signature instanceof type.UMLOperation)) {
      return concat(signature instanceof type.UMLSignal ? signature.getString() : this.name, passed)
    }
    if (!options?.showSignature) return `${signature.name}()`
    const declared = () =>
      signature.getParametersString(options) +
      enclose(':', options.showType && signature.getReturnString(options))
    // The message's arguments win over the declared parameters. An operation `getTotal` with the
    // argument `cart` reads `getTotal(cart)`; with no arguments its parameter list is shown, and
    // its return type if types are on. The arrow function defers that work until it is needed.
    return signature.name + (passed || declared())
  }
}
