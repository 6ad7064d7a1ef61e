/*
 * The same texts are measured in a real browser page and by FontRuler from the same font files,
 * and the results have to agree exactly, without a tolerance. Width and ascent are compared for
 * two styles, three sizes, four baselines and five texts, 120 cases in all.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { FontRuler } from 'tessaly/engine/export/font-ruler.js'
import { openPage } from '../../support/driver.js'

/**
 * The keys are written as they stand at the start of a CSS font value; the empty one means the
 * regular style.
 */
const files: Record<string, string> = {
  '': 'LiberationSans-Regular',
  'bold italic': 'LiberationSans-BoldItalic',
}
const fileOf = (style: string) => `resources/fonts/Liberation/${files[style]}.ttf`
const texts = ['A', 'AVATAR To. We', ' Y A ', '+größe: Länge = 12.5', '«Œuvre» – “fi”…']
const cases = Object.keys(files).flatMap(style =>
  [9, 10.4, 13].flatMap(size =>
    (['alphabetic', 'top', 'middle', 'bottom'] as const).flatMap(line =>
      texts.map(text => ({ style, size, line, text })),
    ),
  ),
)

test('texts are as wide and stand as high as on a page', async () => {
  const page = await openPage()
  // The page receives the fonts as base64 text, since the function run there gets its data through
  // its arguments.
  const fonts = Object.keys(files).map(style => [style, readFileSync(`app/${fileOf(style)}`, 'base64')])
  const expected = await page.run(
    async (fonts, cases) => {
      for (const [style, data] of fonts) {
        const look = style ? { weight: 'bold', style: 'italic' } : {}
        const face = new FontFace('Measured', `url(data:font/ttf;base64,${data})`, look)
        // Waiting for the load is needed: until then the page would measure with another font.
        document.fonts.add(await face.load())
      }
      const context = document.createElement('canvas').getContext('2d')!
      return cases.map(({ style, size, line, text }) => {
        context.font = `${style} ${size}px Measured`
        context.textBaseline = line
        const { width, fontBoundingBoxAscent } = context.measureText(text)
        return [width, fontBoundingBoxAscent]
      })
    },
    fonts,
    cases,
  )
  const ruler = new FontRuler((_face, style) => readFileSync(`app/${fileOf(style)}`))
  const found = cases.map(({ style, size, line, text }) => {
    ruler.font = `${style} ${size}px Measured`
    ruler.textBaseline = line
    const { width, fontBoundingBoxAscent } = ruler.measureText(text)
    return [width, fontBoundingBoxAscent]
  })
  assert.deepEqual(found, expected)
  // None of the 120 cases may set this mark; the Hebrew word after them has to.
  assert.equal(ruler.isBeyond, false)
  ruler.measureText('ספר')
  assert.equal(ruler.isBeyond, true)
})
