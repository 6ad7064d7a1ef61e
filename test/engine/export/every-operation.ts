/*
 * One fixed scene calls the canvas operations in groups: shapes, lines, texts, then pictures and
 * an icon script. Colours, line width, opacity and font stay on the canvas from one call to the
 * next, so each part sets what it needs and puts back what would disturb the parts after it.
 * Moving a block can therefore change the look of others.
 */
import { Canvas } from 'tessaly/core/graphics/canvas.js'
import { Font } from 'tessaly/core/graphics/font.js'
import type { PathCommand } from 'tessaly/core/graphics/outlines.js'
import { Point } from 'tessaly/core/graphics/point.js'
import { Rect } from 'tessaly/core/graphics/rect.js'

/**
 * Pairs up a flat list, so 415, 20, 450, 40 becomes two points. The count of numbers has to be
 * even.
 */
const points = (...numbers: number[]) =>
  Array.from({ length: numbers.length / 2 }, (_, i) => new Point(numbers[2 * i], numbers[2 * i + 1]))

/** The size of the drawing. */
export const sceneSize = { width: 640, height: 620 }

/** One drawing that uses every operation of a canvas, for comparing what comes out of it. */
export function drawEveryOperation(canvas: Canvas, pictures: CanvasImageSource[] = []): void {
  canvas.font = new Font('Arial', 13, Font.FS_NORMAL)
  shapes(canvas)
  lines(canvas)
  texts(canvas)
  // Pictures stand 90 apart and are 70 wide. The fifth ends at 450, and a sixth would run into the
  // icon that starts at 480.
  for (const [i, picture] of pictures.entries()) canvas.drawImage(picture, 20 + i * 90, 530, 70, 50)
  canvas.drawIconScript(
    new Rect(480, 520, 600, 590),
    '!icon 200 100\n%f #ffcc00\nfe 0 0 200 100\n%l #3355aa\n%w 3\ne 0 0 200 100\n%p 4 2\nl 20 50 180 50\na 100 50 30 0 270\n%p\npl 20 20 60 80 100 20\nfrr 130 20 170 45 5',
    null,
  )
}

function shapes(canvas: Canvas): void {
  canvas.color = '#203040'
  canvas.fillColor = '#bfe3ff'
  canvas.fillRect(20, 20, 90, 60)
  canvas.rect(20, 20, 90, 60)
  canvas.fillRoundRect(110, 20, 180, 60, 12)
  // The same box as the fill before it, but given from its lower right corner to the upper left,
  // so swapped corners are covered too.
  canvas.roundRect(180, 60, 110, 20, 12, [6, 3])
  // Four different radii, one of them 0, cover the case where a corner stays square.
  canvas.fillRoundRect2(200, 20, 270, 60, [20, 0, 20, 5])
  canvas.roundRect2(200, 20, 270, 60, [20, 0, 20, 5], [2, 2])
  canvas.fillEllipse(290, 20, 360, 60)
  canvas.ellipse(290, 20, 360, 60, [8, 2, 2])
  canvas.fillPolygon(points(415, 20, 450, 40, 415, 60, 380, 40))
  canvas.polygon(points(415, 20, 450, 40, 415, 60, 380, 40), [4])
  canvas.lineWidth = 2
  canvas.fillArc(500, 40, 25, 0, 1.5 * Math.PI)
  canvas.arc(500, 40, 25, 0, 1.5 * Math.PI, false, [5, 3])
  // A full turn is a case of its own, because its start and end are the same point. The arc from π
  // to 0 after it has an end angle below its start.
  canvas.arc(560, 40, 20, 0, 2 * Math.PI)
  canvas.fillArc(560, 40, 14, Math.PI / 4, Math.PI, true)
  canvas.arc(610, 40, 20, Math.PI, 0)
  canvas.lineWidth = 1
  // Two parts in one path: a closed outline of curves, then an open line with its own starting
  // point.
  const leaf: PathCommand[] = [
    ['M', 20, 110],
    ['C', 40, 70, 70, 70, 90, 110],
    ['Q', 55, 150, 20, 110],
    ['Z'],
    ['M', 40, 110],
    ['L', 70, 110],
  ]
  canvas.fillPath(leaf, true)
  // Shifts a copy to the right by 90. After the letter, numbers at even places are x and the
  // others y, so M 20 110 becomes M 110 110; Z has no numbers and stays as it is.
  canvas.fillPath(
    leaf.map(([letter, ...n]) => [letter, ...n.map((v, i) => (i % 2 ? v : v + 90))] as PathCommand),
  )
  canvas.path(
    leaf.map(([letter, ...n]) => [letter, ...n.map((v, i) => (i % 2 ? v : v + 180))] as PathCommand),
  )
  canvas.alpha = 0.4
  canvas.fillColor = '#ff0000'
  // The two rectangles overlap between 320,100 and 340,120, where blending of see-through fills
  // shows.
  canvas.fillRect(300, 80, 340, 120)
  canvas.fillColor = '#0000ff'
  canvas.fillRect(320, 100, 360, 140)
  // Back to full opacity, so that the next colours show only the opacity written in their own last
  // two digits.
  canvas.alpha = 1
  canvas.fillColor = '#00aa0080'
  canvas.fillRect(350, 80, 390, 120)
  canvas.color = '#00000060'
  canvas.lineWidth = 6
  // A wide see-through line across the rectangles makes its blending with the fills below visible.
  canvas.line(300, 110, 400, 110)
  canvas.lineWidth = 1
  // Single pixels along a parabola: 40 steps to the right, dropping from 80 to about 118.
  for (let i = 0; i < 40; i++) canvas.putPixel(410 + i, 80 + (i * i) / 40, '#cc0000')
}

function lines(canvas: Canvas): void {
  canvas.color = '#203040'
  canvas.line(470, 80, 620, 130)
  canvas.line(470, 90, 620, 140, [8, 4, 2, 4])
  canvas.lineWidth = 3
  canvas.line(470, 100, 600, 140, [6])
  canvas.lineWidth = 1
  // Five points make four strokes with three right-angled turns: down 50, right 60, up 40, right
  // 60. Rounded corners and curves get bends in both directions from it.
  const stairs = (x: number, y: number) =>
    points(x, y, x, y + 50, x + 60, y + 50, x + 60, y + 10, x + 120, y + 10)
  canvas.polyline(stairs(20, 160))
  canvas.polyline(stairs(25, 165), [4, 2])
  canvas.roundRectLine(stairs(170, 160))
  canvas.roundRectLine(stairs(175, 165), [4, 2])
  canvas.roundRectLine(points(170, 225, 260, 225, 260, 160, 300, 160))
  canvas.curveLine(stairs(320, 160))
  canvas.curveLine(stairs(325, 165), [4, 2])
  canvas.curveLine(points(480, 160, 540, 230, 600, 160))
}

function texts(canvas: Canvas): void {
  // Draws the frame and returns the same rectangle for the text, so a misplaced text is seen
  // against its frame. It changes the line colour each time, while the texts have their colour set
  // separately.
  const box = (x: number, y: number, width: number, height: number) => {
    canvas.color = '#c0c8d0'
    canvas.rect(x, y, x + width, y + height)
    return new Rect(x, y, x + width, y + height)
  }
  const across = [Canvas.AL_LEFT, Canvas.AL_CENTER, Canvas.AL_RIGHT]
  const down = [Canvas.AL_TOP, Canvas.AL_MIDDLE, Canvas.AL_BOTTOM]
  canvas.fontColor = '#102030'
  // Rows go through the vertical alignments and columns through the horizontal ones, nine pairs in
  // all. Each pair is drawn on one line, wrapped in a narrow box, and once more with the fifth
  // argument on. The last flag of the first kind is set on the diagonal only.
  down.forEach((v, row) => {
    across.forEach((h, column) => {
      canvas.textOut2(
        box(20 + column * 110, 240 + row * 40, 100, 34),
        'Áxis gpq',
        h,
        v,
        false,
        false,
        row === column,
      )
      canvas.textOut2(
        box(360 + column * 90, 240 + row * 66, 80, 60),
        'Some words to wrap',
        h,
        v,
        false,
        true,
        column === 2,
      )
      canvas.textOut2(box(20 + column * 30, 370 + row * 50, 24, 44), 'Turn', h, v, true)
    })
  })
  const faces = ['Arial', 'Times New Roman', 'Courier New', 'Lato', 'Inter', 'Source Code Pro']
  faces.forEach((face, row) => {
    ;[Font.FS_NORMAL, Font.FS_BOLD, Font.FS_ITALIC, Font.FS_BOLD_ITALIC].forEach((style, column) => {
      // Six faces in four styles give 24 samples. The canvas is left with the last of these fonts,
      // so the font is set anew below.
      canvas.font = new Font(face, 13, style)
      canvas.textOut(120 + column * 60, 370 + row * 18, 'Quick 12')
    })
  })
  canvas.font = new Font('Arial', 28, Font.FS_BOLD)
  canvas.fontColor = '#aa330099'
  // Joins two scripts in one large text with a see-through colour, a case where a change of font
  // within the text must not show as a gap or a jump.
  canvas.textOut(120, 482, 'Order 주문')
  canvas.font = new Font('Arial', 13, Font.FS_NORMAL)
  canvas.fontColor = '#102030'
  canvas.textOut(360, 450, 'Latin, 한국어 주문, ひらがな カタカナ, 简体中文')
  canvas.textOut(360, 470, '«service» a → b, é ñ ß ≤ <b>&amp;</b> "q"', false, false, true)
  const { x: width } = canvas.textExtent('Measured text')
  // The frame is as wide as the measured text and 13 high, like the font size, so a wrong
  // measurement is visible at its right edge.
  canvas.rect(360, 490, 360 + width, 503)
  canvas.textOut(360, 490, 'Measured text')
}
