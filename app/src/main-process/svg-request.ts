import path from 'node:path'
import type { Diagram } from '../core/diagram.js'
import { textOf } from '../core/error-text.js'
import { drawSVG } from '../engine/export/diagram-image.js'
import { FontRuler } from '../engine/export/font-ruler.js'
import { keepingViews } from '../engine/export/keep-views.js'
import { writeDiagrams } from '../engine/export/requested-files.js'
import { ProjectManager } from '../engine/project-manager.js'
import { files } from '../platform/files.js'
import { StoreFile, storeFileIn } from '../platform/store.js'
import { hasExtensions, hasFonts } from './additions.js'
import { MetadataManager } from './metadata-manager.js'

const appPath = path.join(import.meta.dirname, '../..')
const fonts = path.join(appPath, 'resources/fonts/Liberation')

/** These have no ligatures, so that letters alone tell how wide a text is. */
const families: Record<string, string> = { Arial: 'Sans', 'Times New Roman': 'Serif', 'Courier New': 'Mono' }
const styles: Record<string, string> = { bold: 'Bold', italic: 'Italic', 'bold italic': 'BoldItalic' }

/** Knows the widths of texts in these fonts. */
export const ruler = new FontRuler((face, style) => {
  const family = families[face]
  return family
    ? files.readBytes(path.join(fonts, `Liberation${family}-${styles[style] ?? 'Regular'}.ttf`))
    : undefined
})

/**
 * Writes diagrams as SVG without a window, whose browser would take longest to start. Answers false, and has written
 * nothing, when that needs one: for pictures, say, for other writing systems, or to tell what is wrong with the file.
 */
export async function writeWithoutWindow(
  file: string,
  selector: string,
  output: string | undefined,
  userPath: string,
): Promise<boolean> {
  if (hasExtensions(userPath) || hasFonts(userPath) || /\bapp\b/.test(output ?? '')) return false
  files.protect(file)
  const drawn = await draw(file, selector, userPath)
  if (!drawn) return false
  try {
    const write = (diagram: Diagram, target: string) => files.write(target, drawn.get(diagram)!)
    await writeDiagrams([...drawn.keys()], 'svg', output, write, text => console.log(`[Tessaly] ${text}`))
  } catch (error) {
    console.log(`[Error] ${textOf(error).trim().replace(/\s+/g, ' ')}`)
    process.exitCode = 1
  }
  return true
}

async function draw(file: string, selector: string, userPath: string): Promise<Map<Diagram, string> | null> {
  const metadata = new MetadataManager(appPath, userPath, new StoreFile(storeFileIn(userPath)))
  globalThis.app = metadata as unknown as typeof app
  const preferences = path.join(appPath, 'resources/default/preferences/default.json')
  metadata.preferences.register(JSON.parse(files.readText(preferences)))
  await metadata.loadExtensions(['essential'], ['metamodel', 'elements'])
  const project = Object.assign(new ProjectManager(), { repository: metadata.repository })
  const page = watchForPage()
  try {
    if (!project.load(file) || project.skipped.size > 0) return null
    const diagrams = metadata.repository.select(selector).filter(each => each instanceof type.Diagram)
    const drawOne = (diagram: Diagram) => drawSVG(diagram, undefined, ruler)
    const isLast = (diagram: Diagram) => diagram === diagrams.at(-1)
    const texts = new Map<Diagram, string>()
    for (const each of diagrams) {
      texts.set(each, isLast(each) ? drawOne(each) : keepingViews(each, () => drawOne(each)))
      if (page.isNeeded || ruler.isBeyond) return null
    }
    return texts
  } catch {
    return null
  } finally {
    page.end()
  }
}

/** Notices who asks for what only a page has, and lets them go on without it. */
function watchForPage() {
  const { document, Image } = globalThis
  const page = { isNeeded: false, end: () => void Object.assign(globalThis, { document, Image }) }
  /** Not an arrow function: some say "new" to it. */
  function need() {
    page.isNeeded = true
    return { getContext: () => null, decode: async () => {} }
  }
  Object.assign(globalThis, { document: { createElement: need }, Image: need })
  return page
}
