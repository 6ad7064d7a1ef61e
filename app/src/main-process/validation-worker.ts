/** Checks project files one after the other, away from the host's own work. */
import { register } from 'node:module'
import { parentPort, workerData } from 'node:worker_threads'
import type { Failure } from '../core/validator.js'
import { basename } from '../platform/files.js'
import { MetadataManager } from './metadata-manager.js'

// The user's extensions lie elsewhere and still import from "tessaly/".
const resolver = `export const resolve = (name, context, next) =>
  next(name, name.startsWith('tessaly/') ? { ...context, parentURL: ${JSON.stringify(import.meta.url)} } : context)`
register(`data:text/javascript,${encodeURIComponent(resolver)}`)

const metadata = new MetadataManager(workerData.appPath, workerData.userPath)
globalThis.app = metadata as unknown as typeof app
await metadata.loadExtensions()

parentPort!.on('message', (file: string) => parentPort!.postMessage(check(file)))

function check(file: string): Failure[] {
  try {
    metadata.loadFromFile(file)
    return metadata.validate()
  } catch (error) {
    const reason = error instanceof Error ? error.message : String(error)
    return [{ id: '', ruleId: 'file', message: `${basename(file)} can't be checked: ${reason}` }]
  }
}
