export type TextField = HTMLInputElement | HTMLTextAreaElement

/** An element with its style classes and content. Texts stay texts, whatever they hold. */
export function make<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  classes = '',
  ...content: (Node | string)[]
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag)
  if (classes) element.className = classes
  if (tag === 'button') element.setAttribute('type', 'button') // else it would send the form of an extension's dialog
  element.append(...content)
  return element
}

/** An identifier for the page made of one from a file, which may hold any character. */
export const pageId = (prefix: string, id: string) => `${prefix}-${id.replace(/[./*<>:\\"'|?]/g, '-')}`

/** The first element of a piece of markup; only for markup of our own, such as page fragments. */
export function fromMarkup(markup: string): HTMLElement {
  const template = document.createElement('template')
  template.innerHTML = markup
  return template.content.firstElementChild as HTMLElement
}

/** The one element within another that a selector names; its absence is a fault of ours. */
export function find<E extends HTMLElement = HTMLElement>(within: ParentNode, selector: string): E {
  const found = within.querySelector<E>(selector)
  if (!found) throw new Error(`Nothing in the page matches ${selector}`)
  return found
}
