// npm test             builds what changed and runs every test
// npm test core/point  only the files whose path contains one of these texts
import { spawn } from 'node:child_process'
import { availableParallelism } from 'node:os'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { globSync } from './files.mjs'
import { prepare } from './prepare.mjs'

// Programs that are tested beside each other would share that folder, and wait for each other.
delete process.env.TESSALY_DATA

const root = path.join(import.meta.dirname, '..')
const wanted = process.argv.slice(2)

const complaints = await prepare()
const files = globSync(root, /^test\/.*\.test\.ts$/)
  .map(file => file.replace(/\.ts$/, '.js'))
  .filter(file => wanted.length === 0 || wanted.some(text => path.relative(root, file).includes(text)))

const flags = [
  '--enable-source-maps',
  '--test',
  '--test-timeout=600000', // only against waiting for ever: the machine may be busy with something else
  // A window's test keeps several processes busy.
  `--test-concurrency=${Math.max(1, Math.floor(availableParallelism() / 2))}`,
  `--test-reporter=${pathToFileURL(path.join(import.meta.dirname, 'test-report.mjs'))}`,
]
const status = files.length === 0 ? 1 : await run([...flags, ...files])
if (files.length === 0) console.log('No test files.')
if (complaints.length > 0) {
  console.log(`\nThe compiler complains (npm run check shows all):\n${complaints.slice(0, 5).join('\n')}`)
}
process.exitCode = status || (complaints.length > 0 && wanted.length === 0 ? 1 : 0)

function run(values) {
  const child = spawn(process.execPath, values, { cwd: root, stdio: 'inherit' })
  return new Promise(resolve => child.on('close', status => resolve(status ?? 1)))
}
