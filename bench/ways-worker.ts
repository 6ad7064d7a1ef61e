/** One of several processes that judge diagrams: `node ways-worker.js '<the sheets>' pictures`. Answers by messages. */
import { startOnStage } from './stage.js'

const [sheets, withPictures] = process.argv.slice(2)
try {
  const { page, stage } = await startOnStage<typeof import('./ways-page.js')>('ways-page')
  for (const [kind, number, seed] of JSON.parse(sheets) as [string, number, number][]) {
    process.send!(await stage('judge', kind, number, seed, withPictures === 'true'))
  }
  await page.close()
  process.exit()
} catch (error) {
  console.error(error)
  process.exit(1) // the browser would keep it running
}
