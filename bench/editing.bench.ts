import { setTimeout as sleep } from 'node:timers/promises'
import { check, middle, report } from './measure.js'
import { startOnStage } from './stage.js'

const { page, stage, mouse } = await startOnStage<typeof import('./editing-page.js')>('editing-page')

await page.window.setBounds({ left: 0, top: 0, width: 1600, height: 1000 }) // all classes are in sight at the smallest zoom
await stage('showTools')
const corner = await stage('openClasses')

/** In the name of a class in the third row: the first ones lie below the edge of the sidebar when they are small. */
const classAt = (column: number, zoom: number) =>
  [corner.x + (460 + 200 * column) * zoom, corner.y + 395 * zoom] as const

/** How long presses on one class and another take to be seen. */
async function click(zoom: number): Promise<number> {
  for (let count = 0; count < 20; count++) {
    const place = classAt(count % 2, zoom)
    await mouse('mousePressed', ...place)
    await mouse('mouseReleased', ...place)
    await sleep(100)
  }
  return (await stage('takeTimes', 'mousedown'))[0]
}

/** How far the frames of a long drag lie apart. It ends where it began. */
async function drag(zoom: number): Promise<[middle: number, slow: number]> {
  const [x, y] = classAt(0, zoom)
  await mouse('mousePressed', x, y)
  await sleep(200)
  await stage('takeTimes', 'frames')
  for (let step = 1; step <= 150; step++) {
    await mouse('mouseMoved', x + 2 * step, y + 2 * step)
    await sleep(5)
  }
  const times = await stage('takeTimes', 'frames')
  await mouse('mouseMoved', x, y)
  await mouse('mouseReleased', x, y)
  return times
}

/** How long a class and its lines take to be seen where they were dropped. */
async function move(zoom: number): Promise<number> {
  await stage('takeTimes', 'mouseup')
  for (let count = 0; count < 16; count++) {
    const [x, y] = classAt(0, zoom)
    const [from, to] = count % 2 === 0 ? [y, y + 24 * zoom] : [y + 24 * zoom, y]
    await mouse('mousePressed', x, from)
    await mouse('mouseMoved', x, to)
    await sleep(200)
    await mouse('mouseReleased', x, to)
    await sleep(200)
  }
  return (await stage('takeTimes', 'mouseup'))[0]
}

/** What the editor takes, beside the same strokes on a bare canvas. */
const compare = (what: string, [editor, bare]: [number, number], most = 2) =>
  report(what, editor, `a bare canvas (${most} at most)`, bare, most)

console.log('  2,000 classes and 3,000 associations in the program, with all panels and tools')
await stage('watchMouse')
await stage('watchFrames')
await sleep(500)
const [frame] = await stage('takeTimes', 'frames')
let whole = 0
for (const [sight, zoom, longestDrop, longestOpening] of [
  ['at full size', 1, 3, 3.7],
  ['all in sight', corner.whole, 1.1, 2],
] as const) {
  await stage('setZoom', zoom)
  await sleep(300)
  compare(`the first picture, ${sight}`, await stage('timeOpening'), longestOpening)
  check(`a click, ${sight}`, await click(zoom), 50)
  const [middle, slow] = await drag(zoom)
  check(`a frame of a drag, ${sight}`, middle, frame * 1.1)
  check(`a slow frame of a drag, ${sight}`, slow, frame * 1.5)
  const dropping = await move(zoom)
  const [undoing, bare] = await stage('timeUndo')
  compare(`letting go of it, ${sight}`, [dropping, bare], longestDrop)
  compare(`undoing it, ${sight}`, [undoing, bare])
  const panning = await stage('timeFrames', 'panning')
  compare(`a frame of panning, ${sight}`, panning)
  compare(`a frame of zooming, ${sight}`, await stage('timeFrames', 'zooming'))
  whole = panning[1]
}
for (const [what, command] of [
  ['all views', 'edit:delete'],
  ['them with their models', 'edit:delete-from-model'],
]) {
  const [deleting, undoing]: number[][] = [[], []]
  for (let time = 0; time < 5; time++) {
    deleting.push(await stage('run', 'edit:select-all', command))
    undoing.push(await stage('run', 'edit:undo'))
  }
  compare(`deleting ${what}`, [middle(deleting), whole], 10)
  compare('undoing that', [middle(undoing), whole], 14)
}

await page.close()
process.exit()
