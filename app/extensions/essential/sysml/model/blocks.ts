import {
  UMLAttribute,
  UMLClass,
  UMLConnector,
  UMLDataType,
  UMLInformationFlow,
  UMLPort,
} from '../../uml/elements.js'
import { type DisplayOptions, listProperties } from '../../uml/model/texts.js'
import { SysMLElementMixin } from './element.js'

/** A feature of a block. The list that owns it tells its role: a part, a value, a constraint, a parameter. */
export class SysMLProperty extends SysMLElementMixin(UMLAttribute) {}

export interface SysMLFlowProperty extends Fields.SysMLFlowProperty {}

export class SysMLFlowProperty extends SysMLProperty {
  static readonly FD_IN = 'in'
  static readonly FD_OUT = 'out'
  static readonly FD_INOUT = 'inout'

  getString(options?: DisplayOptions): string {
    return `${this.direction} ${super.getString(options)}`
  }
}

export interface SysMLBlock extends Fields.SysMLBlock {}

export class SysMLBlock extends SysMLElementMixin(UMLClass) {
  static keyword = '«block»'

  getPropertyString(): string {
    const { isLeaf, isEncapsulated } = this
    return listProperties(this, { leaf: isLeaf, isEncapsulated })
  }

  /** Which way things flow through a port of this type: "in", "out", "inout" or null. */
  getFlowType(): string | null {
    const flows = (way: string) =>
      this.flowProperties.some(({ direction }) => direction === way || direction === 'inout')
    if (flows('in')) return flows('out') ? 'inout' : 'in'
    return flows('out') ? 'out' : null
  }
}

export class SysMLInterfaceBlock extends SysMLBlock {
  static keyword = '«interfaceBlock»'

  getStereotypeString(): string {
    return SysMLInterfaceBlock.keyword
  }
}

export interface SysMLConstraintBlock extends Fields.SysMLConstraintBlock {}

export class SysMLConstraintBlock extends SysMLBlock {
  static keyword = '«constraint»'

  getStereotypeString(): string {
    return SysMLConstraintBlock.keyword
  }
}

export interface SysMLValueType extends Fields.SysMLValueType {}

export class SysMLValueType extends SysMLElementMixin(UMLDataType) {
  static keyword = '«valueType»'

  getPropertyValues(): Map<string, string> {
    const { unit, quantityKind } = this
    const values = new Map<string, string>()
    if (unit) values.set('unit', unit.name)
    if (quantityKind) values.set('quantityKind', quantityKind.name)
    return values
  }
}

export class SysMLPort extends SysMLElementMixin(UMLPort) {}

export interface SysMLItemFlow extends Fields.SysMLItemFlow {}

/** Shown by the connector that owns it. */
export class SysMLItemFlow extends SysMLElementMixin(UMLInformationFlow) {}

export class SysMLConnector extends SysMLElementMixin(UMLConnector) {
  /** Those that go to the type of what the end joins; all without an end. */
  getItemFlows(direction?: string): SysMLItemFlow[] {
    const flows = this.ownedElements.filter(each => each instanceof SysMLItemFlow)
    if (direction !== 'end1' && direction !== 'end2') return flows
    const joined = this[direction]?.reference as any
    return flows.filter(({ target }) => target === joined?.type)
  }
}
