import { openPage } from '../test/support/driver.js'
import { report } from './measure.js'

const page = await openPage(undefined, { routes: { '/bench/': import.meta.dirname } })
const times = await page.run(async () => {
  const { drawingTimes } = await import('/bench/classes-page.js' as string)
  return drawingTimes() as Promise<Record<string, number>>
})
const { straight } = times
const against = (what: string, time: number) =>
  report(what, time, 'the same strokes drawn straight', straight)

console.log(`  2,000 classes and 3,000 associations, ${times.views} views with their parts, all in sight`)
against('strokes and texts, drawn straight', straight)
against('full pass: layout and painting', times.full)
against('layout alone', times.arranged)
if (times.full > 4 * straight) {
  console.log('  Too slow: a full pass may take 4 times as long as its strokes.')
  process.exitCode = 1
}
await page.close()
process.exit()
