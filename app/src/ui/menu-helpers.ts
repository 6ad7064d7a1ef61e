/** One item of a menu, as menu files and extensions describe it. */
export interface MenuItem {
  /** A dotted path: the key for merging and for the item's states. */
  id?: string
  label?: string
  command?: string
  'command-arg'?: unknown
  type?: 'separator' | 'checkbox'
  /** A standard action of the system's menus. */
  role?: string
  submenu?: MenuItem[]
  /** Where the item goes when it is merged; "last" without one. */
  position?: 'first' | 'last' | 'before' | 'after'
  /** The item that "before" and "after" refer to. */
  'relative-id'?: string
}

/** The first item of that identifier, depth first, with the list that holds it. */
export function findById(
  template: MenuItem[],
  id: string | undefined,
): { item: MenuItem; list: MenuItem[] } | null {
  if (!id) return null
  for (const item of template) {
    if (item.id === id) return { item, list: template }
    const below = findById(item.submenu ?? [], id)
    if (below) return below
  }
  return null
}

/**
 * Adds an item to a template. When its identifier is there already, only its submenu counts: those items join the
 * submenu of the item found.
 */
export function merge(template: MenuItem[], item: MenuItem): void {
  if (!item.id) {
    template.push(item)
    return
  }
  const found = findById(template, item.id)?.item
  if (!found) {
    place(template, template, item)
    return
  }
  if (!item.submenu) return
  found.submenu ??= []
  for (const each of item.submenu) place(template, found.submenu, each)
}

/** An item that wants to stand beside one that isn't there is left out. */
function place(template: MenuItem[], list: MenuItem[], item: MenuItem): void {
  const { position } = item
  if (position === 'before' || position === 'after') {
    const neighbour = findById(template, item['relative-id'])
    if (neighbour)
      neighbour.list.splice(neighbour.list.indexOf(neighbour.item) + (position === 'after' ? 1 : 0), 0, item)
  } else if (position === 'first') list.unshift(item)
  else list.push(item)
}
