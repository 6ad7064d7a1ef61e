/*
 * Puts three files to the validation at once, one broken, one sound and one missing, and expects
 * an answer for each in the order asked. Files that can't be read are reported as failures under
 * the rule "file" instead of leaving their question open.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import type { Failure } from 'tessaly/core/validator.js'
import { Validation } from 'tessaly/main-process/validation.js'
import { files } from 'tessaly/platform/files.js'

test('answers come in the order of the questions, also about files that nobody can read', async () => {
  const userPath = files.temporaryFolder()
  const at = (name: string) => path.join(userPath, name)
  files.makeFolder(at('extensions/user/strict'))
  // This user rule fails for every model, so its message shows that rules from the user's folder
  // are applied.
  writeFileSync(
    at('extensions/user/strict/rules.js'),
    `rules.push({ id: 'R1', message: 'No models', appliesTo: ['UMLModel'], constraint: () => false })`,
  )
  writeFileSync(at('broken.mdj'), '{')
  // Relative to the working directory, so the tests have to start in the project's root.
  const appPath = path.resolve('app')
  const validation = new Validation({ appPath, userPath })
  const check = (file: string) => new Promise<Failure[]>(resolve => validation.validate(file, resolve))
  const keepAlive = setInterval(() => {}, 1000) // the worker alone doesn't
  const answers = await Promise.all(
    [at('broken.mdj'), path.join(appPath, 'resources/templates/Default.mdj'), at('missing.mdj')].map(check),
  )
  clearInterval(keepAlive)
  const told = answers.map(failures => failures.map(({ ruleId, message }) => `${ruleId} ${message}`).join())
  assert.match(told[0], /^file broken\.mdj can't be checked: .*JSON/)
  assert.equal(told[1], 'R1 No models')
  assert.match(told[2], /^file missing\.mdj can't be checked: .*no such file/)
})
