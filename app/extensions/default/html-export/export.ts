import { type Canvas, NodeView, type Rect } from 'tessaly/core/core.js'
import type { Diagram } from 'tessaly/core/diagram.js'
import type { Element } from 'tessaly/core/element.js'
import { textOf } from 'tessaly/core/error-text.js'
import { isA } from 'tessaly/core/globals.js'
import { isInside, ptInRect } from 'tessaly/core/graphics/coord.js'
import { getSVGImageData, readyToExport } from 'tessaly/engine/export/diagram-image.js'
import { files, join, type NewFile } from 'tessaly/platform/files.js'
import { escapeHtml, filters, icon, link, toUrl } from './filters.js'
import { renderBulk } from './render.js'
import { propertiesOf, propertyColumns, sectionsOf } from './sections.js'

/** An area of a picture is at least as wide and high as this: arrows are thin. */
const THINNEST = 10

/** A diagram as its page shows it: the SVG text, its size, and where its elements stand, the ones on top first. */
interface Picture {
  svg: string
  width: number
  height: number
  areas: { model: Element; corners: number[] }[]
}

/**
 * Writes the open project as pages that need nothing but a browser. What fails is left out, and told at the end.
 * Everything is made in one turn, so that no edit comes between two pages.
 */
export async function exportToHTML(folder: string, withDiagrams: boolean): Promise<void> {
  const diagrams: Diagram[] = withDiagrams ? app.repository.getInstancesOf('Diagram') : []
  await readyToExport(diagrams)
  const failures: unknown[] = []
  const fail = (error: unknown) => {
    console.error('A part of the HTML docs is left out', error)
    failures.push(error)
  }
  const pictures = new Map<Element, Picture>()
  for (const diagram of diagrams) {
    try {
      pictures.set(diagram, draw(diagram))
    } catch (error) {
      fail(error)
    }
  }
  const site = [...readAssets(), ...renderPages(pictures, fail)]
  for (const [diagram, { svg }] of pictures)
    site.push({ path: `diagrams/${filters.toFilename(diagram)}.svg`, content: svg })
  files.makeFolder(join(folder, 'diagrams'))
  await files.writeAll(folder, site)
  if (failures.length > 0)
    throw new Error(`Pages and pictures left out: ${failures.length}. ${textOf(failures[0])}`)
}

function renderPages(pictures: Map<Element, Picture>, fail: (error: unknown) => void): NewFile[] {
  const project = app.project.getProject()
  const more = { pictures, escapeHtml, icon, link, isA, sectionsOf, propertiesOf, propertyColumns, groups }
  const data = { element: project, ...filters, ...more }
  const pages: NewFile[] = []
  const keep = (error: unknown, page?: NewFile) => (page ? pages.push(page) : fail(error))
  renderBulk('frame', () => 'index.html', [project], data, keep)
  for (const name of ['navigation', 'diagrams', 'element_index'])
    renderBulk(name, () => `contents/${name}.html`, [project], data, keep)
  renderBulk('element', element => `contents/${toUrl(element)}`, '@Model', data, keep)
  return pages
}

function draw(diagram: Diagram): Picture {
  const picture: Picture = { svg: '', width: 0, height: 0, areas: [] }
  picture.svg = getSVGImageData(diagram, (frame, canvas) => {
    Object.assign(picture, { width: frame.getWidth(), height: frame.getHeight() })
    picture.areas = fromTheTop(diagram, canvas).flatMap(view =>
      areasOf(view).map(({ x1, y1, x2, y2 }) => ({
        model: view.model!,
        corners: [x1 - frame.x1, y1 - frame.y1, x2 - frame.x1, y2 - frame.y1].map(Math.round),
      })),
    )
  })
  return picture
}

/** What a click may lead to, in the order in which it is asked: what lies on top, or shows through it. */
function fromTheTop({ ownedViews }: Diagram, canvas: Canvas): NodeView[] {
  const views = ownedViews.filter(
    (view): view is NodeView => view instanceof NodeView && view.visible && isA(view.model, 'Model'),
  )
  const order = views.reverse().sort((a, b) => b.selectZIndex - a.selectZIndex)
  const boxes = new Map(order.map(view => [view, view.getBoundingBox()]))
  const sizeOf = (view: NodeView) => boxes.get(view)!.getWidth() * boxes.get(view)!.getHeight()
  const isSeenThrough = (view: NodeView) => {
    const { x, y } = boxes.get(view)!.getCenter()
    return view.isOverlay() || !view.coversPoint(canvas, x, y)
  }
  for (const around of order.filter(isSeenThrough).sort((a, b) => sizeOf(a) - sizeOf(b))) {
    const last = order.findLastIndex(
      each => each !== around && isInside(boxes.get(each)!, boxes.get(around)!),
    )
    const place = order.indexOf(around)
    if (last > place) order.splice(last, 0, ...order.splice(place, 1))
  }
  return order
}

/** A view can be clicked in its box, though it may be a mere line, and on the texts that stand beside that. */
function areasOf(view: NodeView): Rect[] {
  const box = view.getBoundingBox()
  const texts = view.subViews.filter(each => each.visible).map(each => each.getBoundingBox())
  box.expand(Math.max(0, THINNEST - Math.min(box.getWidth(), box.getHeight())) / 2)
  return [box, ...texts.filter(text => !ptInRect(text.getCenter().x, text.getCenter().y, box))]
}

/** Every element by class, as the index lists them. */
function groups(): [className: string, elements: any[]][] {
  const byClass = new Map<string, any[]>()
  app.project.getProject().traverse((element: Element) => {
    if (!isA(element, 'Model')) return
    const name = element.getClassName()
    if (!byClass.has(name)) byClass.set(name, [])
    byClass.get(name)!.push(element)
  })
  const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)
  for (const elements of byClass.values()) elements.sort((a, b) => compare(a.name ?? '', b.name ?? ''))
  return [...byClass].sort(([a], [b]) => compare(a, b))
}

/** Style sheets and scripts, and the icons that this project's stereotypes and the user's extensions bring along. */
function readAssets(): NewFile[] {
  const folder = files.pathOf(new URL('resources/html/assets', import.meta.url).href)!
  const read = (path: string): NewFile[] =>
    files.isFolder(join(folder, path))
      ? files.list(join(folder, path)).flatMap(name => read(join(path, name)))
      : [{ path: join('assets', path), content: files.readText(join(folder, path)) }]
  const icons = [document.getElementById('uml-stereotype-small-icons')?.textContent, ...iconsOfExtensions()]
  return [
    ...files.list(folder).flatMap(read),
    { path: 'assets/css/own-icons.css', content: icons.join('\n') },
  ]
}

/** Nothing else of their style sheets: that would change how the pages look. */
function iconsOfExtensions(): string[] {
  const sheets = [...document.styleSheets].filter(({ href }) => href?.includes('/stylesheets/'))
  const rules = sheets.flatMap(({ cssRules }) => [...cssRules]).filter(rule => rule instanceof CSSStyleRule)
  return rules.filter(isIcon).map(({ cssText }) => cssText)
}

const isIcon = ({ selectorText, style }: CSSStyleRule) =>
  /^\.icon-[\w-]+(, \.icon-[\w-]+)*$/.test(selectorText) && style.getPropertyValue('--shape') !== ''
