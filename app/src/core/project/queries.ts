import { Element } from '../element.js'
import { EventEmitter } from '../event-emitter.js'
import { isA } from '../globals.js'
import type { DirectedRelationship, Model, RelationshipEnd } from '../model.js'
import type { EdgeView } from '../views/edge-view.js'
import type { View } from '../views/view.js'
import { ReferenceIndex } from './reference-index.js'
import type { RepositoryEvents } from './repository-events.js'
import { select } from './selector.js'

type Test = (element: any) => boolean
type ElementClass = abstract new (...values: any[]) => any

/** The indexes of a project and the questions that they answer. */
export class Queries extends EventEmitter<RepositoryEvents> {
  /** Every element of the project by identifier, in the order in which they came. */
  _idMap = new Map<string, Element>()
  #references: ReferenceIndex | null = null
  /** References in fields that may also hold plain values, as far as an assignment put them there. */
  _variantRefMap = new ReferenceIndex()

  /**
   * By compartment and element, the identifiers of items that went with their elements. When redo brings an element back,
   * the edits after it may name its item, as that of a region which something was moved into.
   */
  #formerItems = new Map<string, string>()

  get(identifier: string): any {
    return this._idMap.get(identifier)
  }

  noteFormerItem({ _id, _parent, model }: View): void {
    this.#formerItems.set(`${_parent!._id} ${model!._id}`, _id)
  }

  formerItemOf(compartment: View, element: Element): string | undefined {
    return this.#formerItems.get(`${compartment._id} ${element._id}`)
  }

  getIdMap(): Map<string, Element> {
    return this._idMap
  }

  /** References are counted when somebody asks first: a file opens and shows its diagrams without. */
  get _refMap(): ReferenceIndex {
    if (!this.#references) {
      this.#references = new ReferenceIndex()
      for (const element of this._idMap.values()) this.#references.countAll(element)
    }
    return this.#references
  }

  /** For whoever only keeps them up to date; null as long as nobody has asked. */
  get countedReferences(): ReferenceIndex | null {
    return this.#references
  }

  /** They are counted anew then: for changes made past the operations. */
  forgetReferences(): void {
    this.#references = null
  }

  find(test: Test): any {
    for (const element of this._idMap.values()) if (test(element)) return element
    return null
  }

  /** All that pass the test, or as many of the first as the caller wants. */
  findAll(test: Test, most = Number.POSITIVE_INFINITY): any[] {
    const found: any[] = []
    for (const element of this._idMap.values()) {
      if (test(element)) found.push(element)
      if (found.length >= most) break
    }
    return found
  }

  isElement(value: unknown): boolean {
    return value instanceof Element && this._idMap.has(value._id)
  }

  /** The instances of one class or of several, subclasses included. */
  getInstancesOf(names: string | string[]): any[] {
    if (typeof names !== 'string' && !Array.isArray(names)) return []
    // A project has many elements of few classes.
    const known = new Map<Function, boolean>()
    return this.findAll(element => {
      let isOne = known.get(element.constructor)
      if (isOne === undefined) known.set(element.constructor, (isOne = isA(element, ...[names].flat())))
      return isOne
    })
  }

  /**
   * Elements whose name contains the keyword, in small or capital letters. When these are more than the caller wants,
   * those that are called just so come first.
   */
  search(keyword: string, typeFilter: ElementClass = Element, most = Number.POSITIVE_INFINITY): any[] {
    const wanted = keyword.toLowerCase()
    const matches = ({ name }: any) => (name ? name.toLowerCase().includes(wanted) : !wanted) // most have none
    const found = this.findAll(element => matches(element) && element instanceof typeFilter, most + 1)
    if (found.length <= most) return found
    const isCalledSo = ({ name }: any) => name?.length === keyword.length && name.toLowerCase() === wanted
    const named = this.findAll(element => isCalledSo(element) && element instanceof typeFilter)
    const exactly = named.filter(({ name }) => name === keyword)
    return [...new Set([...exactly, ...named, ...found])].slice(0, most)
  }

  /** Looks in the namespace and its owners first, then everywhere. */
  lookupAndFind(namespace: Element, name: string, typeFilter: ElementClass): any {
    return (
      namespace.lookup(name, typeFilter) ??
      this.find(element => element instanceof typeFilter && element.name === name)
    )
  }

  /** The elements that refer to this one, its owner and what it owns among them. */
  getRefsTo(element: Element | null | undefined, test: Test = () => true): any[] {
    const known = element && this._idMap.get(element._id)
    if (!known) return []
    const owner = known._parent ? [known._parent] : []
    return [...new Set([...known.getChildren(), ...owner, ...this.getReferrers(known)])].filter(test)
  }

  /** The elements that refer to this one, its owner and what it owns aside. */
  getReferrers(element: Element): any[] {
    const referrers = this.#referrersOf(element)
    const more = this.#referrersOf(element, this._variantRefMap)
    return more.length > 0 ? [...new Set([...referrers, ...more])] : referrers
  }

  /**
   * Visits them and whoever may name the element where a plain value can stand, some of them twice: the referrers have those
   * only since an assignment.
   */
  forEachNaming(element: Element, visit: (element: any) => void): void {
    this._refMap.forEachNaming(element._id, identifier => {
      const naming = this._idMap.get(identifier)
      if (naming) visit(naming)
    })
  }

  getRelationshipsOf(model: Model, test?: Test): any[] {
    const relationships = new Set<any>()
    for (const referrer of this.#referrersOf(model)) {
      const relationship = relationshipBetween(referrer, model)
      if (relationship && (!test || test(relationship))) relationships.add(relationship)
    }
    return [...relationships]
  }

  getViewsOf(model: Element): View[] {
    return this.#referrersOf(model).filter(each => each instanceof type.View && each.model === model)
  }

  getEdgeViewsOf(view: View): EdgeView[] {
    return this.#referrersOf(view).filter(
      each => each instanceof type.EdgeView && (each.head === view || each.tail === view),
    )
  }

  #referrersOf(element: Element | null | undefined, index = this._refMap): any[] {
    const referrers: any[] = []
    const identifiers = element && index.size > 0 && index.get(element._id)?.keys()
    for (const identifier of identifiers || []) {
      const referrer = this._idMap.get(identifier)
      if (referrer) referrers.push(referrer)
    }
    return referrers
  }

  /** The views at the other ends of a view's edges. */
  getConnectedNodeViews(view: View, edgeType: ElementClass, test?: Test): (View | null)[] {
    return this.getEdgeViewsOf(view)
      .filter((edge: EdgeView) => edge instanceof edgeType && (!test || test(edge)))
      .map((edge: EdgeView) => (edge.head === view ? edge.tail : edge.head))
  }

  getConnectedHeadNodeViews(view: View, edgeType: ElementClass): (View | null)[] {
    return this.getEdgeViewsOf(view)
      .filter((edge: EdgeView) => edge instanceof edgeType && edge.tail === view)
      .map((edge: EdgeView) => edge.head)
  }

  getConnectedTailNodeViews(view: View, edgeType: ElementClass): (View | null)[] {
    return this.getEdgeViewsOf(view)
      .filter((edge: EdgeView) => edge instanceof edgeType && edge.head === view)
      .map((edge: EdgeView) => edge.tail)
  }

  /** Throws an error that names the malformed part. */
  select(expression = ''): any[] {
    return select(this, expression)
  }
}

/** The relationship that a referring element belongs to, if it joins the model to another. */
export function relationshipBetween(referrer: Element, model: Model): Element | null {
  if (referrer instanceof type.DirectedRelationship) {
    const { source, target } = referrer as DirectedRelationship
    return source === model || target === model ? referrer : null
  }
  if (referrer instanceof type.RelationshipEnd) {
    return (referrer as RelationshipEnd).reference === model ? referrer._parent : null
  }
  return null
}
