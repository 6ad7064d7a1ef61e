/*
 * Looks up commands and model elements through the two search boxes by calling their query methods
 * directly, without showing either of them. The palette gets a command manager and a keymap of its
 * own, while quick find reads the project that the test loads into the repository of the global
 * app. The bare import stands first because modules run in the order of their imports, so what it
 * sets up is there before the program's own modules load.
 */
import '../support/fake-host.js'

import assert from 'node:assert/strict'
import test from 'node:test'
import { Repository } from '../../app/src/core/project/repository.js'
import { CommandManager } from '../../app/src/engine/command-manager.js'
import { CommandPalette } from '../../app/src/ui/command-palette.js'
import { KeymapManager } from '../../app/src/ui/keymap-manager.js'
import { QuickFind } from '../../app/src/ui/quick-find.js'
import '../support/model.js'

test('the palette lists named commands by identifier or name, with their last key', () => {
  app.platform = 'linux'
  const palette = new CommandPalette()
  palette.commandManager = new CommandManager()
  palette.keymapManager = new KeymapManager()
  // Two keys lead to the same command; the later one, ctrl-s, is the one shown.
  palette.keymapManager.add({ f2: 'project:save', 'ctrl-s': 'project:save', f3: 'project:hidden-save' })
  const save = () => {}
  palette.commandManager.register('project:save', save, 'File: Store')
  palette.commandManager.register('project:hidden-save', save)
  palette.commandManager.register('edit:undo', save, 'Edit: Undo Save')
  palette.commandManager.register('edit:redo', save, 'Edit: Redo')
  // "SAVE" meets the first command by its identifier and the undo by its name. The hidden one
  // matches too, but has no name and is left out.
  assert.deepEqual(palette.getCommands('SAVE'), [
    { id: 'project:save', name: 'File: Store', handler: save, key: 'Ctrl+S' },
    { id: 'edit:undo', name: 'Edit: Undo Save', handler: save, key: '' },
  ])
  assert.equal(palette.getCommands().length, 3)
})

test('quick find lists each element with its owner, then its views with their diagrams', () => {
  const make = (_type: string, _id: string, owner: string, more = {}) => ({
    _type,
    _id,
    _parent: { $ref: owner },
    ...more,
  })
  const node = (_id: string, owner: string, more = {}) =>
    make('NodeView', _id, owner, { model: { $ref: 'o' }, ...more })
  // Each diagram holds a view of the order within another view of the order; the outer one alone
  // is expected as a row.
  const diagram = (_id: string, name: string) =>
    make('Diagram', _id, 'p', {
      name,
      ownedViews: [node(`${_id}1`, _id, { subViews: [node(`${_id}2`, `${_id}1`)] })],
    })
  const many = Array.from({ length: 300 }, (_, i) => make('Model', `m${i}`, 'p', { name: `Many ${i}` }))
  const order = make('Model', 'o', 'p', { name: 'Order' })
  const ownedElements = [order, diagram('d', 'Main'), diagram('e', 'Other'), ...many]
  app.repository = new Repository()
  app.repository.readObject({ _type: 'Project', _id: 'p', name: 'Shop', ownedElements })
  const quickFind = new QuickFind()
  const rows = (match: string) =>
    quickFind.findElements(match).map(item => [item._id, item.text, item._namespace, item._diagram].join('|'))
  assert.deepEqual(rows('RDER'), ['o|Order|Shop|', 'd1|Order||Main', 'e1|Order||Other'])
  // The namespace is not searched, or the order and hundreds of others would turn up here.
  assert.deepEqual(rows('shop'), ['p|Shop||'])
  assert.deepEqual(rows(''), [])
  assert.equal(rows('many').length, 100)
  // "many 1" fits 111 names (1, 10 to 19, 100 to 199), more than the hundred rows that are given
  // back.
  assert.equal(rows('many 1')[0], 'm1|Many 1|Shop|')
  assert.equal(
    rows('many 2')[0],
    'm2|Many 2|Shop|',
    'of more than a hundred, what is called just so comes first',
  )
})
