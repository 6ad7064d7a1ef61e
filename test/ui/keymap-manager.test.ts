/*
 * Follows keys through KeymapManager: how descriptors are normalised, how a keyboard event becomes
 * a descriptor, how it is shown, and who gets the key in the end. The tests press keys with
 * made-up event objects and take a new manager for each platform or scenario. Commands that the
 * page doesn't run itself show up in the shared array of the fake host, whose import stands before
 * those of the application so that it is evaluated first.
 */
import '../support/fake-host.js'

import assert from 'node:assert/strict'
import test from 'node:test'
import { CommandManager } from '../../app/src/engine/command-manager.js'
import { KeymapManager } from '../../app/src/ui/keymap-manager.js'
import { sent } from '../support/fake-host.js'

/** A key press: "ctrl shift S 83", a name and a code after the modifiers. */
function press(text: string, more = {}) {
  // The terms are taken from the end: "ctrl shift S 83" gives the code 83, then the key "S", and
  // leaves the two modifiers. A blank would be split away, so that key is written as Space.
  const terms = text.split(' ')
  const keyCode = Number(terms.pop())
  const key = terms.pop()!.replace('Space', ' ')
  const has = (modifier: string) => terms.includes(modifier)
  const modifiers = { metaKey: has('cmd'), ctrlKey: has('ctrl'), altKey: has('alt'), shiftKey: has('shift') }
  return { key, keyCode, ...modifiers, ...more } as any
}

/**
 * The global app is replaced before the manager is built, so the platform is in place whenever the
 * manager reads it.
 */
function start(platform = 'linux') {
  globalThis.app = { platform } as any
  const keymaps = new KeymapManager()
  keymaps.commandManager = new CommandManager()
  return keymaps
}

test('key descriptors have one normal form', t => {
  const logged = t.mock.method(console, 'log', () => {})
  // Each row has the written form, then the normal form on linux and on darwin. "cmdctrl" becomes
  // ctrl or cmd, and "ctrl--", which names no key, becomes empty and logs a message.
  const cases = [
    ['Ctrl-Shift-S', 'ctrl-shift-s', 'ctrl-shift-s'],
    ['shift-alt-t', 'alt-shift-t', 'alt-shift-t'],
    ['cmdctrl-shift-w', 'ctrl-shift-w', 'cmd-shift-w'],
    ['cmdctrl-delete', 'ctrl-delete', 'cmd-backspace'],
    ['cmd-k', 'cmd-k', 'cmd-k'],
    ['ctrl--', '', ''],
  ]
  // entries() counts from 0, so column + 1 skips the written form: 1 is linux and 2 is darwin.
  for (const [column, platform] of ['linux', 'darwin'].entries()) {
    const keymaps = start(platform)
    assert.deepEqual(
      cases.map(([written]) => keymaps.normalizeKeyDescriptor(written)),
      cases.map(row => row[column + 1]),
    )
  }
  assert.deepEqual(logged.mock.calls[0].arguments, ['KeymapManager buildKeyDescriptor() - No key provided!'])
})

test('key presses give the key on the keyboard, not the character', () => {
  // Where layout or Shift changes the character, the code decides: "ы" with 83 is still s, and "!"
  // with 49 is shift-1.
  const cases = {
    'shift ! 49': 'shift-1',
    '5 101': '5',
    'ctrl shift } 221': 'ctrl-shift-]',
    'ctrl ы 83': 'ctrl-s',
    'cmd alt Space 32': 'cmd-alt-space',
    'shift ArrowUp 38': 'shift-up',
    'Escape 27': 'escape',
    'F4 115': 'f4',
    'Tab 9': 'tab',
    'ctrl + 107': 'ctrl-+',
  }
  const keymaps = start()
  for (const [pressed, descriptor] of Object.entries(cases))
    assert.equal(keymaps.translateKeyboardEvent(press(pressed)), descriptor)
})

test('keys are shown as the platform writes them', () => {
  assert.equal(start().formatKeyDescriptor('ctrl-shift-p'), 'Ctrl+Shift+P')
  assert.equal(start().formatKeyDescriptor('cmd-f4'), 'cmd+f4')
  assert.equal(start('darwin').formatKeyDescriptor('cmd-shift-delete'), '⌘⇧⌫')
})

test('a later binding wins and keeps its place; menus show the last key of a command', () => {
  const keymaps = start()
  keymaps.add({ 'ctrl-s': 'project:save', f2: 'project:save' })
  // "Ctrl-S" has the same normal form as the existing key, so it replaces the command and keeps
  // the first place.
  keymaps.add({ 'Ctrl-S': 'other' })
  assert.deepEqual(Object.entries(keymaps.getKeymap()), [
    ['ctrl-s', 'other'],
    ['f2', 'project:save'],
  ])
  // Now both keys run project:save. The order of the keymap counts, not the time of binding, so f2
  // is shown although ctrl-s was bound last.
  keymaps.add({ 'ctrl-s': 'project:save' })
  assert.deepEqual(keymaps.getKeystrokes(), { 'project:save': 'f2' })
})

test('a key goes to the newest hook, then to the bound command, then to the page', () => {
  const keymaps = start()
  let focused: object | null = null
  let dialog: object | null = null
  let listener!: (event: object) => void
  // Keeps the listener that setup registers, so that the test can call it directly.
  const body = { addEventListener: (_: string, given: typeof listener) => (listener = given) }
  // An element that matches any selector passes for whatever kind of field the manager asks about.
  class HTMLElement {
    matches = () => true
  }
  Object.assign(globalThis, {
    HTMLElement,
    document: {
      body,
      querySelector: () => dialog,
      // A getter, so that each key sees the focus as the test has set it by then.
      get activeElement() {
        return focused
      },
    },
  })
  const story: string[] = []
  keymaps.commandManager.register('edit:copy', (...values) => void story.push(`copy ${values.length}`))
  keymaps.add({ 'ctrl-c': 'edit:copy', 'ctrl-n': 'application:new', delete: 'edit:copy' })
  keymaps.setup()
  // Both records are emptied before the key and joined after it, the story first. The result
  // therefore doesn't tell the order between a local entry and a message to the host.
  const strike = (text: string, more = {}) => {
    story.length = sent.length = 0
    const stop = { preventDefault: () => story.push('stopped'), stopPropagation() {} }
    listener(press(text, { ...stop, ...more }))
    return [...story, ...sent.flat()]
  }
  assert.deepEqual(strike('ctrl c 67'), ['stopped', 'copy 0'])
  assert.deepEqual(strike('ctrl n 78'), ['stopped', 'command', 'application:new'])
  assert.deepEqual(strike('Enter 13'), [])
  focused = new HTMLElement()
  // With the focus in a field ctrl-c is neither stopped nor run, so the page can copy text itself,
  // while ctrl-n still reaches the host.
  assert.deepEqual(strike('ctrl c 67'), [])
  assert.deepEqual(strike('ctrl n 78'), ['stopped', 'command', 'application:new'])
  focused = null
  dialog = {}
  assert.deepEqual(strike('Delete 46'), [])

  const older = () => story.push('older') > 0
  // This hook removes itself while it is being called. For Escape it returns true, which ends the
  // matter: the older hook isn't asked. The next key finds only the older hook, whose true keeps
  // ctrl-n from its command.
  const newer = (event: KeyboardEvent) => {
    keymaps.removeGlobalKeydownHook(newer)
    return event.key === 'Escape'
  }
  keymaps.addGlobalKeydownHook(older)
  keymaps.addGlobalKeydownHook(newer)
  assert.deepEqual(strike('Escape 27'), [])
  assert.deepEqual(strike('ctrl n 78'), ['older'])
})
