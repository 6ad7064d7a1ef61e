/**
 * What commands find in a window, without a page: the real managers, and noted what the user and the host would get.
 */
import './fake-host.js'

import { registerCommands } from 'tessaly/commands/commands.js'
import { Canvas, Point, Rect } from 'tessaly/core/core.js'
import { CommandManager } from 'tessaly/engine/command-manager.js'
import { SelectionManager } from 'tessaly/engine/selection-manager.js'
import { Placement } from 'tessaly/ui/placement.js'
import { sent } from './fake-host.js'
import { loadNotation, sketch } from './model.js'
import { TestProject } from './project.js'
import { RecordingContext } from './recording-context.js'

await loadNotation(sketch)

class FakeElement {
  matches = () => true
}
Object.assign(globalThis, {
  HTMLElement: FakeElement,
  document: { activeElement: null, getElementById: () => null },
})

/** Puts the cursor into a text field, or takes it out. */
export const typeText = (isTyping: boolean) =>
  Object.assign(document, { activeElement: isTyping ? new FakeElement() : null })

export class TestWindow extends TestProject {
  /** Dialogs, notices and what else the user was shown, each with its values. */
  readonly shown: unknown[][] = []
  /** What the user answers to the next dialogs. */
  readonly answers: unknown[] = []
  readonly selections = new SelectionManager()
  readonly editor = {
    diagram: null as any,
    canvas: new Canvas(new RecordingContext()),
    getCenter: () => new Point(500, 400),
    scrollCenterTo: this.#note('scrollCenterTo'),
  }
  /** Enabled, checked and visible menu items. */
  menu: Record<string, boolean>[] = [{}, {}, {}]

  constructor() {
    super()
    sent.length = 0
    const note = (name: string) => this.#note(name)
    const noteAll = () => new Proxy({}, { get: (_, name) => note(String(name)) })
    const { editor, menu } = this
    Object.assign(app, {
      on: () => {},
      platform: 'linux',
      config: { defaultTemplate: 'Default.mdj' },
      getAppPath: () => '/app',
      project: this.manager,
      engine: this.engine,
      factory: this.factory,
      clipboard: this.clipboard,
      selections: this.selections,
      commands: new CommandManager(),
      dialogs: noteAll(),
      toast: noteAll(),
      modelExplorer: noteAll(),
      elementPickerDialog: noteAll(),
      elementListPickerDialog: noteAll(),
      menu: {
        updateStates: (visible: object | null, enabled: object | null, checked: object | null) => {
          for (const [kind, states] of [enabled, checked, visible].entries())
            Object.assign(menu[kind], states)
        },
      },
      diagrams: {
        on: () => {},
        getCurrentDiagram: () => editor.diagram,
        setCurrentDiagram: (diagram: any) => (editor.diagram = diagram),
        getEditor: () => editor,
        deselectAll: () => editor.diagram?.deselectAll(),
        closeDiagram: note('closeDiagram'),
        selectInDiagram: note('selectInDiagram'),
        repaint() {},
        getDiagramArea: () => new Rect(0, 0, 1000, 800),
      },
    })
    app.quickedits = Object.assign(new Placement(), { diagramManager: app.diagrams }) as any
    registerCommands()
  }

  run(command: string, ...values: unknown[]): any {
    return app.commands.execute(command, ...values)
  }

  /** Selects views as a click on the diagram does. */
  select(...views: any[]): void {
    this.editor.diagram.deselectAll()
    for (const view of views) this.editor.diagram.selectView(view)
    this.selections.selectViews(views)
  }

  #note(name: string) {
    return (...values: unknown[]) => {
      this.shown.push([name, ...values])
      return this.answers.shift()
    }
  }
}
