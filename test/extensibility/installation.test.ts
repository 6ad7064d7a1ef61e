/*
 * Tests how extension packages are checked, installed, updated, recovered, downloaded and looked
 * up in the registry. Each user is a separate folder tree on the real disk, and packages are zip
 * files built in place. The central technique is a listing of every file below the extensions'
 * folder, taken before and after an operation: a failure must leave both equal, including the work
 * folders "replaced" and "passing". Downloads and registry requests go to a small local server, or
 * to a replaced fetch where a foreign host is needed.
 */
import assert from 'node:assert/strict'
import { mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { ExtensionFolder } from 'tessaly/extensibility/extension-folder.js'
import { ExtensionManagerDomain } from 'tessaly/extensibility/extension-manager-domain.js'
import { fetchRegistry } from 'tessaly/extensibility/extension-registry.js'
import { files } from 'tessaly/platform/files.js'
import { redirectTo, serve } from '../support/server.js'
import { asLink, zipOf } from '../support/zip.js'

const manifest = (name: unknown, version: unknown = '1.0.0', more = {}) =>
  JSON.stringify({ name, version, ...more })
/**
 * Without a version, undefined is passed on and the default of manifest applies: packed('x')
 * declares 1.0.0, while its main.js reads "// undefined".
 */
const packed = (name: string, version?: string) => ({
  'package.json': manifest(name, version),
  'main.js': `// ${version}`,
})

const rootOfAll = files.temporaryFolder()
/**
 * The counter gives each user a folder of its own, so tests don't see each other's extensions.
 */
let users = 0

/** The extensions of a user who has "graphs" 1.0.0, and an older one without a manifest. */
function makeUser() {
  const root = path.join(rootOfAll, String(users++))
  const at = (...names: string[]) => path.join(root, ...names)
  const place = (folder: string, contents: Record<string, string>) => {
    mkdirSync(at(folder), { recursive: true })
    for (const [name, text] of Object.entries(contents)) writeFileSync(at(folder, name), text)
  }
  // An empty folder is enough to reserve a name: packages called alignment are refused below with
  // BAD_PACKAGE_NAME.
  place('own/alignment', {})
  place('extensions/user/graphs', packed('graphs', '1.0.0'))
  place('extensions/user/old-maps', { 'main.js': '// old' })
  const folder = new ExtensionFolder(at('extensions/user'))
  return {
    at,
    folder,
    extensions: new ExtensionManagerDomain(folder, [at('own')]),
    // A Buffer is written as it is, which allows a file that is no archive; anything else is
    // zipped first.
    pack(contents: Parameters<typeof zipOf>[0] | Buffer, name = 'package.zip') {
      writeFileSync(at(name), Buffer.isBuffer(contents) ? contents : zipOf(contents))
      return at(name)
    },
    /** Everything below the extensions' folder: what is installed, and what is left of work. */
    all: () =>
      (readdirSync(at('extensions'), { recursive: true }) as string[])
        .filter(name => /\.|replaced.|passing./.test(name))
        .sort()
        .map(name => `${name}: ${readFileSync(at('extensions', name), 'utf8')}`),
  }
}

test('whatever is wrong with a package is told, and changes nothing', async t => {
  t.mock.method(console, 'error', () => {})
  const { extensions, pack, all } = makeUser()
  // The listing keeps names with a dot and whatever lies below replaced or passing. The two work
  // folders themselves are ignored, so they may remain as long as they are empty.
  const before = all()
  const main = { 'main.js': '' }
  // Each case is the package, the complete list of codes in order, and optionally the id the
  // caller expects. Checking doesn't stop at the first problem: a bad name, version and engine
  // range give three codes. A link in place of main.js counts as no main file, and a package whose
  // name differs from the id is refused.
  const cases: [Parameters<typeof pack>[0], string[], string?][] = [
    [Buffer.from('no archive'), ['INVALID_ZIP_FILE']],
    [{ ...packed('x'), '../x.js': '' }, ['INVALID_ZIP_FILE']],
    [{ ...packed('x'), 'zeros.txt': { text: '0', claimedSize: 2e9 } }, ['PACKAGE_TOO_LARGE']],
    [{ 'package.json': manifest('x'), 'main.js': asLink('/etc/passwd') }, ['MISSING_MAIN']],
    [{ 'package.json': '{' }, ['INVALID_PACKAGE_JSON', 'MISSING_MAIN']],
    [{ 'package.json': 'null', ...main }, ['MISSING_PACKAGE_NAME', 'MISSING_PACKAGE_VERSION']],
    [
      { 'package.json': manifest('../x', '1.0', { engines: { tessaly: 'new' } }), ...main },
      ['BAD_PACKAGE_NAME', 'INVALID_VERSION_NUMBER', 'INVALID_ENGINE_VERSION'],
    ],
    [{ 'package.json': manifest(7), ...main }, ['BAD_PACKAGE_NAME']],
    [packed('alignment'), ['BAD_PACKAGE_NAME']],
    [packed('y'), ['BAD_PACKAGE_NAME'], 'x'],
    [main, ['MISSING_PACKAGE_JSON'], 'x'],
  ]
  for (const [contents, codes, id] of cases)
    for (const way of ['install', 'update'] as const) {
      const { installationStatus, errors } = await extensions[way](pack(contents), { id })
      // An error is either a bare code or an array that starts with one. Wrapping and flattening
      // yields the code in both forms.
      assert.deepEqual([installationStatus, errors.map(error => [error].flat()[0])], ['FAILED', codes])
    }
  const texts = { title: 'A Free Thing', description: 'Freedom' }
  const described = { 'package.json': manifest('thing-1', '1.0.0', texts), ...main }
  // Words are compared whole and without regard to case: "Freedom" doesn't contain the word
  // "free", but "thing-1" does contain "thing", because the hyphen ends it.
  const { errors } = await extensions.validate(pack(described), { disallowedWords: ['free', 'thing'] })
  assert.deepEqual(
    errors.map(error => error.slice(0, 3)),
    [
      ['DISALLOWED_WORDS', 'title', 'free,thing'],
      ['DISALLOWED_WORDS', 'name', 'thing'],
    ],
  )
  // These packages have no manifest, so the hint has to supply the name. The first two hints hold
  // no usable one, and the third leads to the reserved name alignment.
  for (const nameHint of ['/', '/..', '/alignment.zip'])
    assert.equal((await extensions.install(pack(main), { nameHint })).installationStatus, 'FAILED')
  assert.deepEqual(all(), before)
})

test('packages are compared with what is installed, which only an update replaces', async t => {
  t.mock.method(console, 'error', () => {})
  const { extensions, pack, all, at } = makeUser()
  const before = all()
  // The name in the result is that of the installed folder, not of the package: maps 2.0.0 with
  // the hint /files/old-maps.zip reports old-maps. Without a version on either side there is
  // nothing to compare, hence ALREADY_INSTALLED.
  const cases: [Parameters<typeof pack>[0], string, string, string?][] = [
    [packed('graphs', '1.2.0'), 'NEEDS_UPDATE', 'graphs'],
    [packed('graphs', '1.0.0'), 'SAME_VERSION', 'graphs'],
    [packed('graphs', '0.9.0'), 'OLDER_VERSION', 'graphs'],
    [packed('maps', '2.0.0'), 'NEEDS_UPDATE', 'old-maps', '/files/old-maps.zip'],
    [{ 'main.js': '' }, 'ALREADY_INSTALLED', 'old-maps', 'old-maps'],
  ]
  for (const [contents, status, name, nameHint] of cases) {
    const result = await extensions.install(pack(contents), { nameHint })
    assert.deepEqual([result.installationStatus, result.name], [status, name])
  }
  // Even a newer version is merely reported by install; the files on disk stay as they were.
  assert.deepEqual(all(), before)

  // The hint ties the package to old-maps, so the new folder maps takes its place and old-maps is
  // gone from the final listing.
  await extensions.update(pack(packed('maps', '2.0.0')), { nameHint: 'old-maps' })
  // The shape of a repository archive: everything sits in one folder, next to a __MACOSX entry
  // that must not count as a second one. The contents have to land directly in graphs.
  const repository = { '__MACOSX/x': '', 'graphs-main/main.js': '// 2', 'graphs-main/package.json': '' }
  repository['graphs-main/package.json'] = manifest('graphs', '2.0.0', { author: 'Ann <ann@example.com>' })
  const result = await extensions.update(pack(repository))
  assert.deepEqual(result.metadata?.author, { name: 'Ann', email: 'ann@example.com' })
  // The third text has a million blanks before a lone parenthesis. A pattern that backtracks over
  // them would practically hang, so this also guards the time the parsing takes.
  const people = ['Ann Lee (https://a.b) <a@b.c>', 'Ann', `a${' '.repeat(1e6)}(`, { name: 'Bo' }]
  const { metadata } = await extensions.validate(
    pack({ 'package.json': manifest('x', '1.0.0', { contributors: people }) }),
  )
  assert.deepEqual(metadata?.contributors, [
    { name: 'Ann Lee', email: 'a@b.c', url: 'https://a.b' },
    { name: 'Ann' },
    { name: 'a' },
    { name: 'Bo' },
  ])
  assert.equal(result.installedTo, at('extensions/user/graphs'))
  assert.deepEqual(all(), [
    'user/graphs/main.js: // 2',
    `user/graphs/package.json: ${repository['graphs-main/package.json']}`,
    'user/maps/main.js: // 2.0.0',
    `user/maps/package.json: ${manifest('maps', '2.0.0')}`,
  ])
  await extensions.remove(at('extensions/user/maps'))
  assert.equal(all().length, 2)
})

test('an extension is whole after the program was killed between any two steps', async () => {
  // The renames of an update that turns graphs and old-maps into maps: the old folders are set
  // aside under the new name first, and the new one moves in last. That last rename decides which
  // state is the valid one.
  const steps: [string, string][] = [
    ['user/graphs', 'replaced/maps/graphs'],
    ['user/old-maps', 'replaced/maps/old-maps'],
    ['passing/new', 'user/maps'],
  ]
  // The number says how many renames were done before the program died; 0 leaves just the prepared
  // work folders behind.
  for (const killedAfter of [0, 1, 2, 3]) {
    const { at, folder, all } = makeUser()
    const before = all()
    mkdirSync(at('extensions/replaced/maps'), { recursive: true })
    mkdirSync(at('extensions/passing/new'), { recursive: true })
    writeFileSync(at('extensions/passing/new/main.js'), 'new')
    for (const [from, to] of steps.slice(0, killedAfter))
      renameSync(at('extensions', from), at('extensions', to))
    await folder.recover()
    // After 2 steps neither old folder is in its place, and recover must bring both back. After 3
    // the new one is there, so the old copies are dropped and a single file remains.
    assert.deepEqual(all(), killedAfter < 3 ? before : ['user/maps/main.js: new'])
  }
})

test('an update that fails brings the old version back', async () => {
  const { folder, at, all } = makeUser()
  const before = all()
  // The source folder doesn't exist, so the move has to fail. Both graphs and old-maps must be
  // intact afterwards, with nothing left in the work folders.
  await assert.rejects(folder.put(at('nothing'), 'graphs', 'old-maps'))
  assert.deepEqual(all(), before)
})

test('only safe addresses are followed, and nothing is left of a failed download', async t => {
  t.mock.method(console, 'error', () => {})
  const { extensions, all } = makeUser()
  const before = all()
  let hasBegun = () => {}
  // The executor runs at once, so hasBegun is already the resolver when a request to /slow reads
  // it.
  const begun = new Promise<void>(resolve => (hasBegun = resolve))
  const address = await serve({
    '/package.zip': 'content',
    '/moved': redirectTo('/package.zip'),
    '/elsewhere': redirectTo('http://example.com/package.zip'),
    '/round': redirectTo('/round'),
    '/broken': response => response.write('half', () => response.destroy()),
    '/slow': response => response.write('half', hasBegun),
  })
  const cases: [string, unknown][] = [
    [`${address}/missing`, ['BAD_HTTP_STATUS', 404]],
    [`${address}/elsewhere`, 'UNSUPPORTED_PROTOCOL'],
    [`${address}/round`, 'NO_SERVER_RESPONSE'],
    [`${address}/broken`, 'NO_SERVER_RESPONSE'],
    ['http://example.com/package.zip', 'UNSUPPORTED_PROTOCOL'],
    ['ftp://localhost/package.zip', 'UNSUPPORTED_PROTOCOL'],
    ['package.zip', 'MALFORMED_URL'],
    ['file:///package.zip', 'MALFORMED_URL'],
  ]
  // Every case uses the id 1, so a failed download must release its id or the next case would end
  // with DOWNLOAD_ID_IN_USE.
  for (const [from, error] of cases) assert.deepEqual(await extensions.downloadFile('1', from), { error })

  const slow = extensions.downloadFile('1', `${address}/slow`)
  // The response of /slow never ends. Waiting for its first bytes makes sure the download is under
  // way when the same id is tried again and then aborted.
  await begun
  assert.deepEqual(await extensions.downloadFile('1', address), { error: 'DOWNLOAD_ID_IN_USE' })
  assert.equal(extensions.abortDownload('1'), true)
  assert.deepEqual(await slow, { error: 'CANCELED' })
  // The id is free again once the canceled download has settled, so there is nothing left to
  // abort.
  assert.equal(extensions.abortDownload('1'), false)
  assert.deepEqual(all(), before)

  const { localPath } = (await extensions.downloadFile('1', `${address}/moved`)) as { localPath: string }
  assert.equal(readFileSync(localPath, 'utf8'), 'content')
})

test('a redirect from another machine never leads to this one', async t => {
  const { extensions } = makeUser()
  for (const target of ['http://127.0.0.1/x.zip', 'https://localhost/x.zip', 'http://[::1]/x.zip']) {
    const answer = new Response(null, { status: 302, headers: { location: target } })
    const fetching = t.mock.method(globalThis, 'fetch', async () => answer)
    const result = await extensions.downloadFile('1', 'https://example.com/x.zip')
    // The count of 1 is the point: the first address was fetched, but the target of the redirect
    // was not even tried.
    assert.deepEqual([result, fetching.mock.callCount()], [{ error: 'UNSUPPORTED_PROTOCOL' }, 1])
    // Restoring inside the loop lets the next target start with a fresh call count.
    fetching.mock.restore()
  }
})

test('the registry is asked for what can be installed, and not for ever', async () => {
  const metadata = (name: string, version = '1.1.0') => ({ name, version })
  const versions = [{ version: '1.0.0' }, { version: 'new' }]
  let asked = ''
  const address = await serve({
    '/registry.json': (response, { url }) => {
      asked = url!
      // Just two entries survive. In a, the version "new" gives way to 1.0.0, the valid one among
      // its versions; constructor checks that a name inherited by plain objects is handled like
      // others. The rest fall out for a name with a path, a key that differs from the name, no
      // valid version, and null.
      const entries = {
        a: { metadata: metadata('a', 'new'), versions },
        constructor: { metadata: metadata('constructor') },
        '../b': { metadata: metadata('../b') },
        c: { metadata: metadata('d') },
        e: { metadata: metadata('e', 'new') },
        f: null,
      }
      response.end(JSON.stringify(entries))
    },
    '/silent.json': response => response.write('{'),
  })
  const answer: any = await fetchRegistry(`${address}/registry.json?a=b`, '1.0.0')
  // The round trip through JSON yields plain objects, since the strict comparison also looks at
  // prototypes.
  assert.deepEqual(JSON.parse(JSON.stringify(answer.entries)), {
    a: { metadata: metadata('a', '1.0.0'), versions: [{ version: '1.0.0' }] },
    constructor: { metadata: metadata('constructor') },
  })
  assert.equal(asked, '/registry.json?a=b&version=1.0.0')
  assert.deepEqual(await fetchRegistry('http://example.com/', '1.0.0'), { error: 'UNSUPPORTED_PROTOCOL' })
  // The server sends one brace and then stays silent, so only the limit of 50 can end this
  // request.
  await assert.rejects(fetchRegistry(`${address}/silent.json`, '1.0.0', 50))
  await assert.rejects(fetchRegistry(`${address}/missing.json`, '1.0.0'))
})
