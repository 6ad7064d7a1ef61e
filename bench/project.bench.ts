/** A project of 100,000 elements: opening, saving, checking, and deleting a tenth of it. */
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { Repository } from 'tessaly/core/project/repository.js'
import { Validator } from 'tessaly/core/validator.js'
import { makeLargeProject } from '../test/support/large-project.js'
import { ownedTree, TestProject } from '../test/support/project.js'
import { measureInTurns, report } from './measure.js'

setFlagsFromString('--expose-gc')
/**
 * The flag comes too late for the global object of this context, but a context created after it
 * does have `gc`.
 */
const collectGarbage: () => void = runInNewContext('gc')

function memoryInUse(): number {
  // Without collecting first, the figure would include garbage, and the difference of two readings
  // would mean little.
  collectGarbage()
  return process.memoryUsage().heapUsed
}

/** Each action begins without the garbage of the one before. */
const times = (...actions: (() => unknown)[]) => measureInTurns(actions, 7, collectGarbage)

/** In a function of its own, so that nothing holds the elements afterwards. */
const writeLargeProject = () => new Repository().writeObject(makeLargeProject(10))

const text = writeLargeProject()
const { manager, repository, engine } = new TestProject()
/**
 * The text and the empty project exist already, so the difference further down is what loading
 * adds.
 */
const before = memoryInUse()
manager.loadFromJson(text)
const memory = memoryInUse() - before
const count = repository.getIdMap().size
/**
 * Keeps the identifier and not the element, because the project is loaded again several times
 * below and the element has to be looked up in the latest one.
 */
const { _id: identifier } = manager.project.ownedElements[4]
const { size } = ownedTree(repository.get(identifier))
console.log(`  ${count} elements in ${(text.length / 1e6).toFixed(0)} MB of text`)
console.log(`  ${Math.round(memory / count)} bytes of memory for each`)

const [parsing, opening] = await times(
  () => JSON.parse(text),
  () => manager.loadFromJson(text),
)
report('open', opening, 'JSON.parse', parsing)

await import('../app/extensions/essential/uml/rules.js')
const validator = Object.assign(new Validator(), { repository })
const [reopening, checking] = await times(
  () => manager.loadFromJson(text),
  () => validator.validate(),
)
report('check', checking, 'opening', reopening)

/**
 * Plain data, so that the yardstick is the bare writing of the same content with tabs.
 */
const data = JSON.parse(text)
const [writing, saving] = await times(
  () => JSON.stringify(data, null, '\t'),
  () => repository.writeObject(manager.project),
)
report('save', saving, 'JSON.stringify', writing)

/**
 * The two must alternate in this order: each undo brings back what the next run deletes again.
 * Were one of them measured alone, the second deletion would find nothing under the identifier.
 */
const [deleting, undoing] = await times(
  () => engine.deleteElements([repository.get(identifier)], []),
  () => repository.undo(),
)
report(`delete ${size} elements`, deleting, 'JSON.parse', parsing)
report('undo that', undoing, 'JSON.parse', parsing)
