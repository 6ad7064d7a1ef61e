/*
 * Opens a page with this folder served under /bench/, has it time the drawing of a large diagram
 * and reports the answers. The times are set beside the same strokes drawn straight, except for
 * the drag step, which has a fixed limit. Only the full pass is given a limit relative to the
 * straight strokes.
 */
import { openPage } from '../test/support/driver.js'
import { check, report } from './measure.js'

const page = await openPage(undefined, { routes: { '/bench/': import.meta.dirname } })
const times = await page.run(async () => {
  // The cast to string keeps TypeScript from resolving a path that exists only in the page.
  const { drawingTimes } = await import('/bench/drawing-page.js' as string)
  return drawingTimes() as Promise<Record<string, number>>
})
const { straight } = times
const against = (what: string, time: number, most?: number) =>
  report(what, time, 'the same strokes drawn straight', straight, most)

console.log(`  ${times.nodes} nodes and ${times.edges} edges, all in sight`)
against('strokes and texts, drawn straight', straight)
against('full pass: layout and painting, 4 × at most', times.full, 4)
against('repaint that changes nothing', times.again)
against('layout alone', times.arranged)
against('repaint at zoom 1', times.closeUp)
check('one step of a drag', times.drag, 16)
against('finding the view under the mouse', times.hit)
await page.close()
process.exit()
