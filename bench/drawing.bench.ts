import { openPage } from '../test/support/driver.js'
import { report } from './measure.js'

const page = await openPage(undefined, { routes: { '/bench/': import.meta.dirname } })
const times = await page.run(async () => {
  const { drawingTimes } = await import('/bench/drawing-page.js' as string)
  return drawingTimes() as Promise<Record<string, number>>
})
const { straight } = times
const against = (what: string, time: number) =>
  report(what, time, 'the same strokes drawn straight', straight)

console.log(`  ${times.nodes} nodes and ${times.edges} edges, all in sight`)
against('strokes and texts, drawn straight', straight)
against('full pass: layout and painting', times.full)
against('repaint that changes nothing', times.again)
against('layout alone', times.arranged)
against('repaint at zoom 1', times.closeUp)
against('one step of a drag', times.drag)
against('finding the view under the mouse', times.hit)
if (times.full > 4 * straight || times.drag > 16) {
  console.log('  Too slow: a full pass may take 4 times as long as its strokes, a step of a drag 16 ms.')
  process.exitCode = 1
}
await page.close()
process.exit()
