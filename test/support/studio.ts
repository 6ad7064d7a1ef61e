/**
 * Draws with the tools of any notation, without a page. UML is there; `await prepare('mindmap')` brings another one.
 *
 *     const studio = new Studio('MMMindmapDiagram')
 *     const [a, b] = [studio.draw('Node'), studio.draw('Node', { at: [200, 0, 300, 40] })]
 *     assert.equal(studio.refusal('Edge', a), 'Invalid connection (MMEdge)')
 */
import assert from 'node:assert/strict'
import type { MenuItem } from 'tessaly/ui/menu-helpers.js'
import { loadNotation, readJson } from './model.js'
import { TestWindow } from './window.js'

export interface Gesture {
  tail?: any
  head?: any
  at?: number[]
}

const starts: (() => void)[] = []
const groups: any[] = []
const items = new Map<string, MenuItem>()

/** Registers a notation's classes now, and everything else in each new studio. */
export async function prepare(notation: string): Promise<void> {
  const home = `extensions/essential/${notation}`
  if (notation !== 'common' && notation !== 'uml') await loadNotation(notation)
  starts.push((await import(`../../app/${home}/main.js`)).init)
  groups.push(...readJson(`${home}/toolbox/${notation}.json`))
  addItems(readJson(`${home}/menus/${notation}.json`).menu ?? [])
}

/** Several notations add to one submenu. */
function addItems(menu: MenuItem[]): void {
  for (const item of menu) {
    const known = items.get(item.id!)
    if (known?.submenu) known.submenu.push(...(item.submenu ?? []))
    else if (item.id) items.set(item.id, { ...item, ...(item.submenu && { submenu: [...item.submenu] }) })
    addItems(item.submenu ?? [])
  }
}

await prepare('common')
await prepare('uml')

export class Studio extends TestWindow {
  readonly home = this.add('UMLPackage', this.root, { name: 'Home' })
  selected: any[] = []

  constructor(diagram = 'UMLClassDiagram') {
    super()
    const select = (...views: any[]) => (this.selected = views)
    Object.assign(this.editor, {
      selectView: (view: any) => select(view),
      selectAdditionalView: (view: any) => select(...this.selected, view),
    })
    for (const start of starts) start()
    this.diagram = this.add(diagram, this.home)
  }

  get diagram(): any {
    return this.editor.diagram
  }

  set diagram(diagram: any) {
    this.editor.diagram = diagram
  }

  get alerts(): unknown[] {
    return this.shown.filter(([name]) => name === 'showAlertDialog').map(([, text]) => text)
  }

  get steps(): string[] {
    return this.repository._undoStack.items.map(each => each.name)
  }

  /** Those that the toolbox shows for the diagram, by their labels. */
  get tools(): string[] {
    const kind = this.diagram.getClassName()
    const shown = groups.filter(group => group['diagram-types']?.includes(kind) ?? true)
    return shown.flatMap(({ items }) => items.map(({ label }: any) => label))
  }

  /** Uses a tool as the toolbox does, from one view to another or at a place. */
  use(tool: string, { tail, head, at = [0, 0, 0, 0] }: Gesture = {}): any {
    const { diagram, editor } = this
    const { id, 'command-arg': argument } = this.#find(tool)
    const [x1, y1, x2, y2] = at
    const ends = { tailView: tail, headView: head, tailModel: tail?.model, headModel: head?.model }
    const options = { id, parent: diagram._parent, diagram, editor, x1, y1, x2, y2, ...ends }
    return this.factory.createModelAndView(Object.assign(options, structuredClone(argument)))
  }

  /** Those for the diagram come first: notations have tools of the same name. */
  #find(tool: string): any {
    const kind = this.diagram.getClassName()
    const isMeant = (group: any) => group['diagram-types']?.includes(kind)
    const ordered = [...groups.filter(isMeant), ...groups]
    const found = ordered.flatMap(({ items }) => items).find(({ label }) => label === tool)
    return found ?? assert.fail(`There is no tool "${tool}".`)
  }

  /** The same, with a look at the way back. */
  draw(tool: string, gesture?: Gesture): any {
    let made: any
    this.edit(() => (made = this.use(tool, gesture)))
    return made && this.live(made)
  }

  /** What the user reads when the tool refuses. Nothing may have changed. */
  refusal(tool: string, tail?: any, head?: any): string {
    const before = this.text()
    let reason: unknown
    try {
      this.use(tool, { tail, head })
    } catch (text) {
      reason = text
    }
    assert.equal(typeof reason, 'string', 'refused')
    assert.equal(this.text(), before)
    return reason as string
  }

  /** Drops an element from the explorer. */
  drop(model: any, containerView: any = null): any {
    const { diagram, editor } = this
    return this.factory.createViewOf({ diagram, editor, x: 40, y: 60, model, containerView })
  }

  /** The labels that a submenu shows for the element. */
  offers(submenu: string, element: any): string[] {
    this.selections.select(element ? [element] : [])
    const [, , visible] = this.menu
    return itemsOf(submenu)
      .filter(({ id }) => visible[id!])
      .map(({ label }) => label!)
  }

  choose({ command, 'command-arg': argument }: MenuItem): any {
    return this.run(command!, structuredClone(argument))
  }
}

/** What a submenu holds, of all notations that are there. */
export const itemsOf = (submenu: string): MenuItem[] => items.get(submenu)!.submenu!
