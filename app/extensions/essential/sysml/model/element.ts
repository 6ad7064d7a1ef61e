import type { Element, NodeTextOptions } from 'tessaly/core/element.js'
import type { ExtensibleModel } from 'tessaly/core/model.js'
import { concat, enclose } from '../../uml/model/texts.js'

type Class<Instance> = new (...args: any[]) => Instance
type UMLElement = ExtensibleModel & { getStereotypeString(): string }

const classOf = (element: Element) => element.constructor as unknown as { keyword: string; icon: string }

/** The short names that new elements get, and that menus and undo show. */
export const Named = <B extends Class<Element>>(Base: B) =>
  class extends Base {
    getDisplayClassName(): string {
      return this.getClassName().slice('SysML'.length)
    }
  }

/** What SysML's elements show of themselves beyond what UML's do. */
export const SysMLElementMixin = <B extends Class<UMLElement>>(Base: B) =>
  class extends Named(Base) {
    /** Stands where the element has no stereotype. */
    static keyword = ''
    /** The class whose icon the explorer shows, if it isn't the element's own. */
    static icon = ''

    getStereotypeString(): string {
      return super.getStereotypeString() || classOf(this).keyword
    }

    getNodeIcon(): string {
      const { icon } = classOf(this)
      return icon ? `tessaly-icon icon-${icon}` : super.getNodeIcon()
    }
  }

/** A relationship whose kind the explorer always tells. */
export const KeywordMixin = <B extends Class<UMLElement>>(Base: B) =>
  class extends SysMLElementMixin(Base) {
    static icon = 'UMLDependency'

    getNodeText(options?: NodeTextOptions): string {
      return concat(enclose('', classOf(this).keyword, ' '), super.getNodeText(options))
    }
  }

/** The given fields that aren't empty, in quotation marks. */
export function quoted(element: any, ...fields: string[]): [field: string, text: string][] {
  return fields.filter(field => element[field]).map(field => [field, `"${element[field]}"`])
}
