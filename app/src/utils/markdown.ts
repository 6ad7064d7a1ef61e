import MarkdownIt from 'markdown-it'

const converter = new MarkdownIt({ html: false }) // documentation may come from strangers
const { renderer } = converter

renderer.rules.link_open = (tokens, index, options, _env, self) => {
  const link = tokens[index]
  // Many sites refuse to be shown inside of another page, which then stays empty.
  if (/^(https?:|\/\/)/i.test(String(link.attrGet('href')))) {
    link.attrSet('target', '_blank')
    link.attrSet('rel', 'noopener')
  }
  return self.renderToken(tokens, index, options)
}

/** Documentation as HTML. Markup within it stays text, and links that lead out open in a tab of their own. */
export const markdownToHtml = (text: string): string => converter.render(text)
