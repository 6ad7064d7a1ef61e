/*
 * Compares the default keymaps and menus of the three systems as plain JSON, then checks that no
 * key is bound twice. For the second check the keys go through KeymapManager first, so that two
 * spellings of one key count as the same, and the keymaps of the extensions are added to those of
 * Linux and of the Mac in turn.
 */
import '../support/fake-host.js'

import assert from 'node:assert/strict'
import path from 'node:path'
import { test } from 'node:test'
import { files } from '../../app/src/platform/files.js'
import { KeymapManager } from '../../app/src/ui/keymap-manager.js'
import type { MenuItem } from '../../app/src/ui/menu-helpers.js'

const root = path.join(import.meta.dirname, '../..')
const read = (file: string) => JSON.parse(files.readText(path.join(root, file)))
const keysOf = (system: string): Record<string, string> =>
  read(`app/resources/default/keymaps/${system}.json`)
const menusOf = (system: string) => read(`app/resources/default/menus/${system}.json`)

/**
 * Goes down into submenus to any depth; an item without a command gives only what its submenu
 * holds.
 */
const commandsIn = (items: MenuItem[]): string[] =>
  items.flatMap(({ command, submenu = [] }) => [...(command ? [command] : []), ...commandsIn(submenu)])

/** Each once, so that it counts neither how often a command is offered nor where. */
const commandsOf = (system: string) => {
  const { menu, 'context-menu': contextMenus } = menusOf(system)
  return new Set([menu, ...Object.values(contextMenus)].flatMap(items => commandsIn(items as MenuItem[])))
}

/**
 * Answers what only the first has and what only the second has, so [[], []] means the same set.
 */
const difference = (linux: Iterable<string>, mac: Iterable<string>) => {
  const [left, right] = [new Set(linux), new Set(mac)]
  return [[...left].filter(each => !right.has(each)), [...right].filter(each => !left.has(each))]
}

test('every system has the same menus and the same commands on its keys', () => {
  assert.deepEqual([keysOf('win32'), menusOf('win32')], [keysOf('linux'), menusOf('linux')])
  assert.deepEqual(difference(commandsOf('linux'), commandsOf('darwin')), [[], []])
  // Commands are compared here, not keys, since a command may sit on another key on a Mac.
  const keys = difference(Object.values(keysOf('linux')), Object.values(keysOf('darwin')))
  assert.deepEqual(keys, [['edit:delete'], ['application:preferences']], 'the diagram knows Delete by itself')
})

test('no key of the program and its extensions is bound twice', () => {
  const own = ['essential', 'default'].flatMap(location => {
    const folder = path.join(root, 'app/extensions', location)
    const keymaps = files.list(folder).map(name => `app/extensions/${location}/${name}/keymaps`)
    return keymaps
      .filter(each => files.isFolder(path.join(root, each)))
      .flatMap(each => files.list(path.join(root, each)).map(name => `${each}/${name}`))
  })
  for (const system of ['linux', 'darwin']) {
    // Set before the manager is made, so that it cannot pick up the platform of the previous
    // round.
    globalThis.app = { platform: system } as typeof app
    const keymaps = new KeymapManager()
    const known: Record<string, string> = {}
    for (const file of [`app/resources/default/keymaps/${system}.json`, ...own]) {
      for (const [key, command] of Object.entries(read(file))) {
        const name = keymaps.normalizeKeyDescriptor(key)
        // Fails also when both bindings name the same command.
        assert.equal(known[name], undefined, `${system}: ${name} means ${known[name]} and ${command}`)
        known[name] = command as string
      }
    }
  }
})
