/*
 * Tries the picture and scrolling helpers on their own in a page, without the whole program. Each
 * test opens a page, imports the module there, and returns plain values that are compared outside.
 * The first sends a good and two bad files through the picture functions, the second reads the
 * shadows of a scrolled area.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import test from 'node:test'
import { openPage, temporaryFolder } from '../support/driver.js'

test('a picture file becomes a small picture; what is none is told to the user', async () => {
  const folder = temporaryFolder()
  // The sides are 300 and 1200. The height is brought down to 500, so the width becomes 300 * 500
  // / 1200 = 125.
  const svg =
    '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="1200"><rect width="9" height="9"/></svg>'
  writeFileSync(`${folder}/tall.svg`, svg)
  writeFileSync(`${folder}/text.png`, 'no picture')
  const page = await openPage()
  const seen = await page.run(async folder => {
    const { fileToImageElement, imageToDataURL } = await import('tessaly/utils/image-utils.js')
    const notices: string[] = []
    // Failures are told through app.toast, which here collects the texts in a list.
    globalThis.app = { toast: { error: (text: string) => notices.push(text) } } as any
    const picture: any = await new Promise(resolve => imageToDataURL(`${folder}/tall.svg`, resolve))
    const again = await (await fetch(picture.data)).blob()
    const element = await fileToImageElement(new File([again], 'small.png', { type: again.type }))
    imageToDataURL(`${folder}/text.png`, () => notices.push('a picture'))
    // A rejected promise is expected and ignored. If the file were taken as a picture, the extra
    // text would spoil the comparison.
    await fileToImageElement(new File(['no'], 'other.png')).then(
      () => notices.push('a picture'),
      () => {},
    )
    // imageToDataURL reports through callbacks, so there is no promise to wait for. The notices
    // may come in either order and are sorted.
    while (notices.length < 2) await new Promise(resolve => setTimeout(resolve))
    const { originalWidth, originalHeight, width, height } = picture
    return [originalWidth, originalHeight, width, height, again.type, element.naturalWidth, notices.sort()]
  }, folder)
  const notices = ['other.png', 'text.png'].map(name => `${name} can't be read as a picture.`)
  assert.deepEqual(seen, [300, 1200, 125, 500, 'image/png', 125, notices])
})

test('shadows show how much lies above and below', async () => {
  const page = await openPage()
  const seen = await page.run(async () => {
    const { addScrollerShadow, removeScrollerShadow } = await import('tessaly/ui/view-utils.js')
    document.body.innerHTML =
      '<div style="height: 100px; overflow: auto"><p style="height: 300px; margin: 0">'
    const area = document.body.firstElementChild as HTMLElement
    addScrollerShadow(area, null, true)
    // Added twice on purpose: each step below must still find just two shadows.
    addScrollerShadow(area, null, true)
    const offsets = () => {
      // The browser sends its own scroll event later, so one is sent by hand to have the shadows
      // updated at once.
      area.dispatchEvent(new Event('scroll'))
      return [...area.querySelectorAll<HTMLElement>('.scroller-shadow')].map(
        ({ style }) => style.backgroundPositionY,
      )
    }
    // The content is 200 higher than the area. The upper shadow slides in over the first 5 pixels,
    // so 3 gives -2px. The lower one slides out over the last 5, so 198, with 2 left, gives 3px.
    const steps = [0, 3, 50, 198, 200].map(top => {
      area.scrollTop = top
      return offsets().join(' ')
    })
    removeScrollerShadow(area)
    return [...steps, offsets().length]
  })
  assert.deepEqual(seen, ['-5px 0px', '-2px 0px', '0px 0px', '0px 3px', '0px 5px', 0])
})
