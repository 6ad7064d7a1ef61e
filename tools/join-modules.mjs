// Joins the hundreds of modules that each window of the program loads: one file for the program, and one for all its
// extensions. They lie in app/.joined. At every module's address a small one hands on what the joined file holds, so
// whoever imports it gets the same classes.
import { spawnSync } from 'node:child_process'
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { globSync } from './files.mjs'

const app = path.join(import.meta.dirname, '../app')
/** What is joined besides the compiled modules. */
export const joinedFiles =
  /^app\/src\/static\/(\w+\.html|styles\/(?!icons).*\.css)$|^tools\/join-modules\.mjs$/
/** Holds the program's extensions; at this address there is no other module. */
const EXTENSIONS = '/extensions/joined.js'
export const joinedFolder = path.join(app, '.joined')

/** A module that can't be read, half-written perhaps, leaves the folder empty: then the page loads each by itself. */
export async function joinModules() {
  await joinFrame().catch(() => {}) // then the last one serves
  const fresh = `${joinedFolder}.new`
  rmSync(fresh, { recursive: true, force: true })
  mkdirSync(fresh)
  await writeJoined(fresh).catch(() => {
    rmSync(fresh, { recursive: true })
    mkdirSync(fresh)
  })
  const { atOnce, patiently } = await import('../app/src/platform/file-steps.js') // the compiler has made it
  rmSync(joinedFolder, { recursive: true, force: true, maxRetries: 5 })
  atOnce(patiently(['rename', fresh, joinedFolder]))
}

/** Browsers read the frame page from the disk, where a page's modules can't import others. */
async function joinFrame() {
  const { build } = await import('esbuild')
  const folder = path.join(app, 'src/static/frame')
  const entryPoints = [path.join(folder, 'frame.js')]
  await build({
    entryPoints,
    outfile: path.join(folder, 'joined.js'),
    bundle: true,
    format: 'iife',
    logLevel: 'silent',
  })
}

async function writeJoined(folder) {
  const { build } = await import('esbuild')
  const modules = readModules()
  const joined = divide(modules)
  const holderOf = new Map([...joined].flatMap(([holder, held]) => held.map(each => [each, holder])))
  for (const [address, holder] of holderOf) {
    const file = path.join(folder, address)
    mkdirSync(path.dirname(file), { recursive: true })
    if (address !== holder) writeFileSync(file, handOn(address, holder, modules))
  }
  const options = {
    bundle: true,
    minifyWhitespace: true, // but never names
    target: 'chrome130',
    logLevel: 'silent',
    metafile: true,
  }
  const results = await Promise.all(
    [...joined].map(([holder, held]) =>
      build({
        ...options,
        stdin: { contents: exportAll(holder, held, modules), resolveDir: app },
        outfile: path.join(folder, holder),
        plugins: [modulesOf(holder, holderOf, modules)],
        format: 'esm',
        sourcemap: 'linked',
      }),
    ),
  )
  await build({
    ...options,
    entryPoints: globSync(app, /^src\/static\/styles\/tessaly-\w+\.css$/),
    outdir: path.join(folder, 'src/static/styles'),
    external: ['*.woff2'],
  })
  const packages = results.flatMap(({ metafile }) =>
    Object.values(metafile.outputs).flatMap(each => each.imports),
  )
  await joinHost(build, options, path.join(folder, 'svg-request.cjs'), modules)
  spawnSync(process.execPath, [path.join(import.meta.dirname, 'compile-ahead.mjs'), folder])
  for (const name of ['dark.html', 'light.html', 'model.html'])
    writeFileSync(
      path.join(folder, 'src/static', name),
      pageLoading(
        name,
        joined.keys(),
        packages.map(each => each.path),
      ),
    )
}

/** By address: each module's text, what it imports at once, what it exports, and whose exports it passes on. */
function readModules() {
  const files = globSync(app, /^(src|extensions\/(essential|default))\/.*\.js$/)
  return new Map(
    files.map(file => {
      const address = addressOf(file)
      const text = readFileSync(file, 'utf8')
      const find = pattern => [...text.matchAll(pattern)].map(([, found]) => found)
      const exports = [
        ...find(/^export (?:async )?(?:function\*?|class|const|let) (\w+)/gm),
        ...find(/^export \{(.*)\}/gm).flatMap(names => names.match(/\w+(?=\s*(,|$))/g) ?? []),
      ]
      const addresses = pattern => find(pattern).map(name => resolve(name, address))
      const imports = addresses(/^(?:im|ex)port (?:.* from )?'(.+)';$/gm)
      return [address, { text, exports, imports, passedOn: addresses(/^export \* from '(.+)';$/gm) }]
    }),
  )
}

const addressOf = file => file.slice(app.length).replaceAll('\\', '/')

function resolve(name, importer) {
  if (name.startsWith('.')) return path.posix.join(path.posix.dirname(importer), name)
  return name === '#platform/files.js' ? '/src/platform/files-page.js' : name.replace(/^tessaly\//, '/src/')
}

const isStart = address => /^\/extensions\/\w+\/[^/]+\/(elements|main)\.js$/.test(address)

/** Which modules go into which joined file: what the program or the start of an extension needs of its own folder. */
function divide(modules) {
  const taken = new Set()
  const take = (address, folder) => {
    if (taken.has(address) || !address.startsWith(folder) || !modules.has(address)) return []
    taken.add(address)
    return [address, ...modules.get(address).imports.flatMap(each => take(each, folder))]
  }
  const ofExtensions = [...modules.keys()]
    .filter(isStart)
    .flatMap(start => take(start, `${path.posix.dirname(start)}/`))
  const needed = ofExtensions.flatMap(each => modules.get(each).imports)
  const ofProgram = ['/src/index.js', ...needed].flatMap(each => take(each, '/src/'))
  return new Map([
    ['/src/index.js', ofProgram],
    [EXTENSIONS, ofExtensions],
  ])
}

const nameWithin = (name, address) => `${address.replace(/\W/g, '_')}_${name}`

/** What a joined file exports: the names of the module at its address, and all others with their modules' addresses. */
function exportAll(holder, held, modules) {
  const all = held.map(address => {
    const names = modules.get(address).exports.map(name => `${name} as ${nameWithin(name, address)}`)
    return `export { ${names.join(', ')} } from '${address}'`
  })
  const own =
    holder === EXTENSIONS
      ? exportStarts(held.filter(isStart))
      : `export * from '${holder}'; globalThis.joinedExtensions = () => import('${EXTENSIONS}')`
  return [own, ...all].join('\n')
}

/** By their addresses, for the loader of extensions. */
function exportStarts(starts) {
  const imports = starts.map((address, i) => `import * as start${i} from '${address}'`)
  const entries = starts.map((address, i) => `'${address}': start${i}`)
  return `${imports.join('\n')}\nexport const starts = { ${entries.join(', ')} }`
}

function handOn(address, holder, modules) {
  const { exports, passedOn } = modules.get(address)
  const names = exports.map(name => `${nameWithin(name, address)} as ${name}`)
  const others = passedOn.map(each => `export * from '${each}'`)
  return [`export { ${names.join(', ')} } from '${holder}'`, ...others].join('\n')
}

/** Takes in the modules of this joined file, and what hands on those of the others. */
const modulesOf = (holder, holderOf, modules) => ({
  name: 'joined modules',
  setup(build) {
    build.onResolve({ filter: /.*/ }, ({ path: name, importer, kind }) => {
      const address = resolve(name, importer && addressOf(importer))
      const isOtherFile = holderOf.get(address) === address && address !== holder
      const external = !holderOf.has(address) || isOtherFile || kind === 'dynamic-import'
      return external ? { path: address, external } : { path: path.join(app, address) }
    })
    build.onLoad({ filter: /.*/ }, ({ path: file }) => {
      const address = addressOf(file)
      const owner = holderOf.get(address)
      const contents = owner === holder ? forPage(address, modules) : handOn(address, owner, modules)
      return { contents, resolveDir: path.dirname(file) }
    })
  },
})

/** In the host's joined file. */
const urlOf = address =>
  `require('node:url').pathToFileURL(require('node:path').join(__dirname, '..${address}')).href`

/** What draws SVG files for the command line, with all notations: the host is done before it had found the modules. */
function joinHost(build, options, outfile, modules) {
  const addresses = [...modules.keys()].filter(each =>
    /^\/extensions\/essential\/[^/]+\/elements\.js$/.test(each),
  )
  const entries = addresses.map((each, i) => `[${urlOf(each)}]: start${i}`)
  const contents = `export * from '/src/main-process/svg-request.js'
    ${addresses.map((each, i) => `import * as start${i} from '${each}'`).join('\n')}
    globalThis.joinedExtensions = async () => ({ starts: { ${entries.join(', ')} } })`
  const resolveOwn = {
    name: 'modules of the host',
    setup(build) {
      build.onResolve({ filter: /^(\/src|\/extensions|tessaly|#platform)\// }, ({ path: name }) => {
        const address = name
          .replace(/^tessaly\//, '/src/')
          .replace('#platform/files.js', '/src/platform/files-node.js')
        return path.isAbsolute(address) && modules.has(address)
          ? { path: path.join(app, address) }
          : undefined
      })
      // Pictures need neither grammars nor automatic layout.
      build.onResolve(
        { filter: /^(peggy|@dagrejs\/dagre)$/ },
        async ({ path: name, pluginData, ...place }) => {
          if (pluginData) return undefined
          return { ...(await build.resolve(name, { ...place, pluginData: 'once' })), sideEffects: false }
        },
      )
      build.onLoad({ filter: /\.js$/ }, ({ path: file }) => {
        const address = addressOf(file)
        if (!modules.has(address)) return undefined
        const contents = withOwnNames(modules.get(address).text)
          .replaceAll('import.meta.dirname', `(__dirname + '/..${path.posix.dirname(address)}')`)
          .replaceAll('import.meta.url', urlOf(address))
        return { contents, resolveDir: path.dirname(file) }
      })
    },
  }
  return build({
    ...options,
    stdin: { contents, resolveDir: app },
    outfile,
    plugins: [resolveOwn],
    minifyIdentifiers: true,
    format: 'cjs',
    platform: 'node',
    target: 'node20',
    external: ['vanilla-colorful/*'],
  })
}

/** Joining renames what has the same name in two modules, but a class's name belongs to the file format. */
const withOwnNames = text =>
  text.replace(
    /^(?:export )?class (\w+).*\{/gm,
    "$& static { Object.defineProperty(this, 'name', { value: '$1' }) }",
  )

const forPage = (address, modules) =>
  withOwnNames(modules.get(address).text)
    .replace(/^if \(globalThis\.HTMLElement\)\s+await import\((.+)\);$/gm, 'import $1;') // here is a page
    .replaceAll('import.meta.url', `new URL('${address}', location).href`)

/** What several packages share lies in modules of its own. */
const partsOf = address =>
  [...readFileSync(path.join(app, address), 'utf8').matchAll(/\b(?:from|import)"(\.\/[^"]+)"/g)].map(
    ([, name]) => path.posix.join(path.posix.dirname(address), name),
  )

/** The page fetches at once what its modules would ask for one after the other. */
function pageLoading(name, starts, packages) {
  const { imports } = JSON.parse(readFileSync(path.join(app, 'src/static/modules/import-map.json'), 'utf8'))
  const addresses = new Set([...starts, ...packages.map(name => imports[name]).filter(Boolean)])
  for (const address of addresses) // a set goes on with what is added meanwhile
    if (address.includes('/modules/')) for (const part of partsOf(address)) addresses.add(part)
  const links = [...addresses].map(each => `<link rel="modulepreload" href="${each}">`)
  const page = readFileSync(path.join(app, 'src/static', name), 'utf8')
  return page.replace('<script type="module"', `${links.join('\n    ')}\n    $&`)
}
