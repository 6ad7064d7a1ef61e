/*
 * Turns attributes, parameters, operations and receptions into the lines shown on diagrams and in
 * quick edits. getString obeys the display options, while textualNotation ignores them and writes
 * out the full line. Structural features share nameTypeAndValue for their core text; behavioral
 * features assemble theirs from the strings of their parameters. The return parameter is kept
 * apart throughout: it never appears between the parentheses and instead supplies the type after
 * them.
 */
import type { NodeTextOptions } from 'tessaly/core/element.js'
import { UMLModelElement } from './element.js'
import {
  concat,
  type DisplayOptions,
  enclose,
  getVarName,
  listProperties,
  listValueProperties,
  showsStereotype,
} from './texts.js'

export interface UMLFeature extends Fields.UMLFeature {}

export class UMLFeature extends UMLModelElement {
  static readonly FD_PROVIDED = 'provided'
  static readonly FD_REQUIRED = 'required'
  static readonly FD_PROVIDEDREQUIRED = 'providedRequired'
}

export interface UMLStructuralFeature extends Fields.UMLStructuralFeature {}

/** A feature with a type: attributes, parameters, pins. */
export class UMLStructuralFeature extends UMLFeature {
  constructor() {
    super()
    this.type = ''
  }

  getTypeString(): string | null {
    return getVarName(this.type)
  }

  getPropertyString(): string {
    return listValueProperties(this)
  }

  /**
   * The core text comes from a separate function so that parameters can use it without the
   * property list added here.
   */
  getString(options?: DisplayOptions): string {
    return concat(
      nameTypeAndValue(this, options),
      options?.showProperty && enclose(' ', this.getPropertyString()),
    )
  }
}

export interface UMLParameter extends Fields.UMLParameter {}

export class UMLParameter extends UMLStructuralFeature {
  static readonly DK_IN = 'in'
  static readonly DK_INOUT = 'inout'
  static readonly DK_OUT = 'out'
  static readonly DK_RETURN = 'return'

  /**
   * Only `inout` and `out` are spelled out, each with a trailing space; `in`, `return` and any
   * other value give no prefix.
   */
  getDirectionString(): string {
    return this.direction === 'inout' || this.direction === 'out' ? `${this.direction} ` : ''
  }

  getString(options?: DisplayOptions): string {
    return this.getDirectionString() + nameTypeAndValue(this, options)
  }
}

export interface UMLBehavioralFeature extends Fields.UMLBehavioralFeature {}

/** A feature with parameters; the first one of direction "return" tells what it answers. */
export class UMLBehavioralFeature extends UMLFeature {
  static readonly CCK_SEQUENTIAL = 'sequential'
  static readonly CCK_GUARDED = 'guarded'
  static readonly CCK_CONCURRENT = 'concurrent'

  /**
   * Takes the first match. Further return parameters are ignored here, and getNonReturnParameters
   * leaves them out too, so they appear in no signature.
   */
  getReturnParameter(): UMLParameter | null {
    return this.parameters.find(each => each.direction === 'return') ?? null
  }

  getNonReturnParameters(): UMLParameter[] {
    return this.parameters.filter(each => each.direction !== 'return')
  }

  getParametersString(options?: DisplayOptions): string {
    return `(${this.getNonReturnParameters()
      .map(each => each.getString(options))
      .join(', ')})`
  }

  /**
   * Without a return parameter both parts are empty, and getString then adds no colon.
   */
  getReturnString(options?: DisplayOptions): string {
    const result = this.getReturnParameter()
    return concat(
      options?.showType && result?.getTypeString(),
      options?.showMultiplicity && enclose('[', result?.multiplicity, ']'),
    )
  }

  /**
   * Without showOperationSignature the parentheses stay empty and the return type goes as well. An
   * operation `add` with a parameter `x` of type `int` that returns `int` reads `add()`, or
   * `add(x: int): int` with the signature and types shown.
   */
  getString(options?: DisplayOptions): string {
    const signature = options?.showOperationSignature
      ? this.getParametersString(options) + enclose(': ', this.getReturnString(options))
      : '()'
    return concat(
      showsStereotype(options) && this.getStereotypeString(),
      options?.showVisibility && this.getVisibilityString(),
      this.name,
      signature,
      options?.showProperty && enclose(' ', this.getPropertyString()),
    )
  }
}

export interface UMLAttribute extends Fields.UMLAttribute {}

export class UMLAttribute extends UMLStructuralFeature {
  static readonly AK_NONE = 'none'
  static readonly AK_SHARED = 'shared'
  static readonly AK_COMPOSITE = 'composite'

  /**
   * The slash of a derived attribute shows whatever the options are, and follows the visibility
   * symbol: a derived public `age` of type `int` can read `+/age: int`.
   */
  getString(options?: DisplayOptions): string {
    return concat(
      showsStereotype(options) && this.getStereotypeString(),
      options?.showVisibility && this.getVisibilityString(),
      this.isDerived && '/',
      super.getString(options),
    )
  }

  get textualNotation(): string {
    return concat(
      super.textualNotation,
      enclose(': ', this.getTypeString()),
      enclose('[', this.multiplicity, ']'),
      enclose(' = ', this.defaultValue),
    )
  }
}

export interface UMLOperation extends Fields.UMLOperation {}

export class UMLOperation extends UMLBehavioralFeature {
  /**
   * Order and uniqueness are those of the returned value, so they are read from the return
   * parameter and stay undefined without one.
   */
  getPropertyString(): string {
    const result = this.getReturnParameter()
    return listProperties(this, {
      query: this.isQuery,
      ordered: result?.isOrdered,
      unique: result?.isUnique,
    })
  }

  get textualNotation(): string {
    // Every direction is written here, `in` included, unlike in getDirectionString. A parameter
    // `x` of type `int` with default 3 becomes `in x:int = 3`.
    const parameters = this.getNonReturnParameters().map(each =>
      concat(
        enclose('', each.direction, ' '),
        each.name,
        enclose(':', each.getTypeString()),
        enclose('[', each.multiplicity, ']'),
        enclose(' = ', each.defaultValue),
      ),
    )
    const result = this.getReturnParameter()
    return concat(
      super.textualNotation,
      `(${parameters.join(', ')})`,
      enclose(': ', result?.getTypeString()),
      enclose('[', result?.multiplicity, ']'),
    )
  }
}

export interface UMLReception extends Fields.UMLReception {}

/** Shows the signal that it receives in place of itself. */
export class UMLReception extends UMLBehavioralFeature {
  getNodeText(options?: NodeTextOptions): string {
    return this.signal ? `(«signal» ${this.signal.name})` : super.getNodeText(options)
  }

  getString(options?: DisplayOptions): string {
    if (!this.signal) return super.getString(options)
    // The signal's attributes stand where an operation has its parameters. Without
    // showOperationSignature the list is empty and the text ends in `()`. There is no return part
    // in either case.
    const attributes = options?.showOperationSignature
      ? this.signal.attributes.map(
          each => each.name + enclose(': ', options.showType && each.getTypeString()),
        )
      : []
    return concat(
      showsStereotype(options) && '«signal»',
      options?.showVisibility && this.getVisibilityString(),
      this.signal.name,
      `(${attributes.join(', ')})`,
      options?.showProperty && enclose(' ', this.getPropertyString()),
    )
  }
}

/**
 * The default value is not tied to any option. A feature `size` with type `int`, multiplicity
 * `0..1` and default 1 reads `size: int[0..1] = 1`, or `size = 1` without options.
 */
function nameTypeAndValue(feature: UMLStructuralFeature, options?: DisplayOptions): string {
  return concat(
    feature.name,
    options?.showType && enclose(': ', feature.getTypeString()),
    options?.showMultiplicity && enclose('[', feature.multiplicity, ']'),
    enclose(' = ', feature.defaultValue),
  )
}
