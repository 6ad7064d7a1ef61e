/*
 * Compares the HTML made from Markdown, string for string, for full documentation and for its
 * preview. Each test walks through pairs of input and expected output. The two functions differ in
 * pictures: the first makes an img even for a remote address, the second a link.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { markdownPreview, markdownToHtml } from 'tessaly/utils/markdown.js'

test('documentation is formatted, and nothing in it runs', () => {
  const cases: [text: string, html: string][] = [
    ['A **strong** word', '<p>A <strong>strong</strong> word</p>\n'],
    ['<b onclick="x()">a</b>', '<p>&lt;b onclick=&quot;x()&quot;&gt;a&lt;/b&gt;</p>\n'],
    ['<script>x()</script>', '<p>&lt;script&gt;x()&lt;/script&gt;</p>\n'],
    ['[a](JavaScript:x())', '<p>[a](JavaScript:x())</p>\n'],
    ['[a](other.html)', '<p><a href="other.html">a</a></p>\n'],
    ['[a](https://a.org)', '<p><a href="https://a.org" target="_blank" rel="noopener">a</a></p>\n'],
    [
      '<//a.org> [a](//a.org)',
      '<p>&lt;//a.org&gt; <a href="//a.org" target="_blank" rel="noopener">a</a></p>\n',
    ],
    ['![a](https://a.org/b.png)', '<p><img src="https://a.org/b.png" alt="a"></p>\n'],
  ]
  for (const [text, html] of cases) assert.equal(markdownToHtml(text), html)
})

test('the preview loads nothing: pictures from elsewhere are links', () => {
  const dot = 'data:image/png;base64,AAAA'
  // A picture without a description takes its address as the link's text. A data: picture carries
  // its own bytes, so there is nothing to load and it stays an img.
  const cases = {
    '![A "map"](https://a.org/?a=1&b=2)': '<a href="https://a.org/?a=1&amp;b=2">A &quot;map&quot;</a>',
    '![](//a.org/x.png)': '<a href="//a.org/x.png">//a.org/x.png</a>',
    [`![dot](${dot})`]: `<img src="${dot}" alt="dot">`,
  }
  for (const [text, html] of Object.entries(cases)) assert.equal(markdownPreview(text), `<p>${html}</p>\n`)
})
