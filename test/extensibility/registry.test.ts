/*
 * Covers what the extension manager shows and remembers: choosing a compatible release, turning
 * repository addresses into archives, wording errors, and listing, searching and marking
 * extensions. The fake host is imported first because modules are evaluated in import order, so it
 * is there before the program's own modules run. The view models sit on a real manager that is fed
 * with load events and with a registry answer put into the shared host. Since each new manager
 * replaces that answer, the order in which managers are created matters.
 */
import '../support/fake-host.js'

import assert from 'node:assert/strict'
import test from 'node:test'
import { ExtensionManager } from 'tessaly/extensibility/extension-manager.js'
import { InstalledViewModel, RegistryViewModel } from 'tessaly/extensibility/extension-manager-view-model.js'
import type { RegistryEntry } from 'tessaly/extensibility/extension-registry.js'
import { codeHostURLFilter, formatError } from 'tessaly/extensibility/package.js'
import { authorName, getCompatibilityInfo, ownerLink } from 'tessaly/extensibility/registry-utils.js'
import { files, join } from 'tessaly/platform/files.js'
import { host } from 'tessaly/platform/host.js'
import { Strings } from 'tessaly/strings.js'

test('the newest release that works with the program is chosen', () => {
  // requiresNewer tells whether a newer program would help: ~6 gives true for 5.9.0 and false for
  // 7.0.0. It can be true even when a release was found, if a later one needs a newer program. A
  // range that can't be read leaves it undefined.
  const cases: [api: string, ranges: (string | undefined)[], version?: string, requiresNewer?: boolean][] = [
    ['1.0.0', [undefined], '1.0.0'],
    ['1.0.0', ['^1.0.0', '^1.0.0'], '2.0.0'],
    ['1.0.0', ['^1.0.0', '>=2.0.0'], '1.0.0', true],
    ['3.0.0', ['<2.0.0', '<3.0.0'], undefined, false],
    ['5.9.0', ['~6'], undefined, true],
    ['7.0.0', ['~6'], undefined, false],
    ['1.0.0', ['^2.0.0'], undefined, true],
    ['1.0.0', ['nonsense'], undefined, undefined],
  ]
  for (const [api, ranges, version, requiresNewer] of cases) {
    // The position becomes the version, so the ranges ^1.0.0 and >=2.0.0 belong to releases 1.0.0
    // and 2.0.0; for program 1.0.0 the first is chosen.
    const versions = ranges.map((tessaly, index) => ({ version: `${index + 1}.0.0`, tessaly }))
    const found = getCompatibilityInfo({ metadata: { name: 'x', version: '' }, versions }, api)
    assert.deepEqual(
      [found.compatibleVersion, found.requiresNewer],
      [version, requiresNewer],
      `${api} ${ranges}`,
    )
  }
  // An entry without a list of versions is judged by the engine range in its metadata.
  const metadata = { name: 'x', version: '1.0.0', engines: { tessaly: '>1.0.0' } }
  assert.equal(getCompatibilityInfo({ metadata }, '1.0.0').isCompatible, false)
})

test('the address of a repository leads to its archive', () => {
  const archive = 'https://github.com/ann/shapes/archive/HEAD.zip'
  // Each case is the address given, the address to download and the hint for a name. Addresses
  // that are no repository's front page pass unchanged with their path as the hint, and a text
  // that is no address gives an empty one.
  const cases = [
    ['https://github.com/ann/shapes', archive, 'shapes'],
    ['https://github.com/ann/shapes/', archive, 'shapes'],
    ['https://github.com/ann/shapes.git', archive, 'shapes'],
    ['https://github.com/ann/shapes?tab=readme#top', archive, 'shapes'],
    [archive, archive, 'shapes'],
    ['https://github.com/ann', 'https://github.com/ann', '/ann'],
    ['https://github.com/a/b/raw/x.zip', 'https://github.com/a/b/raw/x.zip', '/a/b/raw/x.zip'],
    ['https://example.com/ann/shapes', 'https://example.com/ann/shapes', '/ann/shapes'],
    ['shapes', 'shapes', ''],
  ]
  for (const [address, url, nameHint] of cases)
    assert.deepEqual(codeHostURLFilter(address), { url, nameHint })
})

test('errors become sentences', t => {
  const log = t.mock.method(console, 'error', () => {})
  assert.match(formatError(['BAD_HTTP_STATUS', 404]), / 404\.$/)
  // "constructor" is inherited by plain objects, so a bare lookup among the texts would find a
  // function instead of a sentence.
  for (const unknown of [new Error('oh'), 'constructor', undefined])
    assert.equal(formatError(unknown), Strings.UNKNOWN_ERROR)
  assert.equal(log.mock.callCount(), 3)
})

/**
 * Without a publishing date the entry has no versions at all, because spreading undefined adds
 * nothing.
 */
const entryOf = (name: string, more: object = {}, published?: string): RegistryEntry => ({
  metadata: { name, version: '1.1.0', ...more },
  owner: 'github:ann',
  ...(published && { versions: [{ version: '1.1.0', published }] }),
})

/** A window's record of extensions, with a registry that answers these entries. */
function managerWith(...entries: RegistryEntry[]) {
  const document = Object.fromEntries(entries.map(entry => [entry.metadata.name, entry]))
  // A manager created without entries gets a registry that fails, which the tests of silent
  // registries rely on.
  const request = async () => {
    if (entries.length === 0) throw new Error('no answer')
    return { entries: document }
  }
  Object.assign(host, { request })
  globalThis.app = {
    config: { extension_registry: 'https://example.com/registry.json' },
    extensionLoader: { getUserExtensionPath: () => '/user' },
  } as any
  const manager = new ExtensionManager()
  manager._handleExtensionLoad('/app/extensions/default/alignment', true)
  // The third argument is the text of the manifest. The next call passes one that can't be parsed,
  // and that extension is still listed, under its folder's name.
  manager._handleExtensionLoad('/user/maps', true, '{"name":"maps","version":"1.0.0","title":"Zone Maps"}')
  manager._handleExtensionLoad('/user/broken', false, '{')
  return manager
}

test('what is installed is listed by title, and follows what happens', async () => {
  const manager = managerWith(entryOf('maps'), entryOf('alignment'))
  const model = new InstalledViewModel(manager)
  await model.initialize()
  // Sorting goes by title where there is one: broken comes before "Zone Maps". The built-in
  // alignment is left out. No update is known yet, because the registry hasn't been fetched.
  assert.deepEqual([model.filterSet, model.notifyCount], [['broken', 'maps'], 0])
  await manager.downloadRegistry()
  assert.equal(model.notifyCount, 1)
  model.filter('zone')
  // The filter stays in force for extensions that arrive later: "Time Zones" also contains "zone"
  // and sorts before "Zone Maps".
  manager._handleExtensionLoad('/user/b', true, '{"name":"b","title":"Time Zones"}')
  assert.deepEqual(model.filterSet, ['b', 'maps'])
  await manager.remove('maps')
  assert.deepEqual([model.sortedFullSet, model.filterSet, model.notifyCount], [['broken', 'b'], ['b'], 0])
  // The async wrapper turns an error thrown directly by remove into a rejection, so both ways of
  // failing are accepted.
  await assert.rejects(async () => manager.remove('maps'))
  model.filter('nothing')
  assert.equal(model.message, Strings.NO_EXTENSION_MATCHES)
})

test('the later mark of an extension replaces the earlier one, and no package is left', () => {
  const manager = managerWith()
  const localPath = join(files.temporaryFolder(), 'maps.zip')
  const marks = () => [manager.isMarkedForRemoval('maps'), manager.isMarkedForUpdate('maps')]
  const update = () => {
    // The package is written anew each time, because dropping an update deletes the file.
    files.write(localPath, '')
    manager.updateFromDownload({ installationStatus: 'NEEDS_UPDATE', errors: [], name: 'maps', localPath })
  }
  manager.markForRemoval('maps', true)
  update()
  // The two marks exclude each other: marking for an update lifts the removal, and the removal
  // below lifts the update and deletes its package.
  assert.deepEqual(marks(), [false, true])
  manager.markForRemoval('maps', true)
  assert.deepEqual([...marks(), files.exists(localPath)], [true, false, false])
  update()
  manager.cleanupUpdates()
  assert.deepEqual([...marks(), files.exists(localPath)], [false, false, false])
})

test('the registry is searched word by word, the latest first', async () => {
  // The entries are given in the reverse of the expected order: constructor is from February, a
  // from January, and old has no date and comes last.
  const entries = [
    entryOf('old', { description: 'Draws maps' }),
    entryOf('a', { keywords: ['Maps', 'plans'] }, '2027-01-05T00:00:00Z'),
    entryOf('constructor', { author: { name: 'Bo Map' } }, '2027-02-01T00:00:00Z'),
  ]
  const model = new RegistryViewModel(managerWith(...entries))
  // The query is set before there are any entries, and initialize must cope with that.
  model.filter('map')
  await model.initialize()
  const found = (query: string) => {
    model.filter(query)
    return model.filterSet.join(' ')
  }
  // Every word has to occur in the same entry, though not in the same field: "maps ann" joins a
  // keyword or description with the publisher. constructor drops out there since it holds "Map"
  // but no "maps". The word "github" finds nothing, so the prefix of the owner isn't searched.
  assert.deepEqual(['', ' MAP ', 'maps ann', 'plans draws', 'github'].map(found), [
    'constructor a old',
    'constructor a old',
    'a old',
    '',
    '',
  ])
  const silent = new RegistryViewModel(managerWith())
  await silent.initialize()
  silent.filter('a')
  assert.equal(silent.message, Strings.EXTENSION_MANAGER_ERROR_LOAD)
  const refused = new RegistryViewModel(managerWith())
  // This has to follow managerWith, which installs a request of its own. A refusal arrives as a
  // normal answer with an error code, and the message names that reason rather than the general
  // one.
  Object.assign(host, { request: async () => ({ error: 'UNSUPPORTED_PROTOCOL' }) })
  await refused.initialize()
  assert.equal(refused.message, Strings.UNSUPPORTED_PROTOCOL)
})

test('the publisher stands in for an author', () => {
  assert.equal(authorName({ name: 'x', author: 'Bo' }, 'github:ann'), 'Bo')
  // The part after the colon is the name shown, but a link is made just for the github prefix; a
  // missing owner gives an empty name.
  const owners = ['github:ann', 'elsewhere:ann', 'ann', undefined]
  assert.deepEqual(
    owners.map(owner => [authorName({ name: 'x' }, owner), ownerLink(owner)]),
    [
      ['ann', 'https://github.com/ann'],
      ['ann', undefined],
      ['ann', undefined],
      ['', undefined],
    ],
  )
})
