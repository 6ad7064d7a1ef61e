/*
 * Defines the flowchart elements, their diagram and the views that draw them, then registers the
 * classes by name. A node view takes its class name apart to find both its look and its row in the
 * table of shapes, so one view class serves many symbols. Flows are found as FCFlow relationships
 * from or to an element.
 */
import {
  type Canvas,
  Diagram,
  EdgeView,
  type Element,
  ExtensibleModel,
  isA,
  registerTypes,
  type View,
} from 'tessaly/core/core.js'
import {
  NamedEdgeView,
  NamedNodeView,
  relationshipsFrom,
  relationshipsTo,
  type Shape,
  takeLook,
} from 'tessaly/notation/notation.js'
import { shapes } from './shapes.js'

export class FCModelElement extends ExtensibleModel {
  getDisplayClassName(): string {
    return this.getClassName().slice('FC'.length)
  }

  getIncomingFlows(): Element[] {
    return relationshipsTo(this, 'FCFlow')
  }

  getOutgoingFlows(): Element[] {
    return relationshipsFrom(this, 'FCFlow')
  }
}

export class FCFlowchartDiagram extends Diagram {
  layoutDirection = Diagram.LD_BT

  getDisplayClassName(): string {
    return 'FlowchartDiagram'
  }

  canAcceptModel(model: Element): boolean {
    return isA(model, 'Hyperlink', 'Diagram', 'FCModelElement', 'FCFlow')
  }
}

/** The class of each symbol comes from the metamodel, its look from the table of shapes. */
export class FCGeneralNodeView extends NamedNodeView {
  constructor() {
    super()
    // FCPredefinedProcessView gives flowchart.predefined-process. MultiDocument is respelled
    // first, or its look would be sought as multi-document; the table of shapes keeps the capital
    // D.
    const kind = this.#kind.replace('MultiDocument', 'Multidocument')
    takeLook(this, `flowchart.${kind.replace(/(?!^)[A-Z]/g, '-$&').toLowerCase()}`)
  }

  get #kind(): string {
    return this.getClassName().slice('FC'.length, -'View'.length)
  }

  getShape(): Shape {
    return shapes[this.#kind] ?? super.getShape()
  }

  /** Circles stay round. */
  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    // Runs after the inherited sizing, whose result it cuts to the shorter side: 80 by 50 becomes
    // 50 by 50.
    if (isA(this, 'FCOrView', 'FCSummingJunctionView')) {
      this.width = this.height = Math.min(this.width, this.height)
    }
  }

  canDelete(): boolean {
    return false
  }
}

export class FCGeneralEdgeView extends NamedEdgeView {
  headEndStyle = EdgeView.ES_SOLID_ARROW

  constructor() {
    super()
    takeLook(this, 'flowchart.flow')
  }

  canConnectTo(view: View): boolean {
    return isA(view.model, 'FCModelElement')
  }

  canDelete(): boolean {
    return false
  }
}

registerTypes(FCModelElement, FCFlowchartDiagram, FCGeneralNodeView, FCGeneralEdgeView)
