/*
 * Finds texts in a diagram that are hard to read because of where they lie, judged by bounding
 * boxes and the courses of lines. One check gathers the visible labels at any depth and holds them
 * against each other and the diagram's own views; the other compares a label's distance to its
 * line with that to other lines. Both return lists for a test to compare, empty if nothing was
 * found.
 */
import { Coord, type Diagram, EdgeLabelView, EdgeView, NodeLabelView, NodeView } from 'tessaly/core/core.js'
import { distanceTo } from 'tessaly/core/texts/surroundings.js'

/** Which texts beside lines and nodes touch a line, a box that they don't lie in, or each other. */
export function touching({ ownedViews }: Diagram): string[] {
  const texts: any[] = []
  for (const view of ownedViews) {
    view.traverse(each => {
      if (each.visible && (each instanceof EdgeLabelView || each instanceof NodeLabelView)) texts.push(each)
    })
  }
  const faults: string[] = []
  for (const [i, text] of texts.entries()) {
    const box = text.getBoundingBox()
    const note = (what: string) => faults.push(`"${text.text}" touches ${what}`)
    // Starting after i reports a pair once.
    for (const other of texts.slice(i + 1)) {
      if (Coord.rectInRect(box, other.getBoundingBox())) note(`"${other.text}"`)
    }
    for (const view of ownedViews as any[]) {
      const name = view.model?.name ?? view.getClassName()
      if (view instanceof EdgeView) {
        const course = view.getCourse()
        // The label's own line counts as well.
        if (Coord.wayInRect(course, box)) note(`the line ${name}`)
      } else if (view instanceof NodeView) {
        const area = view.getBoundingBox()
        // Two opposite corners are enough for upright boxes. Lying inside is fine only in a node
        // that contains views.
        const isInside = Coord.ptInRect(box.x1, box.y1, area) && Coord.ptInRect(box.x2, box.y2, area)
        if (Coord.rectInRect(box, area) && !(isInside && view.containedViews.length > 0)) note(name)
      }
    }
  }
  return faults
}

/** Which texts of lines lie nearer to another line than to their own, and are read as that one's. */
export function misread({ ownedViews }: Diagram): string[] {
  const edges = ownedViews.filter(view => view instanceof EdgeView) as EdgeView[]
  return edges.flatMap(edge => {
    const texts = edge.subViews.filter(view => view.visible && view instanceof EdgeLabelView) as any[]
    const isNearer = (text: any) => {
      const awayFrom = (line: EdgeView) => distanceTo([line.getCourse()], text.getBoundingBox())
      // A tie counts as misread.
      return edges.some(other => other !== edge && awayFrom(other) <= awayFrom(edge))
    }
    return texts.filter(isNearer).map(({ text }) => text)
  })
}
