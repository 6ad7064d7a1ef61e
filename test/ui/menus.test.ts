/*
 * Checks how menu items are merged into a template, what MenuManager sends to the host, how
 * context menus for one area are combined, and whether the default key and menu files fit
 * together. Menus are compared as short strings made by one helper, and messages are read from the
 * array of the fake host.
 */
import '../support/fake-host.js'

import assert from 'node:assert/strict'
import test from 'node:test'
import { files } from '../../app/src/platform/files.js'
import { ContextMenuManager } from '../../app/src/ui/context-menu-manager.js'
import { KeymapManager } from '../../app/src/ui/keymap-manager.js'
import { type MenuItem, merge } from '../../app/src/ui/menu-helpers.js'
import { MenuManager } from '../../app/src/ui/menu-manager.js'
import { sent } from '../support/fake-host.js'

/**
 * A function rather than a constant, because merge changes the list it is given and each case
 * needs a fresh one.
 */
const menuBar = (): MenuItem[] => [
  { id: 'edit', submenu: [{ id: 'cut' }, { id: 'more', submenu: [{ id: 'deep' }] }] },
  { id: 'format', label: 'Format' },
  { id: 'help' },
]
/**
 * Writes the tree in one line, a submenu in parentheses and an item without an id as a hyphen:
 * "edit(cut more(deep)) format help".
 */
const shape = (items: MenuItem[]): string =>
  items.map(({ id, submenu }) => (id ?? '-') + (submenu ? `(${shape(submenu)})` : '')).join(' ')

test('items find their place in a menu', () => {
  // An id that exists keeps its place, and only its submenu is filled, even with two equal ids. A
  // relative id is found at any depth of the template, as "deep" is. An item whose relative id
  // isn't there is left out, but its sibling y still arrives. The separator lands at the end in
  // spite of its position.
  const cases: [MenuItem, string][] = [
    [{ id: 'format', submenu: [{ id: 'x' }, { id: 'x' }] }, 'edit(cut more(deep)) format(x x) help'],
    [{ id: 'format', label: 'Other', position: 'first' }, 'edit(cut more(deep)) format help'],
    [{ id: 'new', position: 'first' }, 'new edit(cut more(deep)) format help'],
    [{ id: 'new', position: 'before', 'relative-id': 'help' }, 'edit(cut more(deep)) format new help'],
    [{ id: 'new', position: 'after', 'relative-id': 'deep' }, 'edit(cut more(deep new)) format help'],
    [
      { id: 'format', submenu: [{ id: 'x', position: 'before', 'relative-id': 'nowhere' }, { id: 'y' }] },
      'edit(cut more(deep)) format(y) help',
    ],
    [{ type: 'separator', position: 'first' }, 'edit(cut more(deep)) format help -'],
  ]
  for (const [item, expected] of cases) {
    const template = menuBar()
    merge(template, item)
    assert.equal(shape(template), expected)
    assert.equal(template.find(each => each.id === 'format')!.label, 'Format')
  }
})

test('states reach the host once a turn', async () => {
  globalThis.app = { platform: 'linux', keymaps: new KeymapManager() } as any
  // The binding has to exist before the menu is set up, since the message to the host carries the
  // keystroke of each command.
  app.keymaps.add({ f2: 'a:b' })
  const menu = new MenuManager()
  menu.add(menuBar())
  menu.updateStates(null, { cut: true, copy: false }, { grid: true })
  // The second call is laid over the first: cut turns from true to false, copy stays, and null
  // leaves the third group alone.
  menu.updateStates({ cut: true }, { cut: false }, null)
  menu.setup()
  // Gives queued microtasks their turn, after which both calls have become a single message behind
  // the menu itself.
  await null
  assert.deepEqual(sent.splice(0), [
    ['setup-application-menu', menuBar(), { 'a:b': 'f2' }],
    ['update-menu-states', { cut: true }, { cut: false, copy: false }, { grid: true }],
  ])
})

test('context menus of one area join, whoever brings them', () => {
  const contextMenu = new ContextMenuManager()
  // Equal ids within one call stay apart. In the next call the submenu of "a" joins the first of
  // them, which gives "a(b) a c".
  contextMenu.add({ 'diagram-canvas': [{ id: 'a' }, { id: 'a' }], settings: [{ id: 's' }] })
  contextMenu.add({ 'diagram-canvas': [{ id: 'a', submenu: [{ id: 'b' }] }, { id: 'c' }] })
  assert.deepEqual(
    Object.entries(contextMenu.templatesBySelector).map(([name, items]) => `${name}: ${shape(items)}`),
    ['#diagram-canvas: a(b) a c', 'settings: s'],
  )
})

test('the default keys and menus of every platform agree with each other', () => {
  for (const platform of ['linux', 'darwin', 'win32']) {
    const read = (folder: string) =>
      JSON.parse(files.readText(`app/resources/default/${folder}/${platform}.json`))
    globalThis.app = { platform } as any
    const keymaps = new KeymapManager()
    keymaps.add(read('keymaps'))
    const { menu, 'context-menu': contextMenus } = read('menus')
    // Searching the JSON text finds commands at any depth of submenu. The slice cuts off the 11
    // characters up to the value and the closing quote.
    const commands = new Set(
      JSON.stringify([menu, contextMenus])
        .match(/"command":"[^"]+"/g)!
        .map(text => text.slice(11, -1)),
    )
    // Each command with a key should also be found in a menu or context menu of the same platform.
    const unreachable = Object.keys(keymaps.getKeystrokes()).filter(command => !commands.has(command))
    assert.deepEqual(unreachable, ['application:quit']) // a standard action of the menu
  }
})
