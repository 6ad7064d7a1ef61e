/*
 * Writes a project of 100 packages with 1,000 classes each, starts the program on it and checks
 * the longest gap between two frames while the explorer is used. `longestFrame` starts a chain of
 * animation frames in the page, runs the action from outside and then reads the gaps back. The
 * steps share one window and build on each other: renaming and adding work on whatever is selected
 * by then, so their order matters.
 */
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { startProgram, temporaryFolder } from '../test/support/driver.js'
import { check } from './measure.js'

const PACKAGES = 100
const CLASSES = 1000

const file = path.join(temporaryFolder(), 'large.mdj')
writeFileSync(file, JSON.stringify(makeProject()))
const page = await startProgram(file)
await page.until(() => document.querySelector('.main-view') && !document.querySelector('.splash-screen'))
await page.run(() => {
  for (const button of document.querySelectorAll<HTMLElement>('#toolbar [aria-pressed="false"]'))
    button.click()
})
await page.until(() => !!document.querySelector('.cm-content'))
await sleep(1000)

/** The longest time between two pictures while the user does something, and half a second after. */
async function longestFrame(action: () => Promise<unknown>): Promise<number> {
  await page.run(() => {
    let last = performance.now()
    const frames: number[] = []
    const next = () => {
      const now = performance.now() // the frame's own time doesn't tell of a delay
      frames.push(now - last)
      last = now
      // The next measurement puts its own array here. The older chain then sees that the array is
      // no longer its own and stops, so two chains don't run on side by side.
      if (globalThis.frameTimes === frames) requestAnimationFrame(next)
    }
    globalThis.frameTimes = frames
    requestAnimationFrame(next)
  })
  await action()
  await sleep(500)
  return page.run(() => Math.max(...globalThis.frameTimes))
}

declare global {
  // Only `var` makes the name a property of `globalThis` for TypeScript; `let` or `const` would
  // not.
  var frameTimes: number[]
}

const checkFrames = async (what: string, most: number, action: () => Promise<unknown>) =>
  check(what, await longestFrame(action), most)

async function times(count: number, action: (time: number) => Promise<unknown>): Promise<void> {
  for (let time = 0; time < count; time++) await action(time)
}

console.log(`  ${(PACKAGES * CLASSES).toLocaleString('en')} elements, longest frames`)
await page.click('.model-explorer .tree-row:nth-child(2)')
await checkFrames('open a package of 1,000 classes', 50, () => page.key('ArrowRight'))
await checkFrames('scroll', 50, () => times(30, () => page.wheel('[role="tree"]', 0, 700)))
await page.click('.model-explorer input')
// The text has nine letters, one for each time. In full it fits the 1,000 classes of the last
// package, "Class 99.0" to "Class 99.999".
await checkFrames('search, letter by letter', 50, () => times(9, time => page.type('Class 99.'[time])))
await checkFrames('go to what was found', 50, () => page.key('Enter'))
await checkFrames('rename', 50, () =>
  page.run(() => app.engine.setProperty(app.selections.getSelected()!, 'name', 'Renamed')),
)
await checkFrames('add 1,000 classes in one edit', 150, () => page.run(addClasses))
// `void` drops the command's result, so nothing of it has to come back from the page.
await checkFrames('Expand All', 150, () => page.run(() => void app.commands.execute('explorer:expand-all')))
await checkFrames('scroll through all', 50, () => times(30, () => page.wheel('[role="tree"]', 0, 20_000)))
await page.close()
process.exit()

/**
 * Runs in the page, so it may use only its own variables and the page's globals. The new classes
 * become siblings of the selected element, which therefore needs a parent. All 1,000 go into one
 * edit.
 */
function addClasses(): void {
  const owner = app.selections.getSelected()!._parent!
  app.engine.edit('add classes', builder => {
    for (let number = 1; number <= 1000; number++) {
      const added = Object.assign(new type.UMLClass(), { name: `New ${number}`, _parent: owner })
      builder.insert(added)
      builder.fieldInsert(owner, 'ownedElements', added)
    }
  })
}

/**
 * Identifiers tell the place: class 12 of package 7 is "7.12", and its parent is written as a
 * reference to "7". Every element has to name its owner this way as well as stand in the owner's
 * list.
 */
function makeProject(): object {
  const make = (_type: string, _id: string, owner: string, name: string) => ({
    ...{ _type, _id, name, _parent: { $ref: owner } },
  })
  const classesOf = (owner: string) =>
    Array.from({ length: CLASSES }, (_, each) =>
      make('UMLClass', `${owner}.${each}`, owner, `Class ${owner}.${each}`),
    )
  const ownedElements = Array.from({ length: PACKAGES }, (_, each) => ({
    ...make('UMLPackage', String(each), 'project', `Package ${each}`),
    ownedElements: classesOf(String(each)),
  }))
  return { _type: 'Project', _id: 'project', name: 'Large', ownedElements }
}
