import type { Element } from '../core/element.js'

/** Undo and redo put new objects in the place of old ones. */
export const presentOf = <E extends Element>(elements: readonly E[]): E[] =>
  elements.flatMap(({ _id }) => app.repository.get(_id) ?? [])

export const areSame = (some: readonly Element[], others: readonly Element[]): boolean =>
  some.length === others.length && some.every(({ _id }, index) => _id === others[index]!._id)
