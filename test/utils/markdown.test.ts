import assert from 'node:assert/strict'
import test from 'node:test'
import { markdownToHtml } from 'tessaly/utils/markdown.js'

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
