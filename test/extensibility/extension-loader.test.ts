import assert from 'node:assert/strict'
import test, { type TestContext } from 'node:test'
import { Deferred } from '../../app/src/core/deferred.js'
import { ExtensionLoader } from '../../app/src/extensibility/extension-loader.js'
import { dirname, files, join } from '../../app/src/platform/files.js'
import { eventually } from '../support/driver.js'

/**
 * An undefined order is dropped by JSON.stringify. What remains, the module type, makes Node treat
 * the .js files below that folder as ES modules, which is why bare manifests also lie in
 * app/extensions and user.
 */
const manifest = (order?: unknown) => JSON.stringify({ type: 'module', order })
const entry = (body = '') => `export const init = () => { ${body} }`

/** Lays the files out, loads everything and answers what was registered, announced and logged. */
async function loadAll(t: TestContext, layout: Record<string, string>, ...given: any[]) {
  const root = files.temporaryFolder()
  const story: string[] = []
  const log: string[] = []
  const tell = (what: string) => (value: unknown) => void story.push(`${what} ${JSON.stringify(value)}`)
  // The temporary root differs from run to run, so it is cut out of paths and messages before they
  // are compared.
  const short = (text: unknown) => String(text).replaceAll(root, '')
  t.mock.method(console, 'error', (...values: unknown[]) => log.push(values.map(short).join(' ')))
  // The global has to be in place before init, because the entry files written below call app.tell
  // as soon as they are imported or initialised.
  globalThis.app = {
    getAppPath: () => join(root, 'app'),
    getUserPath: () => join(root, 'user'),
    metamodels: { register: tell('metamodel') },
    keymaps: { add: tell('keymap') },
    menu: { add: tell('menu') },
    contextMenu: { add: tell('context menu') },
    stylesheets: {
      // Every style sheet fails on purpose: the story shows that it was asked for, and the log
      // shows that the failure was reported without stopping the extension.
      loadStyleSheet: (path: string) => {
        tell('style')(short(path))
        return new Deferred((_, fail) => fail())
      },
    },
    tell: (what: string) => story.push(what),
  } as any
  for (const [path, text] of Object.entries(layout)) {
    files.makeFolder(dirname(join(root, path)))
    files.write(join(root, path), text)
  }
  const loader = new ExtensionLoader()
  // Both listeners are attached before init, otherwise the first announcements would be missed.
  loader.on('load', (folder, loaded) => story.push(`load ${short(folder)} ${loaded}`))
  loader.on('loadFailed', (folder, loaded) => story.push(`loadFailed ${short(folder)} ${loaded}`))
  const locations = ['essential', 'default', 'dev', loader.getUserExtensionPath()]
  // A test may pass its own arguments to the first call. The second call uses all locations and
  // must add nothing, so every expected story also proves that nothing is loaded twice.
  await loader.init(...(given.length > 0 ? given : [locations]))
  await loader.init(locations)
  return { story, log, root, loader }
}

test('extensions load by order, then by name, location after location, and only once', async t => {
  // The order numbers give c (-1), then Z (0) and a (no manifest), then B (5). Z precedes a, so
  // capitals sort before small letters. plain.txt is no folder and leaves no trace in the story.
  const { story, log, root } = await loadAll(t, {
    'app/extensions/essential/B/package.json': manifest(5),
    'app/extensions/essential/B/main.js': entry(),
    'app/extensions/essential/a/main.js': entry("app.tell('init a')"),
    'app/extensions/essential/c/package.json': manifest(-1),
    'app/extensions/essential/c/main.js': '',
    'app/extensions/essential/Z/package.json': manifest(0),
    'app/extensions/essential/Z/main.js': '',
    'app/extensions/essential/plain.txt': '',
    'app/extensions/package.json': manifest(),
    'user/package.json': manifest(),
    'user/extensions/user/own/main.js': '',
    'user/extensions/user/waits/.waiting': '',
    'user/extensions/user/waits/main.js': entry("app.tell('too early')"),
  })
  const essential = '/app/extensions/essential'
  // The extension with a .waiting file is announced as loaded, but its init stays uncalled: "too
  // early" must not appear.
  assert.deepEqual(story, [
    `load ${essential}/c true`,
    `load ${essential}/Z true`,
    'init a',
    `load ${essential}/a true`,
    `load ${essential}/B true`,
    'load /user/extensions/user/own true',
    'load /user/extensions/user/waits true',
  ])
  assert.deepEqual(log, [])
  // No file of the layout lies in this folder, so it is the loader that creates it.
  assert.ok(files.isFolder(join(root, 'user/extensions/disabled')))
})

test('a broken manifest counts as none, and a broken extension costs only itself', async t => {
  const { story, log } = await loadAll(t, {
    'app/extensions/package.json': manifest(),
    'app/extensions/default/fine/main.js': '',
    'app/extensions/dev/no-main/package.json': '{',
    'app/extensions/dev/no-main/keymaps/a.json': '{"f4":"a:b"}',
    'app/extensions/dev/throws-in-init/main.js': entry("throw new Error('oh')"),
    'app/extensions/dev/throws-while-loading/main.js': "throw new Error('no')",
  })
  // What decides between load and loadFailed is whether main.js could be imported: an error inside
  // init still counts as loaded. The keymap of no-main is registered although its entry file turns
  // out to be absent, so keymaps come before the main module.
  assert.deepEqual(story, [
    'load /app/extensions/default/fine true',
    'keymap {"f4":"a:b"}',
    'loadFailed /app/extensions/dev/no-main false',
    'load /app/extensions/dev/throws-in-init true',
    'loadFailed /app/extensions/dev/throws-while-loading false',
  ])
  assert.match(log[0], /^\[Extension\] failed to load the file: .*\/dev\/no-main\/package.json - .*JSON/)
  assert.match(log[1], /^\[Extension\] failed to load \/app\/extensions\/dev\/no-main .*main\.js/)
  // A failure is logged as two entries, the message and then the error itself. The entry at index
  // 2 belongs to no-main and is skipped here.
  assert.deepEqual(log.slice(3), [
    '[Extension] Error -- error thrown during init for throws-in-init: oh',
    'Error: oh',
    '[Extension] failed to load /app/extensions/dev/throws-while-loading no',
    'Error: no',
  ])
})

test('who waits for the program holds nobody up for long, and what comes or fails later counts', async t => {
  // Only setTimeout is simulated. setImmediate stays real, so the extension modules can use it to
  // move the clock while the loader is waiting for them.
  t.mock.timers.enable({ apis: ['setTimeout'] })
  // The modules are imported from disk and see nothing of this scope, hence the global. Each call
  // moves the simulated clock by 5000 milliseconds.
  Object.assign(globalThis, { passTime: () => t.mock.timers.tick(5000) })
  const { story, log, loader } = await loadAll(t, {
    'app/extensions/package.json': manifest(),
    'user/package.json': manifest(),
    'app/extensions/default/slow/main.js':
      "await new Promise(resolve => setImmediate(() => resolve(passTime()))); app.tell('slow')",
    'user/extensions/user/a/main.js': `await new Promise(resolve => { app.goOn = resolve; setImmediate(passTime) }); ${entry("app.tell('init a')")}`,
    'user/extensions/user/b/main.js': entry("app.tell('init b')"),
    'user/extensions/user/c/main.js':
      'await new Promise((_, reject) => { app.fail = reject; setImmediate(() => { passTime(); setImmediate(passTime) }) })',
  })
  const [a, b, c] = ['a', 'b', 'c'].map(name => `load /user/extensions/user/${name} true`)
  // The extension "slow" is waited for even though 5 seconds pass during its import: its own line
  // comes before its announcement. The user's a is announced while still pending, without its
  // init, and b goes on after it.
  assert.deepEqual(story, ['slow', 'load /app/extensions/default/slow true', a, 'init b', b, c])
  assert.deepEqual([...loader.late.values()], ['a', 'c'])
  // The final [^,]*$ makes the message about c the last thing logged, since log.join() separates
  // entries by commas.
  assert.match(log.join(), /a isn't ready.*,.* c isn't ready[^,]*$/)
  t.mock.timers.reset()
  const { goOn, fail } = app as any
  // This settles the top-level await in a, whose init then runs late, without a second load
  // announcement.
  goOn()
  await eventually(() => assert.equal(story.at(-1), 'init a'))
  // c was already announced as loaded; its late rejection adds a loadFailed to correct that.
  fail(new Error('no'))
  await eventually(() => assert.equal(story.at(-1), 'loadFailed /user/extensions/user/c false'))
})

/**
 * One extension with every kind of content, good and bad side by side: broken JSON, a null menu
 * item, a text file among the menus and a style sheet with a capital ending.
 */
const everything = {
  'app/extensions/package.json': manifest(),
  'app/extensions/dev/x/metamodel.json': '{"Class":{}}',
  'app/extensions/dev/x/elements.js': "app.tell('elements')",
  'app/extensions/dev/x/rules.js': "app.tell('rules')",
  'app/extensions/dev/x/keymaps/a.json': '{',
  'app/extensions/dev/x/keymaps/b.json': '{"f4":"b:b"}',
  'app/extensions/dev/x/menus/b.json': '{"menu":[{"submenu":[{"id":"b"}]}],"context-menu":{"#x":["b"]}}',
  'app/extensions/dev/x/menus/empty.json': '{"menu":[{"id":"c","submenu":[{"label":"d"},null]}]}',
  'app/extensions/dev/x/menus/notes.txt': 'notes',
  'app/extensions/dev/x/stylesheets/a.css': '',
  'app/extensions/dev/x/stylesheets/b.CSS': '',
  'app/extensions/dev/x/main.js': entry("app.tell('init')"),
}

test('a window takes everything but the rules; bad files are named', async t => {
  const { story, log } = await loadAll(t, everything)
  // "rules" is absent because the default parts leave it out. The context menu names its item by
  // the plain text "b" and gets {"id":"b"}, while b.CSS is not asked for at all.
  assert.deepEqual(story, [
    'metamodel {"Class":{}}',
    'elements',
    'keymap {"f4":"b:b"}',
    'menu [{"submenu":[{"id":"b"}]}]',
    'context menu {"#x":[{"id":"b"}]}',
    'style "/app/extensions/dev/x/stylesheets/a.css"',
    'init',
    'load /app/extensions/dev/x true',
  ])
  const x = '/app/extensions/dev/x'
  assert.match(log[0], new RegExp(`^\\[Extension\\] failed to load the file: ${x}/keymaps/a.json - .*JSON`))
  // One null item rejects the whole file, so the valid item "c" next to it is not registered
  // either.
  assert.equal(log[1], `[Extension] failed to load the file: ${x}/menus/empty.json - It holds an empty item.`)
  assert.match(log[2], new RegExp(`^\\[Extension\\] failed to load the file: ${x}/menus/notes.txt - .*JSON`))
  assert.equal(log[3], `[Extension] failed to load the file: ${x}/stylesheets/a.css`)
  assert.equal(log.length, 4)
})

test('the host takes metamodels, classes and rules; a fresh package is only announced', async t => {
  // Naming the parts replaces the default set: keymaps, menus, style sheets and init are all
  // skipped, and their broken files are not part of the story.
  const { story, loader } = await loadAll(t, everything, ['dev'], ['metamodel', 'elements', 'rules'])
  const loaded = 'load /app/extensions/dev/x true'
  assert.deepEqual(story, ['metamodel {"Class":{}}', 'elements', 'rules', loaded])
  // Loading the same folder again adds a single load line, taking the story from 4 to 5; the
  // metamodel and the modules are not run a second time.
  await loader.loadExtension('x', { baseUrl: join(app.getAppPath(), 'extensions/dev/x') }, 'main')
  assert.equal(story.at(-1), loaded)
  assert.equal(story.length, 5)
})
