import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import type { ElementForm } from '../core/files/writer.js'
import { endsOf, type Model } from '../core/model.js'
import { hasStrangeClasses, isOwn } from '../core/own-classes.js'
import { type Operation, Operator } from '../core/project/operation-builder.js'
import type { Repository } from '../core/project/repository.js'
import { outermost, type View } from '../core/views/view.js'

/** So many references away views look: a lifeline names the class of its role. */
const MOST_STEPS = 2

/**
 * The diagrams' own views that an edit may let look different, whether it is about to be done, done or taken back. These
 * are the views of all that it touches, of what names that, and of what names these; and on the shown diagram also those
 * that look anywhere.
 */
export function viewsShowing(
  repository: Repository,
  operation: Operation,
  shown: Diagram | null,
): Map<Diagram, View[]> {
  const touched = touchedBy(repository, operation)
  const views = new Set([...touched].filter((each): each is View => each instanceof type.View))
  const models = [...touched].filter(each => !views.has(each as View))
  for (const each of models)
    if (each instanceof type.Diagram) for (const view of (each as Diagram).ownedViews) views.add(view)
  if (shown && models.length > 0) for (const view of viewsLookingAnywhere(shown)) views.add(view)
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
  const sorted = new Map<Diagram, View[]>()
  for (const view of new Set([...views].map(outermost))) {
    const diagram = view._parent as Diagram | null
    if (!diagram) continue
    const known = sorted.get(diagram)
    if (known) known.push(view)
    else sorted.set(diagram, [view])
  }
  return sorted
}

/** An element and what it is a part of. A package is not made of its classes, but a connector of the flows that it names. */
function withOwners(element: Element): Element[] {
  const owner = element._parent as Model | null
  const isPart = owner && (endsOf(owner) || !owner.ownedElements?.includes(element as Model))
  return isPart ? [element, ...withOwners(owner)] : [element]
}

/** What views show of another diagram, and those of a user's extension or its elements at all, follows from anything. */
function viewsLookingAnywhere({ ownedViews }: Diagram): View[] {
  const isStrange = (part: View) => !isOwn(part) || !isOwn(part.model ?? part)
  const mayBeStrange = hasStrangeClasses()
  return ownedViews.filter(view => view.getInnerDiagram() || (mayBeStrange && view.find(isStrange)))
}

/**
 * All that an edit is about, also what is named by something that it inserts or removes; elements that get a new name with
 * their parts, which may tell it. What comes or goes itself shows in the lists of others only, and a diagram
 * only by its own values.
 */
function touchedBy(repository: Repository, { ops }: Operation): Set<Element> {
  const named = new Set<string>()
  const passing = new Set<string>()
  const changed: Element[] = []
  for (const { op, arg } of ops) {
    if (op === Operator.INSERT || op === Operator.REMOVE) {
      noteNames(arg, named, passing)
      continue
    }
    for (const each of [arg._id, arg.e, arg.op, arg.np, arg.n?._id, arg.o?._id]) if (each) named.add(each)
    if (op !== Operator.FIELD_ASSIGN && op !== Operator.FIELD_RELOCATE) continue
    const element = repository.get(arg._id)
    if (!element || element instanceof type.View) continue
    changed.push(element)
    if (arg.f === 'name') for (const part of element.getChildren()) named.add(part._id)
  }
  const others = [...named].filter(each => !passing.has(each)).flatMap(each => repository.get(each) ?? [])
  return new Set([...changed, ...others.filter(each => !(each instanceof type.Diagram))])
}

/** How a view names others that may look different when it comes or goes; its element doesn't: that is only shown. */
const ties = ['tail', 'head', 'hostEdge', 'hostNode', 'containerView']

/** Notes what is named in the written form of an element, and which elements come or go with it. */
function noteNames(root: ElementForm, named: Set<string>, passing: Set<string>): void {
  const forms = [root]
  for (const form of forms) {
    if (type[form._type]?.prototype instanceof type.View) {
      named.add(form._id)
      for (const tie of ties) if (form[tie]) named.add(form[tie].$ref)
      continue
    }
    passing.add(form._id)
    for (const name in form) {
      const value = form[name]
      if (typeof value !== 'object' || !value) continue
      for (const each of Array.isArray(value) ? value : [value]) {
        if (each.$ref) named.add(each.$ref)
        else forms.push(each)
      }
    }
  }
}
