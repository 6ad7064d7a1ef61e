// Makes everything that runs out of everything that people write. Nothing happens when nothing changed.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { globSync } from './files.mjs'
import { generateTypes } from './generate-types.mjs'
import { joinedFiles, joinedFolder, joinModules } from './join-modules.mjs'
import { alone } from './lock.mjs'
import { iconFiles, makeIcons } from './make-icons.mjs'
import { arePageModulesReady, bundlePageModules } from './page-modules.mjs'
import { end } from './setup.mjs'

const root = path.join(import.meta.dirname, '..')
const stateFile = path.join(root, '.build/state.json')
const compilerMemory = path.join(root, '.build/tsbuildinfo')

/**
 * Answers the compiler's complaints, one a line. Files are written even then, so that one half-written file
 * holds up nobody. Who may not write here needs not, when everything is built.
 */
export async function build() {
  try {
    return await alone(async () => lastComplaints() ?? (await buildAll()))
  } catch (error) {
    if (!['EACCES', 'EPERM', 'EROFS'].includes(error.code)) throw error
    return lastComplaints() ?? end(`Something is left to build, but ${error.path} can't be written.`)
  }
}

/** Undefined when something has changed since. */
function lastComplaints() {
  if (!existsSync(stateFile) || !arePageModulesReady() || missingOutput() || !existsSync(joinedFolder)) return
  const { sources, complaints } = JSON.parse(readFileSync(stateFile, 'utf8'))
  return sources === stateOfSources() ? complaints : undefined
}

async function buildAll() {
  const sources = stateOfSources()
  await bundlePageModules()
  generateTypes()
  await makeIcons()
  removeOrphans()
  if (missingOutput()) rmSync(compilerMemory, { force: true }) // it would believe they are still there
  const complaints = compile()
  await joinModules()
  writeFileSync(stateFile, JSON.stringify({ sources, complaints }))
  return complaints
}

function compile() {
  const compiler = path.join(root, 'node_modules/typescript/bin/tsc')
  const { stdout, stderr } = spawnSync(process.execPath, [compiler, '-p', root, '--pretty', 'false'], {
    encoding: 'utf8',
    cwd: root,
  })
  return (stdout + stderr).split('\n').filter(Boolean)
}

const sourceFiles = () => [
  ...globSync(root, /^(app|bench|test|tools)\/.*((?<!\.gen\.d)\.ts|metamodel\.json)$|^tsconfig\.json$/),
  ...globSync(root, iconFiles),
  ...globSync(root, joinedFiles),
  ...globSync(root, /^tools\/(generate-types|make-icons)\.mjs$/),
]
const outputOf = source => source.replace(/\.ts$/, '.js')

function stateOfSources() {
  const hash = createHash('sha1')
  for (const file of sourceFiles()) hash.update(`${file} ${statSync(file).mtimeMs}\n`)
  return hash.digest('hex')
}

const missingOutput = () =>
  sourceFiles().some(file => /(?<!\.d)\.ts$/.test(file) && !existsSync(outputOf(file)))

/** Modules whose source is gone would still be found by tests and imports. */
function removeOrphans() {
  for (const map of globSync(root, /^(app\/(src|extensions)|bench|test|tools)\/.*\.js\.map$/)) {
    const output = map.slice(0, -'.map'.length)
    if (existsSync(output.replace(/\.js$/, '.ts')) || output.includes('/static/modules/')) continue
    rmSync(map)
    rmSync(output, { force: true })
  }
}

if (process.argv[1] === import.meta.filename) {
  const complaints = await build()
  if (complaints.length === 0) console.log('Built.')
  else {
    console.log(complaints.slice(0, 40).join('\n'))
    console.log(`\nBuilt, with ${complaints.length} complaints of the compiler.`)
    process.exitCode = 1
  }
}
