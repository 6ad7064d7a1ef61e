import type { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import type { NodeView } from '../views/node-view.js'

/** Where everything was before something has moved. */
export interface Past {
  courseOf(edge: EdgeView): Point[]
  boxOf(node: NodeView): Rect
}
