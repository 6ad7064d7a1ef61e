import MarkdownIt from 'markdown-it'

const converter = new MarkdownIt({ html: false }) // documentation may come from strangers
const { renderer, utils } = converter
const showPicture = renderer.rules.image!

renderer.rules.link_open = (tokens, index, options, _env, self) => {
  const link = tokens[index]
  // Many sites refuse to be shown inside of another page, which then stays empty.
  if (/^(https?:|\/\/)/i.test(String(link.attrGet('href')))) {
    link.attrSet('target', '_blank')
    link.attrSet('rel', 'noopener')
  }
  return self.renderToken(tokens, index, options)
}

renderer.rules.image = (tokens, index, options, env, self) => {
  const picture = tokens[index]
  const address = String(picture.attrGet('src'))
  if (!env?.loadsNothing || /^data:/i.test(address)) return showPicture(tokens, index, options, env, self)
  const text = self.renderInlineAsText(picture.children ?? [], options, env) || address
  return `<a href="${utils.escapeHtml(address)}">${utils.escapeHtml(text)}</a>`
}

/** Documentation as HTML. Markup within it stays text, and links that lead out open in a tab of their own. */
export const markdownToHtml = (text: string): string => converter.render(text)

/** The same for the program's window, which loads nothing for it: a picture from elsewhere becomes a link. */
export const markdownPreview = (text: string): string => converter.render(text, { loadsNothing: true })
