/** The extension manager with a registry of 1,000 extensions: opening it, and searching letter by letter. */
import { startProgram } from '../test/support/driver.js'
import { serve } from '../test/support/server.js'
import { check } from './measure.js'

/**
 * Repeated one to four times by `n % 4`, so the entries differ in length.
 */
const description = 'What it does for people who draw many diagrams, at some length. '
const entries = Array.from({ length: 1000 }, (_, n) => ({
  metadata: {
    name: `extension${n}`,
    title: `Extension ${n}`,
    version: '1.0.0',
    description: description.repeat(1 + (n % 4)),
    author: { name: `Author ${n % 50}` },
    keywords: ['diagrams', `number${n}`],
    homepage: 'https://example.com/',
  },
  owner: `github:owner${n % 50}`,
  versions: [{ version: '1.0.0', published: `2027-03-0${1 + (n % 9)}T10:00:00Z` }],
}))
/**
 * The registry is an object with the extensions' names as keys, so the names have to differ.
 */
const document = JSON.stringify(Object.fromEntries(entries.map(entry => [entry.metadata.name, entry])))
const address = await serve({ '/registry.json': document })
const page = await startProgram()
const [opening, ...letters] = await page.run(async address => {
  // Has to be set before the command below opens the manager.
  app.config.extension_registry = `${address}/registry.json`
  const until = async (isDone: () => unknown) => {
    const start = performance.now()
    // At least one frame passes before the first look, and the answer is checked once a frame, so
    // the time is only as fine as the frames.
    do await new Promise(requestAnimationFrame)
    while (!isDone())
    await new Promise(resolve => setTimeout(resolve)) // painted
    return performance.now() - start
  }
  app.commands.execute('tools:extension-manager')
  // In this module `document` is the registry's text, so the page's own is reached through
  // `globalThis`.
  const times = [await until(() => globalThis.document.querySelector('.extension'))]
  const input = globalThis.document.querySelector<HTMLInputElement>(
    '.extension-manager-dialog .search input',
  )!
  // The texts grow, shrink, change altogether and empty the field, so widening a search is timed
  // as well as narrowing it.
  for (const text of [
    'a',
    'au',
    'aut',
    'auth',
    'author 1',
    'author',
    'a',
    '',
    'x',
    'number99',
    'number9',
    '',
  ]) {
    const start = performance.now()
    input.value = text
    // Setting the value from a script raises no event, so the one that typing would cause is sent
    // by hand.
    input.dispatchEvent(new Event('input', { bubbles: true }))
    globalThis.document.body.offsetHeight // brings the layout up to date
    times.push(performance.now() - start)
    // Lets delayed work run between two letters, outside the time measured.
    await new Promise(resolve => setTimeout(resolve, 50))
  }
  return times
}, address)
check('the manager shows 1,000 extensions', opening, 1000)
check('the slowest letter of a search', Math.max(...letters), 50)
await page.close()
process.exit()
