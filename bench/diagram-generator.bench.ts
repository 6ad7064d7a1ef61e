/** A type hierarchy of all 2,070 classes in a project of 100,000 elements, against the layout alone. */
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import { Repository } from 'tessaly/core/project/repository.js'
import { startProgram, temporaryFolder } from '../test/support/driver.js'
import { makeLargeProject } from '../test/support/large-project.js'
import { middle, report } from './measure.js'

const file = path.join(temporaryFolder(), 'large.mdj')
writeFileSync(file, new Repository().writeObject(makeLargeProject(10)))
const page = await startProgram(file)
const [generating, layingOut] = await page.run(() => {
  const timed = (action: () => void) => {
    const start = performance.now()
    action()
    return performance.now() - start
  }
  const times: number[][] = [[], []]
  for (let run = 0; run < 6; run++) {
    const base = app.project.getProject()
    times[0].push(timed(() => app.commands.execute('diagram-generator:type-hierarchy', base, true)))
    const identifier = app.diagrams.getHiddenEditor().diagram!._id
    app.repository.undo() // back to where the command's own layout began
    const diagram = app.repository.get(identifier)
    times[1].push(timed(() => diagram.layout('LR', { node: 10, edge: 10, rank: 100 })))
    app.repository.undo()
  }
  return times.map(each => each.slice(1)) // the first run only warms up
})
report('a type hierarchy', middle(generating), 'its layout', middle(layingOut), 4)
await page.close()
process.exit()
