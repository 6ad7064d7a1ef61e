/** What users put into their folder: keys, extensions with validation rules, and what the program remembers there. */
import assert from 'node:assert/strict'
import { mkdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { eventually, startProgram, temporaryFolder } from '../support/driver.js'

const folder = temporaryFolder()
process.env.TESSALY_DATA = folder
/**
 * The folder names are chosen so that no sorting by name gives the wanted order: c has -1, a has
 * no number, and B has 5. The list that a and B push to is made by c, so they would fail if they
 * ran before it.
 */
const files: Record<string, string> = {
  'keymap.json': '{ "cmdctrl-shift-w": "test:w", "ctrl-s": "test:s" }',
  'extensions/user/B/package.json': '{ "order": 5 }',
  'extensions/user/B/main.js': 'export const init = () => order.push("B")',
  'extensions/user/B/keymaps/keys.json': '{ "ctrl-s": "test:overridden" }',
  'extensions/user/a/main.js': 'export const init = () => { globalThis.order.push("a") }',
  'extensions/user/c/package.json': '{ "order": -1 }',
  'extensions/user/c/main.js': `
    import { Model } from 'tessaly/core/core.js'
    export const init = () => {
      globalThis.order = [Model === type.Model && 'c']
      for (const id of ['w', 's']) app.commands.register('test:' + id, () => order.push(id))
    }`,
  'extensions/user/c/rules.js': `
    import { Model } from 'tessaly/core/core.js'
    rules.push({
      id: 'T001',
      message: 'No <b>bad</b> names',
      appliesTo: ['UMLModel'],
      constraint: each => !(each instanceof Model && each.name === 'bad'),
    })`,
  'extensions/user/no-main/readme.txt': '',
  'extensions/user/throws/main.js': 'export const init = () => { throw new Error("oh") }',
}
for (const [name, text] of Object.entries(files)) {
  // Several files share a folder; with the recursive option an existing one is no error.
  mkdirSync(path.dirname(path.join(folder, name)), { recursive: true })
  writeFileSync(path.join(folder, name), text)
}

const main = await startProgram()
const order = () => main.run(() => (globalThis as any).order)

test('extensions run in their order; one that fails costs only itself', async () => {
  // The first entry would be false instead of "c" if the extension's import gave it another Model
  // class than the program's own.
  assert.deepEqual(await order(), ['c', 'a', 'B'])
  const about = (name: string) =>
    main.errors.filter(line => line.startsWith('[Extension]') && line.includes(name))
  assert.match(about('no-main').join(), /^\[Extension\] failed to load .*\/no-main [^\n]*$/)
  // The list must hold exactly one line for the extension that throws, with its message.
  assert.deepEqual(about('throws'), ['[Extension] Error -- error thrown during init for throws: oh'])
  // The full count makes the test fail on any error beyond the expected ones, and then prints them
  // all.
  assert.equal(main.errors.length, 4, main.errors.join('\n'))
})

test("the user's keys override all others", async () => {
  await main.key('Control+Shift+w')
  await main.key('Control+s')
  // The first three entries are from the start. The "s" shows that the user's keymap.json won over
  // the keymap of extension B, which binds the same key to test:overridden.
  assert.deepEqual((await order()).slice(3), ['w', 's'])
})

test('a broken rule is listed when the file is saved, and leads to its element', async () => {
  const file = path.join(folder, 'shop.mdj')
  await main.run(file => {
    // The rule holds for every UMLModel that isn't called "bad", so this name breaks it; saving
    // then has to start the check.
    app.engine.setProperty(app.project.getProject().ownedElements[0], 'name', 'bad')
    app.project.save(file)
  }, file)
  await main.until(() => document.querySelector('#statusbar .icon-tool-validation-error'))
  await main.click('#statusbar .validation')
  await main.until(() => document.querySelector('#validation-results .list-row'))
  await main.click('#validation-results .list-row')
  // The selection may follow the click a little later, so it is asked for repeatedly.
  await eventually(async () =>
    assert.equal(await main.run(() => (app.selections.getSelected() as any)?.name), 'bad'),
  )
})
