/*
 * Checks that a Deferred calls its listeners at once, settles only once and works together with
 * promises.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { Deferred } from '../../app/src/core/deferred.js'

test('callbacks run in the same statement, all of them, with every value', t => {
  const logged = t.mock.method(console, 'error', () => {})
  const heard: unknown[] = []
  let succeed!: (...values: unknown[]) => void
  let fail!: (reason: unknown) => void
  const deferred = new Deferred((...both) => ([succeed, fail] = both))
  // The listener after this one must still hear both values, while the error is logged exactly
  // once.
  deferred.done(() => {
    throw new Error('of one listener')
  })
  deferred.done((...values) => heard.push(['done', ...values]))
  deferred.fail(() => heard.push('fail'))
  succeed(1, 2)
  fail('too late')
  // Added after settling, it still has to run at once, because `heard` is compared right below.
  deferred.always((...values) => heard.push(['always', ...values]))
  assert.deepEqual(heard, [
    ['done', 1, 2],
    ['always', 1, 2],
  ])
  assert.equal(logged.mock.callCount(), 1)
})

test('it can be awaited, and made from a promise', async () => {
  // Awaiting gives only the first value.
  assert.equal(await new Deferred(succeed => succeed('first', 'second')), 'first')
  assert.equal(await Deferred.from(Promise.resolve(3)), 3)
  await assert.rejects(async () => void (await Deferred.from(Promise.reject(new Error('no')))), /no/)
})
