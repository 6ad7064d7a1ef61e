// The fields of elements stand in the metamodel files only. This writes them down once more for the compiler:
//   Fields.UMLClass   the fields that the metaclass UMLClass itself declares; the class merges with it
//   Made.UMLArtifact  an element of a metaclass that has no class of its own
//   TypeTable         the classes that `type` answers by name
//   ClassName         the names of all metaclasses

import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { globSync } from './files.mjs'

const root = path.join(import.meta.dirname, '..')
const target = path.join(root, 'app/src/types.gen.d.ts')

const primitives = {
  String: 'string',
  Integer: 'number',
  Real: 'number',
  Boolean: 'boolean',
  Image: 'string',
}

export function generateTypes() {
  const homes = findClasses()
  const metaclasses = readMetaclasses()
  const isMade = name => !homes.has(name) && metaclasses.has(name)
  const written = name => (homes.has(name) ? `import('${homes.get(name)}').${name}` : 'any')
  const named = name => (isMade(name) ? `Made.${name}` : written(name))
  const typeOf = {
    prim: type => primitives[type] ?? 'string',
    enum: () => 'string',
    ref: type => `${named(type)} | null`,
    refs: type => `${named(type)}[]`,
    obj: type => `${named(type)} | null`,
    objs: type => `${named(type)}[]`,
    var: () => `string | number | boolean | ${named('Element')} | null`,
    custom: named,
  }
  const lines = [
    '// Made from the metamodel files by tools/generate-types.mjs.',
    'declare namespace Fields {',
  ]
  for (const [name, { attributes = [] }] of metaclasses) {
    lines.push(`  interface ${name} {`)
    for (const { name, kind, type, embedded } of attributes) {
      // Constructors make the embedded parts, so that they are always there.
      lines.push(`    ${name}: ${embedded ? named(type) : typeOf[kind](type)}`)
    }
    lines.push('  }')
  }
  const made = [...metaclasses.keys()].filter(isMade)
  lines.push('}', 'declare namespace Made {')
  for (const name of made)
    lines.push(`  type ${name} = ${named(metaclasses.get(name).super)} & Fields.${name}`)
  lines.push('}', 'interface TypeTable {')
  for (const [name, home] of homes) lines.push(`  ${name}: typeof import('${home}').${name}`)
  for (const name of made) lines.push(`  ${name}: new () => Made.${name}`)
  lines.push('  [name: string]: any', '}')
  lines.push(`type ClassName = '${[...metaclasses.keys()].join("' | '")}'`, '')
  const text = lines.join('\n')
  if (!existsSync(target) || readFileSync(target, 'utf8') !== text) writeFileSync(target, text)
}

function readMetaclasses() {
  const files = globSync(
    root,
    /^(app\/resources\/default|app\/extensions\/\w+\/\w+|test\/support\/notation)\/metamodel\.json$/,
  )
  const entries = files.flatMap(file => Object.entries(JSON.parse(readFileSync(file, 'utf8'))))
  return new Map(entries.filter(([, { kind }]) => kind === 'class'))
}

/** Class name → the module that exports it, as seen from the generated file. */
function findClasses() {
  const homes = new Map()
  for (const file of globSync(root, /^app\/(src\/core|extensions\/essential)\/.*(?<!\.d)\.ts$/)) {
    const home = path.relative(path.dirname(target), file).replace(/\.ts$/, '.js').replaceAll('\\', '/')
    for (const [, name] of readFileSync(file, 'utf8').matchAll(/^export (?:abstract )?class (\w+)/gm)) {
      homes.set(name, home.startsWith('.') ? home : `./${home}`)
    }
  }
  return homes
}

if (process.argv[1] === import.meta.filename) generateTypes()
