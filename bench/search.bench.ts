/** Quick find and the command palette in a project of 100,000 elements, letter by letter. */
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import { Repository } from 'tessaly/core/repository.js'
import { startProgram, temporaryFolder } from '../test/support/driver.js'
import { makeLargeProject } from '../test/support/large-project.js'
import { report } from './measure.js'

const file = path.join(temporaryFolder(), 'large.mdj')
writeFileSync(file, new Repository().writeObject(makeLargeProject(10)))
const page = await startProgram(file)
console.log(`  ${await page.run(() => app.repository.getIdMap().size)} elements`)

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
        input.value += letter
        input.dispatchEvent(new Event('input', { bubbles: true }))
        document.body.offsetHeight // brings the layout up to date
        times.push(performance.now() - start)
        await new Promise(resolve => setTimeout(resolve, 50))
      }
      return times
    },
    name,
    word,
  )
  report(`${name}, the slowest letter of "${word}"`, Math.max(...times), 'a frame', 1000 / 60)
  await page.key('Escape')
}
await page.close()
process.exit()
