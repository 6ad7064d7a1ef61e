/*
 * Checks the rules of the command manager for registering and executing commands by id. Console
 * methods are replaced by mocks, which keeps the output quiet and lets the tests count and read
 * the messages.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { CommandManager } from '../../app/src/engine/command-manager.js'

test('the first registration of a command stays', t => {
  const logged = t.mock.method(console, 'log', () => {})
  const refused = t.mock.method(console, 'error', () => {})
  const manager = new CommandManager()
  const announced: string[] = []
  manager.on('commandRegistered', id => announced.push(id))
  manager.register('project:save', () => 'first', 'File: Save')
  manager.register('project:save', () => 'second', 'Other')
  manager.register('', () => 0)
  // The ids constructor and, further down, toString are also names that every plain object
  // inherits. A lookup that did not tell these from registered commands would find the wrong
  // function. The empty name leaves the command without an entry in commandNames.
  manager.register('constructor', () => 'own', '')
  assert.equal(manager.execute('project:save'), 'first')
  assert.equal(manager.execute('constructor'), 'own')
  assert.deepEqual(Object.entries(manager.commandNames), [['project:save', 'File: Save']])
  assert.deepEqual(announced, ['project:save', 'constructor'])
  assert.deepEqual(logged.mock.calls[0].arguments, [
    'Attempting to register an already-registered command: project:save',
  ])
  assert.deepEqual(refused.mock.calls[0].arguments, [
    'Attempting to register a command with a missing id, or command function.',
  ])
})

test('a command gets its arguments, after an announcement that cannot stop it', t => {
  const logged = t.mock.method(console, 'error', () => {})
  const manager = new CommandManager()
  const record = { result: true }
  manager.register('a:b', (...values) => values)
  manager.register('a:throws', () => {
    throw 'Invalid connection'
  })
  manager.on('beforeExecuteCommand', () => {
    throw new Error('of a listener')
  })
  // Compares by identity, so the command must receive the very object that was passed and not a
  // copy.
  assert.equal((manager.execute('a:b', record, 2) as unknown[])[0], record)
  assert.deepEqual(manager.execute('a:b'), [])
  assert.throws(() => manager.execute('a:throws'), /Invalid connection/)
  // Each of the three executions so far set off the throwing listener, and each time its error was
  // logged while the command still ran. The unknown id below returns false without an
  // announcement, so the count stays at three.
  assert.equal(logged.mock.callCount(), 3)
  assert.equal(manager.execute('toString'), false)
  assert.equal(logged.mock.callCount(), 3)
})
