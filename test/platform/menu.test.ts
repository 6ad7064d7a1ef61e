/*
 * Checks how key presses find menu items by their accelerators, and how a menu becomes entries to
 * display. A press is written as a short text, which `press` turns into the names from `menuNames`
 * and four flags for held keys; `itemOfKey` searches a nested menu with them and answers an item
 * or undefined. `show` also fills a list that the caller passes in, so that an entry's number
 * leads back to its item.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { menuNames } from 'tessaly/platform/keys.js'
import { itemOfKey, type NativeItem, show } from 'tessaly/platform/menu.js'

/** "ctrl+shift } BracketRight 221": held keys, what the key types, its place and the browser's number when they say more. */
function press(text: string) {
  // The held keys match greedily, yet one sign must remain for the key: "ctrl+shift++ Equal 187"
  // gives "ctrl+shift" and "+". Without place and number, as in "Delete", code is empty and
  // keyCode 0.
  const [, held, key, code = '', keyCode = 0] = /^(?:([a-z+]+)\+)?(\S+)(?: (\S+) (\d+))?$/.exec(text)!
  const holds = (name: string) => Boolean(held?.split('+').includes(name))
  const names = menuNames({ key, code, keyCode: Number(keyCode) })
  return { names, ctrl: holds('ctrl'), alt: holds('alt'), shift: holds('shift'), meta: holds('meta') }
}

test('a pressed key finds the item with its accelerator', () => {
  const cases: [accelerator: string, pressed: string, found: boolean][] = [
    ['Ctrl+S', 'ctrl+s', true],
    ['Ctrl+S', 'ctrl+ы KeyS 83', true], // another script
    ['Ctrl+Z', 'ctrl+w KeyZ 87', false], // French
    ['Ctrl+W', 'ctrl+w KeyZ 87', true],
    ['Ctrl+Z', 'ctrl+; KeyZ 186', false], // Dvorak
    ['Ctrl+S', 'ctrl+shift+S KeyS 83', false],
    ['Ctrl+S', 's', false],
    ['Ctrl+Shift+]', 'ctrl+shift+} BracketRight 221', true],
    ['Ctrl+Shift+]', 'ctrl+shift+* BracketRight 187', true], // German
    ['Ctrl+PLUS', 'ctrl+shift+* BracketRight 187', false],
    ['Ctrl+PLUS', 'ctrl+shift++ Equal 187', true],
    ['Ctrl+PLUS', 'ctrl+= Equal 187', true],
    ['Ctrl+-', 'ctrl+- Minus 189', true],
    ['Ctrl+0', 'ctrl+0 Numpad0 96', true],
    ['Ctrl+1', 'ctrl+" Digit1 222', true], // Kazakh
    ['Ctrl+3', 'ctrl+- Digit3 189', true], // Thai
    ['Ctrl+3', 'ctrl+» Digit3 57', true], // French, as the next ones
    ['Ctrl+9', 'ctrl+» Digit3 57', false],
    ['Ctrl+-', 'ctrl+- Digit8 189', true],
    ['Ctrl+0', 'ctrl+0 Backquote 48', true], // Hungarian
    ['Ctrl+Shift+UP', 'ctrl+shift+ArrowUp ArrowUp 38', true],
    ['DELETE', 'Delete', true],
    ['Ctrl+F4', 'ctrl+F4', true],
    ['cmd+Shift+S', 'shift+meta+S', true],
  ]
  for (const [accelerator, pressed, found] of cases) {
    const item = { accelerator }
    // The item lies two levels deep and after a separator, so the search must descend and pass
    // over entries without an accelerator.
    const menu = [{ submenu: [{ type: 'separator' as const }, { submenu: [item] }] }]
    // This equality is strict: the very object must come back, not a copy.
    assert.equal(itemOfKey(menu, press(pressed)), found ? item : undefined, `${accelerator} / ${pressed}`)
  }
})

test('disabled and hidden items take no keys, nor do those below them', () => {
  const item: NativeItem = { accelerator: 'F4' }
  for (const state of [{ enabled: false }, { visible: false }]) {
    assert.equal(itemOfKey([{ ...item, ...state }], press('F4')), undefined)
    assert.equal(itemOfKey([{ submenu: [item], ...state }], press('F4')), undefined)
  }
})

test('a shown menu tells labels, keys and states, and numbers its items for the way back', () => {
  const save = { label: 'Save', accelerator: 'Ctrl+Shift+PLUS', checked: true, type: 'checkbox' as const }
  const numbered: NativeItem[] = []
  const [close, file, add] = show(
    [
      { role: 'close' },
      { label: 'File', submenu: [{ visible: false }, save] },
      { label: 'Add', submenu: [{ visible: false }] },
    ],
    numbered,
  )
  assert.equal(close.label, 'Close')
  // Neither menu sets `enabled`: Add is disabled because its only item is hidden.
  assert.deepEqual([file.enabled, add.enabled], [true, false])
  // The hidden entry is left out, so `save` comes first.
  const [shown] = file.submenu!
  // PLUS is shown as its sign, and the number is an index into `numbered`.
  assert.deepEqual([shown.key, shown.checked, numbered[shown.number]], ['Ctrl+Shift++', true, save])
})
