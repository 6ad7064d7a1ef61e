/*
 * Runs the updater against a local server that offers a signed release, and follows it from the
 * check to the replaced files. The folder of the installed program is shared, so the test that
 * really installs comes last; the one before it expects the old file. Each check sets what the
 * server answers, builds a new updater and records its events as short lines.
 */
import assert from 'node:assert/strict'
import { createHash, generateKeyPairSync, sign } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { Updater } from 'tessaly/main-process/updater.js'
import { files } from 'tessaly/platform/files.js'
import { serve } from '../support/server.js'
import { zipOf } from '../support/zip.js'

const folder = files.temporaryFolder()
const appPath = path.join(folder, 'app')
mkdirSync(path.join(appPath, 'src'), { recursive: true })
writeFileSync(path.join(appPath, 'src/main.js'), 'old')
const archive = zipOf({ 'src/main.js': 'new' })

const { publicKey, privateKey } = generateKeyPairSync('ed25519')
/**
 * The signature covers the version and the archive's SHA-512 hash in hexadecimal, joined by a line
 * break, so neither can be exchanged alone.
 */
const releaseOf = (version: string, key = privateKey) => {
  const hash = createHash('sha512').update(archive).digest('hex')
  const signature = sign(null, Buffer.from(`${version}\n${hash}`), key).toString('base64')
  return { version, releaseDate: '2027-03-07', archive: 'release.zip', signature }
}
let latest: object
const address = await serve({
  '/releases-v6/latest.json': response => response.end(JSON.stringify(latest)),
  '/releases-v6/release.zip': archive,
})

const config = {
  update_feed: `${address}/releases-v6`,
  update_key: publicKey.export({ type: 'spki', format: 'pem' }).toString(),
}

/** What a check announces, and whether there is something to install afterwards. */
async function check(release: object, settings: object = config): Promise<[string[], boolean]> {
  latest = release
  const updater = new Updater(appPath, '1.0.0', settings)
  const story: string[] = []
  for (const event of ['update-available', 'update-not-available', 'update-downloaded', 'error'])
    updater.on(event, value => story.push(`${event} ${value.version ?? value}`))
  // Only the end of the download is recorded, since the number of steps before it may vary.
  updater.on('download-progress', ({ percent }) => percent === 100 && story.push('all'))
  await updater.check()
  // Installing is tried after every check, also after a failed one, where it must return false and
  // leave the files alone.
  return [story, updater.install()]
}

test('a release that is not newer, or not signed, changes nothing', async () => {
  assert.deepEqual(await check(releaseOf('1.0.0')), [['update-not-available 1.0.0'], false])
  const stranger = generateKeyPairSync('ed25519').privateKey
  const refusal = "error The release is not signed by the program's distributor."
  // The signature is genuine but was made for 1.1.0, so it must not vouch for 9.0.0.
  const signedForAnother = { ...releaseOf('1.1.0'), version: '9.0.0' }
  for (const release of [releaseOf('1.1.0', stranger), signedForAnother]) {
    const [story, installed] = await check(release)
    assert.deepEqual([story.at(-1), installed], [refusal, false])
  }
  const [story] = await check({}, {})
  assert.deepEqual(story, ['error This copy of the program has no source of updates.'])
  assert.equal(readFileSync(path.join(appPath, 'src/main.js'), 'utf8'), 'old')
})

test('a newer release takes the place of this one', async () => {
  const story = ['update-available 1.1.0', 'all', 'update-downloaded 1.1.0']
  assert.deepEqual(await check(releaseOf('1.1.0')), [story, true])
  assert.equal(readFileSync(path.join(appPath, 'src/main.js'), 'utf8'), 'new')
  // The downloaded archive beside the program's folder is gone after installing.
  assert.equal(existsSync(`${appPath}.next.zip`), false)
})
