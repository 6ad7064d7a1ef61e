/*
 * Small drawings go through the same canvas calls into an SVG or a PDF document, and the tests
 * look for telltale pieces in the resulting text. One font manager, loaded with the shipped fonts,
 * serves all the PDF tests. A ruler with fixed letter widths stands in for the browser's text
 * measuring, so expected numbers can be worked out by hand.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Canvas } from 'tessaly/core/graphics/canvas.js'
import { Font } from 'tessaly/core/graphics/font.js'
import { Point } from 'tessaly/core/graphics/point.js'
import { PDFCanvas } from 'tessaly/engine/export/pdf-canvas.js'
import { PdfDocument } from 'tessaly/engine/export/pdf-document.js'
import { SvgContext } from 'tessaly/engine/export/svg-context.js'
import { FontManager } from 'tessaly/engine/font-manager.js'
import { files, fileUrl, join } from 'tessaly/platform/files.js'
import { errorsOf } from '../../support/console.js'
import { drawEveryOperation } from './every-operation.js'

const fonts = new FontManager()
fonts.addFontToStyle = () => {} // there is no page here
fonts.loadFontDir(join(import.meta.dirname, '../../../app/resources/fonts'))

/** Every letter is 10 wide and stands 8 below the top. */
const ruler = {
  font: '',
  textBaseline: 'alphabetic' as CanvasTextBaseline,
  // The ascent depends on the baseline in force: 8 for alphabetic and 0 for the others. A text
  // placed at a top of 20 therefore gets its alphabetic baseline at 28, which the SVG text test
  // expects.
  measureText(text: string) {
    return {
      width: text.length * 10,
      fontBoundingBoxAscent: this.textBaseline === 'alphabetic' ? 8 : 0,
    } as TextMetrics
  },
}

function svgOf(draw: (canvas: Canvas) => void): string {
  const context = new SvgContext(200, 100, ruler)
  draw(new Canvas(context))
  return context.toString()
}

/** The readable content of a PDF page. */
function pdfOf(draw: (canvas: PDFCanvas) => void): string {
  // Compression is off because the tests search the page's operators as plain text.
  const document = new PdfDocument({ size: [200, 100], compress: false }, fonts)
  draw(new PDFCanvas(document, ruler))
  // A single-byte encoding turns each byte into one character, so binary parts of the file cannot
  // break the decoding.
  return new TextDecoder('latin1').decode(document.finish())
}

const picture = (content: string, name: string) => {
  const path = join(files.temporaryFolder(), name)
  files.write(path, content)
  // Stands for an image that has finished loading; its address leads to the file just written.
  return { src: fileUrl(path), complete: true, naturalWidth: 20, naturalHeight: 10 } as HTMLImageElement
}

test('Latin and Korean text takes two embedded fonts, and can be searched', () => {
  const pdf = pdfOf(canvas => canvas.textOut(10, 10, 'Order 주문'))
  // Embedded subsets carry a tag and a plus sign before the font name. The tag is cut off, and the
  // Set merges repeated mentions.
  const embedded = new Set(pdf.match(/\/BaseFont \/\w+\+\w+/g)?.map(name => name.replace(/.*\+/, '')))
  assert.deepEqual([...embedded].sort(), ['LiberationSans', 'NotoSansKR'])
  for (const character of 'Order주문') {
    // Searching relies on the table that leads from glyphs back to characters. The letter O, for
    // example, has to appear there as <004f>.
    const code = character.charCodeAt(0).toString(16).padStart(4, '0')
    assert.match(pdf, new RegExp(`beginbfrange[^]*<${code}>`), character)
  }
})

test('a font whose files are gone or damaged gives way to the default one', () => {
  const path = files.temporaryFolder()
  files.write(join(path, 'damaged.ttf'), 'no font')
  for (const name of ['gone', 'damaged']) {
    const file = `${name}.ttf`
    // The file for 'gone' was never written, and the one for 'damaged' holds plain words. Both
    // must end in the bold default font, with one complaint each.
    fonts.registerUserFont({ name, path, regular: file, bold: file, italic: file, boldItalic: file })
    const complaints = errorsOf(() => {
      const pdf = pdfOf(canvas => {
        canvas.font = new Font(name, 13, Font.FS_BOLD)
        canvas.textOut(10, 10, 'Order')
      })
      assert.match(pdf, /LiberationSans-Bold/, name)
    })
    assert.equal(complaints.length, 1)
  }
})

test('a PDF text is as wide as its runs at the full font size', () => {
  const document = new PdfDocument({ size: 'A4' }, fonts)
  const canvas = new PDFCanvas(document, ruler)
  canvas.font = new Font('Arial', 20, Font.FS_NORMAL)
  const [latin, korean, both] = ['ab', '주문', 'ab주문'].map(text => canvas.textExtent(text).x)
  // The ruler would give 20 for either pair of characters, so larger values show that the PDF
  // canvas measures with the real fonts.
  assert.ok(latin > 20 && korean > 30)
  assert.equal(both, latin + korean)
  // The limit leaves room for one word only, so three lines of height 20 come out, as wide as the
  // word.
  assert.deepEqual(canvas.textExtent('주문 주문 주문', korean + 1), new Point(korean, 60))
})

test('a Chinese text breaks in a PDF where it does on screen', () => {
  const text = '在网上商店提交订单以后，系统会自动通知仓库管理员安排发货。'
  const screen = new Canvas(new SvgContext(0, 0, ruler))
  const paper = new PDFCanvas(new PdfDocument({ size: 'A4' }, fonts), ruler)
  // By the ruler this text is 29 signs of 10 each, 290 in all, so every width here forces breaks.
  // At width 1 not even a single sign fits.
  for (const width of [1, 150, 200])
    assert.deepEqual(paper.wordWrap(text, width), screen.wordWrap(text, width))
})

test('Hebrew runs leftward in a PDF, also beside Latin letters and digits', () => {
  // Capitals stand for Hebrew letters, A for the first one, U+05D0. This keeps the cases readable
  // in an editor that would otherwise reorder them.
  const letters = (text: string) =>
    text.replace(/[A-Z]/g, each => String.fromCharCode(each.charCodeAt(0) - 65 + 0x5d0))
  const cases: [text: string, drawn: string][] = [
    ['ABC DE', 'ED CBA'],
    ['AB: text', 'BA: text'],
    ['one AB (12) C', 'one C (12) BA'],
    ['A 12 (3)', '(3) 12 A'],
  ]
  for (const [text, drawn] of cases) {
    // The file lists its signs in the order in which they are drawn first.
    const [, list] = /beginbfrange\n.*\[<0000> (.*)\]/.exec(
      pdfOf(canvas => canvas.textOut(10, 10, letters(text))),
    )!
    const signs = list.replace(/<(\w+)> ?/g, (_, code) => String.fromCharCode(Number.parseInt(code, 16)))
    // A sign is listed once however often it is drawn, hence the Set: 'BA: text' is expected as
    // 'BA: tex'.
    assert.equal(signs, [...new Set(letters(drawn))].join(''), text)
  }
})

test("in a PDF, a colour's own opacity replaces the canvas's", () => {
  const pdf = pdfOf(canvas => {
    canvas.alpha = 0.2
    // The stroke colour ends in 80, which is 128 of 255 or about 0.502, and this wins over 0.2.
    // The fill colour has no opacity of its own and keeps the canvas's 0.2. The expected values
    // are cut to seven characters to leave out further digits.
    canvas.color = '#ff000080'
    canvas.line(0, 0, 10, 10)
    canvas.fillRect(0, 0, 10, 10)
  })
  assert.deepEqual(
    pdf
      .match(/\/(CA|ca) [\d.]+/g)
      ?.sort()
      .map(text => text.slice(0, 7)),
    ['/CA 0.5', '/ca 0.2'],
  )
})

test('a PDF page puts the diagram where the export asks, scaled', () => {
  const pdf = pdfOf(canvas => {
    canvas.baseOrigin = new Point(30, 40)
    canvas.baseScale = 0.5
    canvas.line(10, 10, 20, 20)
  })
  assert.match(pdf, /0\.5 0 0 0\.5 30 40 cm/)
  // The line keeps its diagram coordinates; only the matrix scales and shifts it, which takes the
  // point 10,10 to 35,45.
  assert.match(pdf, /10 10 m\n20 20 l\nS/)
})

test('an SVG document holds texts as texts', () => {
  // The last two characters, a NUL and a lone surrogate, are not allowed in XML. Together they may
  // leave just one replacement sign.
  const svg = svgOf(canvas => canvas.textOut(10, 20, '<b> & "é\u0000\ud800'))
  assert.match(svg, /y="28"[^>]*>&#60;b&#62; &#38; &#34;é\ufffd<\/text>/)
})

test('wide arcs and full circles are drawn whole', () => {
  const svg = svgOf(canvas => {
    canvas.arc(50, 50, 10, 0, 1.5 * Math.PI)
    // An SVG arc whose start and end coincide draws nothing, so a full circle has to be made of
    // two halves. The third arc runs the other way round and covers 270 degrees, hence its
    // large-arc flag.
    canvas.arc(50, 50, 10, 0, 2 * Math.PI)
    canvas.arc(50, 50, 10, 0, Math.PI / 2, true)
  })
  assert.deepEqual(svg.match(/ d="[^"]*"/g), [
    ' d="M60 50A10 10 0 1 1 50 40"',
    ' d="M60 50A10 10 0 0 1 40 50A10 10 0 0 1 60 50"',
    ' d="M60 50A10 10 0 1 0 50 60"',
  ])
})

test('what the screen ignores is ignored', () => {
  const svg = svgOf(canvas => {
    canvas.lineWidth = -1
    canvas.color = 'no colour'
    canvas.line(Number.NaN, 0, 10, 10, [Number.NaN])
  })
  // The invalid start point is dropped, so the line's end opens the path. Colour and width stay at
  // their defaults.
  assert.match(svg, /<path d="M10 10" fill="none" stroke="#000000"\/>/)
})

test('pictures are taken from files with any name, and travel inside the document', () => {
  const shape = '<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10"><path d="M1 2L3 4"/></svg>'
  // The space, the hash, the literal %20 and the umlaut all get lost or change their meaning
  // unless the address is encoded and decoded exactly once.
  const image = picture(shape, 'a b#%20ü.svg')
  const svg = svgOf(canvas => canvas.drawImage(image, 0, 0, 40, 40))
  const inside = atob(/base64,([^"]*)/.exec(svg)![1])
  // The source has no viewBox; the embedded copy gains one made from its width and height. In the
  // PDF, the picture's path arrives as drawing operators.
  assert.match(inside, /viewBox="0 0 20 10".*M1 2L3 4/)
  assert.match(
    pdfOf(canvas => canvas.drawImage(image, 0, 0, 40, 40)),
    /1 2 m\n3 4 l/,
  )
})

test('one drawing with every operation comes out of both', () => {
  for (const document of [svgOf(drawEveryOperation), pdfOf(drawEveryOperation)]) {
    assert.doesNotMatch(document, /NaN|undefined/)
  }
})
