/*
 * Drives the property editor of a running program by mouse and keyboard, and compares what its
 * fields show with what the model holds. One page serves the whole file: the metaclass Measure is
 * registered on it once, and a new project is built before each test, so edits to elements do not
 * carry over while edits to the metamodel do. A typical test selects elements, types into a field
 * without leaving it, and then lets a key, a click or a new selection take the text. After that it
 * reads the repository and the field separately, since the two may differ until the text is taken.
 * Functions given to page.run work with the globals of the page and get values from the test as
 * arguments.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import { beforeEach, test } from 'node:test'
import { startProgram, temporaryFolder } from '../support/driver.js'

const page = await startProgram()

await page.run(() => {
  // The extra fields are spread last, so they can override the defaults; that is how secret
  // becomes invisible.
  const attribute = (name: string, kind: string, type: string, more = {}) => ({
    name,
    kind,
    type,
    visible: true,
    ...more,
  })
  // The list covers the cases that the tests tell apart: whole and real numbers, a text with
  // options, a multiline text, a list of references, a single reference and a hidden attribute.
  const attributes = [
    attribute('count', 'prim', 'Integer'),
    attribute('length', 'prim', 'Real'),
    attribute('unit', 'prim', 'String', { options: ['m', 'km'] }),
    attribute('hint', 'prim', 'String', { multiline: true }),
    attribute('parts', 'refs', 'Model'),
    attribute('owner', 'ref', 'UMLClass'),
    attribute('secret', 'prim', 'String', { visible: false }),
  ]
  // Registering describes the attributes for the editor, while the class below supplies the
  // instances. The setup creates its measure with new type[kind](), so the class must be in type
  // before the first test runs.
  app.metamodels.register({ Measure: { kind: 'class', super: 'UMLModelElement', attributes } } as any)
  class Measure extends type.UMLModelElement {
    count = 5
    length = 1.5
    unit = 'm'
    hint = ''
    parts: unknown[] = []
    owner = null
    secret = ''
  }
  type.Measure = Measure
})

/** The model holds the classes Order and Customer, which an association joins, a measure and a stereotype. */
beforeEach(() =>
  page.run(() => {
    app.project.newProject()
    // The name doubles as the identifier, which lets the tests fetch an element with a plain
    // get('Order'). The identifier stays when a test changes the name.
    const add = (kind: string, name: string, fields = {}) =>
      app.engine.addModel(
        app.project.getProject()!,
        'ownedElements',
        Object.assign(new type[kind](), { _id: name, name, ...fields }),
      )
    // The classes come first because the association refers to them: end1 gets Order and end2 gets
    // Customer, by position in this array.
    const ends = [add('UMLClass', 'Order'), add('UMLClass', 'Customer')]
    const buys: any = new type.UMLAssociation()
    for (const [index, end] of [buys.end1, buys.end2].entries()) end.reference = ends[index]
    add('UMLPackage', 'Sales')
    add('Measure', 'Way')
    add('UMLStereotype', 'Stored')
    app.engine.addModel(
      app.project.getProject()!,
      'ownedElements',
      Object.assign(buys, { _id: 'buys', name: 'buys' }),
    )
  }),
)

/**
 * Called without names, this clears the selection.
 */
const select = (...names: string[]) =>
  page.run(names => app.selections.select(names.map(name => app.repository.get(name))), names)

const names = () =>
  page.run(() => [...document.querySelectorAll('.property-name')].map(each => each.textContent))

/**
 * An attribute selector is needed because identifiers such as property-end1.name contain a dot,
 * which a #id selector would read as the start of a class name.
 */
const at = (name: string) => `[id="property-${name}"]`

/** Replaces the text of a field, and stays there. */
async function enter(name: string, text: string): Promise<void> {
  await page.click(at(name))
  await page.key('Control+a')
  // Typing replaces the marked text, but an empty text types nothing, so the field has to be
  // cleared with a key.
  if (text) await page.type(text)
  else await page.key('Delete')
}

/**
 * A field that refers to an element yields the identifier of that element, so references and plain
 * texts can both be compared with strings. Values without an identifier, such as null, false or an
 * empty text, come back unchanged.
 */
const stored = (element: string, field: string) =>
  page.run(
    (element, field) => {
      const value = app.repository.get(element)[field]
      return value?._id ?? value
    },
    element,
    field,
  )

/**
 * An empty field yields its placeholder, which is how the dash for differing values can be told
 * from a field that is merely empty.
 */
const shown = (name: string) =>
  page.run(selector => {
    const field = document.querySelector<HTMLInputElement>(selector)!
    return field.value || field.placeholder
  }, at(name))

/**
 * This undoes in the repository directly and does not depend on which field has the focus, unlike
 * pressing Control+z.
 */
const undo = () => page.run(() => app.repository.undo())

test('rows are the visible attributes of what the selected elements have in common', async () => {
  const ofClass = ['name', 'stereotype', 'visibility']
  // A class and a package have just these three rows in common; the association below starts with
  // the same three and adds its own, including those of its two ends under dotted names.
  await select('Order', 'Sales')
  assert.deepEqual(await names(), ofClass)
  await select('buys')
  const found = await names()
  assert.deepEqual(found.slice(0, 6), [...ofClass, 'isDerived', 'end1.name', 'end1.reference'])
  assert.ok(found.includes('end2.multiplicity'))
  await select('Stored')
  // The parts of the icon are expected as the last four rows, whatever comes before them.
  assert.deepEqual((await names()).slice(-4), ['icon.width', 'icon.height', 'icon.image', 'icon.content'])
  await select('Way')
  assert.ok(!(await names()).includes('secret'))
  await select()
  assert.ok(await page.run(() => document.querySelector<HTMLElement>('[data-id="propertyEditor"]')!.hidden))
})

test('an attribute that an extension adds is there with the next selection', async () => {
  // A name appends an attribute to the live metamodel, and an empty name takes the last one off
  // again.
  const add = (name: string) =>
    page.run(name => {
      const { attributes } = meta.Measure
      if (name) attributes!.push({ name, kind: 'prim', type: 'String', visible: true })
      else attributes!.pop()
    }, name)
  await select('Way')
  await add('risk')
  // The selection is emptied in between, because selecting Way again has to be a real change for
  // the rows to be built anew.
  await select()
  await select('Way')
  assert.ok((await names()).includes('risk'))
  // The metamodel outlives the new project of the next test, so the attribute is removed here.
  await add('')
})

test('a typed text becomes what it can mean, and otherwise what was there comes back', async () => {
  await select('Way')
  // The rows run in order on one element, and each builds on the value before it. "12abc" gives
  // its leading number 12, 3.9 is cut to 3, and -0x1F is read as hexadecimal, -(16 + 15) = -31.
  // That -31 then survives "abc" and the empty text, as 1500 survives 1e999, which is too large
  // for a finite number. The unit "cm" is kept although it is not among the options.
  for (const [field, typed, expected] of [
    ['count', '12abc', 12],
    ['count', '3.9', 3],
    ['count', ' -0x1F', -31],
    ['count', 'abc', -31],
    ['count', '', -31],
    ['length', '1.5e3', 1500],
    ['length', '1e999', 1500],
    ['unit', 'cm', 'cm'],
    ['hint', '<b>\nnone</b>', '<b>\nnone</b>'],
    ['name', '', ''],
  ] as const) {
    await enter(field, typed)
    await page.key('Tab')
    assert.equal(await stored('Way', field), expected, `${field}: ${typed}`)
    // After Tab the field must show the value as it was taken, such as -31, and no longer the
    // characters typed.
    assert.equal(await shown(field), String(expected))
  }
})

test('elements are changed together, in one step; where they differ, nothing is shown as theirs', async () => {
  await select('Order', 'Customer')
  assert.equal(await shown('name'), '—')
  await enter('name', 'Thing')
  assert.equal(await stored('Order', 'name'), 'Order', 'only typed so far')
  await page.key('Enter')
  assert.deepEqual([await stored('Order', 'name'), await stored('Customer', 'name')], ['Thing', 'Thing'])
  // A single undo has to bring back both names, which shows that the two changes were one step.
  await undo()
  assert.deepEqual([await stored('Order', 'name'), await stored('Customer', 'name')], ['Order', 'Customer'])
  assert.equal(await shown('name'), '—')

  // Only Order becomes a leaf, so the two classes differ and the box must be indeterminate. One
  // click then settles both on true.
  await page.run(() => app.engine.setProperty(app.repository.get('Order'), 'isLeaf', true))
  const box = () =>
    page.run(selector => {
      const { checked, indeterminate } = document.querySelector<HTMLInputElement>(selector)!
      return indeterminate ? 'mixed' : checked
    }, at('isLeaf'))
  assert.equal(await box(), 'mixed')
  await page.click(at('isLeaf'))
  assert.deepEqual([await box(), await stored('Customer', 'isLeaf')], [true, true])
})

// Leaving the field takes the text. On return, the undo command of the browser could still revert
// the typing inside the field, and leaving once more would then store the old text. The model must
// hold Bill after the whole round, for a plain text, a field with suggestions and the separate
// documentation field.
test('what was taken is no longer for the field to undo', async () => {
  for (const name of ['name', 'stereotype', 'documentation']) {
    await select('Order')
    const field = name === 'documentation' ? '#documentation' : at(name)
    await page.click(field)
    await page.key('Control+a')
    await page.type('Bill')
    await page.run(() => (document.activeElement as HTMLElement).blur())
    await page.run(field => document.querySelector<HTMLElement>(field)!.focus(), field)
    await page.run(() => document.execCommand('undo'))
    await page.run(() => (document.activeElement as HTMLElement).blur())
    assert.equal(await stored('Order', name), 'Bill')
  }
})

test('after a click on a box, and after Enter, the keys are about the model', async () => {
  await select('Order')
  // The box and its label are both clicked, since either may receive the focus. The undo at the
  // end of the first round sets the value back to false, so the second click turns it on again.
  for (const place of [at('isAbstract'), '[for="property-isAbstract"]']) {
    await page.click(place)
    assert.equal(await stored('Order', 'isAbstract'), true)
    await page.key('Control+z')
    assert.equal(await stored('Order', 'isAbstract'), false)
  }
  await enter('name', 'Bill')
  await page.key('Enter')
  assert.equal(await stored('Order', 'name'), 'Bill')
  // Had the field kept its own undo after Enter, this key would have changed only the text in it
  // and the model would still say Bill.
  await page.key('Control+z')
  assert.equal(await stored('Order', 'name'), 'Order')
})

test('the ends of a relationship are edited in its place, and undo shows there, too', async () => {
  await select('buys')
  await enter('end1.name', 'buyer')
  await page.key('Tab')
  // The value is read by hand because stored looks up one field name and cannot follow a dotted
  // path.
  assert.equal(await page.run(() => app.repository.get('buys').end1.name), 'buyer')
  await undo()
  assert.equal(await shown('end1.name'), '')
})

test('Tab and clicks lead from a changed field to the next', async () => {
  await select('Order')
  await enter('name', 'Bill')
  await page.key('Tab')
  assert.equal(await page.run(() => document.activeElement!.id), 'property-stereotype')
  await enter('name', 'Invoice')
  // One click has two effects here: it makes the name field give up its text, and it still has to
  // reach the box. Both results are checked, so a rebuild of the rows that swallowed the click
  // would be noticed.
  await page.click(at('isAbstract'))
  assert.deepEqual([await stored('Order', 'name'), await stored('Order', 'isAbstract')], ['Invoice', true])
})

test('Tab takes what the arrows have chosen in an open list, and leads on', async () => {
  // A null means that the list is opened from the untouched field, without typing. For the
  // measure, whose unit is m, the next option down is km.
  for (const [element, field, typed, expected] of [
    ['Way', 'unit', null, 'km'],
    ['Order', 'stereotype', 'sto', 'Stored'],
    ['Order', 'visibility', null, 'protected'],
  ] as const) {
    await select(element)
    if (typed === null)
      await page.run(field => document.querySelector<HTMLElement>(field)!.focus(), at(field))
    else await enter(field, typed)
    // The lists come in two kinds, a native select and a popover with suggestions, and either
    // counts as open.
    const open = () => document.querySelector('select:open, .suggestions:popover-open') !== null
    // Typing may have opened the list already, and otherwise an arrow key opens it. Waiting for
    // the open state first makes the next arrow a move within the list in both cases.
    while (!(await page.run(open))) await page.key('ArrowDown')
    await page.key('ArrowDown')
    await page.key('Tab')
    assert.equal(await stored(element, field), expected)
    assert.equal(await page.run(open), false)
    // Tab must do three things at once: take the choice, close the list and move the focus away.
    assert.notEqual(await page.run(() => document.activeElement!.id), `property-${field}`)
    await undo()
    assert.notEqual(await stored(element, field), expected, 'one step')
  }
})

test('a text still being typed belongs to the elements that it was typed for', async () => {
  await select('Order')
  await enter('name', 'Bill')
  // The new selection arrives while Bill is still being typed. The text goes to Order, for which
  // it was meant, and the field then shows the untouched name of Customer.
  await select('Customer')
  assert.deepEqual([await stored('Order', 'name'), await stored('Customer', 'name')], ['Bill', 'Customer'])
  assert.equal(await shown('name'), 'Customer')

  const file = path.join(temporaryFolder(), 'shop.mdj')
  await enter('name', 'Buyer')
  assert.equal(await page.run(() => app.diagrams.getCurrentDiagram()), null)
  // Saving happens while the name field still holds an untaken text. The text must be stored
  // before the file is written; taken afterwards, it would leave the repository modified, which
  // the last assertion rules out.
  await page.run(async file => void (await app.commands.execute('project:save', file)), file)
  assert.equal(await stored('Customer', 'name'), 'Buyer')
  assert.equal(await page.run(() => app.repository.isModified()), false)
})

test('a field for elements and texts offers elements, finds exact names and keeps other texts', async () => {
  await select('Order')
  await enter('stereotype', 'sto')
  // The arrow picks the element offered for "sto", and Enter takes it, so the field holds a
  // reference whose identifier is Stored.
  await page.key('ArrowDown')
  await page.key('Enter')
  assert.equal(await stored('Order', 'stereotype'), 'Stored')
  assert.equal(await shown('stereotype'), 'Stored')
  // Leaving the field after Enter must not store the value a second time, or one undo would not
  // lead back to null.
  await page.key('Tab')
  await undo()
  assert.equal(await stored('Order', 'stereotype'), null, 'one step')
  for (const [typed, expected] of [
    ['entity', 'entity'],
    ['Stored', 'Stored'],
    ['', ''],
  ]) {
    await enter('stereotype', typed!)
    await page.key('Tab')
    assert.equal(await stored('Order', 'stereotype'), expected)
  }
  // "store" is only the beginning of an existing name. Without an arrow key nothing in the list is
  // chosen, so Enter keeps the text as typed.
  await enter('stereotype', 'store')
  await page.key('Enter')
  assert.equal(await stored('Order', 'stereotype'), 'store', 'not what was only offered')
})

test('a large picture is made smaller after a word about it; it can be removed', async () => {
  const folder = temporaryFolder()
  const choose = async (width: number, height: number) => {
    const file = path.join(folder, `${width}.png`)
    const picture = await page.run(
      (width, height) => {
        // The page itself makes a PNG of the wanted size from an empty canvas. The data URL has
        // its Base64 content after the comma, and that part is written to the file.
        const canvas = Object.assign(document.createElement('canvas'), { width, height })
        return canvas.toDataURL().split(',')[1]!
      },
      width,
      height,
    )
    writeFileSync(file, Buffer.from(picture, 'base64'))
    // The replaced dialog answers at once with the prepared file, so no system window opens.
    await page.run(file => void (app.dialogs.showOpenDialog = async () => [file]), file)
    await page.click(`${at('icon.image')} ~ [title="Select Image"]`)
  }
  const size = () =>
    page.run(() => {
      // The image is stored as JSON with width, height and data. Without an image the empty object
      // stands in, and the result is undefined.
      const { width, height, data } = JSON.parse(app.repository.get('Stored').icon.image ?? '{}')
      return data?.startsWith('data:image/png;base64,') && `${width} x ${height}`
    })
  const text = () => page.run(selector => document.querySelector(selector)!.textContent, at('icon.image'))
  await select('Stored')
  await page.run(selector => document.querySelector(selector)!.scrollIntoView(), at('icon.image'))
  assert.equal(await text(), '—')

  await choose(800, 600)
  await page.frame.until(() => document.querySelector('dialog')?.textContent?.includes('too large'))
  await page.answer('OK')
  // The picture keeps its proportions: 800 becomes 500, a factor of 0.625, and 600 times 0.625 is
  // 375. The next one, 400 x 300, stays as it is and needs no answer.
  assert.equal(await size(), '500 x 375')
  await choose(400, 300)
  await page.until(() => JSON.parse(app.repository.get('Stored').icon.image).width === 400)
  assert.equal(await text(), '(Image)')

  const remove = `${at('icon.image')} ~ [title="Remove Image"]`
  // The click and the answer are started together, so neither has to finish before the other
  // begins. Cancel keeps the picture, OK removes it.
  await Promise.all([page.click(remove), page.answer('Cancel')])
  assert.equal(await size(), '400 x 300')
  await Promise.all([page.click(remove), page.answer('OK')])
  assert.deepEqual([await size(), await text()], [undefined, '—'])
})

test('references are shown by icon and name, and chosen in the model', async () => {
  // The name looks like markup on purpose. If it were inserted as HTML, the text content read
  // below would be just C.
  await page.run(() => app.engine.setProperty(app.repository.get('Customer'), 'name', '<b>C</b>'))
  await select('Way')
  const text = (name: string) =>
    page.run(selector => document.querySelector(selector)!.parentElement!.textContent, at(name))
  assert.deepEqual([await text('owner'), await text('parts')], ['—', '—'])
  await page.run(selector => document.querySelector<HTMLElement>(selector)!.focus(), at('owner'))
  await page.key('Enter')
  await page.until(() => document.querySelector('.element-picker-dialog'))
  await page.type('<b>')
  await page.key('Enter')
  // Enter belongs to the search in the dialog; Control+Enter then closes it with the chosen
  // element.
  await page.key('Control+Enter')
  await page.until(() => !document.querySelector('.element-picker-dialog'))
  assert.equal(await stored('Way', 'owner'), 'Customer')
  assert.equal(await text('owner'), '<b>C</b>')

  await page.run(() => {
    const { engine, repository } = app
    for (const part of ['Order', 'Customer'])
      engine.addItem(repository.get('Way'), 'parts', repository.get(part))
  })
  // The two parts appear in the order in which they were added; text content puts nothing between
  // them.
  assert.equal(await text('parts'), 'Order<b>C</b>')
  await select('buys')
  // The end of an association is shown as a reference but cannot be changed here, so its control
  // is disabled.
  assert.equal(
    await page.run(() => document.querySelector('[id="property-end1.reference"]')!.matches(':disabled')),
    true,
  )
})
