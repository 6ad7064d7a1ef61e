import assert from 'node:assert/strict'
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { after, beforeEach, test } from 'node:test'
import { errorsOf } from '../support/console.js'
import { sent, stored } from '../support/fake-host.js'
import { TestWindow } from '../support/window.js'

const folder = mkdtempSync(path.join(tmpdir(), 'commands-'))
after(() => rmSync(folder, { recursive: true }))
const fileNamed = (name: string) => path.join(folder, name)

let window: TestWindow

beforeEach(() => {
  window = new TestWindow()
  writeFileSync(fileNamed('template.mdj'), '{ "_type": "Project", "name": "Fresh" }')
})

const projectName = () => app.project.getProject().name
const dialogs = () => window.shown.splice(0).map(([name]) => name)

test('a project is saved where it was, else where the user says', async () => {
  const [first, second] = [fileNamed('first.mdj'), fileNamed('second.mdj')]
  window.answers.push(null, first)
  assert.equal(await window.run('project:save'), null)
  assert.equal(await window.run('project:save'), window.root)
  assert.deepEqual(window.shown.shift()!.slice(0, 3), ['showSaveDialog', 'Save Project As', 'Untitled.mdj'])
  dialogs()
  await window.run('project:save')
  assert.deepEqual([dialogs(), existsSync(first)], [[], true])
  window.answers.push(second)
  await window.run('project:save-as', first)
  assert.deepEqual([dialogs(), app.project.getFilename()], [['showSaveDialog'], second])
  await window.run('project:save', fileNamed('nowhere/third.mdj'))
  assert.match(String(window.shown[0][1]), /^File System Error \(Error=.*ENOENT.*\)$/)
})

test('a new project waits for the open one to be saved, or stays away', async () => {
  const template = fileNamed('template.mdj')
  const start = async (...answers: unknown[]) => {
    window.root.name = 'Old'
    window.repository.setModified(true)
    stored.set('__working_filename', 'x')
    window.answers.push(...answers)
    const result = await window.run('project:new', template)
    return [result !== false, projectName(), stored.has('__working_filename')]
  }
  assert.deepEqual(await start('cancel'), [false, 'Old', true])
  assert.deepEqual(await start('save', null), [false, 'Old', true], 'no file chosen')
  assert.deepEqual(await start('save', fileNamed('nowhere/x.mdj')), [false, 'Old', true], 'not written')
  assert.deepEqual(await start('save', fileNamed('old.mdj')), [true, 'Fresh', false])
  assert.match(readFileSync(fileNamed('old.mdj'), 'utf8'), /Old/)
  assert.deepEqual(await start('dontsave'), [true, 'Fresh', false])
  dialogs()
  assert.equal(window.run('project:new', template).name, 'Fresh', 'at once')
  assert.deepEqual(dialogs(), [])
})

test('a file opens here while there is nothing to lose, else in another window', async () => {
  const file = fileNamed('template.mdj')
  assert.equal((await window.run('project:open', file)).name, 'Fresh')
  assert.equal(await window.run('project:open', file), null)
  assert.deepEqual(sent, [['command', 'application:open', file]])
  window.answers.push([])
  assert.equal(await window.run('project:open'), null)
  assert.equal(sent.length, 1)
})

test('what can not be read is said, and the open project stays', async () => {
  writeFileSync(fileNamed('broken.mdj'), '{')
  const broken = fileNamed('broken.mdj')
  const open = window.root
  errorsOf(() => {
    void window.run('project:open', broken)
    window.run('project:new', broken)
  })
  const messages = window.shown.splice(0).map(([, message]) => String(message))
  assert.equal(messages.length, 2)
  for (const message of messages) assert.match(message, /^Failed to open .*broken\.mdj\n.*JSON/)
  assert.equal(window.root, open)

  const { error } = console
  console.error = () => {}
  window.answers.push([broken])
  await assert.rejects(window.run('project:import-fragment'))
  assert.match(String(window.shown.pop()![1]), /^Failed to import the fragment. \(Error=/)
  await assert.rejects(window.run('project:import-fragment', broken))
  console.error = error
  assert.deepEqual(dialogs(), ['showOpenDialog'], 'who gives the path gets the failure')
})

test('a file with parts that no one can use here is not overwritten unasked', async () => {
  const file = fileNamed('unknown.mdj')
  const text = '{ "_type": "Project", "ownedElements": [{ "_type": "Pet" }, { "_type": "Toy" }] }'
  writeFileSync(file, text)
  const { error } = console
  console.error = () => {}
  await window.run('project:open', file)
  console.error = error
  assert.match(String(window.shown[0]), /^warning,.* can't be used here: Pet \(1\), Toy \(1\)\.$/)
  window.answers.push('cancel')
  assert.equal(await window.run('project:save'), null)
  assert.equal(readFileSync(file, 'utf8'), text)
  window.answers.push('ok')
  assert.ok(await window.run('project:save'))
  await window.run('project:save')
  assert.deepEqual(dialogs(), ['warning', 'showConfirmDialog', 'showConfirmDialog'])
})

test('a fragment goes out and comes in again', async () => {
  const box = window.add('SketchBox', window.root, { name: 'Box' })
  const file = fileNamed('box.mfj')
  const isCancelled = (reason: any) => reason.userCanceled === true
  window.answers.push({ buttonId: 'ok', returnValue: null })
  await assert.rejects(window.run('project:export-fragment'), isCancelled)
  window.answers.push(null)
  await assert.rejects(window.run('project:export-fragment', box), isCancelled)
  window.answers.push({ buttonId: 'ok', returnValue: box }, file)
  assert.equal(await window.run('project:export-fragment'), box)
  const imported = await window.run('project:import-fragment', file)
  assert.deepEqual([imported.name, imported._parent], ['Box', window.root])
  assert.notEqual(imported._id, box._id)
})

test('without a diagram there is nothing to export', async () => {
  await window.run('project:export-diagram-to-png')
  await window.run('project:export-diagram-all-to-svgs')
  const alert = ['showAlertDialog', 'No diagram to export.']
  assert.deepEqual(window.shown, [alert, alert])
  window.shown.length = 0
  window.editor.diagram = window.add('SketchDiagram')
  window.answers.push(null)
  await window.run('project:export-diagram-to-jpeg')
  assert.deepEqual(window.shown[0].slice(0, 3), ['showSaveDialog', 'Export Diagram as JPEG', 'diagram.jpg'])
})
