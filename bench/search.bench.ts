/** Quick find and the command palette in a project of 100,000 elements, letter by letter; Find, from OK to its list. */
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import { Repository } from 'tessaly/core/project/repository.js'
import { startProgram, temporaryFolder } from '../test/support/driver.js'
import { makeLargeProject } from '../test/support/large-project.js'
import { check, middle, report } from './measure.js'

const file = path.join(temporaryFolder(), 'large.mdj')
// The project is written here and opened by the program as a file, as its argument.
writeFileSync(file, new Repository().writeObject(makeLargeProject(10)))
const page = await startProgram(file)
console.log(`  ${await page.run(() => app.repository.getIdMap().size)} elements`)
await page.until(() => app.repository.countedReferences !== null) // a second after opening

for (const [name, word] of [
  ['quick-find', 'class12'],
  ['command-palette', 'diagram'],
]) {
  await page.run(name => app.commands.execute(`view:${name}`), name)
  const times = await page.run(
    async (name, word) => {
      const input = document.querySelector<HTMLInputElement>(`#${name}-input`)!
      const times: number[] = []
      for (const letter of word) {
        const start = performance.now()
        // The word grows as if typed: "c", "cl", "cla" and so on. Setting the value by script
        // raises no event, hence the one sent next.
        input.value += letter
        input.dispatchEvent(new Event('input', { bubbles: true }))
        document.body.offsetHeight // brings the layout up to date
        times.push(performance.now() - start)
        // Outside the measured time, this pause lets work that was put off run before the next
        // letter.
        await new Promise(resolve => setTimeout(resolve, 50))
      }
      return times
    },
    name,
    word,
  )
  // The slowest letter counts rather than the middle one, since a single hitch is what one
  // notices. No limit is given, so this is only shown, beside the 16.7 ms of a frame at 60 Hz.
  report(`${name}, the slowest letter of "${word}"`, Math.max(...times), 'a frame', 1000 / 60)
  await page.key('Escape')
}

await page.run(() => {
  // Gives the search much text to go through. The word "later" is in every one of these
  // documentations, while "class12" depends on the name of the element.
  for (const each of app.repository.getInstancesOf('ExtensibleModel'))
    each.documentation = `All about ${each.name}, for those who come later. `.repeat(5)
})
/**
 * Measured after the documentations are written, so that the yardstick goes through the same text.
 */
const nothing = middle(await timesOfFind(' '))
for (const word of ['class12', 'later']) {
  const time = middle(await timesOfFind(word))
  // The title that the last run left in the result list serves as the label of the figures.
  const found = (await page.run(() => document.querySelector('#find-results .title')!.textContent))!
  report(found, time, 'a search for nothing', nothing)
  check(found, time, 100)
}
await page.close()
process.exit()

/** Names and documentations, several times. */
function timesOfFind(word: string): Promise<number[]> {
  return page.run(async word => {
    const times: number[] = []
    const title = document.querySelector('#find-results .title')!
    for (let run = 0; run < 10; run++) {
      // An empty title is the sign that no result is there yet. Left as it was, the title of the
      // previous run would end the waiting loop at once.
      title.textContent = ''
      app.commands.execute('find:find')
      document.querySelector<HTMLInputElement>('.find-dialog [name="keyword"]')!.value = word
      document.querySelector<HTMLInputElement>('.find-dialog [name="inDocumentation"]')!.checked = true
      // Opening and filling the dialog is not counted; the time starts with the click.
      const start = performance.now()
      document.querySelector<HTMLElement>('.find-dialog .primary')!.click()
      while (!title.textContent) await new Promise(resolve => setTimeout(resolve))
      await new Promise(requestAnimationFrame)
      await new Promise(resolve => setTimeout(resolve)) // the picture is there
      times.push(performance.now() - start)
    }
    return times.slice(1) // the first run only warms up
  }, word)
}
