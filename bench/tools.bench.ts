/** 360 diagrams of 23 classes each: opening them while the thumbnails are shown, and scrolling through those. */
import { setTimeout as sleep } from 'node:timers/promises'
import { Repository } from 'tessaly/core/project/repository.js'
import { startProgram } from '../test/support/driver.js'
import { makeLargeProject } from '../test/support/large-project.js'
import { check, report } from './measure.js'

const COPIES = 3

/**
 * Writing and parsing turns the project into plain objects, which can be copied and extended
 * freely.
 */
const project = JSON.parse(new Repository().writeObject(makeLargeProject(10)))
for (const library of project.ownedElements)
  for (const home of library.ownedElements) {
    // The first element of each home is its diagram. The copies go behind it, with the endings -1,
    // -2 and -3, which makes four diagrams in a home.
    const [diagram] = home.ownedElements
    for (let copy = 1; copy <= COPIES; copy++) home.ownedElements.push(copyOf(diagram, `-${copy}`))
  }

/** The same views once more, with identifiers of their own. */
function copyOf(diagram: object, ending: string): object {
  const text = JSON.stringify(diagram)
  // Only identifiers defined inside the diagram get the ending, along with references to them. In
  // copy 2, "A" becomes "A-2" wherever it occurs, while a reference to a model "B" outside stays,
  // so all copies show the same models.
  const own = new Set([...text.matchAll(/"_id":"([^"]+)"/g)].map(([, id]) => id))
  const rename = (_: string, key: string, id: string) => `"${key}":"${id}${own.has(id) ? ending : ''}"`
  return JSON.parse(text.replace(/"(_id|\$ref)":"([^"]+)"/g, rename))
}

const page = await startProgram()
await page.run(text => {
  // The text is put into the window beforehand, so that sending it is not part of the opening
  // time.
  Object.assign(window, { projectText: text })
}, JSON.stringify(project))

/** How long opening takes until the next picture is shown. */
const open = () =>
  page.run(async () => {
    const start = performance.now()
    app.project.loadFromJson((window as any).projectText)
    await new Promise(requestAnimationFrame)
    await new Promise(resolve => setTimeout(resolve))
    return performance.now() - start
  })
const toggle = () => page.run(() => void app.commands.execute('diagram-thumbnails:toggle'))

const times: [hidden: number[], shown: number[]] = [[], []]
for (let run = 0; run < 14; run++) {
  // Even runs go to the hidden times and odd ones to the shown, which holds as long as the
  // thumbnails are hidden at the start and each run ends with one toggle.
  times[run % 2].push(await open())
  await sleep(500)
  await toggle()
}
/**
 * Of seven times the first is dropped as a warm-up; index 3 is the upper of the two middle ones
 * among the remaining six.
 */
const [hidden, shown] = times.map(each => each.slice(1).sort((a, b) => a - b)[3])
report('opening with thumbnails', shown, 'without them', hidden, 1.1)

// After 14 toggles the thumbnails are hidden again, so this one shows them for the scrolling.
await toggle()
await sleep(1000)
const [longest, waited] = await page.run(async () => {
  const list = document.querySelector('#diagram-thumbnails .listview')!
  let longest = 0
  let last = performance.now()
  for (let step = 0; step < 100; step++) {
    list.scrollTop += 60
    await new Promise(requestAnimationFrame)
    const now = performance.now()
    longest = Math.max(longest, now - last)
    last = now
  }
  // A canvas that nothing was drawn on reads as zeros throughout, so one other value is enough.
  const isPainted = (canvas: HTMLCanvasElement) =>
    canvas
      .getContext('2d')!
      .getImageData(0, 0, canvas.width, canvas.height)
      .data.some(value => value > 0)
  const pictures = [...list.querySelectorAll('canvas')]
  // Waits for the pictures one after the other; those already painted cost no further frame.
  while (pictures.length > 0) {
    if (isPainted(pictures[0])) pictures.shift()
    else await new Promise(requestAnimationFrame)
  }
  // `last` is still the time of the final scrolling step, so the second figure is the wait from
  // there until every picture is painted.
  return [longest, performance.now() - last]
})
check('the longest frame of scrolling through them', longest, 50)
check('the last picture in sight', waited, 500)
await page.close()
process.exit()
