import mustache from 'mustache'
import { type FolderTree, files } from '../platform/files.js'
import { Strings } from '../strings.js'
import { fromMarkup } from './dom.js'

/** The texts of the fragments, by file name. */
let templates: FolderTree | undefined

/**
 * The markup of a page fragment (static/html-contents), filled in. "{{name}}" takes a value as text, whatever it
 * holds; the shared interface texts are there by their keys. "{{> name}}" takes in another fragment.
 */
export function renderFragment(name: string, values: object = {}): string {
  return mustache.render(templateOf(name), { ...Strings, ...values }, templateOf)
}

function templateOf(name: string): string {
  templates ??= readTemplates()
  const template = templates[`${name}.html`]
  if (typeof template !== 'string') throw new Error(`There is no page fragment "${name}"`)
  return template
}

/** The element that a page fragment describes. */
export const buildFragment = (name: string, values?: object) => fromMarkup(renderFragment(name, values))

/** All at once: every question to the host holds the window up. */
function readTemplates(): FolderTree {
  const folder = new URL('../static/html-contents', import.meta.url).href
  return files.tree(files.pathOf(folder)!, 1)
}
