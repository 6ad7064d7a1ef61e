/** A project of 100,000 elements: opening, saving, checking, and deleting a tenth of it. */
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { Repository } from 'tessaly/core/repository.js'
import { Validator } from 'tessaly/core/validator.js'
import { makeLargeProject } from '../test/support/large-project.js'
import { ownedTree, TestProject } from '../test/support/project.js'
import { middle, report } from './measure.js'

setFlagsFromString('--expose-gc')
const collectGarbage: () => void = runInNewContext('gc')

function memoryInUse(): number {
  collectGarbage()
  return process.memoryUsage().heapUsed
}

/** The middle times of actions that take turns, so that a busy machine slows all of them alike. */
function middleTimes(...actions: (() => void)[]): number[] {
  const times: number[][] = actions.map(() => [])
  for (let run = 0; run < 8; run++) {
    for (const [index, action] of actions.entries()) {
      collectGarbage()
      const start = performance.now()
      action()
      if (run > 0) times[index].push(performance.now() - start) // the first run only warms up
    }
  }
  return times.map(middle)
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

const [parsing, opening] = middleTimes(
  () => JSON.parse(text),
  () => manager.loadFromJson(text),
)
report('open', opening, 'JSON.parse', parsing)

await import('../app/extensions/essential/uml/rules.js')
const validator = Object.assign(new Validator(), { repository })
const [reopening, checking] = middleTimes(
  () => manager.loadFromJson(text),
  () => validator.validate(),
)
report('check', checking, 'opening', reopening)

const data = JSON.parse(text)
const [writing, saving] = middleTimes(
  () => JSON.stringify(data, null, '\t'),
  () => repository.writeObject(manager.project),
)
report('save', saving, 'JSON.stringify', writing)

const [deleting, undoing] = middleTimes(
  () => engine.deleteElements([repository.get(identifier)], []),
  () => repository.undo(),
)
report(`delete ${size} elements`, deleting, 'JSON.parse', parsing)
report('undo that', undoing, 'JSON.parse', parsing)
