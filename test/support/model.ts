/**
 * Makes the process-wide context that elements need, as the host process has it: importing this module is enough.
 * The core's classes and metamodel are there; `loadNotation` adds a notation's.
 */
import { readFileSync } from 'node:fs'
import 'tessaly/core/core.js'
import { MetamodelManager } from 'tessaly/core/metamodel-manager.js'
import { PreferenceManager } from 'tessaly/core/preference-manager.js'
import { Repository } from 'tessaly/core/project/repository.js'

const appFolder = new URL('../../app/', import.meta.url)

globalThis.app = {
  metamodels: new MetamodelManager(),
  preferences: new PreferenceManager(),
  repository: new Repository(),
} as typeof app

app.metamodels.register(readJson('resources/default/metamodel.json'))

/** The small notation for tests, which is also the shortest example of an extension. */
export const sketch = new URL('notation', import.meta.url).href

/** Registers the classes and the metamodel of a folder in `extensions/essential`, such as 'uml', or of any other. */
export async function loadNotation(folder: string): Promise<void> {
  const home = new URL(`${folder}/`, new URL('extensions/essential/', appFolder))
  app.metamodels.register(JSON.parse(readFileSync(new URL('metamodel.json', home), 'utf8')))
  await import(new URL('elements.js', home).href)
}

/** Reads a file of the application folder. */
export function readJson(path: string): any {
  return JSON.parse(readFileSync(new URL(path, appFolder), 'utf8'))
}
