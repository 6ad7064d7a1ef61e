import '../core/core.js'
import { MetamodelManager } from '../core/metamodel-manager.js'
import { PreferenceManager } from '../core/preference-manager.js'
import { Repository } from '../core/repository.js'
import { type Failure, Validator } from '../core/validator.js'
import { ExtensionLoader } from '../extensibility/extension-loader.js'
import { files, join } from '../platform/files.js'

/** Stands in for a window's application object where there is no window: models and rules find here what they use. */
export class MetadataManager {
  readonly metamodels = new MetamodelManager()
  /** Holds the file that was read last. */
  readonly repository = new Repository()
  readonly preferences = new PreferenceManager()
  readonly validator = new Validator()
  readonly type = type
  readonly meta = meta
  readonly rules = rules
  root: any

  constructor(
    readonly appPath: string,
    readonly userPath: string,
  ) {
    this.validator.repository = this.repository
  }

  getAppPath(): string {
    return this.appPath
  }

  getUserPath(): string {
    return this.userPath
  }

  /** The metamodels, classes and rules of all notations. */
  async loadExtensions(): Promise<void> {
    const path = join(this.appPath, 'resources/default/metamodel.json')
    this.metamodels.register(JSON.parse(files.readText(path)))
    const loader = new ExtensionLoader()
    const locations = ['essential', 'default', 'dev', loader.getUserExtensionPath()]
    await loader.init(locations, ['metamodel', 'elements', 'rules'])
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
