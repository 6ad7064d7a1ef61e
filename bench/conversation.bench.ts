/*
 * Measures how the program answers the mouse while a long conversation is open. It drags a
 * lifeline and a message back and forth, checks presses, releases and frames, and finally compares
 * two layouts. The layouts come last because each loads another project into the window, after
 * which the places found at the start no longer apply.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import { check, report } from './measure.js'
import { startOnStage } from './stage.js'

const { page, stage, mouse } =
  await startOnStage<typeof import('./conversation-page.js')>('conversation-page')

console.log('  100 lifelines and 2,000 messages in the program, with all panels')
const places = await stage('openConversation', 2000)
await stage('watchMouse')
await stage('watchFrames')
await sleep(500)
/**
 * Taken before any drag, as the yardstick: a frame of the long drag below may take a tenth more.
 */
const [frame] = await stage('takeTimes', 'frames')
for (const [what, [x, y], dx, dy] of [
  ['lifeline', places.lifeline, 16, 0],
  ['message', places.message, 0, 16],
] as const) {
  await stage('takeTimes', 'mousedown')
  await stage('takeTimes', 'mouseup')
  // Goes there and back three times, so the mouse ends where it began and the place can be pressed
  // again.
  for (const way of [1, -1, 1, -1, 1, -1]) {
    const [from, to] = way > 0 ? [0, 1] : [1, 0]
    await mouse('mousePressed', x + from * dx, y + from * dy)
    await stage('takeTimes', 'frames')
    for (let step = 1; step <= 20; step++) {
      // Step 5 gives 0.25 on the way there and 0.75 on the way back, which for a dx of 16 means 4
      // and 12 pixels from the start.
      const part = from + (way * step) / 20
      await mouse('mouseMoved', x + part * dx, y + part * dy)
      await sleep(5)
    }
    await mouse('mouseReleased', x + to * dx, y + to * dy)
    await sleep(200)
  }
  check(`a press on a ${what}`, (await stage('takeTimes', 'mousedown'))[0], 50)
  check(`letting go of it elsewhere`, (await stage('takeTimes', 'mouseup'))[0], 150)
}
await stage('takeTimes', 'frames')
await mouse('mousePressed', places.message[0], places.message[1])
await sleep(200)
await stage('takeTimes', 'frames')
for (let step = 1; step <= 150; step++) {
  await mouse('mouseMoved', places.message[0], places.message[1] + step)
  await sleep(5)
}
check('a frame of a drag', (await stage('takeTimes', 'frames'))[0], frame * 1.1)
await mouse('mouseReleased', places.message[0], places.message[1])

/**
 * The awaits in the array run one after the other, so the two layouts don't disturb each other.
 */
const [half, whole] = [await stage('timeLayout', 2000), await stage('timeLayout', 4000)]
report('placing 4,000 messages', whole, 'placing 2,000 (3 at most)', half, 3)

await page.close()
process.exit()
