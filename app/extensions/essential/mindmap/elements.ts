/*
 * Defines the diagram, node and edge views of mind maps and registers them as the module loads, so
 * importing it is enough to make them known. Nodes and edges take their look by key in the
 * constructor.
 */
import { Diagram, EdgeView, type Element, isA, registerTypes, type View } from 'tessaly/core/core.js'
import { roundBox } from 'tessaly/core/views/figures.js'
import { NamedNodeView, type Shape, takeLook } from 'tessaly/notation/notation.js'

export class MMMindmapDiagram extends Diagram {
  layoutDirection = Diagram.LD_LR

  canAcceptModel(model: Element): boolean {
    return isA(model, 'Hyperlink', 'Diagram', 'MMNode', 'MMEdge')
  }
}

/**
 * One shape object serves all ideas, so a change to it shows on each of them.
 */
const idea: Shape = { figure: roundBox(() => 14), hasShadow: true }

export class MMNodeView extends NamedNodeView {
  static padding: [number, number] = [8, 6]

  constructor() {
    super()
    takeLook(this, 'mindmap.node')
  }

  getShape(): Shape {
    return idea
  }
}

export class MMEdgeView extends EdgeView {
  constructor() {
    super()
    takeLook(this, 'mindmap.edge')
  }

  canConnectTo(view: View): boolean {
    return isA(view.model, 'MMElement')
  }
}

registerTypes(MMMindmapDiagram, MMNodeView, MMEdgeView)
