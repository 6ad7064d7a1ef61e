/*
 * Runs the project manager against real files: opening, saving, importing and exporting, failures
 * among them, and the count of what an opening had to leave out. A test starts from its own
 * TestProject, but the temporary folder is shared, and some file names in it are written over
 * again and again. The usual path is to write a text, open it through the manager, and then
 * compare the project's text, the undo stack, the modified flag and the events heard. The first
 * test lists the whole folder, so it has to run before another one writes there.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import test, { after } from 'node:test'
import { fileURLToPath } from 'node:url'
import { errorsOf } from '../support/console.js'
import { TestProject } from '../support/project.js'

const folder = mkdtempSync(path.join(os.tmpdir(), 'projects-'))
after(() => rmSync(folder, { recursive: true }))

const template = fileURLToPath(new URL('../../app/resources/templates/Default.mdj', import.meta.url))
const fileNamed = (name: string) => path.join(folder, name)

function fileWith(name: string, text: string): string {
  writeFileSync(fileNamed(name), text)
  return fileNamed(name)
}

/** Notes the manager's announcements with their file names. */
function listen({ manager }: TestProject): unknown[] {
  const heard: unknown[] = []
  for (const event of ['projectCreated', 'projectClosed'] as const) manager.on(event, () => heard.push(event))
  for (const event of [
    'beforeProjectClose',
    'projectLoaded',
    'projectSaved',
    'imported',
    'exported',
  ] as const) {
    // The imported event brings more than the file name; the rest pattern takes the first argument
    // of whatever comes.
    manager.on(event, (...[filename]) => void heard.push([event, filename]))
  }
  return heard
}

test('a script opens the template, adds a class, undoes, redoes, saves and reopens it', () => {
  const project = new TestProject()
  const { manager, repository } = project
  manager.loadAsTemplate(template)
  // Listening begins after the template is open, so that opening is missing from the list compared
  // below.
  const heard = listen(project)
  assert.equal(manager.getFilename(), null)
  const [model] = project.root.ownedElements
  project.edit(() => project.add('UMLClass', model, { name: 'Grüße 漢字' }))
  assert.equal(repository.isModified(), true)

  const file = fileNamed('saved.mdj')
  assert.equal(manager.save(file), project.root)
  assert.equal(repository.isModified(), false)
  assert.equal(manager.getFilename(), file)
  assert.equal(readFileSync(file, 'utf8'), project.text())
  // Undo takes the class out again while the file still has it, so the project counts as modified
  // although it was just saved. Its text then equals the template's, character for character,
  // which also ties the way of writing to the layout of that file.
  repository.undo()
  assert.equal(repository.isModified(), true)
  assert.equal(project.text(), readFileSync(template, 'utf8'))

  // The class comes back from the file, not from the history: the undo stack is empty afterwards.
  manager.load(file)
  assert.equal(project.text(), readFileSync(file, 'utf8'))
  assert.equal(repository._undoStack.size(), 0)
  assert.equal(repository.isModified(), false)
  assert.deepEqual(heard, [
    ['projectSaved', file],
    ['beforeProjectClose', file],
    'projectClosed',
    ['projectLoaded', file],
  ])
  assert.deepEqual(readdirSync(folder), ['saved.mdj'], 'nothing else is left beside it')
})

test('what can not be opened says why, and the open project stays', () => {
  const project = new TestProject()
  const { manager, repository } = project
  manager.loadAsTemplate(template)
  project.add('UMLClass')
  const heard = listen(project)
  const before = project.text()
  // The id is that of the open root, so this failing element also clashes with one that is already
  // there.
  const unknown = JSON.stringify({ _type: 'Robot', _id: project.root._id })
  // Gives the openings one form, text in, so that each fault can be tried on all of them. Three go
  // by way of a file, loadFromJson takes the text itself.
  const openings = {
    load: (text: string) => manager.load(fileWith('broken.mdj', text)),
    loadAsTemplate: (text: string) => manager.loadAsTemplate(fileWith('broken.mdj', text)),
    loadFromJson: (text: string) => manager.loadFromJson(text),
    importFromFile: (text: string) => manager.importFromFile(project.root, fileWith('broken.mfj', text)),
  }
  for (const [name, open] of Object.entries(openings)) {
    errorsOf(() => {
      assert.throws(() => open('{"_type": "Project", '), SyntaxError, name)
      assert.throws(() => open('[]'), /not a model/, name)
      assert.throws(() => open(unknown), /"Robot"/, name)
    })
    assert.equal(open(''), null, name)
  }
  assert.throws(() => manager.load(fileNamed('missing.mdj')), { code: 'ENOENT' })
  assert.equal(project.text(), before)
  // The one step is the class added above. As not even beforeProjectClose was heard, an opening
  // has to read and check the new content before it begins to close the old project.
  assert.equal(repository._undoStack.size(), 1)
  assert.deepEqual(heard, [])
})

test('a save that fails leaves the old file and the state of the project', () => {
  const project = new TestProject()
  project.engine.setProperty(project.root, 'name', 'New')
  // The file name and the modified flag may change only once the writing has succeeded; otherwise
  // the project would pass for saved without a file.
  assert.throws(() => project.manager.save(path.join(folder, 'no such folder', 'a.mdj')), { code: 'ENOENT' })
  assert.equal(project.manager.getFilename(), null)
  assert.equal(project.repository.isModified(), true)
})

test('what a file holds and the project does not is counted until the project has a file without it', () => {
  const { manager } = new TestProject()
  // One robot counts as three elements, itself and its two arms. They all go under the outermost
  // unknown type: two robots give Robot: 6, and Arm gets no entry.
  const robot = { _type: 'Robot', parts: [{ _type: 'Arm' }, { _type: 'Arm' }] }
  const owner = { $ref: 'P' }
  const to = ($ref: string) => ({ _type: 'UMLAssociationEnd', reference: { $ref } })
  // The last member is the expected count by type or member name. An unknown list counts its
  // elements, so a robot and a class make 3 + 1 = 4. An association with one end that leads
  // nowhere is lost with both ends, which makes 3, and the broken reference is counted besides. A
  // dependency without a target is lost as well, while a wrong owner costs nothing.
  const cases: [fault: string, ownedElements: unknown[], members: object, skipped: object][] = [
    ['a type that nobody knows', [robot, robot], {}, { Robot: 6 }],
    [
      'a list under a name that nobody knows',
      [],
      { ownedElementz: [robot, { _type: 'UMLClass' }] },
      { ownedElementz: 4 },
    ],
    ['a value under such a name', [], { authos: 'Ada' }, { authos: 1 }],
    ['something else than a list', [], { tags: { _type: 'Tag' } }, { tags: 1 }],
    [
      'an element without a type',
      [{ attributes: [{ _type: 'UMLAttribute' }] }, 5],
      {},
      { _type: 1, ownedElements: 1 },
    ],
    [
      'relationships that lead nowhere',
      [
        { _type: 'UMLAssociation', _parent: owner, end1: to('C'), end2: to('nobody') },
        { _type: 'UMLDependency', _parent: owner, source: { $ref: 'C' } },
      ],
      {},
      { reference: 1, UMLAssociation: 3, UMLDependency: 1 },
    ],
    ['a reference that does', [{ _type: 'UMLAttribute', type: { $ref: 'nobody' } }], {}, { type: 1 }],
    ['an owner that is another one', [{ _type: 'UMLClass', _parent: { $ref: 'nobody' } }], {}, {}],
  ]
  for (const [fault, ownedElements, members, skipped] of cases) {
    // C is there in each case as a target that can be found; P, the id of the project below, is
    // the owner that the relationships name.
    const elements = [{ _type: 'UMLClass', _id: 'C' }, ...ownedElements]
    const text = JSON.stringify({ _type: 'Project', _id: 'P', ownedElements: elements, ...members })
    errorsOf(() => manager.load(fileWith('damaged.mdj', text)))
    assert.deepEqual(Object.fromEntries(manager.skipped), skipped, fault)
    // Saving empties the count, because the new file holds just what the project holds. Loading
    // that file again proves it: nothing is left out a second time.
    manager.save(fileNamed('whole.mdj'))
    assert.equal(manager.skipped.size, 0)
    manager.load(fileNamed('whole.mdj'))
    assert.equal(manager.skipped.size, 0)
  }
})

test('what a merge has doubled, and letters of another encoding, count as lost, too', () => {
  const { manager } = new TestProject()
  // The first name contains a quote, braces and a colon. A search for doubled members in the raw
  // text must not take them for structure.
  const robots = '"ownedElements": [{ "_type": "UMLClass", "name": "\\"}: {" }, { "_type": "UMLClass" }]'
  // The closing brace is left off, so that a case can append members of its own.
  const own = `{ "_type": "Project", "_id": "P", "name": "Zoë", ${robots}`
  // JSON.parse silently keeps the last of two equal members, so doubles show only in the text. A
  // second list costs the two classes of the first. A second id and name are two entries but one
  // element. A replacement sign that is really in the file is valid UTF-8 and costs nothing,
  // whereas the Latin-1 byte for ë would turn into the same sign when decoded; only the bytes tell
  // them apart.
  const cases: [fault: string, file: string | Buffer, skipped: object, elements: number][] = [
    ['nothing', `${own} }`, {}, 0],
    ['nothing, written otherwise', `${own} }`.replaceAll('":', '" :'), {}, 0],
    ['a list twice', `${own}, "tags": [], ${robots} }`, { ownedElements: 2 }, 2],
    ['two elements in one', `${own}, "_id" : "Q", "name":"" }`, { _id: 1, name: 1 }, 1],
    ['a sign that stands for letters', `${own.replace('ë', '\ufffd')} }`, {}, 0],
    ['another encoding', Buffer.from(`${own} }`, 'latin1'), { "letters that aren't UTF-8": 1 }, 1],
  ]
  const heard: unknown[] = []
  manager.on('imported', (_file, _element, skipped) => heard.push(Object.fromEntries(skipped)))
  for (const [fault, content, skipped, elements] of cases) {
    writeFileSync(fileNamed('merged.mdj'), content)
    for (const open of ['load', 'loadAsTemplate'] as const) {
      manager[open](fileNamed('merged.mdj'))
      assert.deepEqual(Object.fromEntries(manager.skipped), skipped, fault)
      assert.equal(manager.skipped.elements, elements, fault)
    }
    // For an import the count is taken from the event. Popping it leaves the list empty for the
    // next case, and a missing event would fail as undefined.
    manager.importFromFile(manager.getProject(), fileNamed('merged.mdj'))
    assert.deepEqual(heard.pop(), skipped, fault)
  }
})

test('any element can be the root of an opened file, and some editors mark its beginning', () => {
  const { manager } = new TestProject()
  // JSON.parse rejects a leading byte order mark, so the manager has to remove it first.
  assert.equal(
    manager.load(fileWith('marked.mdj', '\ufeff{ "_type": "Project", "name": "Marked" }')).name,
    'Marked',
  )
  assert.ok(manager.loadFromJson({ _type: 'UMLPackage', name: 'Library' }) instanceof type.UMLPackage)
})

test('a fragment comes as often as wanted, and can not be undone', () => {
  const project = new TestProject()
  const { manager, repository, root } = project
  const outside = project.add('UMLClass', root, { name: 'Outside' })
  const library = project.add('UMLPackage', root, { name: 'Library' })
  // The dependency has one end in the fragment and one outside. In a copy the source must become
  // the copy itself, while the target remains the same outside class.
  project.add('UMLDependency', library, { source: library, target: outside })
  const file = fileNamed('library.mfj')
  const heard = listen(project)
  // Clears the flag that the additions have set; only then can it show that exporting leaves it
  // alone and importing sets it.
  repository.setModified(false)
  assert.equal(manager.exportToFile(library, file), library)
  assert.equal(repository.isModified(), false)
  const size = repository._undoStack.size()
  const copies = [manager.importFromFile(outside, file), manager.importFromFile(outside, file)]
  assert.deepEqual(outside.ownedElements, copies)
  for (const copy of copies) {
    assert.equal(copy._parent, outside)
    assert.deepEqual([copy.ownedElements[0].source, copy.ownedElements[0].target], [copy, outside])
  }
  assert.equal(new Set([library, ...copies].map(each => each._id)).size, 3)
  assert.equal(repository.isModified(), true)
  // The imports have changed the project without adding a step, so the flag can't be derived from
  // the undo stack.
  assert.equal(repository._undoStack.size(), size)
  assert.deepEqual(heard, [
    ['exported', file],
    ['imported', file],
    ['imported', file],
  ])
  project.checkIndexes()
})

test('a project that was imported into another one can be deleted; what the open one begins with stays', () => {
  const project = new TestProject()
  const { manager, engine } = project
  // The project takes in its own text, so it contains a second element of the project's type. What
  // protects the outer one is that it is the root of what is open, not its type; the package
  // opened below is kept for the same reason.
  const inner = manager.importFromJson(project.root, project.text())
  project.edit(() => engine.deleteElements([inner, project.root], []))
  assert.deepEqual([inner.canDelete(), project.root.canDelete()], [true, false])
  assert.deepEqual(project.root.ownedElements, [])
  const library = manager.loadFromJson({ _type: 'UMLPackage' })
  engine.deleteElements([library], [])
  assert.equal(project.live(library), library)
})

test('imported data keeps its identifiers unless the project has them', () => {
  const project = new TestProject()
  const data = { _type: 'UMLClass', _id: 'C', name: 'C' }
  // The same data goes in twice: the first copy finds C free and keeps it, the second has to get
  // another id.
  const [first, second] = [1, 2].map(() => project.manager.importFromJson(project.root, data))
  assert.equal(first._id, 'C')
  assert.notEqual(second._id, 'C')
  project.checkIndexes()
})

test("a listener's fault does not stop an opening", () => {
  const { manager } = new TestProject()
  manager.on('beforeProjectClose', () => {
    throw new Error('of a listener')
  })
  // The fault is reported once, and the template is open all the same.
  assert.equal(errorsOf(() => manager.loadAsTemplate(template)).length, 1)
  assert.equal(manager.project.name, 'Untitled')
})
