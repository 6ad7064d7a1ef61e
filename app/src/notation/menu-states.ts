// Menu items follow the selection: a menu shows only what fits, and checks what holds for all selected views.
import { isA, type Known } from '../core/globals.js'
import { selectedModel, selectedViews } from './picks.js'

/** When which menu items are there, by their identifiers. All members may be missing. */
export interface MenuStates {
  /**
   * Items that fit some elements only. The rule is asked about the selected one; it gets null when there is none. Where
   * it answers nothing, the items stay as another notation has them.
   */
  visible?: [fits: (element: any) => boolean | undefined, items: string[]][]
  /** Items about views, enabled while some are selected. */
  aboutViews?: string[]
  /** Likewise, and checked while all selected views that know these fields have these values. */
  checked?: Record<string, Record<string, unknown>>
}

/** Call it once, when the notation loads. Where two notations speak of one item, the one that loads later decides. */
export function registerMenuStates(states: MenuStates): void {
  followSelection(() => updateMenus(states))
}

/** Calls back whenever another element may be selected, or the selected one may have changed. */
export function followSelection(update: () => void): void {
  app.on('focus', update)
  app.selections.on('selectionChanged', update)
  app.repository.on('operationExecuted', update)
}

/** A rule: the element is of one of these classes. */
export const isAny =
  <Kind extends string>(...kinds: Known<Kind>[]) =>
  (element: unknown) =>
    isA(element, ...kinds)

/** When a menu offers a notation's new diagrams, and the models that hold them. */
export const offersModels = isAny('Project', 'ExtensibleModel')
export const offersDiagrams = (element: unknown) =>
  element === null || (offersModels(element) && !isA(element, 'Diagram'))

function updateMenus({ visible = [], aboutViews = [], checked = {} }: MenuStates): void {
  const element = selectedModel()
  const views = selectedViews()
  const shown: Record<string, boolean> = {}
  for (const [fits, items] of visible) {
    const isVisible = fits(element)
    if (isVisible !== undefined) for (const item of items) shown[item] = isVisible
  }
  const enabled = [...aboutViews, ...Object.keys(checked)].map(item => [item, views.length > 0])
  const holds = ([field, value]: [string, unknown]) => {
    const knows = (view: any) => view[field] !== undefined
    return views.every(view => !knows(view) || (view as any)[field] === value) && views.some(knows)
  }
  const ticked = Object.entries(checked).map(([item, values]) => [item, Object.entries(values).every(holds)])
  app.menu.updateStates(shown, Object.fromEntries(enabled), Object.fromEntries(ticked))
}
