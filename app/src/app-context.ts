import type { MetamodelManager } from './core/metamodel-manager.js'
import type { PreferenceManager } from './core/preference-manager.js'
import type { Repository } from './core/repository.js'

/** The application object of a window, reachable everywhere as `app`. */
export interface AppContext {
  metamodels: MetamodelManager
  preferences: PreferenceManager
  repository: Repository
  [member: string]: any
}
