/*
 * Works the general dialogs of `app.dialogs` with keys and clicks and compares the button and
 * value they answer. `cases` pairs an opener from `ask` with steps for `use` and the expected
 * answer, and a loop makes a test of each row; the tests after it cover focus, stacked dialogs and
 * the system's own boxes. One page serves them all, so a dialog or an answer left behind would
 * reach the next test.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openStage } from '../support/open-stage.js'

const page = await openStage()

/** Uses the open dialog: "[OK]" clicks a button, "type:…" types, everything else is a key. */
async function use(steps: string[]): Promise<void> {
  for (const step of steps) {
    if (step.startsWith('type:')) await page.type(step.slice(5))
    else if (step.startsWith('[')) await page.click(await buttonNamed(step.slice(1, -1)))
    else await page.key(step)
  }
}

const buttonNamed = (name: string) =>
  page.run(name => {
    // An aria-label names a button even if it is empty; otherwise its text does, and the title
    // only when there is no text. The first match in the document is taken.
    const found = [...document.querySelectorAll('button')].find(
      each => (each.ariaLabel ?? (each.textContent || each.title)) === name,
    )
    const { x, y, width, height } = found!.getBoundingClientRect()
    return { x: x + width / 2, y: y + height / 2 }
  }, name)

const ask = {
  input: () => app.dialogs.showInputDialog('Name?', 'Tag1'),
  number: () => app.dialogs.showInputDialog('How many?', 5 as any),
  text: () => app.dialogs.showTextDialog('Text?', '<b>one</b>'),
  radio: () =>
    app.dialogs.showSelectRadioDialog('Which?', [
      { text: '<i>', value: 1 },
      { text: 'b', value: 2, checked: true },
    ]),
  dropdown: () => app.dialogs.showSelectDropdownDialog('Which?', [{ text: 'a', value: 7 }]),
  color: () => app.dialogs.showColorDialog(),
  font: () => app.dialogs.showFontDialog({ face: null, size: null, color: null }),
  message: () => app.dialogs.showModalDialog('box', 'Title', 'Message'),
  saving: () =>
    app.dialogs.showModalDialog('box', 'Title', 'Message', [
      { id: 'ok', text: 'OK', className: 'primary' },
      { id: 'dontsave', text: "Don't Save" },
      { id: 'cancel', text: 'Cancel' },
    ]),
  // In this dialog Enter goes to the focused button: after one Tab it cancels. In the saving
  // dialog Enter means OK even with the focus on Cancel, and it takes Space to press that.
  deleting: () =>
    app.dialogs.showModalDialog('box', 'Title', 'Message', [
      { id: 'delete', text: 'Delete', className: 'primary deletes' },
      { id: 'cancel', text: 'Cancel' },
    ]),
}

/**
 * Choices come back as text, the number 2 as '2'. In the text dialog Enter breaks the line, and
 * Control+Enter neither closes nor writes, so that [OK] is still there to click. The key n picks
 * Don't Save where there is such a button, and does nothing in the plain message.
 */
const cases: [keyof typeof ask, string[], object][] = [
  ['input', ['type:Tag9', 'Enter'], { buttonId: 'ok', returnValue: 'Tag9' }],
  ['input', ['type:n', 'Escape'], { buttonId: 'cancel', returnValue: 'n' }],
  ['number', ['Enter'], { buttonId: 'ok', returnValue: '5' }],
  [
    'text',
    ['End', 'Enter', 'type:two', 'Control+Enter', '[OK]'],
    { buttonId: 'ok', returnValue: '<b>one</b>\ntwo' },
  ],
  ['text', ['Tab', ' '], { buttonId: 'ok', returnValue: '<b>one</b>' }],
  ['radio', ['Enter'], { buttonId: 'ok', returnValue: '2' }],
  ['dropdown', ['Enter'], { buttonId: 'ok', returnValue: '7' }],
  ['color', ['Enter'], { buttonId: 'ok', returnValue: '#ffffff' }],
  ['color', ['[#0055ff]', '[OK]'], { buttonId: 'ok', returnValue: '#0055ff' }],
  ['color', ['[Transparent]', 'Enter'], { buttonId: 'ok', returnValue: '#ffffff00' }],
  ['font', ['[OK]'], { buttonId: 'ok', returnValue: { face: '', size: '', color: null } }],
  ['message', ['[Close]'], { buttonId: 'cancel' }],
  ['message', ['n', 'Enter'], { buttonId: 'ok' }],
  ['saving', ['Tab', 'Tab', 'Enter'], { buttonId: 'ok' }], // the focus is on Cancel
  ['saving', ['Tab', 'Tab', ' '], { buttonId: 'cancel' }],
  ['deleting', ['Tab', 'Enter'], { buttonId: 'cancel' }],
  ['deleting', ['Shift+Tab', 'Tab', 'Enter'], { buttonId: 'delete' }],
  ['saving', ['n'], { buttonId: 'dontsave' }],
]

for (const [name, steps, answer] of cases) {
  test(`${name}: ${steps.join(', ')}`, async () => {
    await page.ask(ask[name])
    await use(steps)
    assert.deepEqual(await page.answers(), [answer])
    assert.equal(await page.run(() => document.querySelector('dialog')), null)
  })
}

test('a double click is one answer', async () => {
  await page.ask(ask.message)
  await page.click('.primary', { clickCount: 2 })
  assert.deepEqual(await page.answers(), [{ buttonId: 'ok' }])
})

test('a dialog that its caller closes reports its buttons', async () => {
  await page.ask(() => {
    // The last argument, false, leaves the dialog open when a button is clicked; the click only
    // raises `buttonClick`.
    const dialog = app.dialogs.showModalDialog('box', 'Title', 'Message', undefined, false)
    const element: HTMLElement = dialog.getElement()
    // Ids are strung together, so a second event from the double click would make 'okok'.
    element.addEventListener('buttonClick', event => (element.title += (event as CustomEvent).detail))
    return dialog
  })
  await page.click('.primary', { clickCount: 2 })
  assert.equal(await page.run(() => document.querySelector<HTMLElement>('.box')!.title), 'ok')
  await page.run(() => app.dialogs.cancelModalDialogIfOpen('box'))
  assert.deepEqual(await page.answers(), [{ buttonId: '_canceled' }])
})

test('the newest dialog has the keys, and no command gets any', async () => {
  await page.run(() => {
    // Writes into the list that the dialogs answer to, so a shortcut that got past a dialog would
    // show up as 'saved'.
    app.commands.register('test:save', () => answers.push('saved'))
    app.keymaps.add({ 'ctrl-s': 'test:save' })
  })
  await page.ask(ask.message)
  await page.ask(ask.input)
  // Escape closes the input dialog, which is newer, and Enter then the message below it. Only the
  // last Control+s, with no dialog left, reaches the command.
  await use(['Control+s', 'Escape'])
  assert.deepEqual(await page.answers(), [{ buttonId: 'cancel', returnValue: 'Tag1' }])
  await use(['Control+s', 'Enter'])
  assert.deepEqual(await page.answers(), [{ buttonId: 'ok' }])
  await use(['Control+s'])
  assert.deepEqual(await page.answers(), ['saved'])
})

test('Tab goes round inside the dialog', async () => {
  await page.ask(ask.radio)
  const focused = () => page.run(() => document.activeElement!.textContent || document.activeElement!.tagName)
  const seen = [await focused()]
  for (const key of ['Tab', 'Tab', 'Tab', 'Shift+Tab', 'Shift+Tab']) {
    await page.key(key)
    seen.push(await focused())
  }
  // The two radio buttons are one stop for Tab, so there are three: OK, Cancel, INPUT.
  assert.deepEqual(seen, ['OK', 'Cancel', 'INPUT', 'OK', 'INPUT', 'Cancel'])
  await page.key('Escape')
  await page.answers()
})

test('Tab reaches the sliders of the colour picker from both sides', async () => {
  // The sliders are in a shadow root, of which `document.activeElement` shows only the host.
  const slider = () =>
    page.run(() => document.activeElement!.shadowRoot?.activeElement?.getAttribute('aria-label') ?? '')
  await page.ask(ask.color)
  const seen = []
  for (const key of ['Tab', 'Tab', 'Tab', 'Shift+Tab', 'Shift+Tab']) {
    await page.key(key)
    seen.push(await slider())
  }
  assert.deepEqual(seen, ['', 'Color', 'Hue', 'Color', ''])
  await page.key('Escape')
  await page.answers()
})

test('a drop-down list in a dialog keeps its own keys', async () => {
  await page.ask(() => app.dialogs.showFontDialog({ face: 'Arial', size: 13, color: '#112233' }))
  await page.click('.font-face')
  await use(['ArrowDown', 'ArrowDown', 'Enter']) // opens at Arial, moves on, and chooses
  await page.click('.font-size')
  // Escape closes the list and not the dialog. The typed 0 is raised to 1, and the size comes back
  // as text although it went in as a number.
  await use(['ArrowDown', 'Escape', 'Control+a', 'type:0', 'Enter'])
  const font = { face: 'Inter', size: '1', color: '#112233' }
  assert.deepEqual(await page.answers(), [{ buttonId: 'ok', returnValue: font }])
})

test('the system asks with these boxes', async () => {
  const answers = await page.run(async () => {
    const { boxes, answer } = await import('/test/support/stage.js' as string)
    const { dialogs } = app
    // Sets the button that the next box reports, so it has to come right before the question.
    // Index 5 fits no button and counts as cancel.
    const pressed = (index: number, ask: () => unknown) => {
      answer(index)
      return ask()
    }
    return [
      pressed(0, () => dialogs.showConfirmDialog('Sure?')),
      pressed(1, () => dialogs.showConfirmDialog('Sure?')),
      pressed(1, () => dialogs.showSaveConfirmDialog('shop.mdj')),
      pressed(5, () => dialogs.showSaveConfirmDialog('shop.mdj')),
      pressed(0, () => dialogs.showErrorDialog('Failed')),
      boxes[0],
      boxes.at(-1),
    ]
  })
  const box = { type: 'question', title: 'Confirmation', message: 'Sure?', buttons: ['OK', 'Cancel'] }
  assert.deepEqual(answers.slice(0, 4), ['ok', 'cancel', 'dontsave', 'cancel'])
  // `boxes[0]` is the first confirmation only as long as no earlier test in this page has raised a
  // box.
  assert.deepEqual(answers.slice(5), [box, ['show-error-box', 'Failed']])
})
