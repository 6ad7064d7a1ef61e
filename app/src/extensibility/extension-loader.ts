import { EventEmitter } from '../core/event-emitter.js'
import { files, join } from '../platform/files.js'
import { UrlParams } from '../utils/url-params.js'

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

/**
 * Finds the extensions and registers what each one brings, one after the other. A failure is logged and the
 * rest goes on. Announces `load` (folder, true) or `loadFailed` (folder, false) for each extension.
 */
export class ExtensionLoader extends EventEmitter {
  #loaded: Promise<void> | null = null

  /**
   * Loads every location, once. A location is the name of a folder among the program's extensions, or a full
   * path. Without a list the page's address decides whether the user's extensions are among them.
   */
  init(paths?: string[], features: Feature[] = DEFAULT_FEATURES): Promise<void> {
    this.#loaded ??= this.#loadLocations(paths ?? this.#defaultLocations(), features)
    return this.#loaded
  }

  getUserExtensionPath(): string {
    return join(app.getUserPath(), 'extensions/user')
  }

  async loadAllExtensionsInNativeDirectory(folder: string, features?: Feature[]): Promise<void> {
    for (const name of namesInOrder(folder))
      await this.loadExtension(name, { baseUrl: join(folder, name) }, 'main', features)
  }

  /** Without features nothing is loaded, but the extension is announced: it takes effect at the next start. */
  async loadExtension(
    name: string,
    { baseUrl: folder }: { baseUrl: string },
    entryPoint: string,
    features: Feature[] = [],
  ): Promise<void> {
    try {
      const contents = features.length > 0 ? new Set(files.list(folder)) : new Set()
      const has = (feature: Feature, entry: string = feature) =>
        features.includes(feature) && contents.has(entry)

      if (has('metamodel', 'metamodel.json'))
        await attempt(join(folder, 'metamodel.json'), path => app.metamodels.register(readJson(path)))
      if (has('elements', 'elements.js')) await attempt(join(folder, 'elements.js'), load)
      if (has('rules', 'rules.js')) await attempt(join(folder, 'rules.js'), load)
      for (const [feature, take] of jsonFolders) if (has(feature)) loadJsonFiles(join(folder, feature), take)
      if (has('stylesheets')) loadStyleSheets(join(folder, 'stylesheets'))
      if (features.includes('entryPoint')) await start(name, join(folder, `${entryPoint}.js`))
      this.emit('load', folder, true)
    } catch (error) {
      console.error(`[Extension] failed to load ${folder} ${textOf(error)}`)
      this.emit('loadFailed', folder, false)
      console.error(error)
    }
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
    for (const path of paths) {
      const folder = /[\\/]/.test(path) ? path : join(app.getAppPath(), 'extensions', path)
      await this.loadAllExtensionsInNativeDirectory(folder, features)
    }
  }
}

function makeUserFolders(user: string): void {
  try {
    files.makeFolder(user)
    files.makeFolder(join(user, '../disabled'))
  } catch (error) {
    console.error('[Extension] could not make the folders for user extensions', error)
  }
}

/** By the order that the manifests ask for, then by name. One broken manifest makes the location unreadable. */
function namesInOrder(location: string): string[] {
  if (!files.exists(location)) return []
  try {
    const orders = new Map<string, number>()
    for (const name of files.list(location)) {
      if (!files.isFolder(join(location, name))) continue
      const manifest = join(location, name, 'package.json')
      orders.set(name, files.exists(manifest) ? Number(readJson(manifest).order) || 0 : 0)
    }
    return [...orders.keys()].sort((a, b) => orders.get(a)! - orders.get(b)! || compareText(a, b))
  } catch {
    console.error(`[Extension] Error -- could not read native directory: ${location}`)
    return []
  }
}

/** Character by character, capitals first, the same in every language. */
const compareText = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

const readJson = (path: string) => JSON.parse(files.readText(path))

const load = (path: string) => import(files.address(path))

async function attempt(path: string, action: (path: string) => unknown): Promise<void> {
  try {
    await action(path)
  } catch (error) {
    console.error(`[Extension] failed to load the file: ${path}`)
    console.error(error)
  }
}

function loadJsonFiles(folder: string, take: (content: any) => void): void {
  for (const name of files.list(folder).sort(compareText)) {
    const path = join(folder, name)
    try {
      take(readJson(path))
    } catch (error) {
      console.error(`[Extension] failed to load the file: ${path} - ${textOf(error)}`)
    }
  }
}

function addMenus(file: { menu?: unknown; 'context-menu'?: unknown }): void {
  if (file.menu) app.menu.add(file.menu)
  if (file['context-menu']) app.contextMenu.add(file['context-menu'])
}

/** They arrive when they do; nobody waits for them. */
function loadStyleSheets(folder: string): void {
  for (const name of files.list(folder).sort(compareText)) {
    if (!name.endsWith('.css')) continue
    const path = join(folder, name)
    app.stylesheets
      .loadStyleSheet(path)
      .fail(() => console.error(`[Extension] failed to load the file: ${path}`))
  }
}

async function start(name: string, path: string): Promise<void> {
  const { init } = await load(path)
  if (typeof init !== 'function') return
  try {
    init()
  } catch (error) {
    console.error(`[Extension] Error -- error thrown during init for ${name}: ${textOf(error)}`)
    console.error(error)
  }
}

const textOf = (error: unknown) => (error instanceof Error ? error.message : String(error))
