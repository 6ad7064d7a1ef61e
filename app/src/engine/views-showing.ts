import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import type { Model } from '../core/model.js'
import { hasStrangeClasses, isOwn } from '../core/own-classes.js'
import { type Operation, Operator } from '../core/project/operation-builder.js'
import type { Repository } from '../core/project/repository.js'
import { outermost, type View } from '../core/views/view.js'

/** So many references away views look: a lifeline names the class of its role. */
const MOST_STEPS = 2

/**
 * The diagram's own views that an edit may let look different, whether it is about to be done, done or taken back. These
 * are the views of all that it touches, of what names that, and of what names these.
 */
export function viewsShowing(repository: Repository, diagram: Diagram, operation: Operation): View[] {
  const touched = touchedBy(repository, operation)
  if (touched.has(diagram)) return [...diagram.ownedViews]
  const views = new Set([...touched].filter((each): each is View => each instanceof type.View))
  const models = [...touched].filter(each => !views.has(each as View))
  if (models.length > 0) for (const view of viewsLookingAnywhere(diagram)) views.add(view)
  const asked = new Set<Element>()
  /** Notes the views of some elements, and answers what else names these. */
  const ask = (elements: Element[]): Set<Element> => {
    const naming = new Set<Element>()
    for (const element of elements) {
      if (asked.has(element)) continue
      asked.add(element)
      repository.forEachNaming(element, each => (each instanceof type.View ? views : naming).add(each))
    }
    return naming
  }
  let naming = ask(models.flatMap(withOwners))
  const wholes: Element[] = []
  for (let step = 0; step < MOST_STEPS; step++) {
    const chains = [...naming].map(withOwners)
    // Their views show what a part names, but whoever names them doesn't: a line has nothing from the lists of its classes.
    for (const chain of chains) if (chain.length > 1) wholes.push(chain.pop()!)
    naming = ask(chains.flat())
  }
  ask(wholes)
  return [...new Set([...views].map(outermost))].filter(({ _parent }) => _parent?._id === diagram._id)
}

/** An element and what it is a part of, as a package is not made of its classes. */
function withOwners(element: Element): Element[] {
  const owner = element._parent as Model | null
  return owner && !owner.ownedElements?.includes(element as Model)
    ? [element, ...withOwners(owner)]
    : [element]
}

/** What views show of another diagram, and those of a user's extension or its elements at all, follows from anything. */
function viewsLookingAnywhere({ ownedViews }: Diagram): View[] {
  const isStrange = (part: View) => !isOwn(part) || !isOwn(part.model ?? part)
  const mayBeStrange = hasStrangeClasses()
  return ownedViews.filter(view => view.getInnerDiagram() || (mayBeStrange && view.find(isStrange)))
}

/**
 * All that the steps name, also in what they insert or remove; elements that get a new value or owner with their parts,
 * which may name them. Diagrams count only for their own values, not for what is put on them.
 */
function touchedBy(repository: Repository, { ops }: Operation): Set<Element> {
  const touched = new Set<Element>()
  const add = (identifier: string) => {
    const element = repository.get(identifier)
    if (element && !(element instanceof type.Diagram)) touched.add(element)
  }
  const addNamed = (value: any) => {
    if (typeof value !== 'object' || !value) return
    if (Array.isArray(value)) value.forEach(addNamed)
    else if (value.$ref) add(value.$ref)
    else {
      add(value._id)
      Object.values(value).forEach(addNamed)
    }
  }
  for (const { op, arg } of ops) {
    if (op === Operator.INSERT || op === Operator.REMOVE) {
      addNamed(arg)
      continue
    }
    for (const each of [arg._id, arg.e, arg.op, arg.np, arg.n?._id, arg.o?._id]) add(each)
    if (op !== Operator.FIELD_ASSIGN && op !== Operator.FIELD_RELOCATE) continue
    const element = repository.get(arg._id)
    if (!element || element instanceof type.View) continue
    touched.add(element)
    for (const part of element.getChildren()) add(part._id)
  }
  return touched
}
