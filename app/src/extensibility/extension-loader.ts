import { textOf } from '../core/error-text.js'
import { EventEmitter } from '../core/event-emitter.js'
import { completeOwnClasses } from '../core/own-classes.js'
import { dirname, type FolderTree, files, join } from '../platform/files.js'
import { host } from '../platform/host.js'
import { findById, type MenuItem } from '../ui/menu-helpers.js'
import { UrlParams } from '../utils/url-params.js'
import { WAITING } from './installation.js'

export type Feature =
  | 'metamodel'
  | 'elements'
  | 'rules'
  | 'keymaps'
  | 'menus'
  | 'preferences'
  | 'toolbox'
  | 'quickedits'
  | 'stylesheets'
  | 'entryPoint'

/** All that a window takes of an extension. Validation rules are the host's. */
export const DEFAULT_FEATURES: Feature[] = [
  'metamodel',
  'elements',
  'keymaps',
  'menus',
  'preferences',
  'toolbox',
  'quickedits',
  'stylesheets',
  'entryPoint',
]

/** The folders of JSON files, in the order in which they load, and who takes each file's content. */
const jsonFolders: [Feature, (content: any) => void][] = [
  ['keymaps', keymap => app.keymaps.add(keymap)],
  ['menus', addMenus],
  ['preferences', schema => app.preferences.register(schema)],
  ['toolbox', groups => app.toolbox.add(groups)],
  ['quickedits', quickedits => app.quickedits.add(quickedits)],
]

/** How long the start waits for all modules that don't belong to the program, in milliseconds, and least for each. */
const [PATIENCE, LEAST] = [5000, 500]

/**
 * Finds the extensions and registers what each one brings, one after the other. A failure is logged and the
 * rest goes on. Announces `load` (folder, true, manifest) or `loadFailed` (folder, false, manifest) for each extension;
 * the manifest is a text, if there is one.
 */
export class ExtensionLoader extends EventEmitter {
  /** What still loads when the start goes on, with the names of its extensions: they may wait for the program themselves. */
  readonly late: Running = new Map()
  /** Names of those that may have kept the last start from going on. */
  readonly leftOut: string[] = []
  readonly #inits: Running = new Map()
  #end?: number
  #loaded: Promise<void> | null = null

  /**
   * Loads every location, once. A location is the name of a folder among the program's extensions, or a full
   * path. Without a list the page's address decides whether the user's extensions are among them.
   */
  init(paths?: string[], features: Feature[] = DEFAULT_FEATURES): Promise<void> {
    this.#loaded ??= this.#loadLocations(paths ?? this.#defaultLocations(), features)
    return this.#loaded
  }

  /** Waits for every `init` that takes its time and for style sheets, as only requests of the command line do. */
  initialized(): Promise<void> {
    return this.#waitForAll(this.#inits)
  }

  getUserExtensionPath(): string {
    return join(app.getUserPath(), 'extensions/user')
  }

  async loadAllExtensionsInNativeDirectory(folder: string, features?: Feature[]): Promise<void> {
    const isShallow = features?.every(each => /^(metamodel|elements|rules)$/.test(each))
    for (const [name, contents] of extensionsIn(folder, isShallow ? 2 : 3)) {
      const wanted = WAITING in contents ? [] : features
      await this.loadExtension(name, { baseUrl: join(folder, name) }, 'main', wanted, contents)
    }
  }

  /** Without features nothing is loaded, but the extension is announced: it takes effect at the next start. */
  async loadExtension(
    name: string,
    { baseUrl: folder }: { baseUrl: string },
    entryPoint: string,
    features: Feature[] = [],
    contents?: FolderTree,
  ): Promise<void> {
    let manifest: Entry | undefined
    const fail = (error: unknown) => {
      console.error(`[Extension] failed to load ${folder} ${textOf(error)}`)
      this.emit('loadFailed', folder, false, manifest)
      console.error(error)
    }
    try {
      const entries = contents ?? files.tree(folder, 2)
      manifest = entries['package.json']
      const has = (feature: Feature, entry: string = feature) =>
        features.includes(feature) && entry in entries
      const pathOf = (entry: string) => join(folder, entry)
      if (!isOwn(folder)) completeOwnClasses()
      if (!isOwn(folder) && features.length > 0) this.#askToStart(name, folder)

      if (has('metamodel', 'metamodel.json'))
        await attempt(pathOf('metamodel.json'), path =>
          app.metamodels.register(parse(entries['metamodel.json'], path)),
        )
      const wait = (loading: Promise<void>) => (isOwn(folder) ? loading : this.#waitFor(name, loading, fail))
      if (has('elements', 'elements.js')) await wait(attempt(pathOf('elements.js'), load))
      if (has('rules', 'rules.js')) await wait(attempt(pathOf('rules.js'), load))
      for (const [feature, take] of jsonFolders)
        if (has(feature)) loadJsonFiles(pathOf(feature), entries[feature], take)
      if (has('stylesheets')) {
        const paths = namesIn(entries.stylesheets, pathOf('stylesheets')).map(each =>
          pathOf(`stylesheets/${each}`),
        )
        keepWhileRunning(this.#inits, loadStyleSheets(paths), name)
      }
      if (features.includes('entryPoint')) await wait(this.#start(name, pathOf(`${entryPoint}.js`)))
      this.emit('load', folder, true, manifest)
    } catch (error) {
      fail(error)
    }
  }

  /** Should it hold the page up, the host knows who did. */
  #askToStart(name: string, folder: string): void {
    if (!host || host.call('start-extension', folder)) return
    this.leftOut.push(name)
    throw new Error('It may have kept the last start from going on.')
  }

  async #start(name: string, path: string): Promise<void> {
    const { init } = await load(path)
    if (typeof init !== 'function') return
    const begun = (async () => init())().catch(error => {
      console.error(`[Extension] Error -- error thrown during init for ${name}: ${textOf(error)}`)
      console.error(error)
    })
    keepWhileRunning(this.#inits, begun, name)
  }

  get #timeLeft(): number {
    const now = performance.now()
    this.#end ??= now + PATIENCE
    return this.#end - now
  }

  /** A slow one holds the next up for half of the time that is left, so that there is some for everybody. */
  async #waitFor(name: string, loading: Promise<void>, fail: (error: unknown) => void): Promise<void> {
    if (!(await isDoneWithin(Math.max(this.#timeLeft / 2, LEAST), loading)))
      keepWhileRunning(this.late, loading.catch(fail), name)
  }

  async #waitForAll(running: Running): Promise<void> {
    if (running.size > 0) await isDoneWithin(this.#timeLeft, Promise.all(running.keys()))
    for (const name of running.values())
      console.error(`[Extension] ${name} isn't ready yet; the start goes on without it`)
  }

  #defaultLocations(): string[] {
    const parameters = new UrlParams()
    parameters.parse()
    const own = ['essential', 'default']
    if (parameters.get('reloadWithoutUserExts') === 'true') return own
    return [...own, 'dev', this.getUserExtensionPath()]
  }

  async #loadLocations(paths: string[], features: Feature[]): Promise<void> {
    makeUserFolders(this.getUserExtensionPath())
    for (const path of paths) await this.loadAllExtensionsInNativeDirectory(folderOf(path), features)
    await this.#waitForAll(this.late)
    host?.send('start-extension', null)
  }
}

const folderOf = (location: string) =>
  /[\\/]/.test(location) ? location : join(app.getAppPath(), 'extensions', location)

const isOwn = (folder: string) =>
  ['essential', 'default'].some(location => dirname(folder) === folderOf(location))

function makeUserFolders(user: string): void {
  try {
    files.makeFolder(user)
    files.makeFolder(join(user, '../disabled'))
  } catch (error) {
    console.error('[Extension] could not make the folders for user extensions', error)
  }
}

/** The extensions of a location with what lies that many levels below it, by the order in their manifests, then by name. */
function extensionsIn(location: string, levels: number): [string, FolderTree][] {
  try {
    return Object.entries(files.tree(location, levels))
      .filter((entry): entry is [string, FolderTree] => isFolder(entry[1]))
      .map(entry => ({ entry, order: orderOf(entry[1], join(location, entry[0])) }))
      .sort((a, b) => a.order - b.order || compareText(a.entry[0], b.entry[0]))
      .map(({ entry }) => entry)
  } catch (error) {
    if ((error as { code?: string }).code !== 'ENOENT')
      console.error(`[Extension] Error -- could not read native directory: ${location}`)
    return []
  }
}

/** A manifest that can't be read counts as none. */
function orderOf(contents: FolderTree, folder: string): number {
  if (!('package.json' in contents)) return 0
  const path = join(folder, 'package.json')
  try {
    return Number(parse(contents['package.json'], path).order) || 0
  } catch (error) {
    console.error(`[Extension] failed to load the file: ${path} - ${textOf(error)}`)
    return 0
  }
}

/** Character by character, capitals first, the same in every language. */
const compareText = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

type Entry = FolderTree[string]

const isFolder = (entry: Entry): entry is FolderTree => typeof entry === 'object' && entry !== null

/** A file whose text didn't come with its folder is read now, or says why it can't be. */
const parse = (entry: Entry, path: string) =>
  JSON.parse(typeof entry === 'string' ? entry : files.readText(path))

const namesIn = (entry: Entry, folder: string) =>
  (isFolder(entry) ? Object.keys(entry) : files.list(folder)).sort(compareText)

declare global {
  /** The modules that start the program's own extensions, by address: the build joins them for windows. */
  var joinedExtensions: (() => Promise<{ starts: Record<string, object> }>) | undefined
}

async function load(path: string): Promise<any> {
  const address = files.address(path)
  const joined = await globalThis.joinedExtensions?.()
  return joined?.starts[address] ?? import(address)
}

async function attempt(path: string, action: (path: string) => unknown): Promise<void> {
  try {
    await action(path)
  } catch (error) {
    console.error(`[Extension] failed to load the file: ${path}`)
    console.error(error)
  }
}

function loadJsonFiles(folder: string, entry: Entry, take: (content: any) => void): void {
  for (const name of namesIn(entry, folder)) {
    const path = join(folder, name)
    try {
      take(parse(isFolder(entry) ? entry[name] : null, path))
    } catch (error) {
      console.error(`[Extension] failed to load the file: ${path} - ${textOf(error)}`)
    }
  }
}

interface MenuFile {
  menu?: MenuItem[]
  /** Items of the file's own menu can be repeated here by their identifiers. */
  'context-menu'?: Record<string, (MenuItem | string)[]>
}

function addMenus({ menu = [], 'context-menu': contextMenus = {} }: MenuFile): void {
  const itemOf = (item: MenuItem | string) =>
    typeof item === 'string' ? structuredClone(findById(menu, item)!.item) : item
  const complete = Object.entries(contextMenus).map(([name, items]) => [name, items.map(itemOf)] as const)
  for (const items of [menu, ...complete.map(([, items]) => items)]) refuseEmptyItems(items)
  app.menu.add(menu)
  app.contextMenu.add(Object.fromEntries(complete))
}

/** One of them would cost the window all its menus. */
function refuseEmptyItems(items: MenuItem[]): void {
  for (const item of items) {
    if (Object.keys(item ?? {}).length === 0) throw new Error('It holds an empty item.')
    refuseEmptyItems(item.submenu ?? [])
  }
}

/** They arrive when they do; a window doesn't wait for them. */
async function loadStyleSheets(paths: string[]): Promise<void> {
  const load = (path: string) =>
    app.stylesheets
      .loadStyleSheet(path)
      .fail(() => console.error(`[Extension] failed to load the file: ${path}`))
  await Promise.allSettled(paths.filter(path => path.endsWith('.css')).map(load))
}

type Running = Map<Promise<void>, string>

function keepWhileRunning(all: Running, work: Promise<void>, name: string): void {
  all.set(work, name)
  void work.then(() => all.delete(work))
}

async function isDoneWithin(time: number, work: Promise<unknown>): Promise<boolean> {
  let timer: ReturnType<typeof setTimeout>
  const giveUp = new Promise<boolean>(resolve => (timer = setTimeout(resolve, time, false)))
  return Promise.race([work.then(() => true), giveUp]).finally(() => clearTimeout(timer))
}
