/*
 * Checks in a real browser page what a recording cannot show: pixels, fonts and the loading of
 * pictures. Each function given to `page.run` is carried out in the page, so it imports what it
 * needs there and reaches outer values only as arguments. It answers plain data such as numbers or
 * texts, which are compared on this side.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openPage } from '../support/driver.js'

/**
 * One page serves all the tests, so globals and loaded modules can carry over from one to the
 * next.
 */
const page = await openPage()

test('thin lines fill whole pixels at every zoom', async () => {
  const rows = await page.run(async () => {
    const { Canvas, Diagram, NodeView } = await import('tessaly/core/core.js')
    // Drawing needs an `app` in the page as well; this one answers every preference with its
    // default and knows no attributes.
    globalThis.app = {
      preferences: { get: (_: string, otherwise: unknown) => otherwise },
      metamodels: { attributesOf: () => [] },
    } as any
    class Box extends NodeView {
      drawObject(canvas: InstanceType<typeof Canvas>) {
        canvas.rect(this.left, this.top, this.right, this.bottom)
      }
    }
    const diagram = new Diagram()
    const box = new Box()
    box.initialize(null, 2, 2, 20, 20)
    diagram.addOwnedView(box)
    return [1, 2, 3].map(zoom => {
      const context = document.createElement('canvas').getContext('2d')!
      const canvas = new Canvas(context)
      canvas.zoomFactor.setScale(zoom)
      diagram.drawDiagram(canvas)
      // A strip one pixel wide through the box's top side, well away from its left and right ones.
      const column = context.getImageData(10 * zoom, 0, 1, 10).data
      // Each pixel takes four bytes, the fourth being its opacity.
      return Array.from({ length: 10 }, (_, row) => column[row * 4 + 3])
    })
  })
  const full = (from: number, to: number) =>
    Array.from({ length: 10 }, (_, row) => (row >= from && row < to ? 255 : 0))
  // The line is as many pixels thick as the zoom. At zoom 3 it would lie around 6, from 4.5 to
  // 7.5, and half cover two rows; moved by half a pixel it fills rows 5 to 7.
  assert.deepEqual(rows, [full(2, 3), full(3, 5), full(5, 8)])
})

test('in a whole picture, each operation looks as it does alone', async () => {
  const [alone, whole, painted] = await page.run(async () => {
    const { Canvas, GraphicUtils } = await import('tessaly/core/core.js')
    const { drawEveryOperation, sceneSize } = await import('/test/engine/export/every-operation.js' as string)
    const { width, height } = sceneSize
    const pixels = (frame: (canvas: InstanceType<typeof Canvas>, draw: () => void) => void) => {
      const surface = Object.assign(document.createElement('canvas'), {
        width: 2 * width,
        height: 2 * height,
      })
      const context = surface.getContext('2d')!
      const canvas = new Canvas(context)
      // An uneven zoom and a shifted origin make any difference in how coordinates are converted
      // show up in the pixels.
      canvas.zoomFactor.setScale(1.5)
      canvas.origin.setPoint(20, 10)
      frame(canvas, () => {
        drawEveryOperation(canvas)
        drawEveryOperation(canvas) // after itself, with all that it may have left
        // A canvas context ignores a colour it cannot read and keeps the former one, so a frame
        // that remembers colours must end up with that same former colour.
        canvas.fillColor = canvas.color = 'no colour'
        canvas.fillRect(0, 0, 9, 9)
        canvas.line(0, 12, 9, 12)
        GraphicUtils.drawHighlighter(canvas, 30, 5, 4)
      })
      return surface.toDataURL()
    }
    // Guards against a hollow success: two empty surfaces would also be equal.
    const blank = pixels(() => {})
    const alone = pixels((_, draw) => draw())
    return [alone, pixels((canvas, draw) => canvas.frame(draw)), alone !== blank]
  })
  assert.ok(painted)
  assert.equal(whole, alone)
})

test('pictures are drawn once they have arrived; unreadable ones as crossed boxes', async () => {
  const seen = await page.run(async () => {
    const { Canvas, pictures } = await import('tessaly/core/graphics.js')
    const svg =
      '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><rect width="9" height="9" fill="red"/></svg>'
    const unreadable = ['data:image/png;base64,AAAA', 5 as any, 'file:///%', 'file:///etc/passwd']
    const addresses = [`data:image/svg+xml,${encodeURIComponent(svg)}`, ...unreadable]
    const context = document.createElement('canvas').getContext('2d')!
    const draw = () =>
      addresses.map(address => {
        // All pictures use the same surface, so without this a picture not yet loaded would show
        // the one before it.
        context.clearRect(0, 0, 99, 99)
        new Canvas(context).drawImage(pictures.get(address), 0, 0, 30, 30)
        // The middle of the 30 by 30 square, where the diagonals of a crossed box meet.
        return [...context.getImageData(15, 15, 1, 1).data].join()
      })
    const before = draw()
    let arrivals = 0
    // Nothing has been awaited since the pictures were requested, so no arrival can slip by before
    // the listener is there.
    pictures.on('arrived', () => arrivals++)
    await pictures.ready()
    return { before, after: draw(), arrivals }
  })
  const [nothing, crossed] = ['0,0,0,0', '128,128,128,255']
  // The last two addresses are refused at once and crossed from the start, while the others stay
  // blank until loading has ended. All of them together are announced once.
  assert.deepEqual(seen, {
    before: [nothing, nothing, nothing, crossed, crossed],
    after: ['255,0,0,255', crossed, crossed, crossed, crossed],
    arrivals: 1,
  })
})

test('small pictures begin and end on whole pixels, at every zoom', async () => {
  const shades = await page.run(async () => {
    const { Canvas, pictures } = await import('tessaly/core/graphics.js')
    const svg =
      '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><rect width="9" height="9" fill="red"/></svg>'
    const picture = pictures.get(`data:image/svg+xml,${encodeURIComponent(svg)}`)
    await pictures.ready()
    // Zoom 1 comes again at the end, so that nothing kept from the other zooms can alter it
    // unnoticed.
    return [1, 2, 0.7, 1].map(zoom => {
      const context = document.createElement('canvas').getContext('2d')!
      const canvas = new Canvas(context)
      canvas.zoomFactor.setScale(zoom)
      canvas.drawImage(picture, 10.3, 10.6, 20, 20)
      const opacities = context.getImageData(0, 0, 99, 99).data.filter((_, i) => i % 4 === 3)
      // Counts the fully opaque pixels, then those partly covered, whose opacity is neither 0 nor
      // 255.
      return [opacities.filter(each => each === 255).length, opacities.filter(each => each % 255).length]
    })
  })
  // The sides are 20, 40 and 14 pixels long, which gives 400, 1600 and 196, with no blurred border
  // despite the fractional position.
  assert.deepEqual(shades, [
    [400, 0],
    [1600, 0],
    [196, 0],
    [400, 0],
  ])
})

test('texts are measured anew when their font has arrived', async () => {
  const [before, after, drawn] = await page.run(async () => {
    const { Canvas, Font } = await import('tessaly/core/graphics.js')
    const context = document.createElement('canvas').getContext('2d')!
    const canvas = Object.assign(new Canvas(context), { font: new Font('Late Font', 20) })
    // Measured in a substitute font, since the real one is not loaded yet. A width kept from here
    // would be wrong later.
    const before = canvas.textExtent('iiiiii').x
    const face = new FontFace('Late Font', 'url(/resources/fonts/SourceCodePro/SourceCodePro-Regular.ttf)')
    document.fonts.add(face)
    await face.load()
    await document.fonts.ready
    const after = canvas.textExtent('iiiiii').x
    context.font = '20px Late Font'
    return [before, after, context.measureText('iiiiii').width]
  })
  assert.notEqual(before, after)
  assert.equal(after, drawn)
})

test('the browser takes every name of a font, and lists of names', async () => {
  const names = [
    'Lato2',
    'Open Sans',
    'Exo 2',
    "Mine's Hand",
    'Arial, serif',
    'Exo 2, serif',
    '"Exo 2", serif',
  ]
  const taken = await page.run(async faces => {
    const { Canvas, Font } = await import('tessaly/core/graphics.js')
    const context = document.createElement('canvas').getContext('2d')!
    return faces.map(face => {
      // The context drops a font it cannot parse and keeps the previous one, so reading it back
      // shows whether the name was taken. Unquoted, `Exo 2` would fail because of its digit.
      context.font = Canvas.toHTML5Font(new Font(face, 20))
      return context.font
    })
  }, names)
  assert.deepEqual(taken, [
    '20px Lato2',
    '20px "Open Sans"',
    '20px "Exo 2"',
    `20px "Mine's Hand"`,
    '20px Arial, serif',
    '20px "Exo 2", serif',
    '20px "Exo 2", serif',
  ])
})

test('a picture that repeats itself without end counts as damaged, any other is drawn', async () => {
  const found = await page.run(async () => {
    const { pictures } = await import('tessaly/core/core.js')
    // Each group repeats the one below it: 3 levels of 10 draw 1000 paths, 40 levels would draw 10
    // to the power of 40.
    const levels = (count: number, copies: number) =>
      Array.from(
        { length: count },
        (_, i) => `<g id="l${i + 1}">${`<use href="#l${i}"/>`.repeat(copies)}</g>`,
      )
    const svg = (content: string) =>
      `<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><path id="l0" d="M0 0h9"/>${content}</svg>`
    const texts = [
      svg(levels(40, 10).join('')),
      svg(levels(3, 10).join('')),
      svg('<g id="a"><use href="#a"/></g><text>100% %41</text>'),
    ]
    // Every text is tried in plain and in base64 form. In the plain one only # is escaped, as it
    // would end the data; the bare percent signs stay and must be coped with.
    const addresses = texts.flatMap(text => [
      `data:image/svg+xml,${text.replaceAll('#', '%23')}`,
      `data:image/svg+xml;base64,${btoa(text)}`,
    ])
    const images = addresses.map(address => pictures.get(address))
    await pictures.ready()
    return images.map(image => image.naturalWidth)
  })
  // Two results for each text, and a width of 0 means damaged. The group that refers to itself is
  // still drawn.
  assert.deepEqual(found, [0, 0, 9, 9, 9, 9])
})
