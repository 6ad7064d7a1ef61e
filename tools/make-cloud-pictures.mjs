// Draws the pictures of the cloud notations, which lie in app/resources/assets. Each folder there has a list in
// tools/cloud-pictures: headings are categories, and each line has the names of a picture and then its symbol, which
// is a drawing of the open icon set or letters that people know. Vendors don't allow copies of their pictures, so
// nothing here resembles those, and the set's drawings of brands stay out.
//
//   npm run build && node tools/make-cloud-pictures.mjs
import { copyFileSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { openSync } from 'fontkit'

const root = path.join(import.meta.dirname, '..')
const iconSet = path.join(root, 'node_modules/@tabler/icons')
const font = openSync(path.join(root, 'app/resources/fonts/Inter/Inter-Bold.ttf'))
const target = path.join(root, 'app/resources/assets')

/** How the pictures of each folder look, and how large diagrams show them. */
const folders = {
  'aws/group-icons': { look: plate, size: 32 },
  'aws/service-icons': { look: tile, size: 48 },
  'aws/resource-icons': { look: lines, size: 48 },
  'aws/general-icons': { look: lines, size: 48 },
  'gcp/users-and-devices': { look: lines, size: 48 },
  'gcp/products': { look: tile, size: 32 },
  'gcp/services': { look: lines, size: 32 },
  'gcp/expanded-icons': { look: lines, size: 24 },
}

const colors = {
  // The frames of groups
  black: '#000000',
  squid: '#232F3E',
  galaxy: '#8C4FFF',
  cosmos: '#E7157B',
  smile: '#ED7100',
  endor: '#7AA116',
  orbit: '#01A88D',
  // Categories, dark enough for white lines
  general: '#232F3E',
  compute: '#C2570C',
  containers: '#C2570C',
  media: '#C2570C',
  storage: '#4D7C0F',
  things: '#4D7C0F',
  database: '#2F55D4',
  development: '#2F55D4',
  network: '#7440E0',
  analytics: '#7440E0',
  integration: '#C21D6B',
  management: '#C21D6B',
  security: '#C5303E',
  business: '#C5303E',
  learning: '#067A6B',
  migration: '#067A6B',
  workplace: '#067A6B',
}

function lines(symbol, color) {
  return `viewBox="0 0 24 24">${draw(symbol, color)}`
}

function tile(symbol, color, corners = ' rx="5"') {
  const ground = `<rect x="-2" y="-2" width="28" height="28"${corners} fill="${color}"/>`
  return `viewBox="-2 -2 28 28">${ground}${draw(symbol, '#fff')}`
}

/** Fits into the corner of a frame. */
function plate(symbol, color) {
  return tile(symbol, color, '')
}

function draw(symbol, color) {
  if (symbol.startsWith('"')) return `<path fill="${color}" d="${outline(symbol.slice(1, -1))}"/>`
  if (symbol.startsWith('brand-')) throw new Error(`${symbol} is somebody's mark`)
  const source = readFileSync(path.join(iconSet, 'icons/outline', `${symbol}.svg`), 'utf8')
  const shapes = Array.from(source.matchAll(/ d="([^"]+)"/g), ([, data]) => data).slice(1) // the first is the empty square
  const pen = 'fill="none" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"'
  return `<path ${pen} stroke="${color}" d="${shapes.join('')}"/>`
}

/** Letters as shapes, since texts look different in every viewer. */
function outline(text) {
  const { glyphs, positions, bbox } = font.layout(text)
  const scale = Math.min(23 / bbox.width, 13 / bbox.height)
  let x = -(bbox.minX + bbox.maxX) / 2
  const y = -(bbox.minY + bbox.maxY) / 2
  return glyphs
    .map(({ path }, index) => {
      const placed = path.translate(x, y).scale(scale, -scale).translate(12, 12)
      x += positions[index].xAdvance
      return placed.toSVG().replace(/\d+\.\d+/g, number => String(Math.round(number * 10) / 10))
    })
    .join('')
}

/** All pictures as SVG texts, by folder and file. */
export function drawPictures() {
  const pictures = new Map()
  for (const [folder, { look, size }] of Object.entries(folders)) {
    let color
    const list = readFileSync(path.join(import.meta.dirname, 'cloud-pictures', `${folder}.txt`), 'utf8')
    for (const line of list.split('\n').filter(Boolean)) {
      const names = line.split(/ +/)
      const symbol = names.pop()
      if (names.length === 0) color = colors[symbol]
      for (const name of names) {
        const file = `${folder}/${name}${path.extname(name) === '.png' ? '' : '.svg'}`
        if (!color || pictures.has(file)) throw new Error(`${file} has no colour, or stands there twice`)
        const head = `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}"`
        pictures.set(file, `${head} ${look(symbol, color)}</svg>\n`)
      }
    }
  }
  return pictures
}

/** Four times as large as diagrams show them, so that they stay sharp. */
async function paint(pictures) {
  const { openPage } = await import('../test/support/driver.js')
  const { Shell } = await import('../app/src/platform/shell.js')
  const page = await openPage()
  for (const [file, svg] of pictures) {
    const data = await page.run(async svg => {
      const image = new Image()
      image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`
      await image.decode()
      const canvas = document.createElement('canvas')
      canvas.width = canvas.height = image.width * 4
      canvas.getContext('2d').drawImage(image, 0, 0, canvas.width, canvas.height)
      return canvas.toDataURL().split(',')[1]
    }, svg)
    writeFileSync(path.join(target, file), data, 'base64')
  }
  await Shell.running.end()
}

if (process.argv[1] === import.meta.filename) {
  const pictures = [...drawPictures()]
  for (const folder of Object.keys(folders)) {
    rmSync(path.join(target, folder), { recursive: true, force: true })
    mkdirSync(path.join(target, folder), { recursive: true })
  }
  copyFileSync(path.join(iconSet, 'LICENSE'), path.join(target, 'LICENSE-tabler-icons.txt'))
  const isPainted = ([file]) => file.endsWith('.png')
  for (const [file, svg] of pictures.filter(each => !isPainted(each)))
    writeFileSync(path.join(target, file), svg)
  await paint(pictures.filter(isPainted))
}
