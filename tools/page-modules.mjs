// The npm packages that windows use, each as one module that a browser can load, and the import map that finds them.
// Packages in CommonJS have only a default export there.
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'

const packages = [
  '@codemirror/commands',
  '@codemirror/lang-markdown',
  '@codemirror/language',
  '@codemirror/state',
  '@codemirror/view',
  '@dagrejs/dagre',
  '@lezer/highlight',
  'bidi-js',
  'codemirror',
  'ejs',
  'markdown-it',
  'mustache',
  'pdfkit',
  ...['Courier', 'CourierBold', 'CourierBoldOblique', 'CourierOblique'].map(standardFont),
  ...['Helvetica', 'HelveticaBold', 'HelveticaBoldOblique', 'HelveticaOblique'].map(standardFont),
  ...['TimesBold', 'TimesBoldItalic', 'TimesItalic', 'TimesRoman'].map(standardFont),
  'peggy',
  'saxes',
  'semver',
  'svg-to-pdfkit',
  'vanilla-colorful/hex-alpha-color-picker.js',
]

const root = path.join(import.meta.dirname, '..')
const target = path.join(root, 'app/src/static/modules')
const shims = path.join(import.meta.dirname, 'page-shims')
function standardFont(name) {
  return `pdfkit/standard-fonts/${name}`
}
const fileOf = name => `${name.replaceAll('/', '__').replace(/\.js$/, '')}.js`

const stampFile = path.join(target, 'stamp')

function stampOfSources() {
  const sources = [import.meta.filename, path.join(root, 'package-lock.json')].map(file => readFileSync(file))
  return createHash('sha1').update(Buffer.concat(sources)).digest('hex')
}

export const arePageModulesReady = () =>
  existsSync(stampFile) && readFileSync(stampFile, 'utf8') === stampOfSources()

/** Bundles again only when a package or this file has changed. */
export async function bundlePageModules() {
  if (arePageModulesReady()) return
  const stamp = stampOfSources()

  const { build } = await import('esbuild')
  rmSync(target, { recursive: true, force: true, maxRetries: 5 }) // on Windows somebody may still read there
  await build({
    entryPoints: packages.map(name => ({
      in: name === 'ejs' ? path.join(root, 'node_modules/ejs/lib/esm/ejs.js') : name, // its browser build can't include files
      out: fileOf(name).replace(/\.js$/, ''),
    })),
    outdir: target,
    absWorkingDir: root,
    alias: { 'node:fs': path.join(shims, 'fs.mjs'), 'node:path': path.join(shims, 'path.mjs') },
    external: ['#platform/*', 'tessaly/*'],
    bundle: true,
    splitting: true,
    minify: true,
    keepNames: true,
    format: 'esm',
    platform: 'browser',
    target: 'chrome130',
    logLevel: 'warning',
  })
  const imports = {
    'tessaly/': '/src/',
    '#platform/files.js': '/src/platform/files-page.js',
    ...Object.fromEntries(packages.map(name => [name, `/src/static/modules/${fileOf(name)}`])),
  }
  writeFileSync(path.join(target, 'import-map.json'), JSON.stringify({ imports }, null, 2))
  writeFileSync(stampFile, stamp) // last: what was stopped halfway is done again
}
