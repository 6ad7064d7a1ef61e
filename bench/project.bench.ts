/** A project of 100,000 elements: opening, saving, and deleting a tenth of it. */
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { Repository } from 'tessaly/core/repository.js'
import { makeLargeProject } from '../test/support/large-project.js'
import { ownedTree, TestProject } from '../test/support/project.js'
import { measure, report } from './measure.js'

setFlagsFromString('--expose-gc')
const collectGarbage: () => void = runInNewContext('gc')

function memoryInUse(): number {
  collectGarbage()
  return process.memoryUsage().heapUsed
}

function timeOf(action: () => void): number {
  const start = performance.now()
  action()
  return performance.now() - start
}

/** In a function of its own, so that nothing holds the elements afterwards. */
const writeLargeProject = () => new Repository().writeObject(makeLargeProject(10))

const text = writeLargeProject()
const { manager, repository, engine } = new TestProject()
const before = memoryInUse()
manager.loadFromJson(text)
const memory = memoryInUse() - before
const count = repository.getIdMap().size
const { _id: identifier } = manager.project.ownedElements[4]
const { size } = ownedTree(repository.get(identifier))
console.log(`  ${count} elements in ${(text.length / 1e6).toFixed(0)} MB of text`)
console.log(`  ${Math.round(memory / count)} bytes of memory for each`)

const parsing = await measure(() => JSON.parse(text))
report('open', await measure(() => manager.loadFromJson(text)), 'JSON.parse', parsing)

const data = JSON.parse(text)
const writing = await measure(() => JSON.stringify(data, null, '\t'))
report('save', await measure(() => repository.writeObject(manager.project)), 'JSON.stringify', writing)

let deleting = 0
let undoing = 0
for (let run = 0; run < 5; run++) {
  const library = repository.get(identifier)
  deleting = Math.max(
    deleting,
    timeOf(() => engine.deleteElements([library], [])),
  )
  undoing = Math.max(
    undoing,
    timeOf(() => repository.undo()),
  )
}
report(`delete ${size} elements, slowest of five`, deleting, 'JSON.parse', parsing)
report('undo that', undoing, 'JSON.parse', parsing)
