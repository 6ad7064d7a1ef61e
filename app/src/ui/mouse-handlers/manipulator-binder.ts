/*
 * Picks the object that will carry out a drag by the class of the view, null for other kinds.
 * There is one instance per kind, which keeps the state of its drag, so two gestures can't run
 * through the same one at once.
 */
import { EdgeView } from '../../core/views/edge-view.js'
import { NodeView } from '../../core/views/node-view.js'
import { ParasiticView } from '../../core/views/parasitic-views.js'
import type { View } from '../../core/views/view.js'
import { EdgeManipulator } from '../manipulators/edge-manipulator.js'
import type { Manipulator } from '../manipulators/manipulator.js'
import { NodeManipulator } from '../manipulators/node-manipulator.js'
import { ParasiticManipulator } from '../manipulators/parasitic-manipulator.js'

/** Knows the manipulator for each kind of view. */
export class ManipulatorBinder {
  nodeManipulator = new NodeManipulator()
  edgeManipulator = new EdgeManipulator()
  parasiticManipulator = new ParasiticManipulator()

  bind(view: View): Manipulator | null {
    // Asked first, so that a view that is also a NodeView still gets the manipulator for angle and
    // distance.
    if (view instanceof ParasiticView) return this.parasiticManipulator
    if (view instanceof NodeView) return this.nodeManipulator
    return view instanceof EdgeView ? this.edgeManipulator : null
  }
}
