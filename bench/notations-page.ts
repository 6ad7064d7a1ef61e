/** Runs in the program's window: a large diagram of a notation, drawn as its tools draw it. */
import type { View } from 'tessaly/core/core.js'

export * from './editing-page.js'

interface Drawn {
  /** The kind of diagram. */
  diagram: string
  draw(add: (id: string, options?: object) => any): void
}

/** A node at a place in rows. */
const at = (index: number, perRow: number, width: number, height: number, gap = 40) => {
  const x1 = 60 + (index % perRow) * (width + gap)
  const y1 = 20 + Math.floor(index / perRow) * (height + gap)
  return { x1, y1, x2: x1 + width, y2: y1 + height }
}
const between = (tail: any, head: any) => app.quickedits.getEdgeViewOption(tail, head)

const notations: Record<string, Drawn> = {
  '1,000 tasks in ten lanes': {
    diagram: 'BPMNDiagram',
    draw(add) {
      const pool = add('BPMNParticipant', { x1: 20, y1: 0, x2: 13000, y2: 1000 })
      const within = (view: View) => ({ containerView: view, parent: view.model })
      let before: any
      for (let lane = 0; lane < 10; lane++) {
        const box = { x1: 43, y1: 100 * lane, x2: 13000, y2: 100 * lane + 100 }
        const home = add('BPMNLane', { ...box, ...within(pool) })
        for (let i = 0; i < 100; i++) {
          const place = { x1: 100 + 128 * i, y1: 100 * lane + 24, x2: 188 + 128 * i, y2: 100 * lane + 72 }
          const task = add('BPMNTask', { ...place, ...within(home) })
          if (i > 0) add('BPMNSequenceFlow', between(before, task))
          before = task
        }
      }
    },
  },
  '1,000 entities of eight columns and 1,500 relationships': {
    diagram: 'ERDDiagram',
    draw(add) {
      const addColumns = (entity: any) => {
        entity.columns = Array.from({ length: 8 }, (_, i) =>
          Object.assign(new type.ERDColumn(), { name: `column${i}`, type: 'INTEGER', _parent: entity }),
        )
      }
      const entities = Array.from({ length: 1000 }, (_, i) =>
        add('ERDEntity', { ...at(i, 40, 160, 150), modelInitializer: addColumns }),
      )
      for (let i = 0; i < 1500; i++) {
        const tail = i % 999
        add('ERDRelationship', between(entities[tail], entities[Math.min(999, tail + (i < 999 ? 1 : 40))]))
      }
    },
  },
  '1,000 blocks with parts, ports and values': {
    diagram: 'SysMLBlockDefinitionDiagram',
    draw(add) {
      const addProperties = (block: any) => {
        for (const [kind, field] of [
          ['SysMLProperty', 'parts'],
          ['SysMLPort', 'ports'],
          ['SysMLProperty', 'values'],
        ])
          block[field] = ['a', 'b'].map(name => Object.assign(new type[kind](), { name, _parent: block }))
      }
      const viewInitializer = (view: any) =>
        Object.assign(view, { suppressParts: false, suppressPorts: false, suppressValues: false })
      const blocks = Array.from({ length: 1000 }, (_, i) =>
        add('SysMLBlock', { ...at(i, 40, 120, 150), modelInitializer: addProperties, viewInitializer }),
      )
      for (let i = 1; i < 1000; i++) add('UMLAssociation', between(blocks[i - 1], blocks[i]))
    },
  },
  '1,000 ideas of a mind map': {
    diagram: 'MMMindmapDiagram',
    draw(add) {
      const ideas = Array.from({ length: 1000 }, (_, i) => add('MMNode', at(i, 40, 100, 40)))
      for (let i = 1; i < 1000; i++) add('MMEdge', between(ideas[i - 1], ideas[i]))
    },
  },
  '1,000 processes with their data flows': {
    diagram: 'DFDDiagram',
    draw(add) {
      const processes = Array.from({ length: 1000 }, (_, i) => add('DFDProcess', at(i, 40, 120, 56)))
      for (let i = 1; i < 1000; i++) add('DFDDataFlow', between(processes[i - 1], processes[i]))
    },
  },
}

export const titles = () => Object.keys(notations)

/** Answers where the first node that can be dragged lies in the window. */
export function open(title: string): { x: number; y: number } {
  const { diagram: id, draw } = notations[title]
  app.project.newProject()
  app.factory.createDiagram({ id, parent: app.project.getProject() })
  const diagram: any = app.diagrams.getCurrentDiagram()
  draw((id, options) => app.factory.createModelAndView({ id, diagram, parent: diagram._parent, ...options }))
  const editor = app.diagrams.getEditor()
  const node = diagram.ownedViews.find((each: any) =>
    /Task|Entity|Node|Process|Block/.test(each.getClassName()),
  )
  const { x, y } = editor.element.getBoundingClientRect()
  const { x: left, y: top } = editor.getOrigin()
  return { x: x + left + node.left + 12, y: y + top + node.top + 8 }
}
