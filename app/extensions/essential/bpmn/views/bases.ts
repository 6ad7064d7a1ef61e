/*
 * Base classes and small helpers that the BPMN views build on: a rounded card, nodes with the name
 * inside or below, edges with a solid arrow head, and a call that draws several lines at once.
 */
import type { Canvas, View } from 'tessaly/core/core.js'
import { roundBox } from 'tessaly/core/views/figures.js'
import {
  CaptionedNodeView,
  NamedEdgeView,
  NamedNodeView,
  type Shape,
  showsAny,
} from 'tessaly/notation/notation.js'

/**
 * The callback gives 10 whatever the box; ROUND in choreographies.ts repeats the number so that
 * bands follow the card's corners.
 */
export const card = roundBox(() => 10)

/** A box with the name in it. */
export class BPMNGeneralNodeView extends NamedNodeView {
  static padding: [number, number] = [5, 5]

  constructor() {
    super()
    this.containerChangeable = true
  }

  getShape(): Shape {
    return { figure: card }
  }
}

/** A small symbol with the name below it. */
export class BPMNFloatingNodeView extends CaptionedNodeView {}

export class BPMNGeneralEdgeView extends NamedEdgeView {
  headEndStyle = NamedEdgeView.ES_SOLID_ARROW

  canConnectTo(view: View): boolean {
    return showsAny(view, 'BPMNBaseElement')
  }
}

type Line = [x1: number, y1: number, x2: number, y2: number]

export function lines(canvas: Canvas, ...all: Line[]): void {
  for (const line of all) canvas.line(...line)
}
