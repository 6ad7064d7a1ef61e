/** Checks project files one after the other, away from the host's own work. */
import { register } from 'node:module'
import { parentPort, workerData } from 'node:worker_threads'
import { textOf } from '../core/error-text.js'
import type { Failure } from '../core/validator.js'
import { basename, files } from '../platform/files.js'
import { MetadataManager } from './metadata-manager.js'

// The user's extensions lie elsewhere: they import from "tessaly/" all the same, and are modules without saying so.
const resolver = `export async function resolve(name, context, next) {
  const start = name.startsWith('tessaly/') ? { ...context, parentURL: ${JSON.stringify(import.meta.url)} } : context
  const found = await next(name, start)
  const isOwn = found.url.startsWith(${JSON.stringify(files.address(workerData.userPath))}) && found.url.endsWith('.js')
  return isOwn ? { ...found, format: 'module' } : found
}`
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
    return [{ id: '', ruleId: 'file', message: `${basename(file)} can't be checked: ${textOf(error)}` }]
  }
}
