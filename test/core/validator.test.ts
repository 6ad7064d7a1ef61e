/*
 * The validator is run over four elements and four rules, and its failures are compared with the
 * errors logged for rules that could not be applied.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Model } from 'tessaly/core/model.js'
import { type Rule, Validator } from 'tessaly/core/validator.js'
import { errorsOf } from '../support/console.js'
import '../support/model.js'

test('every element that fails a rule is told once for each rule', () => {
  const { repository } = app
  const named = (name: string) => Object.assign(new Model(), { _id: name, name })
  const elements = [named('a'), named('b'), Object.assign(new type.Tag(), { _id: 't' }), new type.Project()]
  for (const each of elements) repository.getIdMap().set(each._id, each)
  const rule = (id: string, appliesTo: string[], constraint: Rule['constraint'], exceptions?: string[]) =>
    rules.push({ id, message: `${id}!`, appliesTo, exceptions, constraint })
  // The exceptions take the project out of this rule, and a class name that doesn't exist, `Lost`,
  // is harmless in either list.
  rule('R1', ['Model', 'Tag', 'Lost'], () => false, ['Project', 'Lost'])
  // For a name of one letter the first half is false and the second throws. Such a rule is logged
  // and yields no failure, so R2 is absent from the expected list.
  rule('R2', ['Model'], each => each.name.length > 1 || each.missing.field, [])
  rule('R3', ['Tag'], each => each.value !== '')
  rule('R4', ['Lost'], () => false)

  const validator = new Validator()
  validator.repository = repository
  let failures: unknown
  const errors = errorsOf(() => {
    failures = validator.validate()
  })
  const failure = (id: string, ruleId: string) => ({ id, ruleId, message: `${ruleId}!` })
  assert.deepEqual(failures, [failure('a', 'R1'), failure('b', 'R1'), failure('t', 'R1'), failure('t', 'R3')])
  assert.equal(errors.length, 3)
  assert.match(errors[0], /^\[Validator\] Failed to apply the rule \(R2\) on/)
})
