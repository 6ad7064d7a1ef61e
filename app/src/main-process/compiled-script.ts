import { existsSync, readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import path from 'node:path'
import { Script } from 'node:vm'

/**
 * Where the build keeps what Node had compiled of a script when it ran there. It is for that version alone: another one
 * may take it for its own, and crash.
 */
export const compiledOf = (file: string): string =>
  `${file}.${process.version}-${process.platform}-${process.arch}`

/** Runs a CommonJS file. What this Node compiled at the build isn't compiled again. */
export function runCompiled(file: string): { exports: any; script: Script } {
  const cachedData = existsSync(compiledOf(file)) ? readFileSync(compiledOf(file)) : undefined
  const text = `(function (module, require, __filename, __dirname) {${readFileSync(file, 'utf8')}\n})`
  const script = new Script(text, { filename: file, cachedData })
  const module = { exports: {} }
  script.runInThisContext()(module, createRequire(file), file, path.dirname(file))
  return { exports: module.exports, script }
}
