/** Keyboards of other countries and systems: the events that the browser sends for them. */
import assert from 'node:assert/strict'
import { afterEach, test } from 'node:test'
import { startProgram } from '../support/driver.js'

declare const heard: boolean[] // of the page, in the functions that run there

const main = await startProgram()
const field = '#model-explorer input'

// Nothing here empties the error list, so an error that the window reports fails the test in which
// it came and the later ones too.
afterEach(() => assert.deepEqual(main.errors, []))

interface Details {
  /** What the key types. */
  text?: string
  /** What a Mac makes of the key in a text. */
  commands?: string[]
}

/**
 * These are the modifier bits of the browser's debugging protocol. Each held key has its own bit,
 * so a sum works as long as no key is named twice: shift and alt give 8 + 1 = 9.
 */
const bits: Record<string, number> = { alt: 1, ctrl: 2, cmd: 4, shift: 8 }

/** "ctrl м KeyV 86": held keys, what the key types, its place and the browser's number for it. */
async function press(keys: string, details: Details = {}): Promise<void> {
  // The terms are taken from the end, so any number of held keys may stand in front. "ctrl м KeyV
  // 86" gives 86, then KeyV, then м, and leaves only ctrl, which makes the modifiers 2.
  const terms = keys.split(' ')
  const windowsVirtualKeyCode = Number(terms.pop())
  const [code, key] = [terms.pop(), terms.pop()]
  // A name that is missing in the table would turn the sum into NaN, so held keys must be spelled
  // as they are there.
  const modifiers = terms.reduce((sum, name) => sum + bits[name], 0)
  const event = { key, code, windowsVirtualKeyCode, modifiers }
  // Only a keyDown with a text puts signs into the field. A rawKeyDown is the bare key, which
  // suits shortcuts and keys that only carry editing commands.
  const type = details.text ? 'keyDown' : 'rawKeyDown'
  await main.window.page.send('Input.dispatchKeyEvent', { type, ...event, ...details })
  // The release repeats the key and its modifiers but gets no details, so that neither the text
  // nor a command takes effect twice.
  await main.window.page.send('Input.dispatchKeyEvent', { type: 'keyUp', ...event })
}

/**
 * An own property of navigator hides the inherited one. It must be configurable, because tests set
 * it again and again in the same window; the value stays until the next call.
 */
const beOn = (platform: string) =>
  main.run(
    value => void Object.defineProperty(navigator, 'platform', { value, configurable: true }),
    platform,
  )

async function write(text: string): Promise<void> {
  await main.click(field)
  // What the field holds is selected first, so that typing replaces it. The function runs in the
  // page and can't reach the constants of this module, hence the selector is handed over.
  await main.run(field => document.querySelector<HTMLInputElement>(field)!.select(), field)
  await main.type(text)
}
const written = () => main.run(field => document.querySelector<HTMLInputElement>(field)!.value, field)
/**
 * With no matching element the answer is undefined, which is what the Mac case of the menu test
 * expects.
 */
const openMenu = () => main.frame.run(() => document.querySelector('nav [aria-expanded]')?.textContent)
const focusedTitle = () => main.frame.run(() => document.querySelector('nav :focus')?.textContent)

test('keys that edit texts do so on every layout', async () => {
  for (const [layout, a, c, v] of [
    ['Russian', 'ф KeyA 65', 'с KeyC 67', 'м KeyV 86'],
    ['Greek', 'α KeyA 65', 'ψ KeyC 67', 'ω KeyV 86'],
    ['French', 'a KeyQ 65', 'c KeyC 67', 'v KeyV 86'],
  ]) {
    await write('ab')
    // Select all, copy, End, paste: "ab" becomes "abab". Without End the paste would replace the
    // selection, and "ab" would look the same as if no key had worked. Russian and Greek change
    // what the key types, French changes its place, but the browser's number stays 65, 67 and 86.
    for (const keys of [`ctrl ${a}`, `ctrl ${c}`, 'End End 35', `ctrl ${v}`]) await press(keys)
    assert.equal(await written(), 'abab', layout)
  }
})

test('on a Mac, Option types signs and edits texts, as Ctrl does', async () => {
  await beOn('MacIntel')
  // Each case starts from "one two" with the caret at its end: the sign is appended, the word
  // command leaves "one " with its space, and the line command leaves nothing.
  for (const [keys, details, expected] of [
    ['alt @ KeyL 76', { text: '@' }, 'one two@'],
    ['alt Backspace Backspace 8', { commands: ['deleteWordBackward'] }, 'one '],
    ['ctrl u KeyU 85', { commands: ['deleteToBeginningOfLine'] }, ''],
  ] as const) {
    await write('one two')
    await press(keys, details as Details)
    assert.equal(await written(), expected, keys)
  }
})

test('a key that is bound to a command runs it also where Option types signs', async () => {
  await beOn('MacIntel')
  await main.run(() => {
    // The bound command is replaced by one that leaves a trace in the project's name, which can be
    // read afterwards.
    app.commands.commands['debug:show-devtools'] = () => (app.project.getProject()!.name = 'ran')
  })
  await write('T')
  await press('shift alt ˇ KeyT 84', { text: 'ˇ' })
  // The field still holds "T", so the key ran the command and its ˇ was not typed as well.
  assert.deepEqual([await written(), await main.run(() => app.project.getProject()!.name)], ['T', 'ran'])
})

test('the letter on a key opens a menu, wherever it lies, but Option opens none', async () => {
  // The first two cases separate letter and place: а on KeyF has number 70 and opens File, while w
  // on KeyZ has 87 and opens Window, not what a Z would.
  for (const [platform, keys, title] of [
    ['Win32', 'alt а KeyF 70', 'File'],
    ['Win32', 'alt w KeyZ 87', 'Window'],
    ['MacIntel', 'alt Dead KeyE 69', undefined],
  ] as const) {
    await beOn(platform)
    await press(keys)
    await main.settled()
    assert.equal(await openMenu(), title, keys)
    // Escape closes the menu, so that the next case doesn't find it still open.
    await main.frame.key('Escape')
  }
})

test('a tap on Alt leads to the menu bar, but not on a Mac, nor with Shift to another layout', async () => {
  // Each tuple is one event, and its modifiers tell what is held once it has happened: Alt goes
  // down with 1 and comes up with 0.
  const tap = async (...keys: [type: string, key: string, code: number, modifiers: number][]) => {
    for (const [type, key, windowsVirtualKeyCode, modifiers] of keys) {
      const event = { type, key, code: `${key}Left`, windowsVirtualKeyCode, modifiers }
      await main.window.page.send('Input.dispatchKeyEvent', event)
    }
    await main.settled()
    // The focus is read before Escape, which ends the stay in the menu bar for the next tap.
    const title = await focusedTitle()
    await main.frame.key('Escape')
    return title
  }
  await beOn('Win32')
  assert.equal(await tap(['rawKeyDown', 'Alt', 18, 1], ['keyUp', 'Alt', 18, 0]), 'File')
  // Shift is held around the whole tap: 8, then 8 + 1 = 9, back to 8 when Alt comes up, and 0 at
  // the end.
  assert.equal(
    await tap(
      ['rawKeyDown', 'Shift', 16, 8],
      ['rawKeyDown', 'Alt', 18, 9],
      ['keyUp', 'Alt', 18, 8],
      ['keyUp', 'Shift', 16, 0],
    ),
    undefined,
  )
  await beOn('MacIntel')
  assert.equal(await tap(['rawKeyDown', 'Alt', 18, 1], ['keyUp', 'Alt', 18, 0]), undefined)
})

test('the browser gets the keys with which it hides windows or types signs', async () => {
  // Events inherit defaultPrevented from their prototype, so an own property shows that somebody
  // put it on this event. The listener notes true when there is none, meaning that the key is left
  // to the browser.
  await main.run(() => {
    // To the page every key looks untouched, but for this.
    addEventListener('keydown', event => heard.push(!Object.hasOwn(event, 'defaultPrevented')))
    Object.assign(globalThis, { heard: [] })
  })
  for (const [platform, keys, isLeft] of [
    ['MacIntel', 'cmd h KeyH 72', true],
    ['MacIntel', 'cmd m KeyM 77', true],
    ['MacIntel', 'cmd j KeyJ 74', false],
    ['Win32', 'alt 1 Numpad1 97', true],
    ['Win32', 'alt 1 Digit1 49', false],
  ] as const) {
    await beOn(platform)
    await press(keys)
    // Taking everything out of the list leaves it empty for the next case. Comparing with a list
    // of one also checks that the key was heard exactly once.
    assert.deepEqual(await main.run(() => heard.splice(0)), [isLeft], keys)
  }
})

test('Enter that ends a composition chooses nothing; the next one does', async () => {
  await beOn('MacIntel')
  await write('')
  const compose = (text: string) =>
    main.window.page.send('Input.imeSetComposition', {
      text,
      selectionStart: text.length,
      selectionEnd: text.length,
    })
  await compose('mod')
  // The suggestions must be open with a row in them; otherwise Enter would choose nothing merely
  // because there was nothing to choose.
  await main.until(() => document.querySelector('#model-explorer .suggestions:popover-open .list-row'))
  // Browsers report 229 for a key that the input method is handling, though its name is still
  // Enter. The later press with 13 is the ordinary key, and it turns "mod" into "Model".
  await press('Enter Enter 229')
  await main.type('mod') // takes the place of what was composed
  assert.equal(await written(), 'mod')
  await press('Enter Enter 13')
  assert.equal(await written(), 'Model')
})
