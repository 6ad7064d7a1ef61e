/*
 * Opens the print, update, preference and icon dialogs in one page that the tests share, works
 * them with clicks and keys, and compares what they answer. Functions given to `page.ask` and
 * `page.run` are carried out in the page, so values from here reach them as arguments only. What a
 * test registers or stores in `app` stays for the later ones, and a test has to close its dialog
 * before the next one opens.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openStage } from '../support/open-stage.js'

const page = await openStage()

const choose = (selector: string, value: string) =>
  page.run(
    (selector, value) => {
      // A value set by script fires no event, so the change is announced by hand; it bubbles for
      // listeners further up. Text inputs are served as well as selects.
      const control = document.querySelector<HTMLSelectElement>(selector)!
      control.value = value
      control.dispatchEvent(new Event('change', { bubbles: true }))
    },
    selector,
    value,
  )

test('print options outlive a cancelled dialog', async () => {
  const ask = async () => (await import('tessaly/dialogs/print-dialog.js')).showDialog()
  const whole = { range: 'all', layout: 'landscape', size: 'A4', showName: true }
  await page.ask(ask)
  await page.until(() => document.querySelector('dialog'))
  assert.equal(await page.run(() => document.querySelectorAll('option').length), 50)
  await page.click('label:has([value="portrait"])')
  await choose('[name="size"]', 'LETTER')
  // Escape answers 'cancel' but still hands over the two changed options, and they are in the
  // preferences by then. The second dialog starts from them, so a plain Enter returns the same.
  await page.key('Escape')
  const changed = { ...whole, layout: 'portrait', size: 'LETTER' }
  assert.deepEqual(await page.answers(), [{ buttonId: 'cancel', returnValue: changed }])
  assert.deepEqual(await page.run(() => app.preferences.get('print.options')), changed)
  await page.ask(ask)
  await page.until(() => document.querySelector('dialog'))
  await page.key('Enter')
  assert.deepEqual(await page.answers(), [{ buttonId: 'save', returnValue: changed }])
})

test('the update dialog follows a check from its beginning to the installation', async () => {
  await page.run(async () => {
    const { EventEmitter } = await import('tessaly/core/event-emitter.js')
    // The emitter has to be in place before the dialog opens, since the events below are sent
    // through it.
    app.updateManager = Object.assign(new EventEmitter(), { state: 'no-update', updateInfo: null }) as any
  })
  const emit = (event: string, value: unknown) =>
    page.run((event, value) => void app.updateManager.emit(event, value), event, value)
  const shown = async () => [
    ...(await page.texts('.update-message')),
    ...(await page.texts('.update-detail')),
    await page.run(() => document.querySelector('.primary')!.checkVisibility()),
  ]
  await page.ask(async () => (await import('tessaly/dialogs/check-updates-dialog.js')).showDialog())
  await page.until(() => document.querySelector('dialog'))
  const release = 'New release 2.0.0 (2027-3-7) is available.'
  const info = { version: '2.0.0', releaseDate: '2027-03-07T12:00:00' }
  assert.deepEqual(await shown(), ['Checking for updates...', '', false])
  // The events act on one open dialog, so their order matters. An error before a release is known
  // becomes the message itself; after that the release stays and the detail gets a fixed text. A
  // percentage of 42.7 is cut to 42, and only a finished download shows the primary button.
  const steps: [string, unknown, unknown[]][] = [
    ['update-error', 'No update feed is set.', ['No update feed is set.', '', false]],
    ['update-not-available', info, ['Already up to date.', '', false]],
    ['update-available', info, [release, '', false]],
    ['download-progress', { percent: 42.7 }, [release, 'Downloading... (42%)', false]],
    ['update-error', { message: 'E' }, [release, 'Error during update.', false]],
    ['update-downloaded', info, [release, 'Download complete. Now ready to install.', true]],
  ]
  for (const [event, value, expected] of steps) {
    await emit(event, value)
    assert.deepEqual(await shown(), expected, event)
  }
  await page.key('Enter')
  assert.deepEqual(await page.answers(), [{ buttonId: 'ok' }])
  const sent = await page.run(async () => (await import('/test/support/stage.js' as string)).sent)
  assert.deepEqual(sent, [['command', 'application:install-and-restart']])
  // `emit` answers false when nobody listens: closing the dialog has taken its listener away.
  assert.equal(await page.run(() => app.updateManager.emit('update-error', null)), false)
})

test('preferences are stored as they are typed; what is no fitting number is not', async () => {
  await page.run(() => {
    app.preferences.register({
      id: 'general',
      name: 'General',
      schema: {
        backup: { text: 'Backup', type: 'check', default: true },
        grid: { text: 'Grid', type: 'combo', default: 10, options: [{ value: 5, text: '5' }] },
        line: {
          text: 'Line',
          type: 'dropdown',
          default: 0,
          options: [
            { value: 0, text: 'Straight' },
            { value: 3, text: 'Curve' },
          ],
        },
        color: {
          text: 'Color',
          type: 'color',
          default: '#112233',
          'default-button': { text: 'Use Default' },
        },
        face: { text: 'Font', type: 'font', default: 'Arial' },
      },
    })
    app.preferences.register({
      id: 'other',
      name: '<Other>',
      schema: { x: { text: 'X', type: 'string', default: 'x' } },
    })
  })
  const values = () =>
    page.run(() => ['backup', 'grid', 'line', 'color', 'face'].map(key => app.preferences.get(key)))
  // No schema has the id 'nobody'; the dialog then begins with the first one, whose fields the
  // next steps use.
  await page.ask(async () => (await import('tessaly/dialogs/preference-dialog.js')).showDialog('nobody'))
  await page.until(() => document.querySelector('dialog'))
  assert.deepEqual(await page.texts('.preference-schemas [role="option"]'), ['General', '<Other>'])

  await page.click('[role="switch"]')
  await page.click('.preference:nth-child(4) button') // Use Default
  await choose('.preference select', '3')
  // Each try starts from the value stored before: '12px' is read as 12, while zero, a negative
  // number and a word leave 12 in place.
  for (const [typed, stored] of [
    ['12px', 12],
    ['0', 12],
    ['-4', 12],
    ['abc', 12],
  ] as const) {
    await choose('.preference:nth-child(2) input', typed)
    assert.equal((await values())[1], stored, typed)
  }
  await choose('.preference:nth-child(5) input', 'A;B')
  // The dropdown's '3' is stored as the number 3, the colour is null after its default button, and
  // the font name has lost its semicolon. Restoring gives the schema's defaults, so the colour
  // then becomes '#112233' and not null.
  assert.deepEqual(await values(), [false, 12, 3, null, 'AB'])

  await page.click('.preference-restore button')
  await page.until(() => document.querySelector<HTMLInputElement>('[role="switch"]')!.checked)
  assert.deepEqual(await values(), [true, 10, 0, '#112233', 'Arial'])
  await page.click('.preference-schemas [aria-posinset="2"]')
  assert.deepEqual(await page.texts('.preference-name'), ['X'])
  await page.key('Enter')
  assert.deepEqual(await page.answers(), [{ buttonId: 'close' }])
})

test('the icon picker remembers a choice that a later search hides', async () => {
  await page.ask(() => app.iconPickerDialog.showDialog('../icons'))
  assert.deepEqual(await page.texts('.icon-entry'), ['tessaly.png', 'tessaly'])
  await page.click('.icon-entry')
  await page.click('input[type="search"]')
  // The search ignores case and finds 'tessaly' although its shown text has no 'svg'.
  await page.type('SVG')
  assert.deepEqual(await page.texts('.icon-entry'), ['tessaly'])
  await page.key('Enter')
  assert.deepEqual(await page.answers(), [{ buttonId: 'ok', returnValue: 'tessaly.png' }])
})

test('the icon picker finds names as they are shown', async () => {
  await page.ask(() => app.iconPickerDialog.showDialog('../fonts/SourceCodePro'))
  await page.type('pro reg')
  assert.deepEqual(await page.texts('.icon-entry'), ['SourceCodePro Regular.ttf'])
  await page.key('Escape')
  assert.equal((await page.answers())[0].buttonId, 'cancel')
})
