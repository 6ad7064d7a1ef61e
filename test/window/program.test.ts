/*
 * Drives the whole program through its windows, with one started program shared by the tests. Its
 * shell lives in this process, so the set of windows and the store are read directly, while
 * functions given to run are executed in the page, where app and type are globals. Such functions
 * can't see the variables here and get what they need as further arguments. Order matters: bounds,
 * the store and the state of main carry over from one test to the next. Tests that open windows
 * close them again, since later ones count windows, and the last test ends the program.
 */
import assert from 'node:assert/strict'
import { once } from 'node:events'
import { copyFileSync, mkdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { type Driver, eventually, nextWindow, startProgram, temporaryFolder } from '../support/driver.js'

const main = await startProgram()
const { shell } = main.window
const folder = temporaryFolder()

/**
 * The change goes through the engine, and the tests count on it to mark the project as modified,
 * so that closing or quitting raises a question.
 */
const rename = (window: Driver, name: string) =>
  window.run(name => app.engine.setProperty(app.project.getProject(), 'name', name), name)

/**
 * The count is taken before the key is pressed, because the window may already be in the set when
 * the key call returns. The key goes to main, so main must be open and free to take it.
 */
async function openWindow(): Promise<Driver> {
  const count = shell.windows.size
  await main.key('Control+n')
  await eventually(() => assert.equal(shell.windows.size, count + 1))
  return nextWindow()
}

test('the first window shows an untitled project without changes', async () => {
  const found = await main.run(() => [
    document.title,
    app.project.getProject().name,
    app.project.getFilename(),
    app.repository.isModified(),
    app.diagrams.getCurrentDiagram()?.name,
  ])
  assert.deepEqual(found, ['Tessaly', 'Untitled', null, false, 'Main'])
  assert.deepEqual(main.window.bounds, { left: 0, top: 0, width: 1200, height: 900 })
  assert.deepEqual(main.errors, [])
})

test('its modules come in few files, and whoever imports one by itself gets the same classes', async () => {
  const [files, classes, others] = await main.run(async () => {
    // The browser's own list of what was loaded, read before the imports below can add to it.
    const loaded = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('.js'))
    const files = loaded.filter(({ name }) => !/extensions\/.*\/(elements|main)\.js$/.test(name)) // with any number of these
    const uml = '/extensions/essential/uml'
    const names = [
      'tessaly/core/core.js',
      `${uml}/elements.js`,
      `${uml}/model/index.js`,
      `${uml}/views/class.js`,
    ]
    const modules = await Promise.all(names.map(name => import(name)))
    const exports = modules.flatMap(module => Object.entries<any>(module))
    // Exports that aren't registered in the page's global type under their name are left out, as
    // are those that are no functions.
    const classes = exports.filter(([name, each]) => name in type && typeof each === 'function')
    // Compares by identity: a module loaded a second time would make a new class with the same
    // name, which is not the registered one. The second condition finds classes whose own name
    // differs from the name they are exported by.
    const others = classes.filter(([name, each]) => type[name] !== each || each.name !== name)
    return [files.length, classes.length, others.map(([name]) => name)] as const
  })
  assert.ok(files < 10, `${files} files`)
  assert.ok(classes > 200, `${classes} classes`)
  assert.deepEqual(others, [])
})

/** As the driver calls the keys of a key map. */
function keyOf(keystroke: string): string {
  const names: Record<string, string> = {
    up: 'ArrowUp',
    down: 'ArrowDown',
    plus: '+',
    minus: '-',
    ctrl: 'Control',
  }
  // Splits at a minus only where something follows it, so a minus that is itself the key survives:
  // "ctrl--" gives "ctrl" and "-", and in the end "Control+-". In the same way "ctrl-plus" becomes
  // "Control++".
  const terms = keystroke.split(/-(?=.)/).map(term => names[term] ?? term)
  // Longer names get a capital, single characters stay as they are: "ctrl-shift-s" becomes
  // "Control+Shift+s".
  return terms.map(term => (term.length > 1 ? term[0].toUpperCase() + term.slice(1) : term)).join('+')
}

test('every key runs its command once, whether the page or the menu bar takes it', async () => {
  await main.run(() => {
    const run: string[] = []
    Object.assign(globalThis, { run })
    // Covers the inherited method with one that only notes the id, so that no command takes effect
    // while the keys are tried. Deleting this own property at the end of the test uncovers the
    // method again.
    app.commands.execute = id => run.push(id)
  })
  const haveRun = (): Promise<string[]> => main.run(() => (globalThis as any).run)
  const keys = await main.run(() => Object.entries(app.keymaps.getKeymap()))
  const expected: string[] = []
  for (const [keystroke, command] of keys) {
    if (command === 'application:new') continue // the host's
    expected.push(command)
    await main.key(keyOf(keystroke))
    // Looks at the command's own position in the list. A key that ran its command twice would
    // shift what follows, and the comparison of the whole lists below finds it for the last key
    // too.
    await eventually(async () => assert.equal((await haveRun())[expected.length - 1], command, keystroke))
  }

  await main.run(() => document.querySelector<HTMLInputElement>('#model-explorer input')!.focus())
  for (const key of ['c', 'x', 'v', 'z', 'y', 'a']) await main.key(`Control+${key}`)
  await main.key('Delete')
  // Nothing is expected to happen here, so there is no result to wait for. Without this, a command
  // that came late would be missed.
  await main.settled()
  assert.deepEqual(await haveRun(), expected, 'while somebody types, these keys are about the text')
  await main.run(() => {
    Reflect.deleteProperty(app.commands, 'execute')
    document.getElementById('diagram-canvas')!.focus()
  })
})

test('Ctrl with plus and minus zooms', async () => {
  // Rounded to one digit and compared as text, so that remains of floating-point steps don't
  // matter.
  const zoom = () => main.run(() => app.diagrams.getZoomLevel().toFixed(1))
  await main.key('Control++')
  await eventually(async () => assert.equal(await zoom(), '1.1'))
  await main.key('Control+-')
  await eventually(async () => assert.equal(await zoom(), '1.0'))
})

test('a new window opens where the last one was moved', async () => {
  const bounds = { left: 60, top: 40, width: 1000, height: 700 }
  await main.window.setBounds(bounds)
  const second = await openWindow()
  assert.deepEqual(second.window.bounds, bounds)
  assert.equal(await second.run(() => app.project.getProject().name), 'Untitled')
  assert.equal(await second.window.close(), true)
})

test('a window with changes asks before it closes, and says farewell only when it does', async () => {
  const window = await openWindow()
  const file = path.join(folder, 'saved.mdj')
  await window.run(file => {
    // Leaves a mark in the store when the page is really left. It must still be missing after
    // Cancel and after Save.
    addEventListener('beforeunload', () => app.preferences.set('left', true))
    app.project.save(file)
  }, file)
  // Not awaited, so that the test can go on and answer the question which this raises.
  const clickCross = () => window.window.frame.tell('Page.close')
  const isModified = () => window.run(() => app.repository.isModified())

  await rename(window, 'One')
  assert.equal(await window.run(() => document.title), '• saved.mdj — Tessaly')
  clickCross()
  await window.answer('Cancel')
  assert.equal(await isModified(), true)
  clickCross()
  await window.answer('Save')
  await eventually(async () => assert.equal(await isModified(), false))
  assert.equal(JSON.parse(readFileSync(file, 'utf8')).name, 'One')
  // Save has written the file but left the window open, and the project counts as unchanged. A new
  // change is needed to be asked again.
  await rename(window, 'Two')
  assert.equal(shell.store.get('left'), null)
  // Listens before the click, else the event could pass unnoticed.
  const closed = once(window.window, 'closed')
  clickCross()
  await window.answer("Don't Save")
  await closed
  assert.equal(shell.store.get('left'), 'true')
  assert.equal(JSON.parse(readFileSync(file, 'utf8')).name, 'One')
})

test('a side bar closes below 10 pixels, and the next window has its size', async () => {
  const width = () => main.run(() => document.getElementById('sidebar')!.offsetWidth)
  const dragTo = async (wanted: number) => {
    await main.until(() => !document.querySelector('.resizing-container')) // else it's a double click
    // Takes hold two pixels right of the bar's edge, and the drag ends two pixels right of the
    // wanted width. From a width of 180, a drag to 9 goes from 182 by way of 100 to 11, and the
    // bar closes because 9 is below 10.
    const x = (await width()) + 2
    await main.drag([
      { x, y: 300 },
      { x: 100, y: 300 },
      { x: wanted + 2, y: 300 },
    ])
    await eventually(async () => assert.equal(await width(), wanted < 10 ? 0 : wanted))
  }
  const first = await width()
  await dragTo(9)
  // Brings the closed bar back. Neither the 9 nor the 100 passed on the way may have been
  // remembered as its width.
  await main.run(() => app.commands.execute('view:sidebar'))
  assert.equal(await width(), first, 'no other width was ever wanted')
  await dragTo(10)
  await dragTo(9)
  await dragTo(180)
  const next = await openWindow()
  assert.equal(await next.run(() => document.getElementById('sidebar')!.offsetWidth), 180)
  await next.close()
})

test('the next start goes on where this one ended: with the project saved last and its open diagrams', async () => {
  const window = await openWindow()
  const file = path.join(folder, 'last.mdj')
  await window.run(file => {
    const [model] = app.project.getProject().ownedElements
    const second: any = app.engine.addModel(model, 'ownedElements', new type.UMLClassDiagram())
    // Saved after the diagram was added, so that the file has both diagrams and the window closes
    // without a question. Showing the second one afterwards makes it an open diagram but not a
    // change.
    app.project.save(file)
    app.diagrams.setCurrentDiagram(second)
  }, file)
  window.window.frame.tell('Page.close')
  await eventually(() => assert.equal(shell.windows.size, 1))
  assert.equal(shell.store.get('__working_filename'), file)
  const next = await openWindow()
  const open = (file: string) => {
    app.project.load(file)
    return app.diagrams.getWorkingDiagrams().length
  }
  // The two are the template's Main and the diagram added above.
  assert.equal(await next.run(open, file), 2)
  await next.close()
})

test('file dialogs begin beside the project, else in the folder used last', async () => {
  const window = await openWindow()
  const begins = async () => {
    // The box belongs to the frame around the page, so it is looked for there. The value of its
    // field is the path that it proposes.
    await window.frame.until(() => document.querySelector('dialog input'))
    return window.frame.run(() => document.querySelector<HTMLInputElement>('dialog input')!.value)
  }
  const other = path.join(folder, 'other')
  mkdirSync(other)
  const chosen = window.run(() => app.dialogs.showOpenDialog('Any'))
  await begins()
  copyFileSync('app/resources/templates/Default.mdj', path.join(other, 'any.mdj'))
  await window.answer('Open', path.join(other, 'any.mdj'))
  await chosen
  await window.menu('File', 'Save As...')
  // The project has no file yet, so the folder of the last choice counts, joined with the
  // project's name.
  assert.equal(await begins(), path.join(other, 'Untitled.mdj'))
  await window.answer('Save', path.join(folder, 'beside.mdj'))
  await window.until(() => app.project.getFilename())
  // With void the promise isn't handed back, else run would wait for an answer that is given only
  // further down.
  await window.run(() => void app.dialogs.showOpenDialog('Any'))
  assert.equal(await begins(), `${folder}/`)
  await window.answer('Cancel')
  const defaultPath = path.join(other, 'any.mdj')
  await window.run(options => void app.dialogs.showOpenDialog('Any', null, undefined, options), {
    defaultPath,
  })
  // A path given by the caller goes before the folder of the project.
  assert.equal(await begins(), defaultPath)
  await window.answer('Cancel')
  await window.close()
})

test('quitting stops at the first window that stays', async () => {
  const second = await openWindow()
  for (const window of [main, second]) await rename(window, 'Changed')
  await second.menu('File', 'Exit')
  // Exit was chosen in the second window, yet main is asked first. Its refusal must spare the
  // second one the question, although that has changes too.
  await main.answer('Cancel')
  await second.settled()
  assert.equal(shell.windows.size, 2)
  assert.equal(await second.frame.run(() => document.querySelector('dialog')), null)
  await second.close()
})

test('dropped projects open here and, when something is open, in new windows', async () => {
  const window = await openWindow()
  // The capitals in the second name check that the ending is recognised in either case.
  const files = ['one.mdj', 'two.MDJ'].map(name => path.join(folder, name))
  for (const file of files) copyFileSync('app/resources/templates/Default.mdj', file)
  await window.dropFiles('#model-explorer', ...files)
  // These are main, the window that took the first file in place of its untouched project, and a
  // new one for the second file.
  await eventually(() => assert.equal(shell.windows.size, 3))
  const other = await nextWindow()
  const fileOf = (window: Driver) => window.run(() => app.project.getFilename())
  assert.deepEqual([await fileOf(window), await fileOf(other)], files)
  assert.deepEqual([...window.errors, ...other.errors], [])
  for (const each of [window, other]) await each.close()
})

test('a restart that was refused does not come with a later end', async () => {
  let restarts = 0
  // Counts in place of starting a new process.
  shell.relaunch = () => void restarts++
  await rename(main, 'Still changed')
  await main.run(() => void app.commands.execute('application:reload'))
  await main.answer('Cancel')
  const ended = once(shell, 'all-closed')
  // Takes back the mark of a change, so that quitting raises no question this time.
  await main.run(() => {
    app.repository.setModified(false)
    app.modifiedChanged()
    app.commands.execute('application:quit')
  })
  await ended
  // The count is read only after the shell has ended, so that a restart left over from the refused
  // request would be in it.
  await shell.end()
  assert.equal(restarts, 0)
})
