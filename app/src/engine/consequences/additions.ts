// What commands add beside a view, such as the buttons of its quick edit.
import { outermost, type View } from '../../core/views/view.js'

let origin: View | null = null

/** The sides to which a node grows: away from what it was added to. */
interface Placed {
  isLeft: boolean
  isAbove: boolean
}

/** Views that are where a command has put them, by their identifiers. */
const placed = new Map<string, Placed>()

export function addingBeside(view: View, command: () => void): void {
  const before = origin
  origin = outermost(view)
  try {
    command()
  } finally {
    origin = before
  }
}

/** The view beside which something is being added. */
export const getOrigin = (): View | null => origin

export function rememberPlaced(created: Iterable<View>): void {
  if (!origin) return
  const { x1, y1 } = origin.getBoundingBox()
  for (const view of created) {
    if (outermost(view) !== view) continue
    const { x2, y2 } = view.getBoundingBox()
    placed.set(view._id, { isLeft: x2 <= x1, isAbove: y2 <= y1 })
  }
}

/** The user has moved it, or given it a size or another way. */
export function forgetPlaced(identifier: string): void {
  placed.delete(identifier)
}

export const getPlaced = ({ _id }: View): Placed | undefined => placed.get(_id)
