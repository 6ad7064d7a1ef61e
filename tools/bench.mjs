// npm run bench        runs every file of bench/, one after the other
// npm run bench shell  only those whose name contains the word; what contains "=" is a setting for them
// Each file prints its own lines with `measure` and `report` from bench/measure.ts.
import { spawnSync } from 'node:child_process'
import path from 'node:path'
import { globSync } from './files.mjs'
import { prepare } from './prepare.mjs'

const root = path.join(import.meta.dirname, '..')
const words = process.argv.slice(2)
const settings = words.filter(word => word.includes('='))
const wanted = words.filter(word => !word.includes('='))

await prepare()
for (const source of globSync(root, /^bench\/.*\.bench\.ts$/)) {
  const name = path.basename(source, '.bench.ts')
  if (wanted.length > 0 && !wanted.some(word => name.includes(word))) continue
  console.log(`\n${name}`)
  const script = source.replace(/\.ts$/, '.js')
  const { status } = spawnSync(process.execPath, ['--enable-source-maps', script, ...settings], {
    stdio: 'inherit',
  })
  if (status !== 0) process.exitCode = 1
}
