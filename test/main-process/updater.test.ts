import assert from 'node:assert/strict'
import { createHash, generateKeyPairSync, sign } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import path from 'node:path'
import test, { after } from 'node:test'
import { Updater } from 'tessaly/main-process/updater.js'
import { files } from 'tessaly/platform/files.js'

const folder = files.temporaryFolder()
const appPath = path.join(folder, 'app')
mkdirSync(path.join(appPath, 'src'), { recursive: true })
writeFileSync(path.join(appPath, 'src/main.js'), 'old')
const archive = zipOf('src/main.js', 'new')

const { publicKey, privateKey } = generateKeyPairSync('ed25519')
const releaseOf = (version: string, key = privateKey) => {
  const hash = createHash('sha512').update(archive).digest('hex')
  const signature = sign(null, Buffer.from(`${version}\n${hash}`), key).toString('base64')
  return { version, releaseDate: '2027-03-07', archive: 'release.zip', signature }
}
let latest: object
const server = createServer((request, response) =>
  response.end(request.url === '/releases-v6/latest.json' ? JSON.stringify(latest) : archive),
)
await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
after(() => server.close())

const config = {
  update_feed: `http://127.0.0.1:${(server.address() as AddressInfo).port}/releases-v6`,
  update_key: publicKey.export({ type: 'spki', format: 'pem' }).toString(),
}

/** What a check announces, and whether there is something to install afterwards. */
async function check(release: object, settings: object = config): Promise<[string[], boolean]> {
  latest = release
  const updater = new Updater(appPath, '1.0.0', settings)
  const story: string[] = []
  for (const event of ['update-available', 'update-not-available', 'update-downloaded', 'error'])
    updater.on(event, value => story.push(`${event} ${value.version ?? value}`))
  updater.on('download-progress', ({ percent }) => percent === 100 && story.push('all'))
  await updater.check()
  return [story, updater.install()]
}

test('a release that is not newer, or not signed, changes nothing', async () => {
  assert.deepEqual(await check(releaseOf('1.0.0')), [['update-not-available 1.0.0'], false])
  const stranger = generateKeyPairSync('ed25519').privateKey
  const refusal = "error The release is not signed by the program's distributor."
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
  assert.equal(existsSync(`${appPath}.next.zip`), false)
})

/** An archive of one file, as it is. */
function zipOf(name: string, text: string): Buffer {
  const sizes = [0, text.length, text.length, name.length]
  const local = Buffer.alloc(30)
  local.writeUInt32LE(0x04034b50)
  for (const [index, size] of sizes.entries()) local.writeUInt32LE(size, 14 + 4 * index)
  const entry = Buffer.alloc(46)
  entry.writeUInt32LE(0x02014b50)
  for (const [index, size] of sizes.entries()) entry.writeUInt32LE(size, 16 + 4 * index)
  const file = Buffer.concat([local, Buffer.from(name + text)])
  const end = Buffer.alloc(22)
  end.writeUInt32LE(0x06054b50)
  for (const place of [8, 10]) end.writeUInt16LE(1, place)
  end.writeUInt32LE(entry.length + name.length, 12)
  end.writeUInt32LE(file.length, 16)
  return Buffer.concat([file, entry, Buffer.from(name), end])
}
