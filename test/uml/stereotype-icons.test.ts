/*
 * Gives a stereotype several small icons in turn and reads how wide the picture is that the page
 * really shows for an element with it. A width of 0 means no picture could be decoded.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openPage } from '../support/driver.js'

test("elements show their stereotype's small icon, whatever its text holds", async () => {
  const page = await openPage()
  const shown = await page.run(async () => {
    await import('/test/support/stage.js' as string)
    const { loadStereotypeIcons } = await import('/extensions/essential/uml/stereotype-icons.js' as string)
    const { repository } = app
    const iconOf = async (smallIcon: string) => {
      repository.get('Stored').icon.smallIcon = smallIcon
      loadStereotypeIcons()
      const icon = document.createElement('i')
      icon.className = repository.get('Customer').getNodeIcon()
      document.body.append(icon)
      const picture = new Image()
      picture.src = getComputedStyle(icon).backgroundImage.slice('url("'.length, -'")'.length)
      await picture.decode().catch(() => {})
      return picture.naturalWidth
    }
    // The comment in the picture holds characters that would end a CSS string, a rule or the style
    // element, a percent sign, and a lone surrogate, which `encodeURIComponent` refuses.
    const square = `
      <svg xmlns='http://www.w3.org/2000/svg' width="16"
        height="16"><!-- ") } * { display: none }</style># 100% \ud800 --></svg>`
    const widths = [await iconOf(square), await iconOf(' \n'), await iconOf('no picture')]
    return [...widths, document.querySelectorAll('style').length, document.body.checkVisibility()]
  })
  assert.deepEqual(shown, [16, 0, 0, 1, true])
})
