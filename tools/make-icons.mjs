// Writes the style sheet of all icons from the drawings of the program and of each notation.
// Another one goes with the HTML docs; it holds the colours of both themes.
// A drawing is our own, or the name of one in the open icon set. Each icon is a mask, so it takes the text's colour.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { globSync } from './files.mjs'

const root = path.join(import.meta.dirname, '..')
const openSet = path.join(root, 'node_modules/@tabler/icons')
const outlines = path.join(openSet, 'icons/outline')
const styles = path.join(root, 'app/src/static/styles')
const target = path.join(styles, 'icons.css')
const siteTarget = path.join(
  root,
  'app/extensions/default/html-export/resources/html/assets/icon-font/icons.css',
)

const STROKE = 1.2 // in pixels of a small icon

export const iconFiles = /^app\/(src\/static|extensions\/\w+\/[\w-]+)\/icons\/[\w-]+\.mjs$/

/** Style class → drawing, kind and sheet; the kind gives the colour. */
async function readDrawings() {
  const icons = new Map()
  for (const file of globSync(root, iconFiles)) {
    const sheet = path.basename(file, '.mjs')
    if (sheet === 'shapes') continue
    for (const [kind, list] of Object.entries(await import(pathToFileURL(file)))) {
      for (const [names, drawing] of Object.entries(list)) {
        for (const name of names.split(' ')) {
          icons.set(kind === 'tool' ? `icon-tool-${name}` : `icon-${name}`, { drawing, kind, sheet })
        }
      }
    }
  }
  return icons
}

const open = (size, width) =>
  `<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 ${size} ${size}' fill='none' stroke='black' ` +
  `stroke-width='${width}' stroke-linecap='round' stroke-linejoin='round'>`

function pictureOf(drawing) {
  if (drawing.startsWith('<')) return `${open(16, STROKE)}${drawing}</svg>`
  const source = readFileSync(path.join(outlines, `${drawing}.svg`), 'utf8')
  const shapes = [...source.matchAll(/ d="([^"]+)"/g)].map(([, data]) => data).slice(1) // the first is the empty square
  return `${open(24, STROKE * 1.5)}<path d='${shapes.join('')}'/></svg>`
}

/** Read late: this module loads before the packages are installed. */
const writeHead =
  () => `/* Written by tools/make-icons.mjs from the drawings in the folders "icons". Many are from Tabler Icons:

${readFileSync(path.join(openSet, 'LICENSE'), 'utf8').trim()} */

.tessaly-icon {
  display: inline-block;
  flex: none;
  width: 16px;
  height: 16px;
}

/* The element itself stays free for the small pictures of stereotypes. */
.tessaly-icon::before {
  content: "";
  display: block;
  height: 100%;
  forced-color-adjust: preserve-parent-color; /* or a contrast theme takes the background away */
  background: currentColor;
  mask: var(--shape, linear-gradient(transparent)) var(--place, center) / var(--size, contain) no-repeat;
}
`

const states = `
.icon-tool-validation-ok {
  color: var(--ok);
}

.icon-tool-validation-error {
  color: var(--error);
}
`

/** The colours of the kinds, which follow the reader's preference. */
function siteColors() {
  const [light, dark] = ['light', 'dark'].map(theme => {
    const sheet = readFileSync(path.join(styles, `tessaly-${theme}.css`), 'utf8')
    return new Map([...sheet.matchAll(/(--icon-\w+): ([^;]+);/g)].map(([, name, color]) => [name, color]))
  })
  const lines = [...light].map(([name, color]) => `  ${name}: light-dark(${color}, ${dark.get(name)});`)
  return `:root {\n${lines.join('\n')}\n}\n`
}

/**
 * The pictures of one file below each other in one picture: a browser takes over a millisecond for each picture, and a
 * window starts with dozens of icons.
 */
function sheetOf(name, icons) {
  const drawings = [
    ...new Set(icons.filter(([, { sheet }]) => sheet === name).map(([, icon]) => icon.drawing)),
  ]
  const pictures = drawings.map((drawing, i) =>
    pictureOf(drawing).replace('<svg', `<svg y='${i}' width='1' height='1'`),
  )
  const all = `<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 1 ${drawings.length}'>${pictures.join('')}</svg>`
  return { drawings, rule: `  --sheet-${name}: url("data:image/svg+xml,${all}");` }
}

export async function makeIcons() {
  const head = writeHead()
  const icons = [...(await readDrawings())]
  const sheets = new Map(icons.map(([, { sheet }]) => [sheet, sheetOf(sheet, icons)]))
  const inSheet = ({ drawing, sheet }) => {
    const { drawings } = sheets.get(sheet)
    const place = (100 * drawings.indexOf(drawing)) / Math.max(drawings.length - 1, 1)
    return `--shape: var(--sheet-${sheet});\n  --place: center ${place}%;\n  --size: auto ${100 * drawings.length}%;`
  }
  const alone = ({ drawing }) => `--shape: url("data:image/svg+xml,${pictureOf(drawing)}");`
  const rulesOf = (list, shapeOf) =>
    list
      .map(([name, icon]) => {
        const color = icon.kind === 'tool' ? '' : `\n  color: var(--icon-${icon.kind});`
        return `.${name} {${color}\n  ${shapeOf(icon)}\n}`
      })
      .join('\n\n')
  const elements = icons.filter(([, { kind }]) => kind !== 'tool')
  const rules = [...sheets.values()].map(({ rule }) => rule)
  writeFileSync(target, `${head}${states}\n:root {\n${rules.join('\n')}\n}\n\n${rulesOf(icons, inSheet)}\n`)
  mkdirSync(path.dirname(siteTarget), { recursive: true })
  writeFileSync(siteTarget, `${head}\n${siteColors()}\n${rulesOf(elements, alone)}\n`)
}
