import ejs from 'ejs'
import type { Element } from 'tessaly/core/element.js'
import { files, type NewFile } from 'tessaly/platform/files.js'

type Values = Record<string, unknown>

/** The templates by name. All are read at once: every question to the host holds the window up. */
const templates = new Map<string, (values: Values) => string>()

function templateOf(name: string) {
  if (templates.size === 0) {
    const folder = files.pathOf(new URL('resources/html/templates', import.meta.url).href)!
    for (const [file, text] of Object.entries(files.tree(folder, 1)))
      templates.set(file.replace(/\.html$/, ''), ejs.compile(String(text), { compileDebug: false }))
  }
  const template = templates.get(name)
  if (!template) throw new Error(`There is no template "${name}"`)
  return template
}

/** What every template sees besides: the project, and `part`, which takes in another template with more values. */
function complete(data: Values): Values {
  data.root = app.project.getProject()
  data.part = (name: string, more: Values) => templateOf(name)({ ...data, ...more })
  return data
}

/** The page that a template makes of the values, as a file still to be written. */
export const render = (template: string, path: string, data: Values): NewFile => ({
  path,
  content: templateOf(template)(complete(data)),
})

/** A page for each element; one that fails doesn't keep the others from their turn. */
export function renderBulk(
  template: string,
  pathOf: (element: Element) => string,
  elements: Element[] | string = [],
  data: Values,
  callback?: (error: unknown, page?: NewFile, element?: Element) => void,
): void {
  const chosen = typeof elements === 'string' ? app.repository.select(elements) : elements
  for (const element of chosen) {
    let page: NewFile
    try {
      data.element = element
      page = render(template, pathOf(element), data)
    } catch (error) {
      callback?.(error)
      continue
    }
    callback?.(null, page, element)
  }
}
