import type { Diagram } from '../core/diagram.js'
import type { Point } from '../core/graphics/point.js'
import type { Repository } from '../core/project/repository.js'
import { NodeView } from '../core/views/node-view.js'
import { View } from '../core/views/view.js'
import type { CommandManager } from '../engine/command-manager.js'
import { rememberDrawn } from '../engine/consequences/consequences.js'
import type { CreationOptions } from '../notation/creation-options.js'
import type { DiagramEditor } from '../ui/diagram-editor.js'
import type { DiagramManager } from '../ui/diagram-manager.js'
import { find, make, pageId } from '../ui/dom.js'
import { buildFragment } from '../ui/fragments.js'
import { CreateHandler, type DrawCallback } from '../ui/mouse-handlers/create-handler.js'
import type { Handler } from '../ui/mouse-handlers/handler.js'
import { SelectHandler } from '../ui/mouse-handlers/select-handler.js'
import type { QuickeditManager } from '../ui/quickedit-manager.js'
import { addScrollerShadow } from '../ui/view-utils.js'
import { makeSection, type Section } from '../ui/widgets/section.js'
import { reportFailure } from '../utils/guarded.js'
import { HideableView } from './hideable-view.js'

/** One group of a toolbox file. */
export interface ToolGroup {
  id: string
  label: string
  /** The classes of the diagrams that offer the group; all diagrams do without it. */
  'diagram-types'?: string[]
  /** The classes of the diagrams with which it opens by itself. */
  'auto-expands'?: string[]
  items: ToolItem[]
}

export interface ToolItem {
  /** Also says what the command creates. */
  id: string
  label: string
  /** The style class of the icon. */
  icon: string
  /** How the user draws it. */
  rubberband: 'rect' | 'line' | 'point'
  /** Gets the creation options; `factory:create-model-and-view` without one. */
  command?: string
  /** Creation options that win over those of the gesture. */
  'command-arg'?: CreationOptions
}

type Gesture = Required<Pick<CreationOptions, 'x1' | 'y1' | 'x2' | 'y2' | 'from' | 'to'>>

type DiagramClass = string | (new () => Diagram)

interface Group {
  section: Section
  /** Without buttons yet: most diagrams never show most groups. */
  waiting: ToolItem[]
  diagramTypes: any[] | null
  autoExpands: any[]
}

/** The tool that isn't in any file. */
const SELECT = 'toolbox-select'

/**
 * The tools that draw new elements on the current diagram. What they are stands in the extensions' files. Announces
 * `activeHandlerChanged` (the tool in the user's hand).
 */
export class ToolboxView extends HideableView {
  repository: Repository
  diagramManager: DiagramManager
  commandManager: CommandManager
  quickeditManager: QuickeditManager

  readonly #groups = new Map<string, Group>()
  readonly #handlers = new Map<string, Handler>()
  #content: HTMLElement
  #selectButton: HTMLElement
  /** The button of the tool in the user's hand. */
  #active: HTMLElement | null = null
  #isLocked = false

  constructor() {
    super('toolbox', 'Toggle Toolbox')
  }

  htmlReady(): void {
    super.htmlReady()
    const panel = buildFragment('toolbox')
    this.#content = find(panel, '.view-content')
    this.#selectButton = find(panel, '.select')
    this.#selectButton.addEventListener('click', () => this.selectItem())
    this.element.append(panel)
    addScrollerShadow(find(panel, '.view-body'), this.#content, true)
  }

  appReady(): void {
    super.appReady()
    this.#handlers.set(SELECT, new SelectHandler())
    this.selectItem()
    document.body.addEventListener('keydown', ({ key }) => {
      if (key === 'Escape') this.selectItem()
    })
  }

  /** Adds the groups of a toolbox file. */
  add(template: ToolGroup[]): void {
    for (const group of template) {
      this.addGroup(group.id, group.label, group['diagram-types'], group['auto-expands'])
      for (const item of group.items) this.#addItem(group.id, item)
    }
  }

  /** Takes the diagrams' classes or their names; those that nobody has registered yet are left out. */
  addGroup(
    groupId: string,
    title: string,
    diagramTypes?: DiagramClass[] | null,
    autoExpands?: DiagramClass[],
  ): void {
    const section = makeSection(title)
    section.element.id = pageId('toolbox-group', groupId)
    section.body.role = 'toolbar'
    section.body.ariaLabel = title
    section.body.ariaOrientation = 'vertical'
    section.body.setAttribute('focusgroup', 'toolbar block')
    section.header.addEventListener('click', () => this.selectItem())
    section.element.hidden = true // until there is a diagram
    this.#content.append(section.element)
    this.#groups.set(groupId, {
      section,
      waiting: [],
      diagramTypes: diagramTypes ? classesOf(diagramTypes) : null,
      autoExpands: classesOf(autoExpands ?? []),
    })
  }

  addItem(
    id: string,
    groupId: string,
    title: string,
    iconClass: string,
    rubberband: ToolItem['rubberband'],
    command?: string,
    commandArg?: CreationOptions,
  ): void {
    const item = { id, label: title, icon: iconClass, rubberband, command, 'command-arg': commandArg }
    this.#addItem(groupId, item)
  }

  /** Items of one identifier share the tool of the first. */
  #addItem(groupId: string, item: ToolItem): void {
    const group = this.#groups.get(groupId)!
    group.waiting.push(item)
    if (!group.section.element.hidden) this.#fill(group)
    if (this.#handlers.has(item.id)) return
    const draw: DrawCallback = (_id, editor, x1, y1, x2, y2, from, to) =>
      this.#create(item, editor, { x1, y1, x2, y2, from, to })
    this.#handlers.set(item.id, new CreateHandler(item.id, item.rubberband, draw))
  }

  #fill({ section, waiting }: Group): void {
    section.body.append(...waiting.splice(0).map(item => this.#buttonFor(item)))
  }

  #buttonFor({ id, icon, label }: ToolItem): HTMLElement {
    const button = make('button', 'tool', make('i', `tessaly-icon ${icon}`), make('span', 'row-text', label))
    button.id = pageId('toolbox-item', id)
    button.ariaPressed = 'false'
    button.addEventListener('click', () => {
      if (button !== this.#active) this.#take(id, button)
      else if (this.#isLocked) this.selectItem()
      else this.setActiveItemLock(true)
    })
    return button
  }

  /** Offers what fits the diagram. Groups that are open stay so. */
  setDiagram(diagram: Diagram | null): void {
    const isOneOf = (classes: any[]) => classes.some(each => diagram instanceof each)
    this.#selectButton.hidden = !diagram
    for (const group of this.#groups.values()) {
      const { section, diagramTypes, autoExpands } = group
      section.element.hidden = !diagram || (diagramTypes !== null && !isOneOf(diagramTypes))
      if (!section.element.hidden) this.#fill(group)
      if (isOneOf(autoExpands)) section.element.open = true
    }
  }

  /** Gives the user the tool of an item, or the one for selecting. */
  setActiveItem(itemId: string): void {
    this.#take(itemId, this.#buttonOf(itemId))
  }

  /** A locked tool stays in the user's hand after it has drawn something. */
  setActiveItemLock(locked: boolean): void {
    this.#isLocked = locked
    this.#active?.querySelector('.lock')?.remove()
    if (locked) this.#active?.append(lockMark())
  }

  /** Marks an item without taking up its tool; without one the user selects again. */
  selectItem(itemId = SELECT): void {
    if (itemId === SELECT) this.setActiveItem(SELECT)
    else this.#mark(this.#buttonOf(itemId))
  }

  expandGroup(groupId: string): void {
    this.#openGroup(groupId, true)
  }

  collapseGroup(groupId: string): void {
    this.#openGroup(groupId, false)
  }

  getHandler(id: string): Handler | undefined {
    return this.#handlers.get(id)
  }

  #openGroup(groupId: string, open: boolean): void {
    const group = this.#groups.get(groupId)
    if (group) group.section.element.open = open
  }

  #buttonOf(itemId: string): HTMLElement | null {
    if (itemId === SELECT) return this.#selectButton
    for (const group of this.#groups.values())
      if (group.waiting.some(({ id }) => id === itemId)) this.#fill(group)
    return document.getElementById(pageId('toolbox-item', itemId))
  }

  #take(itemId: string, button: HTMLElement | null): void {
    this.setActiveItemLock(false)
    this.#active = button
    this.#mark(button)
    const handler = this.getHandler(itemId) ?? null
    this.diagramManager.setActiveHandler(handler)
    this.emit('activeHandlerChanged', handler)
  }

  #mark(button: HTMLElement | null): void {
    for (const marked of this.element.querySelectorAll('[aria-pressed="true"]')) marked.ariaPressed = 'false'
    if (button) button.ariaPressed = 'true'
  }

  /** Runs when the user has drawn the outline of a new element. */
  #create(item: ToolItem, editor: DiagramEditor, gesture: Gesture): void {
    const diagram = editor.diagram!
    const viewAt = ({ x, y }: Point) => diagram.getViewAt(editor.canvas, x, y, true)
    const [tailView, headView] = [viewAt(gesture.from), viewAt(gesture.to)]
    const options: CreationOptions = {
      ...{ id: item.id, ...gesture, editor, diagram, parent: diagram._parent, tailView, headView },
      ...{ tailModel: tailView?.model ?? null, headModel: headView?.model ?? null },
      ...item['command-arg'],
    }
    try {
      const created = this.commandManager.execute(item.command ?? 'factory:create-model-and-view', options)
      const [width, height] = [Math.abs(options.x2! - options.x1!), Math.abs(options.y2! - options.y1!)]
      const isDrawn = item.rubberband === 'rect' && width > 0 && height > 0
      if (isDrawn && created instanceof NodeView) rememberDrawn(created, { width, height })
      if (created instanceof View) this.#openQuickedit(created)
    } catch (error) {
      reportFailure(error)
    }
    if (!this.#isLocked) this.selectItem()
  }

  /** Everybody hears of the new view first, but no key that the user presses comes before. */
  #openQuickedit({ _id }: View): void {
    queueMicrotask(() => {
      const view = this.repository.get(_id)
      if (view instanceof View) this.quickeditManager.open(view)
    })
  }
}

function lockMark(): HTMLElement {
  const mark = make('i', 'tessaly-icon icon-tool-lock lock')
  mark.role = 'img'
  mark.ariaLabel = 'Locked'
  return mark
}

const classesOf = (classes: DiagramClass[]) =>
  classes.flatMap(each => (typeof each === 'string' ? (type[each] ?? []) : each))
