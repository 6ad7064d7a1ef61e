import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import type { NodeView } from '../views/node-view.js'
import type { View } from '../views/view.js'

/** Where everything was before something has moved. */
export interface Past {
  courseOf(edge: EdgeView): Point[]
  boxOf(node: NodeView): Rect
}

const FAR = -100_000

/** What an edit has added was nowhere before. */
export const pastWithout = (past: Past, added: ReadonlySet<View>): Past => ({
  courseOf: edge => (added.has(edge) ? [new Point(FAR, FAR), new Point(FAR + 1, FAR)] : past.courseOf(edge)),
  boxOf: node => (added.has(node) ? new Rect(FAR, FAR, FAR, FAR) : past.boxOf(node)),
})
