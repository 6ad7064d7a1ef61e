import type { Known } from '../core/globals.js'
import type { DirectedRelationship, Model, RelationshipEnd, UndirectedRelationship } from '../core/model.js'

/** Gives a new relationship the two ends that it owns. */
export function createEnds(relationship: UndirectedRelationship, End: new () => RelationshipEnd): void {
  relationship.end1 = Object.assign(new End(), { _parent: relationship })
  relationship.end2 = Object.assign(new End(), { _parent: relationship })
}

/** The relationships of the given classes that lead away from the element. */
export function relationshipsFrom<Kind extends string>(
  element: Model,
  ...kinds: Known<Kind>[]
): InstanceType<TypeTable[Kind]>[] {
  return relationships('source', element, kinds)
}

/** The relationships of the given classes that lead to the element. */
export function relationshipsTo<Kind extends string>(
  element: Model,
  ...kinds: Known<Kind>[]
): InstanceType<TypeTable[Kind]>[] {
  return relationships('target', element, kinds)
}

export function targetsOf<Kind extends string>(element: Model, ...kinds: Known<Kind>[]): any[] {
  return relationshipsFrom(element, ...kinds).map(each => each.target)
}

export function sourcesOf<Kind extends string>(element: Model, ...kinds: Known<Kind>[]): any[] {
  return relationshipsTo(element, ...kinds).map(each => each.source)
}

/** Everything reachable, level by level and each once; a cycle leads back to where it began. */
export function reachable<T>(start: T[], next: (each: T) => T[]): T[] {
  const found = new Set(start)
  // A set's loop also visits what is added on the way.
  for (const each of found) for (const further of next(each)) found.add(further)
  return [...found]
}

function relationships(side: 'source' | 'target', element: Model, kinds: string[]): any[] {
  return app.repository.getRelationshipsOf(
    element,
    (each: DirectedRelationship) => each[side] === element && kinds.some(kind => each instanceof type[kind]),
  )
}
