import type { Diagram } from '../diagram.js'
import { Element } from '../element.js'
import { isA } from '../globals.js'
import { type DirectedRelationship, endsOf, type UndirectedRelationship } from '../model.js'
import { perClass } from '../per-class.js'
import type { Queries } from '../project/queries.js'
import { elementFieldsOf } from '../project/reference-index.js'
import type { ParasiticView } from '../views/parasitic-views.js'
import type { View } from '../views/view.js'
import type { Tally } from './tally.js'

const FARTHEST_DISTANCE = 5000
const USUAL_DISTANCE = 10

/** Label fields of edge views. A view whose label was not stored with it can't be drawn. */
const LABEL_FIELDS = [
  'nameLabel',
  'stereotypeLabel',
  'propertyLabel',
  'tailRoleNameLabel',
  'tailPropertyLabel',
  'tailMultiplicityLabel',
  'tailQualifiersCompartment',
  'headRoleNameLabel',
  'headPropertyLabel',
  'headMultiplicityLabel',
  'headQualifiersCompartment',
]

const labelFieldsOf = perClass(attributes =>
  attributes.map(({ name }) => name).filter(name => LABEL_FIELDS.includes(name)),
)

/**
 * Mends known faults in elements that were read and connected: strayed labels, old values, and relationships and
 * views that have lost what they join or show. Those leave the project, and are counted by the names of their classes.
 */
export function repairTree(project: Queries, elements: ReadonlyMap<string, Element>, gone: Tally): void {
  const repair = new Repair(project, elements, gone)
  elements.forEach(element => {
    repair.visit(element)
  })
  repair.finish()
}

/**
 * Does so for the views of a diagram that is about to be shown. That is no edit: nobody can undo it, and the project
 * doesn't count as modified.
 */
export function repairDiagram(project: Queries, diagram: Diagram): void {
  const repair = new Repair(project, project.getIdMap())
  repair.visit(diagram)
  repair.finish()
}

/** For the elements of a class in which no fault is known. */
const nothing = () => {}

class Repair {
  readonly #project: Queries
  readonly #elements: ReadonlyMap<string, Element>
  readonly #tally?: Tally
  /** What was taken out, with everything below it. */
  readonly #gone = new Set<Element>()
  #ownersChanged = false

  constructor(project: Queries, elements: ReadonlyMap<string, Element>, tally?: Tally) {
    this.#project = project
    this.#elements = elements
    this.#tally = tally
  }

  visit(element: any): void {
    const check = Repair.#checkOf(element)
    if (check !== nothing && !this.#gone.has(element)) check(this, element)
  }

  /** What to do with the elements of a class. */
  static readonly #checkOf = perClass((_, element): ((repair: Repair, element: any) => void) => {
    if (element.modernize !== Element.prototype.modernize) return (repair, each) => repair.#modernize(each)
    if (isA(element, 'UndirectedRelationship')) return (repair, each) => repair.#checkEnds(each)
    if (isA(element, 'DirectedRelationship')) return (repair, each) => repair.#checkSourceAndTarget(each)
    if (isA(element, 'ParasiticView')) return (repair, each) => repair.#bringNear(each)
    if (isA(element, 'Diagram')) return (repair, each) => repair.#checkViews(each)
    return nothing
  })

  /** Nothing that stays may refer to what went: references become empty, and views that can't do without go as well. */
  finish(): void {
    for (const element of this.#gone) {
      for (const referrer of this.#project.getRefsTo(element) as any[]) {
        if (this.#gone.has(referrer)) continue
        const showsIt = referrer.model === element
        clearReferences(referrer, element)
        const isOnDiagram = isA(referrer, 'View') && isA(referrer._parent, 'Diagram')
        if (isOnDiagram && (showsIt || !referrer.isWhole())) this.#takeOut(referrer)
      }
    }
    for (const element of this.#gone) this.#project.getIdMap().delete(element._id)
    if (this.#gone.size > 0 || this.#ownersChanged) this.#project.forgetReferences()
  }

  #modernize(element: Element): void {
    if (element.modernize()) this.#ownersChanged = true
  }

  #checkEnds(relationship: UndirectedRelationship): void {
    const ends = [relationship.end1, relationship.end2]
    if (ends.every(end => isA(end, 'RelationshipEnd') && isA(end?.reference, 'Model'))) return
    if (!this.#takeOut(relationship)) return
    for (const end of ends) if (end) end.reference = null
  }

  #checkSourceAndTarget(relationship: DirectedRelationship): void {
    if (isA(relationship.source, 'Model') && isA(relationship.target, 'Model')) return
    if (!this.#takeOut(relationship)) return
    relationship.source = null
    relationship.target = null
  }

  #bringNear(view: ParasiticView): void {
    if (view.distance > FARTHEST_DISTANCE) view.distance = USUAL_DISTANCE
  }

  #checkViews(diagram: Diagram): void {
    for (const view of [...diagram.ownedViews]) {
      const relationship = brokenRelationshipOf(view)
      if (relationship) this.#takeOut(relationship)
      if (relationship || this.#isBroken(view)) this.#takeOut(view, diagram, 'ownedViews')
    }
  }

  #isBroken(view: any): boolean {
    if (!view._parent || !view.isWhole()) return true
    for (const field of labelFieldsOf(view)) {
      const label = view[field]
      if (!label?._id) continue // the class may mean something else by that name
      const wasReadWithIt = this.#tally && label._parent === view
      if (!wasReadWithIt && !this.#isThere(label)) return true
    }
    return false
  }

  #isThere(element: Element): boolean {
    return this.#elements.has(element._id) && !this.#gone.has(element)
  }

  /** Answers false for an element that no owner holds. */
  #takeOut(element: Element, owner: any = element._parent, field = element.getParentField()): boolean {
    if (!field) return false
    if (Array.isArray(owner[field])) owner[field] = owner[field].filter((each: Element) => each !== element)
    else owner[field] = null
    element._parent = null
    const tree = element.getTree()
    for (const each of tree) this.#gone.add(each)
    this.#tally?.add(element.getClassName(), tree.size, isA(element, 'View') ? 0 : tree.size)
    return true
  }
}

/** The relationship that a view shows if it lacks what it joins. */
function brokenRelationshipOf({ model }: View): Element | null {
  return endsOf(model)?.every(Boolean) === false ? model : null
}

function clearReferences(referrer: any, element: Element): void {
  const { single, variants, lists } = elementFieldsOf(referrer)
  for (const field of [...single, ...variants]) if (referrer[field] === element) referrer[field] = null
  for (const field of lists) referrer[field] = referrer[field]?.filter((each: Element) => each !== element)
}
