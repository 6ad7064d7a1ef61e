/** The HTML docs of a project with 30,000 elements, beside a plain loop that writes the same files. */
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { Repository } from 'tessaly/core/project/repository.js'
import { Shell } from 'tessaly/platform/shell.js'
import { openPage, startProgram, temporaryFolder } from '../test/support/driver.js'
import { makeLargeProject } from '../test/support/large-project.js'
import { check, measureInTurns, middle, report } from './measure.js'

const folder = temporaryFolder()
const site = path.join(folder, 'site')
const project = path.join(folder, 'large.mdj')
writeFileSync(project, new Repository().writeObject(makeLargeProject(3)))

const program = await startProgram(project)
// The 3 has to agree with the number given to `makeLargeProject` above, as it tells when the
// project is there.
await program.until(() => app.project.getProject()?.ownedElements.length === 3)
/**
 * The function runs in the program's window, so the path is handed over as an argument. `void`
 * keeps the command's result from being sent back.
 */
const exportSite = () =>
  program.run(async site => void (await app.commands.execute('html-export:export', site)), site)
// This untimed run creates the files that are read next.
await exportSite()

/**
 * All texts are read into memory beforehand, so the plain loop is timed for writing alone. Both
 * folders must hold nothing but files, since reading a folder this way fails.
 */
const texts = ['contents', 'diagrams'].flatMap(home =>
  readdirSync(path.join(site, home)).map(name => {
    const file = path.join(home, name)
    return [file, readFileSync(path.join(site, file), 'utf8')]
  }),
)
const size = texts.reduce((sum, [, text]) => sum + text.length, 0)
console.log(`  ${texts.length} files with ${(size / 1e6).toFixed(0)} MB`)
const plain = path.join(folder, 'plain')
// Made outside the loop, so that creating folders doesn't count as writing.
for (const home of ['contents', 'diagrams']) mkdirSync(path.join(plain, home), { recursive: true })
const writePlainly = () => {
  for (const [file, text] of texts) writeFileSync(path.join(plain, file), text)
}
const [exporting, writing] = await measureInTurns([exportSite, writePlainly], 3)
report('export', exporting, 'writing the same files, 12 × at most', writing, 12)

// The program is ended first, so that it doesn't run beside the pages timed below.
await Shell.running!.end()
Shell.running = undefined
const openings: number[] = []
for (let run = 0; run < 5; run++) {
  const tree = await openPage('/site/contents/navigation.html', { routes: { '/site/': site } })
  // `loadEventEnd` counts milliseconds from the start of the navigation and is 0 until the load
  // event is over, so it tells something only on a loaded page.
  const opening = () =>
    (performance.getEntriesByType('navigation')[0] as PerformanceNavigationTiming).loadEventEnd
  openings.push(await tree.run(opening))
}
check('its tree can be used', middle(openings), 500)
process.exit()
