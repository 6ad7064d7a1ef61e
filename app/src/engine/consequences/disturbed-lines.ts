/*
 * Works out from the differences of an edit which places were taken, freed or left, and reroutes
 * lines in two rounds. The first lets lines come back to a way they had, the second leads those
 * still disturbed. Both share one finder and one account of the change.
 */
import type { Diagram } from '../../core/diagram.js'
import type { Difference } from '../../core/element.js'
import type { EdgeView } from '../../core/views/edge-view.js'
import { NodeView } from '../../core/views/node-view.js'
import { outermost, type View } from '../../core/views/view.js'
import { comeBack, findDisturbed, findReturning, leadAgain, WayFinder } from '../../core/ways/ways.js'
import { withContents } from '../affected-views.js'
import type { Watch } from './measurement.js'

/**
 * Once everything has its place, gives other ways to lines that nobody has bent, where an edit has put something in their way
 * or taken it from there. Answers whether there were any.
 */
export function leadDisturbed(
  diagram: Diagram,
  watch: Watch,
  differences: Difference[],
  created: ReadonlySet<View>,
  removed: View[],
): boolean {
  const changed = (...fields: string[]) =>
    new Set(differences.filter(({ f }) => fields.includes(f)).map(({ elem }) => outermost(elem as View)))
  const boxes = [...changed('left', 'top', 'width', 'height')].filter(view => view instanceof NodeView)
  // Growth in one direction is enough: from 100 by 40 to 120 by 30 counts. A box that only moved
  // is left to the moved set.
  const larger = boxes.filter(box => {
    const before = watch.boxBefore(box)
    return box.width > before.getWidth() || box.height > before.getHeight()
  })
  const finder = new WayFinder(diagram)
  const upheaval = {
    moved: new Set([...boxes, ...changed('points')].filter(view => !created.has(view))),
    taken: [...created, ...larger],
    gone: removed.map(view => view.getBoundingBox()),
    past: watch.pastWithout(created),
  }
  const mayReturn = findReturning(upheaval, finder).filter(({ _id }) => !watch.led.has(_id))
  watch.add(withContents(mayReturn))
  const returned = comeBack(mayReturn, upheaval, finder)
  // A new line between two old nodes is not pasted, so it may still be led again.
  const isPasted = (edge: EdgeView) => [edge, edge.tail, edge.head].every(each => created.has(each!))
  const disturbed = findDisturbed(upheaval, finder).filter(
    edge => !watch.led.has(edge._id) && !isPasted(edge),
  )
  // Must come before the lines change, since the watch compares against what it noted here, and
  // undo relies on those differences.
  watch.add(withContents(disturbed))
  leadAgain(disturbed, finder)
  watch.rememberLed([...returned, ...disturbed])
  return returned.length + disturbed.length > 0
}
