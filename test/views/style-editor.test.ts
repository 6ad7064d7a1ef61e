/*
 * Checks the style editor by pressing its buttons and typing into its fields, and then reading the
 * selected views. Each test starts from a fresh diagram and selects views rather than model
 * elements, because fonts, colours and line styles are fields of the views. The helper shown
 * condenses the visible controls into a list of texts, rows tells which groups are on display, and
 * stored reads one field from several views at once. Comparing these shows both directions: from a
 * control to the views, and from a changed view back to the control.
 */
import assert from 'node:assert/strict'
import { beforeEach, test } from 'node:test'
import { startProgram } from '../support/driver.js'

const page = await startProgram()

/** A diagram with the classes A and B, two free lines and a note, each under its name as identifier. */
beforeEach(() =>
  page.run(() => {
    app.project.newProject()
    const project = app.project.getProject()!
    const diagram = app.engine.addModel(project, 'ownedElements', new type.UMLClassDiagram())!
    app.diagrams.setCurrentDiagram(diagram)
    const place = (kind: string, name: string, left: number) =>
      Object.assign(new type[kind](), { _id: name, left, top: 20, width: 80, height: 60 })
    for (const [index, name] of ['A', 'B'].entries()) {
      // A begins at 20 and B at 20 + 150 = 170, both 80 wide, so they do not overlap and aligning
      // them has a visible effect.
      const view = place('UMLClassView', name, 20 + 150 * index)
      app.engine.addModelAndView(diagram, Object.assign(new type.UMLClass(), { name }), view, project)
    }
    const others = ['line1', 'line2'].map(_id => Object.assign(new type.FreelineEdgeView(), { _id }))
    for (const line of others) line.initialize(null, 20, 200, 100, 250)
    app.engine.addViews(diagram, [...others, place('UMLNoteView', 'note', 350)])
  }),
)

const select = (...names: string[]) =>
  page.run(names => app.selections.selectViews(names.map(name => app.repository.get(name))), names)

/** What the field is in each of the views. */
const stored = (names: string, field: string) =>
  page.run(
    (names, field) =>
      names.split(' ').map(name => {
        const value = app.repository.get(name)[field]
        // A font is an object that can write itself as one text of face, size and style, such as
        // Arial;14;0. Values without such a method are returned as they are.
        return value?.__write?.() ?? value
      }),
    names,
    field,
  )

/** Titles of the buttons that are on, "~" before those on which the views differ; and the texts of all fields. */
const shown = () =>
  page.run(() => {
    const fields = [...document.querySelectorAll<HTMLInputElement>('.style-row input')]
    const isMixed = (field: HTMLInputElement) => field.type === 'checkbox' && field.indeterminate
    // Hidden controls are left out. A text field counts even when it is empty, while a toggle
    // counts only if it is on or mixed.
    return fields
      .filter(each => each.checkVisibility() && (each.type === 'text' || each.checked || isMixed(each)))
      .map(
        each =>
          (isMixed(each) ? '~' : '') +
          (each.type === 'text' ? each.value || each.placeholder : each.ariaLabel),
      )
  })

const rows = () =>
  page.run(() =>
    [...document.querySelectorAll<HTMLElement>('.style-row')]
      .filter(row => row.checkVisibility())
      .map(row => row.ariaLabel ?? ''),
  )

const press = (title: string) => page.click(`.style-row [title="${title}"]`)

async function enter(field: string, text: string): Promise<void> {
  // The field is named by the last part of its class, such as size or face. Enter takes the text,
  // so a call leaves nothing pending.
  await page.click(`.style-${field} input`)
  await page.key('Control+a')
  await page.type(text)
  await page.key('Enter')
}

test('mixed values show as mixed, and are set together in one step', async () => {
  await page.run(() => {
    const { engine, repository } = app
    const [a, b] = ['A', 'B'].map(name => repository.get(name))
    // The views share the face and Show Type but differ in size, font style, shadow and fill,
    // which gives both mixed and equal values in one selection.
    engine.setProperties(a, { font: 'Arial;20;0', showShadow: true, showType: true, fillColor: '#ffcc00' })
    engine.setProperties(b, { font: 'Arial;10;1', showShadow: false, showType: true, fillColor: '#00ccff' })
  })
  await select('A', 'B')
  const found = await shown()
  assert.deepEqual(found.slice(0, 2), ['Arial', '—'])
  assert.ok(found.includes('~Show Shadow') && found.includes('Show Type'), String(found))

  // The unit after the number is dropped. Only the size is set for both views; their differing
  // styles 0 and 1 must survive, so the font may not be copied from one view to the other.
  await enter('size', '14px')
  assert.deepEqual(await stored('A B', 'font'), ['Arial;14;0', 'Arial;14;1'])
  await page.run(() => app.repository.undo())
  assert.deepEqual(await stored('A B', 'font'), ['Arial;20;0', 'Arial;10;1'])

  await press('Show Shadow')
  assert.deepEqual(await stored('A B', 'showShadow'), [true, true])
  await press('Fill Color')
  await page.until(() => document.querySelector('.color-dialog'))
  // The dialog is confirmed without choosing anything. As the two fills differ, neither is taken
  // over, and both views become white.
  await page.key('Control+Enter')
  await page.until(() => !document.querySelector('.color-dialog'))
  assert.deepEqual(await stored('A B', 'fillColor'), ['#ffffff', '#ffffff'])
})

test('typed fonts keep to what a font can be', async () => {
  await select('A')
  const [before] = await stored('A', 'font')
  // A size without a number leaves the font as it was, whereas -3 is raised to the smallest size,
  // 1.
  await enter('size', 'abc')
  assert.deepEqual(await stored('A', 'font'), [before])
  await enter('size', '-3')
  // Semicolons separate the parts of a stored font, so they are removed from a typed face.
  // Courier;99;1 becomes the face Courier991 and does not touch size or style.
  await enter('face', 'Courier;99;1')
  assert.deepEqual(await stored('A', 'font'), ['Courier991;1;0'])
})

test('lines, texts and other views have rows of their own', async () => {
  await select('line1', 'line2')
  await press('Solid Arrow (Head)')
  // The two lines now differ at the tail but agree at the head. No tail button may therefore be
  // marked, while the arrow at the head still is.
  await page.run(() => app.engine.setProperty(app.repository.get('line1'), 'tailEndStyle', 1))
  await select('A')
  assert.deepEqual(await rows(), ['Font', 'Color', 'Line Style', 'Format', 'Shown Parts', 'Alignment'])
  await press('Curve')
  assert.ok(!(await shown()).includes('Curve'), 'a box has no line style')
  await select('line2', 'line1')
  assert.ok((await rows()).includes('Line End'))
  const found = await shown()
  assert.ok(
    found.includes('Solid Arrow (Head)') && found.includes('Solid') && !found.join().includes('(Tail)'),
  )

  await select('line1', 'A')
  assert.ok(!(await rows()).includes('Line End'))
  // In a mixed selection the line takes the style, and the box is passed over.
  await press('Curve')
  assert.deepEqual(await stored('line1 A', 'lineStyle'), [3, null])

  await select('note')
  await press('Center')
  await press('Middle')
  assert.deepEqual([await stored('note', 'horzAlign'), await stored('note', 'vertAlign')], [[2], [5]])
  // A class view in the selection is enough to hide the row for text alignment, although the note
  // alone has it.
  await select('note', 'A')
  assert.ok(!(await rows()).includes('Text Alignment'))
})

test('buttons arrange the selected views; each button has its icon', async () => {
  await select('A', 'B')
  await press('Align Left')
  assert.deepEqual(await stored('A B', 'left'), [20, 20])
  // An icon gets its picture through the custom property --shape. Collecting the class names of
  // icons without one makes a failure name the culprits.
  const without = await page.run(() =>
    [...document.querySelectorAll('[data-id="styleEditor"] .tessaly-icon')]
      .filter(icon => !getComputedStyle(icon).getPropertyValue('--shape').startsWith('url'))
      .map(icon => icon.className),
  )
  assert.deepEqual(without, [])
})

test('Tab leads from group to group, the arrow keys from button to button', async () => {
  await select('A')
  await page.run(() => document.querySelector<HTMLElement>('[title="Stereotype Display"]')!.focus())
  // Each step starts from where the one before it ended, so the order of the pairs matters.
  for (const [key, title] of [
    ['Tab', 'Show Visibility'],
    ['ArrowRight', 'Show Namespace'],
    ['Tab', 'Suppress Attributes'],
    ['Tab', 'Send to Back'],
    ['ArrowRight', 'Bring to Front'],
  ] as const) {
    await page.key(key)
    // The focus may be on an input inside the titled element, so the title is looked up from there
    // outwards.
    const focused = await page.run(() => document.activeElement!.closest<HTMLElement>('[title]')!.title)
    assert.equal(focused, title)
  }
})

test('a change of the selected views shows at once, whoever made it', async () => {
  await select('A')
  const before = await shown()
  // The command changes the view without going through the editor, which still has to follow it,
  // and follow the undo as well.
  await page.run(() => void app.commands.execute('format:show-shadow'))
  const after = await shown()
  assert.notDeepEqual(after, before)
  await page.run(() => app.repository.undo())
  assert.deepEqual(await shown(), before)
})

test('a size is chosen from the list by mouse, and undone by key', async () => {
  await select('A')
  const size = () => page.run(() => app.repository.get('A').font.size)
  await page.click('.style-size .combo-button')
  await page.until(() => document.querySelector('.style-size :popover-open .list-row'))
  await page.click('.style-size .list-row')
  // The first row of the list is 8, and the undo returns to 13, the size that the new view had.
  assert.equal(await size(), 8)
  await page.key('Control+z')
  assert.equal(await size(), 13)
})

test('after a click on a toggle, the keys are about the views', async () => {
  await select('A')
  // The view may be gone after Delete, in which case the result is undefined. This tells a deleted
  // view from one whose shadow is off.
  const state = () => page.run(() => app.repository.get('A')?.showShadow)
  await page.click('.style-row label[title="Show Shadow"]')
  assert.equal(await state(), false)
  await page.key('Control+z')
  assert.equal(await state(), true)
  // Delete must remove the view, not edit a control, and a single undo has to bring it back with
  // its shadow.
  await page.key('Delete')
  assert.equal(await state(), undefined)
  await page.key('Control+z')
  assert.equal(await state(), true)
})
