// Draws a sample with the host's joined script, and keeps beside it what Node has compiled for that.
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { compiledOf, runCompiled } from '../app/src/main-process/compiled-script.js'

const file = path.join(process.argv[2], 'svg-request.cjs')
const { exports, script } = runCompiled(file)
const folder = mkdtempSync(path.join(os.tmpdir(), 'tessaly-build-'))
const sample = path.join(import.meta.dirname, '../samples/library.mdj')
await exports.writeWithoutWindow(sample, '@Diagram', path.join(folder, 'image.svg'), folder)
rmSync(folder, { recursive: true })
writeFileSync(compiledOf(file), script.createCachedData())
