import { setTimeout as sleep } from 'node:timers/promises'
import { openPage } from '../test/support/driver.js'
import { report } from './measure.js'

type Stage = typeof import('./editing-page.js')

const page = await openPage(undefined, { routes: { '/bench/': import.meta.dirname } })

const stage = <Name extends keyof Stage>(
  name: Name,
  ...values: Parameters<Stage[Name]>
): Promise<Awaited<ReturnType<Stage[Name]>>> =>
  page.run(
    async (name: string, values: unknown[]) => {
      const module = await import('/bench/editing-page.js' as string)
      return module[name](...values)
    },
    name,
    values as unknown[],
  )

const mouse = (type: string, x: number, y: number) =>
  page.session().send('Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons: 1, clickCount: 1 })

/** In the middle of the first box. */
const start = (zoom: number) => [100 + 70 * zoom, 50 + 45 * zoom] as const

/** How far the frames of a long drag lie apart. */
async function drag(zoom: number): Promise<[middle: number, slow: number]> {
  const [x, y] = start(zoom)
  await mouse('mousePressed', x, y)
  await sleep(200)
  await stage('takeTimes')
  for (let step = 1; step <= 150; step++) {
    await mouse('mouseMoved', x + 4 * step, y + 3 * step)
    await sleep(5)
  }
  const times = await stage('takeTimes')
  await mouse('mouseReleased', x, y)
  return times
}

/** How long presses on one box and another take to be seen. */
async function click(zoom: number): Promise<[middle: number, slow: number]> {
  const [x, y] = start(zoom)
  for (let count = 0; count < 20; count++) {
    const column = x + (count % 2) * 160 * zoom
    await mouse('mousePressed', column, y)
    await mouse('mouseReleased', column, y)
    await sleep(100)
  }
  return stage('takeTimes')
}

let tooSlow = false
function check(what: string, time: number, most: number): void {
  report(what, time, 'the time that it may take', most)
  if (time > most) tooSlow = true
}

console.log('  2,000 nodes and 3,000 edges')
await stage('openLargeDiagram', 1)
await stage('watchPresses')
for (const zoom of [1, 0.2]) {
  await stage('openLargeDiagram', zoom)
  await sleep(300)
  check(`a click at zoom ${zoom}`, (await click(zoom))[0], 50)
}
await stage('watchFrames')
await sleep(500)
const [frame] = await stage('takeTimes')
for (const zoom of [1, 0.2]) {
  await stage('openLargeDiagram', zoom)
  await sleep(300)
  const [middle, slow] = await drag(zoom)
  check(`a frame of a drag at zoom ${zoom}`, middle, frame * 1.1)
  check(`a slow frame of a drag at zoom ${zoom}`, slow, frame * 1.5)
}
check('selecting and deleting everything', await stage('deleteAll'), 1000)

if (tooSlow) process.exitCode = 1
await page.close()
process.exit()
