import '../core/core.js'
import { MetamodelManager } from '../core/metamodel-manager.js'
import { PreferenceManager } from '../core/preference-manager.js'
import { Repository } from '../core/project/repository.js'
import { type Failure, Validator } from '../core/validator.js'
import { ExtensionLoader, type Feature } from '../extensibility/extension-loader.js'
import { files, join } from '../platform/files.js'
import type { Store } from '../platform/host.js'

/** Stands in for a window's application object where there is no window: models and rules find here what they use. */
export class MetadataManager {
  readonly metamodels = new MetamodelManager()
  /** Holds the file that was read last. */
  readonly repository = new Repository()
  readonly preferences: PreferenceManager
  readonly validator = new Validator()
  readonly type = type
  readonly meta = meta
  readonly rules = rules
  root: any

  constructor(
    readonly appPath: string,
    readonly userPath: string,
    store?: Pick<Store, 'get' | 'set'>,
  ) {
    this.preferences = new PreferenceManager(store)
    this.validator.repository = this.repository
  }

  getAppPath(): string {
    return this.appPath
  }

  getUserPath(): string {
    return this.userPath
  }

  /** The metamodels, classes and rules of all notations, unless told otherwise. */
  async loadExtensions(
    locations = ['essential', 'default', 'dev', join(this.userPath, 'extensions/user')],
    features: Feature[] = ['metamodel', 'elements', 'rules'],
  ): Promise<void> {
    const path = join(this.appPath, 'resources/default/metamodel.json')
    this.metamodels.register(JSON.parse(files.readText(path)))
    await new ExtensionLoader().init(locations, features)
  }

  loadFromFile(path: string): any {
    this.repository.clear()
    this.root = this.repository.readObject(files.readText(path))
    return this.root
  }

  getRoot(): any {
    return this.root
  }

  validate(): Failure[] {
    return this.validator.validate()
  }
}
