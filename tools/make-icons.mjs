// Writes the style sheet of all icons from the drawings of the program and of each notation.
// A drawing is our own, or the name of one in the open icon set. Each icon is a mask, so it takes the text's colour.
import { readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { globSync } from './files.mjs'

const root = path.join(import.meta.dirname, '..')
const outlines = path.join(root, 'node_modules/@tabler/icons/icons/outline')
const target = path.join(root, 'app/src/static/styles/icons.css')

const STROKE = 1.2 // in pixels of a small icon

export const iconFiles = /^app\/(src\/static|extensions\/\w+\/[\w-]+)\/icons\/[\w-]+\.mjs$/

/** Style class → drawing and kind; the kind gives the colour. */
async function readDrawings() {
  const icons = new Map()
  for (const file of globSync(root, iconFiles)) {
    if (path.basename(file) === 'shapes.mjs') continue
    for (const [kind, list] of Object.entries(await import(pathToFileURL(file)))) {
      for (const [names, drawing] of Object.entries(list)) {
        for (const name of names.split(' ')) {
          icons.set(kind === 'tool' ? `icon-tool-${name}` : `icon-${name}`, { drawing, kind })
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

const head = `/* Written by tools/make-icons.mjs from the drawings in the folders "icons". */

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
  background: currentColor;
  mask: var(--shape, linear-gradient(transparent)) center / contain no-repeat;
}

.icon-tool-validation-ok {
  color: var(--ok);
}

.icon-tool-validation-error {
  color: var(--error);
}
`

export async function makeIcons() {
  const rules = [...(await readDrawings())].map(([name, { drawing, kind }]) => {
    const color = kind === 'tool' ? '' : `\n  color: var(--icon-${kind});`
    return `.${name} {${color}\n  --shape: url("data:image/svg+xml,${pictureOf(drawing)}");\n}`
  })
  writeFileSync(target, `${head}\n${rules.join('\n\n')}\n`)
}
