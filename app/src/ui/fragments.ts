import mustache from 'mustache'
import { Strings } from '../strings.js'
import { fromMarkup } from './dom.js'

const templates = new Map<string, string>()

/**
 * The markup of a page fragment (static/html-contents), filled in. "{{name}}" takes a value as text, whatever it
 * holds; the shared interface texts are there by their keys.
 */
export function renderFragment(name: string, values: object = {}): string {
  const template = templates.get(name) ?? readTemplate(name)
  templates.set(name, template)
  return mustache.render(template, { ...Strings, ...values })
}

/** The element that a page fragment describes. */
export const buildFragment = (name: string, values?: object) => fromMarkup(renderFragment(name, values))

function readTemplate(name: string): string {
  const request = new XMLHttpRequest()
  request.open('GET', new URL(`../static/html-contents/${name}.html`, import.meta.url), false)
  request.send()
  if (request.status !== 200) throw new Error(`There is no page fragment "${name}"`)
  return request.responseText
}
