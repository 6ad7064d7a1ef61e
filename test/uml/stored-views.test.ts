/*
 * Runs `readViews` both here and in a page and expects equal results, with no view changed.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openPage } from '../support/driver.js'
import { loadNotation } from '../support/model.js'
import { readViews } from '../support/stored-views.js'

test('files give back every view with its parts and colours, in the host and in a window', async () => {
  await loadNotation('uml')
  const page = await openPage()
  const inPage = await page.run(async () => {
    await import('/test/support/stage.js' as string)
    return (await import('/test/support/stored-views.js' as string)).readViews()
  })
  const inHost = readViews()
  // With no classes loaded the list of changes would be empty too, so their number is checked
  // first.
  assert.ok(inHost.known > 140, `${inHost.known} classes of views`)
  assert.deepEqual(inHost.changed, [])
  assert.deepEqual(inPage, inHost)
})
