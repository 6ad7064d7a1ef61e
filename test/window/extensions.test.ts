/*
 * Drives the Extension Manager of a running program against a small server that plays the registry
 * and the download site. Extensions are written to a temporary data folder before the program
 * starts, and the tests then press buttons, read the visible texts and look at what lies on the
 * disk. Restarts are counted instead of carried out, so one window serves all the tests. They
 * share that window, the folder and the counter, so they must run in the order written.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { Shell } from 'tessaly/platform/shell.js'
import { eventually, startProgram, temporaryFolder } from '../support/driver.js'
import { serve } from '../support/server.js'
import { zipOf } from '../support/zip.js'

const data = temporaryFolder()
// Set before startProgram, so that the program finds this folder and not the user's own.
process.env.TESSALY_DATA = data
const user = path.join(data, 'extensions/user')
const extension = (name: string, files: Record<string, string>) => {
  for (const [file, text] of Object.entries(files)) {
    mkdirSync(path.dirname(path.join(user, name, file)), { recursive: true })
    writeFileSync(path.join(user, name, file), text)
  }
}
const packageOf = (name: string, version: string) => ({
  'package.json': JSON.stringify({ name, version }),
  'main.js': `// ${version}`,
})
extension('throws', { 'main.js': 'throw new Error("oh")' })
extension('broken-manifest', { 'package.json': '{', 'main.js': '' })
extension('empty-item', {
  'main.js': '',
  'menus/x.json': '{"menu":[{"id":"x","label":"X","submenu":[null]}]}',
})
extension('works', {
  ...packageOf('works', '1.0.0'),
  'menus/x.json': '{"menu":[{"id":"works","label":"Works","submenu":[{"id":"works.now","label":"Now"}]}]}',
})

/**
 * The newest release asks for a program of at least 2.0.0, which the one under test is not, so
 * 1.0.0 is the release that fits.
 */
const registry = {
  maps: {
    metadata: { name: 'maps', version: '2.0.0' },
    versions: [{ version: '1.0.0' }, { version: '2.0.0', tessaly: '>=2.0.0' }],
  },
}
/**
 * Two answers stay open on purpose: silent.json never replies, and slow.zip sends a few bytes
 * without ending. Thus a test can act while a request is still under way.
 */
const address = await serve({
  '/registry.json': JSON.stringify(registry),
  '/silent.json': () => {},
  '/maps-1.0.0.zip': zipOf(packageOf('maps', '1.0.0')),
  '/works-1.2.0.zip': zipOf(packageOf('works', '1.2.0')),
  '/slow.zip': response => response.write('half'),
})

const window = await startProgram()
let restarts = 0
// A real restart would end the window under test, so it is replaced by a count.
Shell.running!.relaunch = () => void restarts++
Shell.running!.quit = async () => true // the window stays for the next step

const useRegistry = (name: string) =>
  window.run(
    (address, name) => {
      Object.assign(app.config, {
        extension_registry: name && `${address}/${name}`,
        extension_url: `${address}/{0}-{1}.zip`,
      })
    },
    address,
    name,
  )
const shown = (selector: string) =>
  window.run(
    selector =>
      [...document.querySelectorAll(selector)]
        .filter(each => each.checkVisibility())
        .map(each => each.textContent!.trim().replace(/\s+/g, ' ')),
    selector,
  )
/**
 * Compares the whole list of visible texts in document order, and tries again until it fits, so an
 * extra match fails as a missing one does.
 */
const see = (selector: string, ...texts: string[]) =>
  eventually(async () => assert.deepEqual(await shown(selector), texts))
/**
 * Waits for an enabled button with exactly this label, then clicks it. CSS cannot select by text,
 * so the button found is marked with an attribute; the old mark goes first, so that one element at
 * most carries it. By default the search is in the last dialog, the one opened on top.
 */
const press = async (label: string, within = 'dialog:last-of-type') => {
  await window.until(
    (within, label) => {
      const buttons = [...document.querySelectorAll<HTMLButtonElement>(`${within} button`)]
      const found = buttons.find(each => each.textContent === label && !each.disabled)
      document.querySelector('[data-pressed]')?.removeAttribute('data-pressed')
      found?.setAttribute('data-pressed', '')
      return found
    },
    within,
    label,
  )
  await window.click('[data-pressed]')
}
/**
 * The packages' main.js holds just its version as a comment, so its text tells which release is
 * installed.
 */
const versionOf = (name: string) => readFileSync(path.join(user, name, 'main.js'), 'utf8')
const passing = () => readdirSync(path.join(data, 'extensions/passing'))

async function installFromUrl(name: string): Promise<void> {
  await press('Install From Url...')
  await window.type(`${address}/${name}`)
  await window.key('Enter')
}

test('broken extensions harm nobody, and the manager removes them without a registry', async () => {
  assert.ok(await window.frame.run(() => /File.*Works/.test(document.querySelector('nav')!.textContent!)))
  await window.click('#toolbar-extension-manager')
  await see('.extension strong', 'broken-manifest', 'empty-item', 'throws', 'works')
  await see('.extension-state', "It couldn't be loaded")
  assert.deepEqual(await shown('[name="extension-tab"]'), [])
  for (const name of ['broken-manifest', 'empty-item', 'throws'])
    await press('Remove', `[data-extension-id="${name}"]`)
  // Undone before closing, so empty-item has to survive while the other two go.
  await press('Undo', '[data-extension-id="empty-item"]')
  await press('Close')
  await press('Remove and Restart')
  await eventually(() => assert.equal(restarts, 1))
  assert.deepEqual(readdirSync(user), ['empty-item', 'works'])
})

test('the release that fits is installed, and works from the next start on', async () => {
  await useRegistry('registry.json')
  await window.click('#toolbar-extension-manager')
  await see(
    '.extension .extension-warning',
    'Version 2.0.0 needs a newer version of the program. Version 1.0.0 will be installed.',
  )
  await press('Install', '[data-extension-id="maps"]')
  await see(
    '.install-extension-dialog .message',
    'maps is installed. It works when the program has restarted.',
  )
  // With no older copy in place, the package is there before the restart, unlike the update in the
  // next test.
  assert.equal(versionOf('maps'), '// 1.0.0')
  await press('Restart Now')
  await eventually(() => assert.equal(restarts, 2))
  await press('Close')
  assert.deepEqual(passing(), [])
})

test('a newer package waits until the manager has closed, and goes when the user declines', async () => {
  await useRegistry('silent.json')
  await window.click('#toolbar-extension-manager')
  // Cancel comes first because it leaves 1.0.0 in place, so the second round starts from the same
  // state.
  for (const answer of ['Cancel', 'Update and Restart']) {
    await installFromUrl('works-1.2.0.zip')
    await see(
      '.install-extension-dialog .message',
      'works 1.2.0 is downloaded. It is installed when you close the Extension Manager.',
    )
    await press('Close')
    await window.click('[value="installed"]')
    await see('.extension-state', 'Will be updated')
    await press('Close')
    // Still the old version: the download waits in the passing folder until the question is
    // answered.
    assert.equal(versionOf('works'), '// 1.0.0')
    await press(answer)
    await eventually(() => assert.deepEqual(passing(), []))
    if (answer === 'Cancel') await window.click('#toolbar-extension-manager')
  }
  // The count runs on from the tests before, which left it at 2.
  await eventually(() => assert.equal(restarts, 3))
  assert.equal(versionOf('works'), '// 1.2.0')
})

test('a slow download can be cancelled, also by closing the dialog', async () => {
  await window.click('#toolbar-extension-manager')
  for (const cancel of [() => press('Cancel'), () => window.key('Escape')]) {
    await installFromUrl('slow.zip')
    // One entry in the passing folder shows that the download has begun, so the cancelling meets
    // it half done.
    await eventually(() => assert.equal(passing().length, 1))
    await cancel()
    await see('.install-extension-dialog .message', 'The installation was cancelled.')
    assert.deepEqual(passing(), [])
    await press('Close')
  }
  await installFromUrl('slow.zip')
  await eventually(() => assert.equal(passing().length, 1))
  await window.click('dialog:last-of-type .modal-close')
  // The dialog is gone and can show no message, so the folder itself is watched until it is empty.
  await eventually(() => assert.deepEqual(passing(), []))
  assert.ok(existsSync(user))
})
