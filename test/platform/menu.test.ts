import assert from 'node:assert/strict'
import test from 'node:test'
import { itemOfKey, type NativeItem, show } from 'tessaly/platform/menu.js'

/** "ctrl+shift } BracketRight": held keys, what the key types, and its place when that says more. */
function press(text: string) {
  const [, held, key, code = ''] = /^(?:([a-z+]+)\+)?(\S+)(?: (\S+))?$/.exec(text)!
  const holds = (name: string) => Boolean(held?.split('+').includes(name))
  return { key, code, ctrl: holds('ctrl'), alt: holds('alt'), shift: holds('shift'), meta: holds('meta') }
}

test('a pressed key finds the item with its accelerator', () => {
  const cases: [accelerator: string, pressed: string, found: boolean][] = [
    ['Ctrl+S', 'ctrl+s', true],
    ['Ctrl+S', 'ctrl+ы KeyS', true], // another script
    ['Ctrl+S', 'ctrl+shift+S KeyS', false],
    ['Ctrl+S', 's', false],
    ['Ctrl+Shift+]', 'ctrl+shift+} BracketRight', true],
    ['Ctrl+PLUS', 'ctrl+shift++ Equal', true],
    ['Ctrl+PLUS', 'ctrl+= Equal', true],
    ['Ctrl+-', 'ctrl+- Minus', true],
    ['Ctrl+0', 'ctrl+0 Numpad0', true],
    ['Ctrl+Shift+UP', 'ctrl+shift+ArrowUp', true],
    ['DELETE', 'Delete', true],
    ['Ctrl+F4', 'ctrl+F4', true],
    ['cmd+Shift+S', 'shift+meta+S', true],
  ]
  for (const [accelerator, pressed, found] of cases) {
    const item = { accelerator }
    const menu = [{ submenu: [{ type: 'separator' as const }, { submenu: [item] }] }]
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
  assert.deepEqual([file.enabled, add.enabled], [true, false])
  const [shown] = file.submenu!
  assert.deepEqual([shown.key, shown.checked, numbered[shown.number]], ['Ctrl+Shift++', true, save])
})
