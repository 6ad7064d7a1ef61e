// Types, format and lint, side by side: everything that can be said about the sources without running them.
import { spawn } from 'node:child_process'
import path from 'node:path'
import { generateTypes } from './generate-types.mjs'
import { alone } from './lock.mjs'
import { ensurePackages } from './setup.mjs'

const root = path.join(import.meta.dirname, '..')
const paths = process.argv.slice(2) // only these, when given

ensurePackages()
// Has to end before the compiler starts, which reads the generated types; the build writes the
// same file under `alone` too.
await alone(generateTypes)
const types = [
  'typescript/bin/tsc',
  '-p',
  root,
  '--noEmit',
  '--tsBuildInfoFile',
  path.join(root, '.build/check.tsbuildinfo'),
]
/**
 * Given paths narrow only this check; the types are checked for the whole project.
 */
const style = [
  '@biomejs/biome/bin/biome',
  'check',
  '--max-diagnostics=20',
  '--diagnostic-level=warn',
  '--error-on-warnings',
  ...(paths.length ? paths : ['.']),
]
/**
 * Results keep this order, types first, even when style is done earlier.
 */
const results = await Promise.all([types, style].map(run))
for (const { output } of results) process.stdout.write(output)
process.exitCode = results.some(({ status }) => status !== 0) ? 1 : 0

function run([program, ...values]) {
  const child = spawn(process.execPath, [path.join(root, 'node_modules', program), ...values], { cwd: root })
  let output = ''
  for (const stream of [child.stdout, child.stderr])
    stream.setEncoding('utf8').on('data', text => (output += text))
  // Waits for 'close', which comes after both streams have ended, so no output is lost.
  return new Promise(resolve => child.on('close', status => resolve({ status, output })))
}
