/** Large diagrams of the notations beside UML, edited with the mouse in the whole program. */
import path from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { Shell } from 'tessaly/platform/shell.js'
import { startProgram } from '../test/support/driver.js'
import { check, report } from './measure.js'

type Stage = typeof import('./notations-page.js')

const page = await startProgram()
const { folders } = Shell.running!.site.routes
// The window imports its modules from these addresses, so both have to be set before the first
// call of `stage`.
folders['/bench/'] = import.meta.dirname
folders['/test/'] = path.join(import.meta.dirname, '../test')

const stage = <Name extends keyof Stage>(name: Name, ...values: unknown[]): Promise<any> =>
  page.run(
    async (name: string, values: unknown[]) => {
      // The window keeps an imported module, so all calls meet the same one, with whatever state
      // it gathered before.
      const module = await import('/bench/notations-page.js' as string)
      return module[name](...values)
    },
    name,
    values,
  )

const mouse = (type: string, x: number, y: number) =>
  page.session().send('Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons: 1, clickCount: 1 })

await stage('watchMouse')
await stage('watchFrames')
await sleep(500)
/**
 * The frame time while nothing happens; the drags below are held against it.
 */
const [frame] = await stage('takeTimes', 'frames')
for (const title of await stage('titles')) {
  console.log(`  ${title}`)
  const { x, y } = await stage('open', title)
  await sleep(1500)
  // These answers are dropped; the times that count are taken after the drags.
  await stage('takeTimes', 'mousedown')
  await stage('takeTimes', 'mouseup')
  const frames: number[][] = []
  // Drags go down and up in turn: one from y ends at y + 8, the next starts there and ends at y.
  // So each press finds the node where the last drag left it, and after six it is back.
  for (const way of [1, -1, 1, -1, 1, -1]) {
    const from = way > 0 ? y : y + 8
    await mouse('mousePressed', x, from)
    await sleep(150)
    await stage('takeTimes', 'frames')
    for (let step = 1; step <= 40; step++) {
      await mouse('mouseMoved', x + (step % 20), from + (step % 20))
      await sleep(5)
    }
    frames.push(await stage('takeTimes', 'frames'))
    await mouse('mouseMoved', x, from + 8 * way)
    await mouse('mouseReleased', x, from + 8 * way)
    await sleep(250)
  }
  check('a press', (await stage('takeTimes', 'mousedown'))[0], 50)
  // Takes the best of the six drags, so that a single disturbance does not fail the run. It may
  // exceed an idle frame by a tenth.
  check('a frame of a drag', Math.min(...frames.map(([middle]) => middle)), frame * 1.1)
  check('letting go of it', (await stage('takeTimes', 'mouseup'))[0], 150)
}

const cloud = '1,000 AWS services in 30 groups'
const [services, containers] = await stage('timeRepaints', cloud, '1,000 C4 containers')
console.log(`  ${cloud}, all in sight`)
// With a limit of 1, the services fail the run as soon as they take longer than the containers.
report('a repaint', services, 'that of 1,000 C4 containers', containers, 1)

await page.close()
process.exit()
