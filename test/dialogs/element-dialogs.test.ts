/*
 * Works the element pickers and the list editor against the sample elements in the page's
 * repository. The tests share one page, so each closes its dialog before the next opens one. Where
 * an answer holds an element, the functions run in the page reduce it to its name, so that plain
 * values are compared here. `rows` and `choose` read and click the rows of the tree and of the
 * flat lists alike.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openStage } from '../support/open-stage.js'

const page = await openStage()

const rows = () => page.texts('.dialog-list [role="treeitem"], .dialog-list [role="option"]')

/** Clicks the row of the open dialog that begins with a text. */
async function choose(text: string): Promise<void> {
  const place = await page.run(text => {
    const rows = [
      ...document.querySelectorAll('.dialog-list [role="treeitem"], .dialog-list [role="option"]'),
    ]
    // The first row that begins with the text wins: 'Order' would hit 'Orders' if that came first,
    // as it does in the tree. A text that no row has makes this throw.
    const { x, y, height } = rows.find(row => row.textContent!.startsWith(text))!.getBoundingClientRect()
    // Clicks 150 pixels in from the left edge, so a row has to be wider than that.
    return { x: x + 150, y: y + height / 2 }
  }, text)
  await page.click(place)
}

/** Closes the dialog with a key and answers the button and the name of what was chosen. */
async function answerTo(key: string): Promise<unknown[]> {
  await page.key(key)
  const [{ buttonId, returnValue }] = await page.answers()
  return [buttonId, returnValue]
}

test('the picker opens down to the element that is chosen already', async () => {
  await page.ask(() =>
    app.elementPickerDialog
      .showDialog('Select Element', app.repository.get('total'))
      .then(({ buttonId, returnValue }: any) => ({ buttonId, returnValue: returnValue?.name })),
  )
  // The way down to `total` is open, through Shop, Sales, Orders and Order, while Database stays
  // closed and its Speed isn't listed.
  assert.deepEqual(
    await rows(),
    'Shop Sales Main Orders Order total OrderLine OrderPaid «Stored»Customer Database'.split(' '),
  )
  assert.deepEqual(await page.texts('.dialog-list [aria-selected="true"]'), ['total'])
  await choose('OrderLine')
  await page.key('Control+Enter') // the search field keeps a plain Enter
  assert.deepEqual(await page.answers(), [{ buttonId: 'ok', returnValue: 'OrderLine' }])
})

test('without a choice the picker answers none, and a search finds what is not open yet', async () => {
  const ask = () =>
    app.elementPickerDialog
      .showDialog('Select Element')
      .then(({ buttonId, returnValue }: any) => ({ buttonId, returnValue: returnValue?.name ?? null }))
  await page.ask(ask)
  assert.deepEqual(await rows(), ['Shop', 'Sales', 'Database'])
  assert.deepEqual(await answerTo('Control+Enter'), ['ok', null])

  await page.ask(ask)
  await page.type('orderl')
  assert.deepEqual(await page.texts('.suggestions [role="option"]'), ['OrderLine— Orders'])
  // This Enter only takes the suggestion and selects it in the tree; the next one closes the
  // dialog.
  await page.key('Enter')
  assert.deepEqual(await page.texts('.dialog-list [aria-selected="true"]'), ['OrderLine'])
  assert.equal(
    await page.run(() => document.querySelector<HTMLInputElement>('.do-not-specify')!.checked),
    false,
  )
  assert.deepEqual(await answerTo('Enter'), ['ok', 'OrderLine'])

  await page.ask(ask)
  await page.type('orderl')
  await page.click('.suggestions [role="option"]')
  assert.deepEqual(await answerTo('Enter'), ['ok', 'OrderLine'])
})

test('a choice of the wrong kind is refused, and the user is told before the caller', async () => {
  await page.ask(async () => {
    const { boxes } = await import('/test/support/stage.js' as string)
    const picked = await app.elementPickerDialog.showDialog(
      'Signal',
      app.repository.get('Order'),
      type.UMLSignal,
    )
    // Read when the picker has answered: were the message shown later, the last box would not be
    // this one yet.
    return { buttonId: picked.buttonId, returnValue: boxes.at(-1).message }
  })
  // The import above takes time, and a key pressed before the dialog is there would be lost.
  await page.until(() => document.querySelector('dialog'))
  assert.deepEqual(await answerTo('Control+Enter'), [
    'cancel',
    'Selected element (Order) is not an instance of UMLSignal',
  ])
})

test('the list picker begins with what is chosen already, and answers the last entry chosen, or none', async () => {
  const ask = (selected?: string) =>
    page.ask(async selected => {
      // Ids and names coincide for these elements, so `get` finds them by name.
      const elements = ['Order', 'Customer'].map(name => app.repository.get(name))
      const answer = await app.elementListPickerDialog.showDialog(
        'Select',
        elements,
        app.repository.get(selected),
      )
      return { buttonId: answer.buttonId, returnValue: answer.returnValue?.name ?? null }
    }, selected ?? '')
  await ask()
  assert.deepEqual(await rows(), ['Order(Sales::Orders::Order)', '«Stored»Customer(Sales::Customer)'])
  assert.deepEqual(await answerTo('Enter'), ['ok', null])
  await ask()
  await choose('Order')
  await choose('«Stored»Customer')
  // The second choice replaces the first instead of adding to it.
  assert.deepEqual(await answerTo('Enter'), ['ok', 'Customer'])
  await ask()
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowUp']) await page.key(key)
  assert.deepEqual(await answerTo('Enter'), ['ok', 'Order'])
  for (const selected of ['Customer', 'Speed']) {
    await ask(selected) // also one that isn't offered
    assert.deepEqual(await answerTo('Enter'), ['ok', selected])
  }
  await ask('Customer')
  // The double click chooses Order over the given Customer and closes the dialog in one go.
  await page.click('.dialog-list [role="option"]', { clickCount: 2 })
  assert.deepEqual(await page.answers(), [{ buttonId: 'ok', returnValue: 'Order' }])
})

test('the list editor adds, removes and swaps neighbours as shown; each is one step of undo', async () => {
  const field = () =>
    page.run(() => app.repository.get('rule').constrainedElements.map((each: any) => each.name))
  await page.run(() => {
    const get = (name: string) => app.repository.get(name)
    const rule = Object.assign(new type.UMLConstraint(), { _id: 'rule', name: 'rule', _parent: get('Sales') })
    app.repository.bypassInsert(get('Sales'), 'ownedElements', rule)
    for (const name of ['Orders', 'Order', 'Main'])
      app.engine.addItem(get('rule'), 'constrainedElements', get(name))
  })
  await page.ask(() =>
    app.elementListEditorDialog.showDialog(app.repository.get('rule'), 'constrainedElements'),
  )
  assert.deepEqual(await page.texts('.modal-title'), ['rule.constrainedElements'])
  await choose('Main')
  // From Orders, Order, Main the first click gives Orders, Main, Order and the second Main,
  // Orders, Order. The third changes nothing and must leave no step of undo, or the undo below
  // would take back that one and not the second swap.
  await page.click('.up')
  await page.click('.up')
  await page.click('.up') // it is the first already
  assert.deepEqual(await field(), ['Main', 'Orders', 'Order'])
  await page.run(() => app.repository.undo())
  assert.deepEqual(await field(), ['Orders', 'Main', 'Order'])
  await page.run(() => app.repository.redo())
  await choose('Orders')
  await page.click('.remove')
  await page.click('.add')
  await page.type('Speed')
  await page.key('Enter')
  await page.key('Control+Enter')
  // The picker lies over the editor until now; `rows` would read both dialogs while both are open.
  await page.until(() => document.querySelectorAll('dialog').length === 1)
  assert.deepEqual(await rows(), [
    'Main(Sales::Main)',
    'Order(Sales::Orders::Order)',
    'Speed(Database::Speed)',
  ])
  assert.deepEqual(await field(), ['Main', 'Order', 'Speed'])
  // The field was changed with each click, so closing the editor returns no value.
  await page.key('Enter')
  assert.deepEqual(await page.answers(), [{ buttonId: 'close' }])
})
