import type { Diagram } from 'tessaly/core/diagram.js'
import type { Element } from 'tessaly/core/element.js'
import { textOf } from 'tessaly/core/files/value-texts.js'
import { isA } from 'tessaly/core/globals.js'
import type { Model } from 'tessaly/core/model.js'
import { markdownToHtml } from 'tessaly/utils/markdown.js'

const marks: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }

export const escapeHtml = (value: unknown): string => String(value).replace(/[&<>"']/g, mark => marks[mark])

const LONGEST_NAME = 150

/**
 * The name that a text gives to files: another one for every text, on disks that ignore capitals, too. What comes first
 * keeps them apart from the site's other pages and from names that some systems keep for themselves.
 */
export function generateFilename(text: string): string {
  const name = `id-${text.replace(/[^a-z\d]/g, each => (/[A-Z]/.test(each) ? `_${each.toLowerCase()}` : `-${each.charCodeAt(0).toString(16)}-`))}`
  return name.length > LONGEST_NAME ? `${name.slice(0, LONGEST_NAME)}--${digest(text)}` : name
}

/** Some 60 bits that differ wherever texts do, but for a rare accident. */
function digest(text: string): string {
  let [one, other] = [1, 2]
  for (let i = 0; i < text.length; i++) {
    one = Math.imul(one ^ text.charCodeAt(i), 0x01000193)
    other = Math.imul(other ^ text.charCodeAt(i), 0x5bd1e995) ^ (other >>> 15)
  }
  return `${(one >>> 0).toString(36)}${(other >>> 0).toString(36)}`
}

const badge = (text: unknown) => `<span class="label label-info">${escapeHtml(text)}</span>`
export const icon = (element: Element) =>
  `<span class="node-icon ${escapeHtml(element.getNodeIcon())}"></span>`
/** To the element's page; the text is markup. */
export const link = (element: Element, text: string, withIcon = true) =>
  `<a href="${toUrl(element)}">${withIcon ? icon(element) : ''}${text}</a>`

const toFilename = (element: Element) => generateFilename(element._id)
export const toUrl = (element: Element) => `${toFilename(element)}.html`
const toText = (element: Element) => element.getNodeText()
export const toName = ({ name }: Model) => (name?.trim() ? name : '(unnamed)')

/** Anything else: fonts and lists of points as files hold them, views by the text that stands for them. */
const otherText = (value: any) =>
  escapeHtml(value.__write ? (textOf(value) ?? '') : isA(value, 'Element') ? toText(value) : value)

export function toType(value: unknown): string {
  if (value === undefined || value === null || (typeof value === 'string' && !value.trim()))
    return badge('none')
  return isA(value, 'Model') ? link(value as Model, escapeHtml((value as Model).name)) : otherText(value)
}

export function toValue(value: unknown): string {
  if (value === undefined) return badge('void')
  if (value === null || typeof value === 'boolean' || typeof value === 'number') return badge(value)
  if (isA(value, 'UMLStereotype')) return link(value as Model, `«${escapeHtml(toText(value as Model))}»`)
  return isA(value, 'Model') ? link(value as Model, escapeHtml(toText(value as Model))) : otherText(value)
}

/** What templates make texts with. */
export const filters = {
  toFilename,
  toUrl,
  toText,
  toName,
  toIcon: (element: Element) => element.getNodeIcon(),
  toDiagram: (diagram: Diagram) => `../diagrams/${toFilename(diagram)}.svg`,
  toType,
  toValue,
  filename: generateFilename,
  markdown: markdownToHtml,
}
