/*
 * Sends command-line requests to a page and checks the lines printed, the exit status and the
 * files written. One page and one temporary folder serve the whole run: the hook fills the page
 * with a project, and request() runs a command there and turns the messages it sent into a list
 * that ends with the status. Tests build on each other, as some use templates that an earlier one
 * wrote, and the last one replaces the current diagram, which is null until then. Two tests call
 * the path functions directly, in this process.
 */
import assert from 'node:assert/strict'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test, { before } from 'node:test'
import { type Driver, openPage, temporaryFolder } from '../support/driver.js'

let page: Driver
const folder = temporaryFolder()
const at = (name: string) => path.join(folder, name)

/** A window as the host opens it for a request, with a project of three diagrams and some classes. */
before(async () => {
  page = await openPage()
  await page.run(async () => {
    // As a plain string the path is not resolved by the type checker, which knows nothing of
    // addresses served to the page.
    const { sent } = await import('/test/support/stage.js' as string)
    const { SelectionManager } = await import('tessaly/engine/selection-manager.js')
    const { registerCommands } = await import('tessaly/commands/commands.js')
    const { FontManager } = await import('tessaly/engine/font-manager.js')
    const fontManager = new FontManager()
    Object.assign(app, {
      on() {},
      selections: new SelectionManager(),
      fontManager,
      menu: { updateStates() {} },
      toast: {},
    })
    fontManager.loadDefaultFonts()
    // With no current diagram, the export of the shown diagram has to fail, which a test below
    // relies on.
    app.diagrams.getCurrentDiagram = () => null
    registerCommands()
    const sales = app.repository.get('Sales')
    // The first name is there to clash with a diagram called Main that the project already has,
    // the second tries to lead out of the folder.
    for (const name of ['Main', '../Overview']) {
      const diagram = Object.assign(new type.UMLClassDiagram(), { name })
      app.engine.addModel(sales, 'ownedElements', diagram)
      // The size of the note matters to the last test, which expects a picture 50 wider and 50
      // higher than this.
      app.engine.addViews(diagram, [Object.assign(new type.UMLNoteView(), { width: 80, height: 50 })])
    }
    // Functions given to page.run can't see the variables of this one, so the list has to be
    // global to be found by request().
    Object.assign(globalThis, { sent })
  })
})

/**
 * This is for the type checker alone. The variable exists in the page, so it may be used just
 * inside functions that run there.
 */
declare const sent: unknown[][]

/** Answers the lines printed and the status at the end. */
async function request(name: string, ...values: unknown[]): Promise<unknown[]> {
  const messages = await page.run(
    async (name, ...values) => {
      // The list is emptied in place, because the code that adds messages holds this same array
      // and would not notice a new one.
      sent.length = 0
      await app.commands.execute(`cli:${name}`, ...values)
      return sent
    },
    name,
    ...values,
  )
  // A message called quit stands for the end and gives its value as it is, so a good run ends with
  // the number 0 and not with the text "0".
  return messages.map(([message, value]) => (message === 'quit' ? value : String(value)))
}

test('images of the same name do not replace each other, and names lead nowhere else', async () => {
  const output = at('images/<%=element.name%>.svg')
  // This is also the order expected in the output. The second Main gets the number 2, and
  // "../Overview" loses the part that leads upwards.
  const files = ['Main.svg', 'Main-2.svg', 'Overview.svg'].map(name => at(`images/${name}`))
  assert.deepEqual(await request('image', 'svg', '@Diagram', output), [
    ...files.map(file => `[Tessaly] ${file}`),
    '[Tessaly] Total 3 diagrams were exported',
    0,
  ])
  assert.match(readFileSync(files[1], 'utf8'), /^<svg/)
  await request('image', 'png', 'Main', at('main.png'))
  await request('image', 'jpeg', 'Main', at('main.jpeg'))
  // Read as latin1, each byte becomes one character, so the signature can be matched. As UTF-8 the
  // byte 89 would be replaced by another character.
  assert.match(readFileSync(at('main.png'), 'latin1'), /^\x89PNG/)
  assert.match(readFileSync(at('main.jpeg'), 'latin1'), /^\xff\xd8/)
  // A selector that finds nothing is no failure: the total is 0 and so is the status.
  assert.deepEqual(await request('image', 'png', '@UMLSignal'), [
    '[Tessaly] Total 0 diagrams were exported',
    0,
  ])
})

test('a template writes a text for each element', async () => {
  // The part is named without a folder in the template below, so it has to be found beside that
  // template.
  writeFileSync(at('part.ejs'), ' of <%- element._parent.name %>')
  writeFileSync(at('class.ejs'), "class <%- element.name %><%- include('part.ejs') %>")
  const files = ['Order', 'OrderLine', 'Customer', 'Stored'].map(name => at(`code/${name}.txt`))
  const lines = await request('ejs', at('class.ejs'), '@UMLClass', at('code/<%= element.name %>.txt'))
  const expected = [...files.map(file => `[Tessaly] ${file}`), '[Tessaly] Total 4 files were generated', 0]
  // Both lists are sorted, as the order in which the elements are found doesn't matter here. The
  // status is sorted along with the lines.
  assert.deepEqual(lines.sort(), expected.sort())
  assert.equal(readFileSync(files[1], 'utf8'), 'class OrderLine of Orders')
  // With an empty path the text itself is printed in place of a file name, and it still counts as
  // one file.
  assert.deepEqual(await request('ejs', at('class.ejs'), 'OrderLine', ''), [
    'class OrderLine of Orders',
    '[Tessaly] Total 1 files were generated',
    0,
  ])
})

test('texts of one name, of a name too long, and one that fails leave room for each other', async () => {
  // The unknown variable is reached for the element called bad and no other, so one of four texts
  // fails while the rest are written.
  writeFileSync(at('fails.ejs'), '<% if (element.name === "bad") nobody %><%- element._id %>')
  // Names are given by position, so the list has to be as long as the selection, which is four
  // classes. They are set directly, without a step of undo.
  const rename = (names: string[]) =>
    page.run(names => app.repository.select('@UMLClass').map((each: any, i) => (each.name = names[i])), names)
  // The old names have to come back afterwards, since a later test asks for Order by its name.
  const before = await page.run(() => app.repository.select('@UMLClass').map((each: any) => each.name))
  // The second and third name differ just in case once the dots are gone. The last one takes 300
  // bytes in UTF-8, three for each character.
  await rename(['bad', '../Same', 'same', '한'.repeat(100)])
  const lines = await request('ejs', at('fails.ejs'), '@UMLClass', at('alike/<%- element.name %>.txt'))
  await rename(before)
  // Same and same count as one name, so the later one gets a number. Of the long name 83
  // characters remain: 249 bytes and 4 for .txt make 253, while one more would make 256, beyond
  // the 255 that common file systems allow.
  const written = ['Same', 'same-2', '한'.repeat(83)].map(name => `[Tessaly] ${at(`alike/${name}.txt`)}`)
  assert.deepEqual(lines.slice(0, 3), written)
  // The failing element comes first in the selection, yet its error is printed after the files,
  // and the status turns to 1 with no total.
  assert.match(String(lines[3]), /^\[Error\] .*nobody is not defined$/)
  assert.deepEqual(lines.slice(4), [1])
})

test('only the user decides where files go', async () => {
  const { renderPath } = await import('tessaly/engine/export/output-paths.js')
  const { default: ejs } = await import('ejs')
  const own = at('shop.mdj')
  // The project's own path is handed to the template as well, so that the cases can begin with it.
  const render = (template: string, element: unknown, options: object) =>
    ejs.render(template, { element, own }, options)
  // The function runs in this process and not in the page, so it needs an app here that knows the
  // file name.
  globalThis.app = { project: { getFilename: () => own } } as any
  // What the template says itself is kept, even ".." and ".b". What an element fills in may make
  // folders, but can't begin at the root, climb, or start a name with a dot: "../../x" after
  // "out/" gives "out/x.png". After "c-" the dot of ".x" stays, as it starts no name there. A
  // missing or empty value becomes "unnamed". The project's path keeps its leading slash when it
  // begins the result, also with .mdj cut off, but loses it after an "x".
  const cases: [template: string, name: string | null, expected: string][] = [
    ['<%= element.owner %>/<%= element.name %>', 'home/ann/.bashrc', 'unnamed/home/ann/bashrc'],
    ['<%= element.name %>.png', '/etc/passwd', 'etc/passwd.png'],
    ['out/<%= element.name %>.png', '../../x', 'out/x.png'],
    ['out/<%= element.name %>.png', '', 'out/unnamed.png'],
    ['out/<%= element.owner %>/../<%= element.name %>', 'x', 'out/unnamed/../x'],
    ['/a/.b/c-<%- element.name %>', '.x', '/a/.b/c-.x'],
    ['out\\<%= element.owner %>\\<%= element.name %>', '.x', 'out\\unnamed\\x'],
    ['<%= element.name %>/', 'Sales', 'Sales/Main.png'],
    [`${folder}`, 'x', at('Main.png')],
    ['<%= own %>.png', 'x', at('shop.mdj.png')],
    ['<%= own.slice(0, -4) %>/<%= element.name %>.png', '.x', at('shop/x.png')],
    ['x<%= own %>', 'x', `x${own.slice(1)}`],
    ['<%= own.slice(0, -8) %>', 'x', folder.slice(1)],
  ]
  // The last argument of renderPath is the name used when the path is a folder, either by its
  // slash at the end or because it exists. The template as message tells which case failed.
  for (const [template, name, expected] of cases)
    assert.equal(renderPath(render, template, { name } as any, 'Main.png'), expected, template)
})

test('each name of a path has room of its own, also behind backslashes', async () => {
  const { freePaths } = await import('tessaly/engine/export/requested-files.js')
  const pathOf = freePaths((name: string) => `some/out\\${name}.txt`)
  // 251 letters and the 4 of .txt make 255. If the backslash didn't part names, "out\" would count
  // as well and leave 247.
  assert.equal(pathOf('a'.repeat(300)), `some/out\\${'a'.repeat(251)}.txt`)
})

test('diagrams go into one document', async () => {
  const options = { size: 'A4', layout: 'landscape', showName: true }
  const file = at('all.pdf')
  assert.deepEqual(await request('pdf', '@Diagram', file, options), [
    `[Tessaly] PDF document was exported as ${file}`,
    0,
  ])
  // The flag s lets the dot run over line breaks, so this matches from the header to the end mark
  // of the whole file.
  assert.match(readFileSync(file, 'latin1'), /^%PDF-.*%%EOF\s*$/s)
})

test('a request that fails says why in one line', async () => {
  // The mistake is on the second line because ejs then puts an excerpt of the template into its
  // message, which spans several lines.
  writeFileSync(at('broken.ejs'), 'Hello\n<%= nobody.name %>')
  // Each case has the command, its values and what the reason must mention. The path below
  // class.ejs can't be made since that is a file, which an earlier test wrote.
  const failures: [string, unknown[], RegExp][] = [
    ['ejs', [at('class.ejs'), '@', 'out.txt'], /\[Selector\] Type selector requires type name/],
    ['ejs', [at('broken.ejs'), 'Order', ''], /nobody is not defined/],
    ['ejs', [at('missing.ejs'), 'Order', ''], /missing\.ejs/],
    ['image', ['png', 'Main', at('class.ejs/x.png')], /class\.ejs/],
    ['html', [at('html')], /Command not found: html-export:export/],
    ['exec', ['project:export-diagram-to-png'], /No diagram to export/],
  ]
  for (const [name, values, reason] of failures) {
    const [line, ...others] = await request(name, ...values)
    // Without the flag s the dot stops at a line break, so a reason of several lines would not
    // match.
    assert.match(String(line), /^\[Error\] .*$/)
    assert.match(String(line), reason)
    // Nothing but the status may follow the reason.
    assert.deepEqual(others, [1])
  }
  assert.equal(existsSync(at('html')), false)
  assert.deepEqual(await request('exec', null, null), ['[Tessaly] No command specified', 1])
  assert.deepEqual(await request('exec', 'x:y', null), ['[Tessaly] Command not found: x:y', 1])
})

test('a command has ended when its result is there', async () => {
  await page.run(() => {
    const register = (id: string, command: any) => app.commands.register(id, command)
    // The wrapped function runs 100 ms late and its result settles the promise, so a request that
    // didn't wait would quit before "Done" is printed.
    const later = (use: (text: string) => void) => (text: string) =>
      new Promise(resolve => setTimeout(() => resolve(use(text)), 100))
    register(
      'test:later',
      later(text => app.commands.execute('application:main-log', text)),
    )
    // The reason is a bare string and not an Error, so it has no message to read and has to be
    // printed as it is.
    register('test:fail', () => Promise.reject('Not today'))
  })
  assert.deepEqual(await request('exec', 'test:later', 'Done'), ['Done', 0])
  assert.deepEqual(await request('exec', 'test:fail', null), ['[Error] Not today', 1])
})

test('the shown diagram is copied as a picture', async () => {
  const size = await page.run(async () => {
    const { host } = await import('tessaly/platform/host.js')
    const diagram = app.repository.find(each => each.name === '../Overview')
    // This stays in place for the rest of the run, so tests that need no current diagram have to
    // come before.
    Object.assign(app.diagrams, { getCurrentDiagram: () => diagram, deselectAll() {} })
    let picture: any
    // Decoding the bytes proves that they are a picture and gives its size. The void keeps the
    // bitmap from becoming the result of the function.
    host.clipboard.writeImage = async png => void (picture = await createImageBitmap(png))
    await app.commands.execute('edit:copy-diagram-as-image')
    return [picture.width, picture.height]
  })
  // The note is 80 by 50, and 50 is added each way.
  assert.deepEqual(size, [130, 100])
})
