/** How long edits take where lines have hardly any room, in processor time: the machine may be busy with something else. */
import { check, middle, report } from './measure.js'
import type { startOnStage } from './stage.js'

const TRIES = 9

type Stage = Awaited<ReturnType<typeof startOnStage<typeof import('./crowd-page.js')>>>

export async function benchCrowds(page: Stage['page'], stage: Stage['stage']): Promise<void> {
  await page.session().send('Performance.enable', { timeDomain: 'threadTicks' })
  // `TaskDuration` is a running total in seconds. `time` therefore takes the difference of two
  // readings, here turned into milliseconds: from 1.20 to 1.25 is 50.
  const spent = async () => {
    const { metrics } = await page.session().send('Performance.getMetrics')
    return 1000 * metrics.find(({ name }: { name: string }) => name === 'TaskDuration').value
  }
  const time = async (action: () => Promise<unknown>) => {
    const start = await spent()
    await action()
    return (await spent()) - start
  }
  const shown: number[] = []
  // The larger crowd comes second because it stays open: the edits below are made among its 200
  // classes.
  for (const count of [50, 200]) {
    await stage('openCrowd', count)
    shown.push(await time(() => stage('showAll')))
  }
  report('show 200 classes one by one', shown[1], '50 (8 at most)', shown[0], 8)
  for (const [what, title, most] of [
    ['drop', 'drop a class with far lines among them', 100],
    ['move', 'move one', 50],
    ['rename', 'give one a longer name', 50],
  ] as const) {
    const times: number[] = []
    // Turn 0 runs but isn't counted, as a first edit may bear one-time costs. Turns 1 to 9 remain,
    // an odd number with a single middle value.
    for (let turn = 0; turn <= TRIES; turn++) {
      const needed = await time(() => stage('edit', what, turn))
      if (turn > 0) times.push(needed)
      // Undone outside the measured time, so that edits don't pile up from turn to turn.
      await stage('undo')
    }
    check(title, middle(times), most)
  }
}
