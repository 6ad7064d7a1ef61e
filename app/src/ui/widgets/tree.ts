import { make } from '../dom.js'
import { glide } from './glide.js'
import { rowAfterKey, TypedLetters } from './row-keys.js'
import { VirtualRows } from './virtual-rows.js'

/** The tree reads all but the identifier only when it shows the item, so getters make large levels cheap. */
export interface TreeItem {
  readonly id: string
  readonly text: string
  /** Style classes of the icon. */
  readonly icon: string
  /** Asked for until the children are loaded. */
  readonly hasChildren: boolean
}

export interface TreeOptions {
  /** What a screen reader calls the tree. */
  label: string
  /** The items below another, asked for when it first opens; null asks for the top level. */
  children(id: string | null): TreeItem[]
  /** The user chose an item by a click, a right press or a key. */
  selected?(id: string): void
  /** A double click, or Enter. */
  activated?(id: string): void
  /** Whether one item may be dropped on another. Without this, items can't be dragged. */
  accepts?(source: string, target: string): boolean
  dropped?(source: string, target: string): void
}

interface TreeNode {
  item: TreeItem
  parent: TreeNode | null
  /** null until the item is first opened. */
  children: TreeNode[] | null
  open: boolean
  level: number
}

/**
 * A tree that asks for its items level by level and draws only those in sight.
 * What the program does to it announces nothing; only the user's actions reach the options.
 */
export class Tree {
  readonly #nodes = new Map<string, TreeNode>()
  #top: TreeNode[]
  /** The nodes whose parents are all open, in the order shown; null when that has to be found out again. */
  #shown: TreeNode[] | null = null
  #selected: TreeNode | null = null
  #dragged: TreeNode | null = null
  #target: TreeNode | null = null
  #scrollTarget: TreeNode | null = null
  readonly #rows: VirtualRows
  readonly #letters = new TypedLetters()

  /** The tree fills the element, which scrolls. */
  constructor(
    readonly element: HTMLElement,
    readonly options: TreeOptions,
  ) {
    element.replaceChildren()
    element.classList.add('tree')
    element.tabIndex = 0
    element.role = 'tree'
    element.ariaLabel = options.label
    this.#top = this.#load(null)
    this.#rows = new VirtualRows(element, {
      count: () => this.#list.length,
      make: () => this.#makeRow(),
      fill: (row, index) => this.#fillRow(row, this.#list[index]!),
    })
    this.#listen()
    this.#rows.draw()
  }

  get selected(): string | null {
    return this.#selected?.item.id ?? null
  }

  /** The item that is being dragged, also while the pointer is over something else in the page. */
  get dragged(): string | null {
    return this.#dragged?.item.id ?? null
  }

  has(id: string): boolean {
    return this.#nodes.has(id)
  }

  item(id: string): TreeItem | undefined {
    return this.#nodes.get(id)?.item
  }

  /** The item below which an item stands now. */
  parentOf(id: string): string | undefined {
    return this.#nodes.get(id)?.parent?.item.id
  }

  /** Forgets all items and asks for the top level again. */
  reload(): void {
    this.#nodes.clear()
    this.#selected = this.#target = null
    this.#top = this.#load(null)
    this.#changed()
  }

  select(id: string | null): void {
    this.#selected = id === null ? null : (this.#nodes.get(id) ?? null)
    this.#rows.changed()
  }

  expand(id: string): void {
    const node = this.#nodes.get(id)
    if (!node || node.open) return
    this.#open(node)
    this.#changed()
  }

  collapse(id: string): void {
    const node = this.#nodes.get(id)
    if (!node?.open) return
    node.open = false
    this.#changed()
  }

  /** Opens every item that the tree holds now; what comes in by that stays closed. */
  expandAll(): void {
    for (const node of [...this.#nodes.values()]) if (canOpen(node)) this.#open(node)
    this.#changed()
  }

  collapseAll(): void {
    for (const node of this.#nodes.values()) node.open = false
    this.#changed()
  }

  /** Adds an item below a parent (null: at the top), before a sibling (null: at the end). */
  insert(item: TreeItem, parentId: string | null, beforeId: string | null): void {
    if (this.#nodes.has(item.id)) return
    const parent = parentId === null ? null : (this.#nodes.get(parentId) ?? null)
    this.#changed()
    if (parent && !parent.children && parent.item.hasChildren) return // it comes in when the parent opens
    const siblings = parent ? (parent.children ??= []) : this.#top
    const before = beforeId === null ? -1 : siblings.indexOf(this.#nodes.get(beforeId)!)
    siblings.splice(before < 0 ? siblings.length : before, 0, this.#makeNode(item, parent))
  }

  remove(id: string): void {
    const node = this.#nodes.get(id)
    if (!node) return
    const { parent } = node
    const siblings = parent ? parent.children! : this.#top
    siblings.splice(siblings.indexOf(node), 1)
    if (parent && siblings.length === 0) parent.open = false
    this.#forget(node)
    this.#changed()
  }

  /** Shows what an item has become. */
  update(item: TreeItem): void {
    const node = this.#nodes.get(item.id)
    if (!node) return
    node.item = item
    this.#rows.changed()
  }

  /** Scrolls at the end of the turn, until the item stands at the upper edge. The last call counts. */
  scrollTo(id: string): void {
    if (!this.#scrollTarget) queueMicrotask(() => this.#scroll())
    this.#scrollTarget = this.#nodes.get(id) ?? null
  }

  #scroll(): void {
    const row = this.#list.indexOf(this.#scrollTarget!)
    this.#scrollTarget = null
    if (row < 0) return
    this.#rows.draw()
    glide(this.element, row * this.#rows.height)
  }

  get #list(): TreeNode[] {
    this.#shown ??= visible(this.#top)
    return this.#shown
  }

  /** Says that other nodes are to be seen now. */
  #changed(): void {
    this.#shown = null
    this.#rows.changed()
  }

  /** An item has one row: what now comes up here leaves its old place. */
  #makeNode(item: TreeItem, parent: TreeNode | null): TreeNode {
    this.remove(item.id)
    const node = { item, parent, children: null, open: false, level: parent ? parent.level + 1 : 1 }
    this.#nodes.set(item.id, node)
    return node
  }

  #load(parent: TreeNode | null): TreeNode[] {
    return this.options.children(parent?.item.id ?? null).map(item => this.#makeNode(item, parent))
  }

  #open(node: TreeNode): void {
    node.children ??= this.#load(node)
    node.open = node.children.length > 0
  }

  #forget(node: TreeNode): void {
    this.#nodes.delete(node.item.id)
    if (this.#selected === node) this.#selected = null
    for (const child of node.children ?? []) this.#forget(child)
  }

  #choose(node: TreeNode): void {
    this.#selected = node
    this.#rows.reveal(this.#list.indexOf(node))
    this.#rows.draw()
    this.options.selected?.(node.item.id)
  }

  #makeRow(): HTMLElement {
    const row = make('div', 'tree-row', make('i'), make('i'), make('span', 'tree-text'))
    row.role = 'treeitem'
    row.draggable = Boolean(this.options.accepts)
    return row
  }

  #fillRow(row: HTMLElement, node: TreeNode): void {
    const [arrow, icon, text] = row.children as unknown as [HTMLElement, HTMLElement, HTMLElement]
    const { item } = node
    const isSelected = node === this.#selected
    const hasChildren = canOpen(node)
    row.style.setProperty('--level', String(node.level - 1))
    row.classList.toggle('drop-target', node === this.#target)
    row.ariaLevel = String(node.level)
    row.ariaSelected = String(isSelected)
    row.ariaExpanded = hasChildren ? String(node.open) : null
    arrow.className = hasChildren ? 'tree-arrow' : 'tree-arrow none'
    if (icon.className !== item.icon) icon.className = item.icon
    if (text.textContent !== item.text) text.textContent = item.text
    if (isSelected) {
      const siblings = node.parent?.children ?? this.#top
      row.ariaPosInSet = String(siblings.indexOf(node) + 1)
      row.ariaSetSize = String(siblings.length)
      this.element.ariaActiveDescendantElement = row
    } else if (this.element.ariaActiveDescendantElement === row) {
      this.element.ariaActiveDescendantElement = null
    }
  }

  #nodeAt(event: Event): TreeNode | null {
    return this.#list[this.#rows.indexOf(event)] ?? null
  }

  #listen(): void {
    const { element, options } = this
    element.addEventListener('contextmenu', event => {
      const node = this.#nodeAt(event)
      if (node) this.#choose(node) // the menu is about the row under the pointer
    })
    element.addEventListener('click', event => {
      const node = this.#nodeAt(event)
      if (!node) return
      element.focus({ preventScroll: true })
      const onArrow = (event.target as Element).classList.contains('tree-arrow')
      if (onArrow && canOpen(node)) this.#toggle(node)
      else this.#choose(node)
    })
    element.addEventListener('dblclick', event => {
      const onArrow = (event.target as Element).classList.contains('tree-arrow')
      if (this.#nodeAt(event) && this.#selected && !onArrow) options.activated?.(this.#selected.item.id)
    })
    element.addEventListener('keydown', event => this.#onKey(event))
    element.addEventListener('mouseover', event => {
      const { target } = event
      if (!(target instanceof HTMLElement) || !target.classList.contains('tree-text')) return
      target.title = target.scrollWidth > target.clientWidth ? target.textContent! : '' // only when it is cut off
    })
    if (options.accepts) this.#listenToDrags()
  }

  #toggle(node: TreeNode): void {
    if (node.open) this.collapse(node.item.id)
    else this.expand(node.item.id)
  }

  #onKey(event: KeyboardEvent): void {
    const rows = this.#list
    const node = this.#selected
    const row = node ? rows.indexOf(node) : -1
    let next = rowAfterKey(event.key, row, rows.length, this.#rows.page)
    if (event.key === 'Enter') {
      if (node) this.options.activated?.(node.item.id)
      return
    }
    if (event.key === 'ArrowRight' && node && canOpen(node)) {
      if (node.open) next = row + 1
      else this.expand(node.item.id)
    } else if (event.key === 'ArrowLeft' && node) {
      if (node.open) this.collapse(node.item.id)
      else if (node.parent) next = rows.indexOf(node.parent)
    } else if (next === undefined) {
      next = this.#letters.find(event, row, rows.length, index => rows[index]!.item.text)
      if (next < 0) return
    }
    event.preventDefault()
    if (next !== undefined && next !== row && rows[next]) this.#choose(rows[next])
  }

  #listenToDrags(): void {
    const { element, options } = this
    element.addEventListener('dragstart', event => {
      const node = this.#nodeAt(event)
      if (!node) return
      this.#dragged = node
      event.dataTransfer!.effectAllowed = 'copyMove'
      event.dataTransfer!.setData('text/plain', node.item.text)
      // The event ends at the row itself when that has left the page in the meantime.
      event.target!.addEventListener(
        'dragend',
        () => {
          this.#dragged = null
          this.#aimAt(null)
        },
        { once: true },
      )
    })
    element.addEventListener('dragover', event => {
      const [source, target] = [this.#dragged, this.#nodeAt(event)]
      if (!source) return
      const accepted = target && target !== source && options.accepts!(source.item.id, target.item.id)
      this.#aimAt(accepted ? target : null)
      event.dataTransfer!.dropEffect = accepted ? 'move' : 'none'
      event.preventDefault()
    })
    element.addEventListener('dragleave', event => {
      if (!element.contains(event.relatedTarget as Node | null)) this.#aimAt(null)
    })
    element.addEventListener('drop', event => {
      if (!this.#dragged) return
      event.preventDefault()
      if (this.#target) options.dropped?.(this.#dragged.item.id, this.#target.item.id)
    })
  }

  #aimAt(node: TreeNode | null): void {
    if (node === this.#target) return
    this.#target = node
    this.#rows.draw()
  }
}

const canOpen = ({ item, children }: TreeNode) => (children ? children.length > 0 : item.hasChildren)

/** The nodes, each followed by what is open below it. */
function visible(nodes: TreeNode[], found: TreeNode[] = []): TreeNode[] {
  for (const node of nodes) {
    found.push(node)
    if (node.open) visible(node.children!, found)
  }
  return found
}
