import { make } from '../dom.js'
import { glide } from './glide.js'
import { rowAfterKey, TypedLetters } from './row-keys.js'
import { VirtualRows } from './virtual-rows.js'

export interface TreeItem {
  id: string
  text: string
  /** Style classes of the icon. */
  icon: string
  hasChildren: boolean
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

interface TreeNode extends TreeItem {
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
  readonly #top: TreeNode[]
  /** The nodes whose parents are all open, in the order shown. */
  #shown: TreeNode[]
  #selected: TreeNode | null = null
  #dragged: TreeNode | null = null
  #target: TreeNode | null = null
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
    this.#shown = [...this.#top]
    this.#rows = new VirtualRows(element, {
      count: () => this.#shown.length,
      make: () => this.#makeRow(),
      fill: (row, index) => this.#fillRow(row, this.#shown[index]!),
    })
    this.#listen()
    this.#rows.draw()
  }

  get selected(): string | null {
    return this.#selected?.id ?? null
  }

  /** The item that is being dragged, also while the pointer is over something else in the page. */
  get dragged(): string | null {
    return this.#dragged?.id ?? null
  }

  has(id: string): boolean {
    return this.#nodes.has(id)
  }

  /** Whether an item's children are in the tree already. */
  isLoaded(id: string): boolean {
    return Boolean(this.#nodes.get(id)?.children)
  }

  select(id: string | null): void {
    this.#selected = id === null ? null : (this.#nodes.get(id) ?? null)
    this.#rows.changed()
  }

  expand(id: string): void {
    const node = this.#nodes.get(id)
    if (!node?.hasChildren || node.open) return
    this.#open(node)
    this.#show(node)
  }

  collapse(id: string): void {
    const node = this.#nodes.get(id)
    if (!node?.open) return
    node.open = false
    this.#show(node)
  }

  /** Opens every item that the tree holds now; what comes in by that stays closed. */
  expandAll(): void {
    for (const node of [...this.#nodes.values()]) if (node.hasChildren) this.#open(node)
    this.#shown = visible(this.#top)
    this.#rows.changed()
  }

  collapseAll(): void {
    for (const node of this.#nodes.values()) node.open = false
    this.#shown = [...this.#top]
    this.#rows.changed()
  }

  /** Adds an item below a parent (null: at the top), before a sibling (null: at the end). */
  insert(item: TreeItem, parentId: string | null, beforeId: string | null): void {
    if (this.#nodes.has(item.id)) return
    const parent = parentId === null ? null : (this.#nodes.get(parentId) ?? null)
    if (parent) parent.hasChildren = true
    this.#rows.changed()
    if (parent && !parent.children) return // it comes in when the parent opens
    const siblings = parent ? parent.children! : this.#top
    const before = beforeId === null ? null : (this.#nodes.get(beforeId) ?? null)
    const node = this.#makeNode(item, parent)
    siblings.splice(before ? siblings.indexOf(before) : siblings.length, 0, node)
    const parentRow = parent ? this.#shown.indexOf(parent) : 0
    if (parentRow >= 0 && parent?.open !== false) {
      const end = parent ? this.#endOf(parentRow) : this.#shown.length
      this.#shown.splice(before ? this.#shown.indexOf(before) : end, 0, node)
    }
  }

  remove(id: string): void {
    const node = this.#nodes.get(id)
    if (!node) return
    const row = this.#shown.indexOf(node)
    if (row >= 0) this.#shown.splice(row, this.#endOf(row) - row)
    const { parent } = node
    const siblings = parent ? parent.children! : this.#top
    siblings.splice(siblings.indexOf(node), 1)
    if (parent && siblings.length === 0) parent.hasChildren = parent.open = false
    this.#forget(node)
    this.#rows.changed()
  }

  /** Gives an item a new text, icon or mark that it has children. */
  update(item: TreeItem): void {
    const node = this.#nodes.get(item.id)
    if (!node) return
    const { text, icon, hasChildren } = item
    Object.assign(node, { text, icon, hasChildren })
    this.#rows.changed()
  }

  /** Scrolls until the item stands at the upper edge. */
  scrollTo(id: string): void {
    const row = this.#shown.indexOf(this.#nodes.get(id)!)
    if (row < 0) return
    this.#rows.draw()
    glide(this.element, row * this.#rows.height)
  }

  #makeNode(item: TreeItem, parent: TreeNode | null): TreeNode {
    const node = { ...item, parent, children: null, open: false, level: parent ? parent.level + 1 : 1 }
    this.#nodes.set(item.id, node)
    return node
  }

  #load(parent: TreeNode | null): TreeNode[] {
    return this.options.children(parent?.id ?? null).map(item => this.#makeNode(item, parent))
  }

  #open(node: TreeNode): void {
    node.children ??= this.#load(node)
    node.open = true
  }

  #forget(node: TreeNode): void {
    this.#nodes.delete(node.id)
    if (this.#selected === node) this.#selected = null
    for (const child of node.children ?? []) this.#forget(child)
  }

  /** The row after a row's last descendant. */
  #endOf(row: number): number {
    const { level } = this.#shown[row] ?? { level: 0 }
    let end = row + 1
    while (end < this.#shown.length && this.#shown[end]!.level > level) end++
    return end
  }

  /** Brings the rows below a node up to date after it opened or closed. */
  #show(node: TreeNode): void {
    const row = this.#shown.indexOf(node)
    if (row >= 0) {
      const below = node.open ? visible(node.children!) : []
      this.#shown = [...this.#shown.slice(0, row + 1), ...below, ...this.#shown.slice(this.#endOf(row))]
    }
    this.#rows.changed()
  }

  #choose(node: TreeNode): void {
    this.#selected = node
    this.#rows.reveal(this.#shown.indexOf(node))
    this.#rows.draw()
    this.options.selected?.(node.id)
  }

  #makeRow(): HTMLElement {
    const row = make('div', 'tree-row', make('i'), make('i'), make('span', 'tree-text'))
    row.role = 'treeitem'
    row.draggable = Boolean(this.options.accepts)
    return row
  }

  #fillRow(row: HTMLElement, node: TreeNode): void {
    const [arrow, icon, text] = row.children as unknown as [HTMLElement, HTMLElement, HTMLElement]
    const isSelected = node === this.#selected
    row.style.setProperty('--level', String(node.level - 1))
    row.classList.toggle('drop-target', node === this.#target)
    row.ariaLevel = String(node.level)
    row.ariaSelected = String(isSelected)
    row.ariaExpanded = node.hasChildren ? String(node.open) : null
    arrow.className = node.hasChildren ? 'tree-arrow' : 'tree-arrow none'
    if (icon.className !== node.icon) icon.className = node.icon
    if (text.textContent !== node.text) text.textContent = node.text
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
    return this.#shown[this.#rows.indexOf(event)] ?? null
  }

  #listen(): void {
    const { element, options } = this
    element.addEventListener('mousedown', event => {
      const node = this.#nodeAt(event)
      if (node && event.button === 2) this.#choose(node)
    })
    element.addEventListener('click', event => {
      const node = this.#nodeAt(event)
      if (!node) return
      element.focus({ preventScroll: true })
      const onArrow = (event.target as Element).classList.contains('tree-arrow')
      if (onArrow && node.hasChildren) this.#toggle(node)
      else this.#choose(node)
    })
    element.addEventListener('dblclick', event => {
      const onArrow = (event.target as Element).classList.contains('tree-arrow')
      if (this.#nodeAt(event) && this.#selected && !onArrow) options.activated?.(this.#selected.id)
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
    if (node.open) this.collapse(node.id)
    else this.expand(node.id)
  }

  #onKey(event: KeyboardEvent): void {
    const rows = this.#shown
    const node = this.#selected
    const row = node ? rows.indexOf(node) : -1
    let next = rowAfterKey(event.key, row, rows.length, this.#rows.page)
    if (event.key === 'Enter') {
      if (node) this.options.activated?.(node.id)
      return
    }
    if (event.key === 'ArrowRight' && node?.hasChildren) {
      if (node.open) next = row + 1
      else this.expand(node.id)
    } else if (event.key === 'ArrowLeft' && node) {
      if (node.open) this.collapse(node.id)
      else if (node.parent) next = rows.indexOf(node.parent)
    } else if (next === undefined) {
      next = this.#letters.find(event, row, rows.length, index => rows[index]!.text)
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
      event.dataTransfer!.setData('text/plain', node.text)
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
      const accepted = target && target !== source && options.accepts!(source.id, target.id)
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
      if (this.#target) options.dropped?.(this.#dragged.id, this.#target.id)
    })
  }

  #aimAt(node: TreeNode | null): void {
    if (node === this.#target) return
    this.#target = node
    this.#rows.draw()
  }
}

/** The nodes, each followed by what is open below it. */
function visible(nodes: TreeNode[], found: TreeNode[] = []): TreeNode[] {
  for (const node of nodes) {
    found.push(node)
    if (node.open) visible(node.children!, found)
  }
  return found
}
