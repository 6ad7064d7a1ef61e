/*
 * Times the drawing of a large class diagram in a browser page, and reports the full pass and the
 * layout against bare strokes. The measuring runs inside the page, which loads its module through
 * the '/bench/' route; only the resulting numbers come back here.
 */
import { openPage } from '../test/support/driver.js'
import { report } from './measure.js'

const page = await openPage(undefined, { routes: { '/bench/': import.meta.dirname } })
const times = await page.run(async () => {
  const { drawingTimes } = await import('/bench/classes-page.js' as string)
  return drawingTimes() as Promise<Record<string, number>>
})
const { straight } = times
const against = (what: string, time: number, most?: number) =>
  report(what, time, 'the same strokes drawn straight', straight, most)

console.log(`  2,000 classes and 3,000 associations, ${times.views} views with their parts, all in sight`)
against('strokes and texts, drawn straight', straight)
against('full pass: layout and painting, 4 × at most', times.full, 4)
against('layout alone', times.arranged)
await page.close()
process.exit()
