/** The program as people use it from a terminal. */
import assert from 'node:assert/strict'
import { spawnSync } from 'node:child_process'
import {
  chmodSync,
  cpSync,
  existsSync,
  linkSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  statSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { temporaryFolder } from '../support/driver.js'

/**
 * The working directory of the runs made by runWith, so relative names in the tests mean files in
 * here. The files written below are input to many tests.
 */
const folder = temporaryFolder()
const at = (name: string) => path.join(folder, name)
// A place for temporary files of their own, so that the first test can see what the runs leave
// behind.
mkdirSync(at('tmp'))
const program = path.resolve('app/bin/tessaly.mjs')

const project = JSON.parse(readFileSync('app/resources/templates/Default.mdj', 'utf8'))
/**
 * This object is extended again by a later test, and what is written from it after that has the
 * addition too. The file model.mdj is written now and keeps its two classes.
 */
const [model] = project.ownedElements
for (const name of ['Order', 'Customer'])
  model.ownedElements.push({ _type: 'UMLClass', _id: name, _parent: { $ref: model._id }, name })
writeFileSync(at('model.mdj'), JSON.stringify(project))
writeFileSync(at('class.ejs'), 'class <%= element.name %>')
// In this encoding the ü is a single byte, which is not valid UTF-8. The file outer.ejs reaches
// the same fault through an include.
writeFileSync(at('latin.ejs'), 'M\xfcller', 'latin1')
writeFileSync(at('outer.ejs'), "<%- include('latin.ejs') %>")
writeFileSync(at('broken.mdj'), '{')
writeFileSync(at('empty.mdj'), '')
writeFileSync(at('part.mfj'), '{ "_type": "UMLClass", "_id": "part", "name": "Part" }')

type Run = (...values: string[]) => [lines: string[], status: number | null, beside: string]

/**
 * The settings given to runWith are spread after these and so win over them.
 */
const environment = { ...process.env, TESSALY_DATA: at('data'), TMPDIR: at('tmp') }

/** Runs the program where it finds these settings. Answers the printed lines and the status at the end. */
const runWith =
  (settings: NodeJS.ProcessEnv): Run =>
  (...values) => {
    const options = { cwd: folder, encoding: 'utf8', env: { ...environment, ...settings } } as const
    const { stdout, stderr, status } = spawnSync(process.execPath, [program, ...values], options)
    // Blank lines are dropped, among them the empty text after the last line break. What went to
    // stderr is kept apart, so tests can demand that it is empty.
    return [stdout.split('\n').filter(Boolean), status, stderr]
  }

const run = runWith({})
/**
 * No file has this name, so a run that needs a browser fails, and one that succeeds has shown that
 * it needs none.
 */
const runWithoutBrowser = runWith({ TESSALY_BROWSER: at('nowhere') })

test('images, documents and texts are written next to where the user stands', () => {
  for (const [format, start] of [
    ['png', '\x89PNG'],
    ['jpeg', '\xff\xd8'],
    ['svg', '<svg'],
  ]) {
    const lines = [`[Tessaly] Main.${format}`, '[Tessaly] Total 1 diagrams were exported']
    assert.deepEqual(run('image', 'model.mdj', '-f', format), [lines, 0, ''])
    // Read as latin1, each byte becomes one character, so the first bytes can be compared as text.
    assert.ok(readFileSync(at(`Main.${format}`), 'latin1').startsWith(start))
  }
  assert.deepEqual(run('pdf', '-o', 'all.pdf', '-n', 'model.mdj'), [
    ['[Tessaly] PDF document was exported as all.pdf'],
    0,
    '',
  ])
  // The end mark shows that the document was written completely.
  assert.match(readFileSync(at('all.pdf'), 'latin1'), /%%EOF\s*$/)
  // The output name is a template too and is worked out for each selected element: Order gives
  // code/Order.txt. The folder "code" isn't there before.
  assert.deepEqual(
    run('ejs', 'model.mdj', '-t', 'class.ejs', '-s', '@UMLClass', '-o', 'code/<%= element.name %>.txt'),
    [
      ['[Tessaly] code/Order.txt', '[Tessaly] code/Customer.txt', '[Tessaly] Total 2 files were generated'],
      0,
      '',
    ],
  )
  assert.equal(readFileSync(at('code/Order.txt'), 'utf8'), 'class Order')
  const left = readdirSync(at('tmp'), { recursive: true })
  assert.equal(left.length, 1, `only the folder for profiles stays: ${left}`)
})

test('an SVG file is the same whether it is drawn with a browser or without', () => {
  const sample = path.resolve('samples/espresso.mdj')
  // Answers the number of printed lines, which is one for each file and one for the total.
  const write = (run: Run, output: string) => run('image', sample, '-f', 'svg', '-o', output)[0].length
  const written = write(run, 'browser/<%= app && element.name %>.svg') // only a window has the whole "app"
  assert.equal(write(runWithoutBrowser, 'plain/<%= element.name %>.svg'), written)
  const names = readdirSync(at('browser'))
  // One line less, because the last line has only the total: three files would give four lines.
  assert.equal(names.length, written - 1)
  for (const name of names)
    assert.equal(readFileSync(at(`plain/${name}`), 'utf8'), readFileSync(at(`browser/${name}`), 'utf8'), name)
})

test('an SVG file with other writing systems needs a browser', () => {
  const [diagram] = model.ownedElements
  // Makes the three fields that tie an element to its owner. The reference must agree with the
  // list that the element is put in.
  const owned = (owner: { _id: string }, _type: string, _id: string) => ({
    _type,
    _id,
    _parent: { $ref: owner._id },
  })
  model.ownedElements.push({ ...owned(model, 'UMLClass', 'Book'), name: 'ספר' })
  // The view refers to the class by its id, so the Hebrew name gets into the picture. Without this
  // view the diagram would have no text to draw.
  diagram.ownedViews = [{ ...owned(diagram, 'UMLClassView', 'view'), model: { $ref: 'Book' } }]
  writeFileSync(at('book.mdj'), JSON.stringify(project))
  const write = (run: Run) => run('image', 'book.mdj', '-f', 'svg', '-o', 'book.svg')[1]
  // The run without a browser has to fail here, while the test before has shown that other
  // projects are drawn without one.
  assert.notEqual(write(runWithoutBrowser), 0)
  assert.equal(write(run), 0)
  assert.match(readFileSync(at('book.svg'), 'utf8'), /ספר/)
})

test('images have the pictures of diagrams that no window has shown', () => {
  const [, status] = run('image', path.resolve('samples/tickets.mdj'), '-f', 'svg')
  assert.equal(status, 0)
  // With the g flag match gives every find, so its length is the number of pictures; without a
  // find it gives null, and the result is undefined.
  const picturesIn = (name: string) => readFileSync(at(`${name}.svg`), 'utf8').match(/<image/g)?.length
  assert.deepEqual(['AWS', 'Google Cloud'].map(picturesIn), [23, 23])
})

test('what a project has and the program does not know is told, and no copy is made without it', () => {
  // The fields in more come last, so they can replace the owned elements as well as add a new
  // field.
  const write = (name: string, more: object) =>
    writeFileSync(at(name), JSON.stringify({ ...project, ownedElements: [model], ...more }))
  const save = (name: string) => run('exec', name, '-c', 'project:save', '-a', at('copy.mdj'))
  write('robots.mdj', { ownedElements: [model, { _type: 'Robot', _id: 'R' }] })
  // The slash at the end makes the output a folder. The unknown element doesn't stop the drawing,
  // but is told on stderr with its type and number.
  const [lines, status, beside] = run('image', 'robots.mdj', '-f', 'svg', '-o', 'robots/')
  assert.deepEqual([lines[0], status], ['[Tessaly] robots/Main.svg', 0])
  assert.match(beside, /^\[Tessaly\] .*Robot \(1\)\.\n$/)
  // Saving would lose the unknown element, so it is refused. This must be checked before the next
  // case, which writes the same copy.mdj.
  assert.deepEqual([save('robots.mdj')[1], existsSync(at('copy.mdj'))], [1, false])
  // An unknown field, unlike an unknown element, doesn't prevent the copy.
  write('settings.mdj', { authos: 'Ann' })
  assert.deepEqual([save('settings.mdj')[1], existsSync(at('copy.mdj'))], [0, true])
})

test('a request writes over nothing that it reads, whatever name leads there', () => {
  // The third of these is named in no request: it is read only because own.ejs includes it.
  const inputs = ['own.mdj', 'own.ejs', 'part.ejs']
  writeFileSync(at('own.mdj'), readFileSync('samples/library.mdj'))
  writeFileSync(at('own.ejs'), "<%- include('part.ejs') %>")
  writeFileSync(at('part.ejs'), '<%= element.name %>')
  mkdirSync(at('site'))
  // For the html command the name of the folder looks harmless, but the index.html in it leads to
  // the project.
  for (const link of ['link.svg', 'site/index.html']) symlinkSync(at('own.mdj'), at(link))
  // A hard link has no path that leads back to the project, so comparing resolved names would not
  // find this one.
  linkSync(at('own.mdj'), at('second.png'))
  const textOf = (name: string) => readFileSync(at(name), 'utf8')
  const [before, names] = [inputs.map(textOf), readdirSync(folder)]
  // The project is reached by its name, by a link, by a second name, by a template that gives its
  // path, and by a detour through a folder. The ejs requests aim at each input in turn.
  for (const values of [
    ['image', '-f', 'svg', '-o', 'own.mdj'],
    ['image', '-f', 'svg', '-o', 'link.svg'],
    ['image', '-o', 'second.png'],
    ['image', '-o', '<%= app.project.getFilename() %>'],
    ['pdf', '-o', 'site/../own.mdj'],
    ['html', '-o', 'site'],
    ...inputs.map(output => ['ejs', '-t', 'own.ejs', '-o', output]),
  ]) {
    const [lines, status] = run(...values, 'own.mdj')
    assert.match(
      lines.join('\n'),
      /^\[Error\] .* is what this request reads: it stays as it is$/,
      values.join(' '),
    )
    // Both the status and the text of every input are compared, so a refusal that comes after the
    // writing would be noticed.
    assert.deepEqual([status, ...inputs.map(textOf)], [1, ...before])
  }
  assert.deepEqual(readdirSync(folder), names, 'nor is anything written beside it')
  // The save may write the very same text, so the inode is compared instead: another number shows
  // that a new file has taken the place of the old one.
  const { ino } = statSync(at('own.mdj'))
  assert.deepEqual(run('exec', 'own.mdj', '-c', 'project:save'), [[], 0, ''])
  assert.notEqual(statSync(at('own.mdj')).ino, ino, 'but a command may save the model')
})

test('a command that changes the project ends without a question', () => {
  // The project is left changed and unsaved, where a window would ask. Here nobody can answer, so
  // the run has to end by itself.
  assert.deepEqual(run('exec', 'model.mdj', '-c', 'project:import-fragment', '-a', 'part.mfj'), [[], 0, ''])
  assert.deepEqual(run('exec', 'model.mdj'), [['[Tessaly] No command specified'], 1, ''])
})

test('what fails prints one line and ends with a status', () => {
  // Bad paths, contents, selectors and options, and commands that would need a person. The message
  // goes to stdout, and the double space in some patterns is part of it.
  const failures: [string[], RegExp][] = [
    [['image', 'missing.mdj'], /^\[Error\] File not found: {2}missing\.mdj$/],
    [['ejs', 'model.mdj', '-t', 'missing.ejs'], /^\[Error\] File not found: {2}missing\.ejs$/],
    [['image', 'empty.mdj', '-f', 'svg'], /^\[Error\] Failed to open .*empty\.mdj: The file is empty\.$/],
    [['pdf', '.'], /^\[Error\] Failed to open .*: It is a folder\.$/],
    [
      ['pdf', 'model.mdj', '-s', '@UMLClassDiagramm'],
      /^\[Error\] No diagram was found by @UMLClassDiagramm$/,
    ],
    [['exec', 'model.mdj', '-c', 'find:find'], /^\[Error\] This needs an answer from a person\.$/],
    [['ejs', 'model.mdj', '-t', 'latin.ejs'], /^\[Error\] latin\.ejs isn't in UTF-8\.$/],
    [['ejs', 'model.mdj', '-t', 'outer.ejs'], /^\[Error\] .*latin\.ejs isn't in UTF-8\.$/],
    [['exec', 'model.mdj', '-c', 'diagram-generator:overview'], /^\[Error\] .*select a Package\.$/],
    [['image', 'broken.mdj'], /^\[Error\] Failed to open .*broken\.mdj: .*JSON/],
    [['image', 'model.mdj', '-s', '@'], /^\[Error\] \[Selector\]/],
    [['image', 'model.mdj', '-o', 'model.mdj/x.png'], /^\[Error\] .*model\.mdj/],
    [['pdf', 'model.mdj', '-z', 'A99'], /^\[Error\] .*A99/],
    [['html', 'model.mdj', '-o', 'model.mdj'], /^\[Error\] .*model\.mdj/],
  ]
  for (const [values, expected] of failures) {
    const [lines, status] = run(...values)
    assert.equal(lines.length, 1, lines.join('\n'))
    assert.match(lines[0], expected)
    // Only a status other than 0 is demanded, not a certain one.
    assert.notEqual(status, 0)
  }
})

test('requests wait for the extensions of the user, and tell what is wrong with them', () => {
  // Covers the outer run with one whose data folder has extensions, so that the other tests are
  // not affected by them.
  const run = runWith({ TESSALY_DATA: at('extended') })
  // The text of slip breaks off within a call, so it can't be loaded at all. The init of slow
  // waits 50 ms before it registers anything, so its commands are found only if the request waits
  // for it.
  const extensions: Record<string, string> = {
    slip: 'app.commands.register(',
    slow: `export async function init() {
      await new Promise(resolve => setTimeout(resolve, 50))
      app.commands.register('slow:check', async () => {
        const { host } = await import('tessaly/platform/host.js')
        const answer = new Promise(resolve => host.on('validation-result', resolve))
        host.send('validate', app.project.getFilename())
        await app.commands.execute('application:main-log', (await answer).length)
      })
      app.commands.register('slow:tell', () => {
        app.dialogs.showInfoDialog('4\\nstations')
        app.commands.execute('application:main-log', 'and on')
      })
      app.commands.register('slow:toast', () => app.toast.error('No luck'))
      app.commands.register('slow:later', () => void setTimeout(() => { throw new Error('Too late') }, 100))
      type.UMLClassDiagram.prototype.drawDiagram = () => console.error('Nothing to see')
    }`,
  }
  for (const [name, text] of Object.entries(extensions)) {
    mkdirSync(at(`extended/extensions/user/${name}`), { recursive: true })
    writeFileSync(at(`extended/extensions/user/${name}/main.js`), text)
  }
  const [checked, status, beside] = run('exec', 'model.mdj', '-c', 'slow:check')
  // The 0 is the length of the result that the host sent back for the validation, printed by the
  // command itself.
  assert.deepEqual([checked, status], [['0'], 0])
  // The broken extension is told on stderr and doesn't keep the other one from working.
  assert.match(beside, /failed to load .*slip/)
  const told = run('exec', 'model.mdj', '-c', 'slow:tell')
  // The line break within the message is printed as a space, so one message stays one line.
  assert.deepEqual(told.slice(0, 2), [['[Tessaly] 4 stations', 'and on'], 0])
  assert.deepEqual(run('exec', 'model.mdj', '-c', 'slow:toast'), [['[Error] No luck'], 1, ''])
  // The error is thrown 100 ms after the command has returned, and still it decides the status.
  assert.deepEqual(run('exec', 'model.mdj', '-c', 'slow:later'), [['[Error] Too late'], 1, ''])
  // Two lines are expected, joined by a comma: the command is not found, and then the likely
  // reason, that its extension failed to load.
  assert.match(
    run('exec', 'model.mdj', '-c', 'slip:x')[0].join(),
    /not found: slip:x,\[Error\] .*failed to load .*slip/,
  )
  // The extension has replaced the drawing of class diagrams with a message, and what a page
  // writes to its console as an error comes out on stderr.
  assert.match(run('image', 'model.mdj')[2], /Nothing to see/)
})

test('the HTML docs have the icons of an extension, and else look as they do', () => {
  const icon = '.icon-MetroStation { --shape: url("data:image/svg+xml,<svg/>"); }'
  mkdirSync(at('metro/extensions/user/metro/stylesheets'), { recursive: true })
  // Only the first rule may get into the docs. The one for links and the one that shares its
  // selector with p would change how the docs look.
  writeFileSync(
    at('metro/extensions/user/metro/stylesheets/metro.css'),
    `${icon} a { color: red } .icon-MetroStation, p { --shape: none }`,
  )
  assert.equal(runWith({ TESSALY_DATA: at('metro') })('html', 'model.mdj', '-o', 'docs')[1], 0)
  assert.equal(readFileSync(at('docs/assets/css/own-icons.css'), 'utf8').trim(), icon)
})

test('without a home that can be written, requests do their work, and the program says that it fails', () => {
  writeFileSync(at('file'), '')
  // The data folder would have to lie below a plain file, so it can't be made, whoever runs the
  // test.
  const run = runWith({ TESSALY_DATA: at('file/home') })
  // Not even a complaint on stderr is allowed here, since the data folder isn't needed for these
  // results.
  for (const format of ['svg', 'png'])
    assert.deepEqual(run('image', 'model.mdj', '-f', format, '-s', 'Main').slice(1), [0, ''])
  // Without a command the program itself starts, and this does need the folder.
  const [, status, complaint] = run('model.mdj')
  assert.equal(status, 1)
  assert.match(complaint, /ENOTDIR/)
})

test('a fresh copy of the sources gives a command that works', { skip: process.platform === 'win32' }, () => {
  const fresh = at('fresh')
  // Lists tracked files and new ones, but not what git ignores, so results of earlier builds are
  // not copied along.
  const git = spawnSync('git', ['ls-files', '-co', '--exclude-standard', 'app', 'tools', '*.json'], {
    encoding: 'utf8',
  })
  // Drops names that git still knows but that are deleted here, and also the empty text after the
  // last line break.
  for (const name of git.stdout.split('\n').filter(existsSync)) cpSync(name, path.join(fresh, name))
  mkdirSync(path.join(fresh, 'node_modules'))
  // The packages are linked one by one, because tessaly must lead to the fresh copy and not to the
  // sources that this test runs from.
  for (const name of readdirSync('node_modules').filter(each => each !== 'tessaly'))
    symlinkSync(path.resolve('node_modules', name), path.join(fresh, 'node_modules', name))
  symlinkSync('../app', path.join(fresh, 'node_modules/tessaly'))
  const npm = ['install', '--global', '--offline', '--prefix', at('global'), './app']
  assert.equal(spawnSync('npm', npm, { cwd: fresh, env: environment }).status, 0)
  // These paths are absolute because the command is not started in the test folder.
  const values = ['image', at('model.mdj'), '-f', 'svg', '-o', at('fresh.svg')]
  const options = { encoding: 'utf8', env: environment } as const
  const { stdout, status } = spawnSync(at('global/bin/tessaly'), values, options)
  assert.deepEqual([stdout.split('\n')[0], status], [`[Tessaly] ${at('fresh.svg')}`, 0])

  if (process.getuid!() !== 0) return // only root can be somebody else
  // The other user must be able to enter the folder and read what is in it.
  chmodSync(folder, 0o755)
  const build = (): [string, number | null] => {
    // The module is loaded while still root, and the user is changed only then, so the build
    // itself runs without the right to write here.
    const asSomebodyElse = `import('${fresh}/tools/build.mjs').then(({ build }) => {
      process.seteuid(1000)
      return build()
    }).then(complaints => console.log(complaints.length))`
    const options = { encoding: 'utf8' } as const
    const { stdout, stderr, status } = spawnSync(process.execPath, ['-e', asSomebodyElse], options)
    return [stdout + stderr, status]
  }
  // The command that ran above has left everything built, so there is nothing to write and no
  // complaint.
  assert.deepEqual(build(), ['0\n', 0], 'all is built')
  // An older time than before must count as a change too, so comparing for newer files only would
  // not be enough.
  utimesSync(path.join(fresh, 'app/src/index.ts'), 0, 0)
  const lock = path.join(fresh, '.build/lock')
  assert.deepEqual(build(), [`Something is left to build, but ${lock} can't be written.\n`, 1])
})

test('a version of Node that is too old is named, with the one that is needed', () => {
  const { engines, scripts } = JSON.parse(readFileSync('package.json', 'utf8'))
  assert.deepEqual(JSON.parse(readFileSync('app/package.json', 'utf8')).engines, engines)
  const [, needed] = /On a machine with Node (.+):/.exec(readFileSync('README.md', 'utf8'))!
  // Takes the option and the check from the start script itself, so that the test follows what
  // people really run.
  const [, require, check] = scripts.start.split(' ')
  const startWith = (version: string) => {
    // Is loaded ahead of the check, which then sees this version in place of the real one.
    const fake = `Object.defineProperty(process, 'versions', { value: { node: '${version}' } })`
    writeFileSync(at('fake.cjs'), fake)
    // Node prints the 1 only if the check lets it go on, so an empty stdout means that it was
    // stopped before.
    return spawnSync(process.execPath, ['-r', at('fake.cjs'), require, check, '-p', '1'], {
      encoding: 'utf8',
    })
  }
  // The limits lie between 20.10.0 and 20.11.0 and again between 21.1.0 and 21.2.0: 21.1.0 is
  // refused although it is higher than 20.11.0.
  for (const old of ['12.22.9', '18.19.1', '20.10.0', '21.1.0']) {
    const { status, stdout, stderr } = startWith(old)
    assert.deepEqual([status, stdout, stderr], [1, '', `Tessaly needs Node ${needed}, and this is ${old}.\n`])
  }
  for (const version of ['20.11.0', '21.2.0', '22.0.0']) assert.equal(startWith(version).stdout, '1\n')
})

test('help, version and refusals need no browser', () => {
  const run = runWithoutBrowser
  const { version } = JSON.parse(readFileSync('app/package.json', 'utf8'))
  assert.deepEqual(run('pdf', 'model.mdj', '--version'), [[version], 0, ''])
  assert.match(run('image', '--help')[0].join('\n'), /export diagram images.*--format.*"svg"/s)
  assert.match(run('-h')[0].join('\n'), /tessaly <cmd> \[args\]/)
  assert.match(run('model.mdj', '--help')[0].join('\n'), /tessaly <cmd> \[args\].*execute a command/s)
  // Shows that this run really has no browser. The joined text is the single printed line, the
  // status 1 and an empty stderr, hence the comma at the end.
  assert.match(
    run('image', 'model.mdj').join(),
    /^\[Error\] The browser has ended unexpectedly\. .*nowhere[^,]*,1,$/,
  )
  // An unknown format, a missing template and a missing project are refused while the arguments
  // are read, so the usage goes to stderr and nothing to stdout.
  for (const values of [['image', 'model.mdj', '-f', 'gif'], ['ejs', 'model.mdj'], ['image']]) {
    const [lines, status, complaint] = run(...values)
    assert.deepEqual(lines, [])
    assert.notEqual(status, 0)
    assert.match(complaint, /^error: .*Usage: tessaly/s)
  }
})
