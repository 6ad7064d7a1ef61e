/*
 * Tests how menu templates get their accelerators and click handlers, and how states are later
 * applied through a map from identifiers to items. The template is changed in place, so the tests
 * look at the same objects afterwards.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import {
  acceleratorForCommand,
  type CommandItem,
  flattenMenuItems,
  translateTemplate,
  updateStates,
} from 'tessaly/main-process/menu-helpers.js'

test('keys of key maps become accelerators of menus', { skip: process.platform === 'darwin' }, () => {
  const cases: Record<string, string> = {
    'ctrl-shift-s': 'Ctrl+Shift+S',
    'cmdctrl-alt-b': 'Ctrl+Alt+B',
    'cmd-shift-s': 'cmd+Shift+S',
    'ctrl-plus': 'Ctrl+PLUS',
    'ctrl-minus': 'Ctrl+-',
    'ctrl--': 'Ctrl+-',
    'ctrl-shift-]': 'Ctrl+Shift+]',
    'ctrl-+': 'Ctrl+Plus',
    delete: 'DELETE',
    f4: 'F4',
  }
  for (const [keys, accelerator] of Object.entries(cases))
    assert.equal(acceleratorForCommand('a:b', { 'a:b': keys }), accelerator, keys)
  // Every object inherits toString, so only keys that the map itself holds may count.
  assert.equal(acceleratorForCommand('toString', {}), null)
})

test('a chosen item runs its command with its value; states reach items by their identifiers', () => {
  const ran: unknown[][] = []
  const template: CommandItem[] = [
    {
      id: 'a',
      submenu: [
        { id: 'a.b', command: 'x:y', 'command-arg': { id: 'UMLClass' } },
        { id: 'a.c', command: 'x:z' },
        { submenu: [{ id: 'a.d' }] },
      ],
    },
  ]
  translateTemplate(template, {}, (_window, ...values) => ran.push(values))
  // The item that only holds a submenu has no command and gets no click.
  for (const item of template[0].submenu!) item.click?.(null as any)
  assert.deepEqual(ran, [['x:y', { id: 'UMLClass' }], ['x:z']])

  const items = flattenMenuItems(template)
  // a.d is absent because the item around it has no identifier.
  assert.deepEqual([...items.keys()], ['a', 'a.b', 'a.c'])
  // Identifiers are compared with their case: 'A.c' leaves a.c enabled as it was.
  updateStates(items, null, { 'a.b': false, 'A.c': false, nowhere: true }, { 'a.c': true })
  const [b, c] = template[0].submenu!
  assert.deepEqual([b.enabled, b.visible, c.enabled, c.checked], [false, undefined, undefined, true])
})
