/*
 * Checks in a page without the program that modules can be imported, that a canvas draws real
 * pixels and that clicks arrive at the right place.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { openPage } from '../support/driver.js'

test('a bare page loads our modules and draws', async () => {
  const page = await openPage()

  const answer = await page.run(async name => {
    const { basename } = await import('tessaly/platform/paths.js')
    const canvas = document.body.appendChild(document.createElement('canvas'))
    canvas.getContext('2d')!.fillRect(10, 10, 5, 5)
    canvas.onclick = ({ offsetX }) => canvas.setAttribute('clicked', String(offsetX))
    return [basename(name), [...canvas.getContext('2d')!.getImageData(9, 12, 2, 1).data]] as const
  }, '/a/b.txt')
  // The strip covers x 9 and 10: the first pixel is left of the rectangle and transparent, the
  // second is opaque black.
  assert.deepEqual(answer, ['b.txt', [0, 0, 0, 0, 0, 0, 0, 255]])

  await page.click('canvas')
  // A canvas is 300 wide by default, so 150 is its middle.
  assert.equal(await page.run(() => document.querySelector('canvas')!.getAttribute('clicked')), '150')
  assert.deepEqual(page.errors, [])
})
