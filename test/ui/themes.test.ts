/*
 * Checks the style sheets of the dark and the light theme as text: their contrasts, their names of
 * colours and the copies of these colours that the frame uses. Colours are read out of the sheets
 * into a record by name, turned into a brightness and compared in pairs. The last test needs a
 * real page, since what a system's contrast theme does to a background shows only in computed
 * styles.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { openPage } from '../support/driver.js'

const styles = new URL('../../app/src/static/styles/', import.meta.url)

function readColors(theme: string): Record<string, string> {
  // Colours count only when written as six lowercase hex digits; other values are passed over, and
  // of a name set twice the last one stays.
  const text = readFileSync(new URL(`tessaly-${theme}.css`, styles), 'utf8')
  return Object.fromEntries(
    [...text.matchAll(/--([\w-]+): (#[0-9a-f]{6});/g)].map(([, name, color]) => [name, color]),
  )
}

/**
 * Relative luminance as WCAG defines it, from 0 for black to 1 for white. The digits of each
 * channel start at 1, 3 and 5, behind the "#".
 */
function brightness(color: string): number {
  const parts = [1, 3, 5].map(start => Number.parseInt(color.slice(start, start + 2), 16) / 255)
  const [red, green, blue] = parts.map(part =>
    part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4,
  )
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
}

function contrast(one: string, other: string): number {
  // Sorting makes the order of the two arguments irrelevant. Black and white give 1.05 / 0.05 =
  // 21, two equal colours give 1.
  const [dark, light] = [brightness(one), brightness(other)].sort((a, b) => a - b)
  return (light! + 0.05) / (dark! + 0.05)
}

const layers = ['layer-0', 'layer-1', 'layer-2', 'sunken']
// What is seen, on what, and how clearly: 4.5 for texts, 3 for icons and marks.
const pairs: [string[], string[], number][] = [
  [['text', 'text-quiet', 'link', 'error', 'warning', 'ok'], layers, 4.5],
  [['text'], ['widget', 'widget-hover', 'widget-active', 'selected-idle'], 4.5],
  [['selected-text'], ['selected'], 4.5],
  [['accent-text'], ['accent', 'accent-hover'], 4.5],
  [['icon', 'icon-project', 'icon-element', 'icon-relationship', 'icon-diagram', 'focus'], layers, 3],
  [['icon-project', 'icon-element', 'icon-relationship', 'icon-diagram'], ['selected', 'selected-idle'], 3],
]

for (const theme of ['dark', 'light']) {
  test(`the ${theme} theme can be read`, () => {
    const colors = readColors(theme)
    // Gathers each pair that is too weak as a text with its ratio, so one failure tells them all.
    // A name that the theme lacks throws instead.
    const weak = pairs.flatMap(([fronts, backs, least]) =>
      fronts.flatMap(front =>
        backs
          .filter(back => !(contrast(colors[front]!, colors[back]!) >= least))
          .map(back => `${front} on ${back}: ${contrast(colors[front]!, colors[back]!).toFixed(1)}`),
      ),
    )
    assert.deepEqual(weak, [])
  })
}

test('both themes set the same colours', () => {
  // The order of the names counts as well, as arrays are compared.
  assert.deepEqual(Object.keys(readColors('dark')), Object.keys(readColors('light')))
})

test('menus and message boxes have the colours of the themes', () => {
  const [light, dark] = [readColors('light'), readColors('dark')]
  const frame = readFileSync(new URL('../frame/frame.css', styles), 'utf8')
  const colors = [...frame.matchAll(/--([\w-]+): light-dark\((#\w{6}), (#\w{6})\)/g)]
  // Without this, a pattern that no longer matches would leave the loop empty and the test green.
  assert.ok(colors.length > 10)
  // light-dark() takes the light colour first, hence the order of the expected pair.
  for (const [, name, ...both] of colors) assert.deepEqual(both, [light[name], dark[name]], name)
})

test('the pages of the themes differ only in their colours', () => {
  // This path starts at the working directory, unlike the style sheets, which are found from the
  // place of the module.
  const [dark, light] = ['dark', 'light'].map(theme => readFileSync(`app/src/static/${theme}.html`, 'utf8'))
  // With a string as its pattern, replace changes the first match alone, so the dark page may name
  // its theme just once.
  assert.equal(dark.replace('tessaly-dark', 'tessaly-light'), light)
})

test('with a contrast theme of the system, marks that only a background draws can be seen', async () => {
  const page = await openPage()
  const features = [{ name: 'forced-colors', value: 'active' }]
  await page.window.page.send('Emulation.setEmulatedMedia', { features })
  const hidden = await page.run(async () => {
    const sheet = Object.assign(document.createElement('link'), { rel: 'stylesheet' })
    sheet.href = '/src/static/styles/tessaly-dark.css'
    document.head.append(sheet)
    // Computed styles lack the rules of the sheet until it has loaded.
    await new Promise(resolve => (sheet.onload = resolve))
    document.body.innerHTML = '<button class="modal-close"></button><input type="checkbox" role="switch">'
    const colorOf = (element: Element, part?: string) => getComputedStyle(element, part).backgroundColor
    const ground = colorOf(document.body)
    // A mark whose background equals that of the page cannot be told from it.
    return [...document.body.children]
      .filter(each => colorOf(each, '::before') === ground)
      .map(each => each.tagName)
  })
  assert.deepEqual(hidden, [])
})
