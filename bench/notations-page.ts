/** Runs in the program's window: a large diagram of a notation, drawn as its tools draw it. */
import { Canvas, type Diagram, pictures, type View } from 'tessaly/core/core.js'
import { files, join } from 'tessaly/platform/files.js'
import { measureInTurns } from './measure.js'

export * from './editing-page.js'

interface Drawn {
  /** The kind of diagram. */
  diagram: string
  /** All of it is in sight. */
  isWhole?: boolean
  /**
   * Each notation adds its nodes and edges through `add`, which fills in the diagram and a default
   * parent; whatever stands in `options` wins over those defaults.
   */
  draw(add: (id: string, options?: object) => any): void
}

/** A node at a place in rows. */
const at = (index: number, perRow: number, width: number, height: number, gap = 40) => {
  // Rows fill from the left and wrap after `perRow`. With 40 in a row, 160 by 150 and the usual
  // gap, index 41 is column 1 of row 1: x1 = 60 + 200 = 260 and y1 = 20 + 190 = 210, up to 420 and
  // 360.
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
      // Names both the surrounding view and its model, since a node within a lane or pool needs an
      // owner on either side. This parent replaces the default one that `drawDiagram` passes.
      const within = (view: View) => ({ containerView: view, parent: view.model })
      let before: any
      for (let lane = 0; lane < 10; lane++) {
        // Ten lanes of 100 fill the 1,000 of the pool exactly: lane 3 reaches from 300 to 400.
        const box = { x1: 43, y1: 100 * lane, x2: 13000, y2: 100 * lane + 100 }
        const home = add('BPMNLane', { ...box, ...within(pool) })
        for (let i = 0; i < 100; i++) {
          // Tasks are 88 wide with 40 between them. The last one, i = 99, ends at 188 + 12,672 =
          // 12,860, still inside the lane that ends at 13,000.
          const place = { x1: 100 + 128 * i, y1: 100 * lane + 24, x2: 188 + 128 * i, y2: 100 * lane + 72 }
          const task = add('BPMNTask', { ...place, ...within(home) })
          // `before` still holds the last task of the previous lane when a new lane begins, so the
          // first task of a lane gets no flow. That makes 99 flows in a lane.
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
        // The columns are made without the factory, so each has to be told its `_parent` here.
        entity.columns = Array.from({ length: 8 }, (_, i) =>
          Object.assign(new type.ERDColumn(), { name: `column${i}`, type: 'INTEGER', _parent: entity }),
        )
      }
      const entities = Array.from({ length: 1000 }, (_, i) =>
        add('ERDEntity', { ...at(i, 40, 160, 150), modelInitializer: addColumns }),
      )
      for (let i = 0; i < 1500; i++) {
        // The first 999 relationships chain each entity to the next. From i = 999 on, the tail
        // starts again at 0 and the head is 40 further, which is the entity right below: i = 1000
        // joins entity 1 with entity 41.
        const tail = i % 999
        add('ERDRelationship', between(entities[tail], entities[Math.min(999, tail + (i < 999 ? 1 : 40))]))
      }
    },
  },
  '1,000 blocks with parts, ports and values': {
    diagram: 'SysMLBlockDefinitionDiagram',
    draw(add) {
      const addProperties = (block: any) => {
        // Parts and values are of the same type and differ only in the field that holds them. With
        // two of each kind, a block owns six elements.
        for (const [kind, field] of [
          ['SysMLProperty', 'parts'],
          ['SysMLPort', 'ports'],
          ['SysMLProperty', 'values'],
        ])
          block[field] = ['a', 'b'].map(name => Object.assign(new type[kind](), { name, _parent: block }))
      }
      // Turns off the suppression of all three compartments, so that the parts, ports and values
      // are there to be drawn.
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
  '1,000 C4 containers': {
    diagram: 'C4Diagram',
    isWhole: true,
    draw(add) {
      for (let i = 0; i < 1000; i++) add('C4Container', at(i, 40, 96, 64))
    },
  },
  '1,000 AWS services in 30 groups': {
    diagram: 'AWSDiagram',
    isWhole: true,
    draw(add) {
      const icons = files.list(join(app.getAppPath(), 'resources/assets/aws/service-icons'))
      const groups = Array.from({ length: 30 }, (_, i) => add('AWSGroup', at(i, 6, 880, 620)))
      for (let i = 0; i < 1000; i++) {
        const containerView = groups[i % 30]
        // Services are dealt out to the groups in turn, and the rounded quotient is the place
        // within the group. Service 31 goes to group 1 at place 1, so x1 = 60 + 138 = 198 and y1 =
        // 20, counted from the corner of the group and 40 lower.
        const { x1, y1 } = at(Math.floor(i / 30), 6, 48, 48, 90)
        const [x, y] = [containerView.left + x1, containerView.top + y1 + 40]
        // The icons repeat from the start when there are fewer files than services.
        const modelInitializer = (service: any) => (service.icon = icons[i % icons.length])
        const place = { x1: x, y1: y, x2: x + 48, y2: y + 48 }
        add('AWSService', { ...place, containerView, parent: containerView.model, modelInitializer })
      }
    },
  },
}

export const titles = () => Object.keys(notations)

/** Draws it in the project that is open. */
function drawDiagram(title: string): Diagram {
  const { diagram: id, draw } = notations[title]
  app.factory.createDiagram({ id, parent: app.project.getProject() })
  // Relies on the new diagram having become the current one, so nothing may open another in
  // between.
  const diagram = app.diagrams.getCurrentDiagram()!
  draw((id, options) => app.factory.createModelAndView({ id, diagram, parent: diagram._parent, ...options }))
  return diagram
}

/** At which zoom all of a diagram can be seen. */
function fittingZoom(diagram: Diagram): number {
  const { element, canvas } = app.diagrams.getEditor()
  const { width, height } = element.getBoundingClientRect()
  const { x2, y2 } = diagram.getBoundingBox(canvas)
  // Measures from the origin to the far corner, not just the box itself, because the view starts
  // at 0, 0. A diagram never gets enlarged: one that ends at 6,000 in a width of 1,200 gives at
  // most 0.2, a tiny one gives 1.
  return Math.min(1, width / x2, height / y2)
}

/** Answers where the first node that can be dragged lies in the window. */
export function open(title: string): { x: number; y: number } {
  app.project.newProject()
  const diagram = drawDiagram(title)
  const editor = app.diagrams.getEditor()
  const zoom = notations[title].isWhole ? fittingZoom(diagram) : 1
  app.diagrams.setZoomLevel(zoom)
  editor.setOrigin(0, 0)
  // The pattern passes over pools, lanes and groups, which merely surround the nodes to be
  // dragged.
  const node: any = diagram.ownedViews.find(each =>
    /Task|Entity|Node|Process|Block|Container|Service/.test(each.getClassName()),
  )
  const { x, y } = editor.element.getBoundingClientRect()
  const { x: left, y: top } = editor.getOrigin()
  // Goes from diagram to window coordinates: the zoom applies to origin and node, but not to the
  // place of the editor. The point lies 12 and 8 diagram units inside the top left corner, so at
  // zoom 0.5 a node at 60 is pressed 36 pixels from the editor's edge.
  return { x: x + zoom * (left + node.left + 12), y: y + zoom * (top + node.top + 8) }
}

/** How long some diagrams take, wholly in sight, until their pixels can be read. */
export async function timeRepaints(...titles: string[]): Promise<number[]> {
  app.project.newProject()
  const { width, height } = app.diagrams.getEditor().element
  const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!
  const repaints = titles.map(title => {
    const diagram = drawDiagram(title)
    const canvas = new Canvas(context)
    canvas.zoomFactor.setScale(fittingZoom(diagram))
    return () => {
      context.clearRect(0, 0, width, height)
      diagram.drawDiagram(canvas)
      // Reading a pixel makes the browser finish the drawing; otherwise the time might cover no
      // more than queueing the commands.
      context.getImageData(0, 0, 1, 1)
    }
  })
  // An untimed round asks for the pictures that the diagrams use. Only when these are ready does
  // the timing start, so that loading does not count.
  for (const repaint of repaints) repaint()
  await pictures.ready()
  return measureInTurns(repaints, 31)
}
