/*
 * Draws on a Canvas that writes to a recording context, and compares the recorded lines of text
 * with the expected ones. A stroke without width, dash or alpha in its line was drawn in the
 * starting style. Tests share one context, and taking its records has to empty it, so a test must
 * take what it drew before it ends; those that need a context with a canvas of its own make one.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { DrawingContext } from 'tessaly/core/graphics/drawing-context.js'
import { Canvas, Font, GraphicUtils, Point, Points, Rect } from 'tessaly/core/graphics.js'
import { RecordingContext } from '../../support/recording-context.js'

const context = new RecordingContext()

/** What a fresh canvas draws. */
function drawn(draw: (canvas: Canvas) => void, fields: Partial<Canvas> = {}): string[] {
  const canvas = Object.assign(new Canvas(context), fields)
  draw(canvas)
  return context.take()
}

const course = (text: string) => {
  const points = new Points()
  points.__read(text)
  return points.points
}

test('origin, zoom and pixel ratio', () => {
  const canvas = new Canvas(context)
  // 110 - 100 is 10, times zoom 2 and pixel ratio 2 makes 40, and the line width grows from 1 to 4
  // likewise. With coordTransformApplied off, neither place nor width changes.
  canvas.origin = new Point(-100, -50)
  canvas.zoomFactor.setScale(2)
  canvas.ratio = 2
  canvas.line(100, 50, 110, 50)
  canvas.coordTransformApplied = false
  canvas.line(100, 50, 110, 50)
  assert.deepEqual(context.take(), ['stroke M0,0 L40,0 width 4', 'stroke M100,50 L110,50'])
})

test('letters too small to read are left out of pictures made of pixels, and of those alone', () => {
  const texts = (canvas: DrawingContext['canvas'], scale: number) => {
    const context = Object.assign(new RecordingContext(), { canvas })
    const small = new Canvas(context)
    small.zoomFactor.setScale(scale)
    small.textOut(0, 0, 'A')
    return context.take().length
  }
  const pixels = { width: 100, height: 100 }
  // At font size 12 a scale of 0.3 leaves 3.6 pixels and 0.2 only 2.4, so the limit lies between
  // them.
  assert.deepEqual([texts(pixels, 0.3), texts(pixels, 0.2), texts(undefined, 0.2)], [1, 0, 1])
})

test('a whole picture goes without the texts around it, and shows those that reach into it', () => {
  const bounds = {
    canvas: { width: 200, height: 100 },
    getTransform: () => ({ a: 1, b: 0, c: 0, d: 1, e: 0, f: 0 }) as DOMMatrix,
  }
  const context = Object.assign(new RecordingContext(), bounds)
  const canvas = new Canvas(context)
  canvas.origin.setPoint(-1000, 0)
  const draw = () => {
    // With 1000 taken off, the second text starts at x -15 but is 36 wide and reaches 21; the
    // third starts at y -5 and is 12 high. Both must be drawn, while the last two lie wholly
    // outside.
    for (const [x, y] of [
      [1010, 50],
      [985, 50],
      [1010, -5],
      [500, 50],
      [1010, 400],
    ])
      canvas.textOut(x, y, `${x} ${y}`)
  }
  canvas.frame(draw)
  assert.equal(context.take().length, 3)
  // The limit ends with frame: the same calls on their own draw the outer texts as well.
  draw()
  assert.equal(context.take().length, 5)
})

test('shapes', () => {
  // Radii run clockwise from the upper left corner. The ellipse consists of four Bézier curves
  // whose handles reach about 0.5523 of the radius, so 5 × 0.4477 gives 2.24 and 10 × 0.4477 gives
  // 4.48. A curve with more than three points passes through the middle between inner ones, here
  // 15,5 between 10,10 and 20,0.
  const cases: [(canvas: Canvas) => void, ...string[]][] = [
    [c => c.rect(10, 20, 0, 0, [3]), 'stroke R0,0 10,20 dash 3'],
    [c => c.fillRect(10, 20, 0, 0), 'fill R0,0 10,20 #FFFFFF'],
    [c => c.polyline(course('0:0;5:5;9:0')), 'stroke M0,0 L5,5 L9,0'],
    [c => c.polygon(course('0:0;5:5;9:0')), 'stroke M0,0 L5,5 L9,0 L0,0'],
    [c => c.fillPolygon(course('0:0;5:5;9:0')), 'fill M0,0 L5,5 L9,0 #FFFFFF'],
    [c => c.arc(5, 5, 3, 0, Math.PI, true), 'stroke A5,5 r3 0→180 ccw'],
    [
      c => c.roundRect2(0, 0, 40, 30, [1, 2, 3, 4]),
      'stroke M1,0 L38,0 Q40,0 40,2 L40,27 Q40,30 37,30 L4,30 Q0,30 0,26 L0,1 Q0,0 1,0 Z',
    ],
    [
      c => c.ellipse(0, 0, 20, 10),
      'stroke M0,5 C0,2.24 4.48,0 10,0 C15.52,0 20,2.24 20,5 C20,7.76 15.52,10 10,10 C4.48,10 0,7.76 0,5 Z',
    ],
    [c => c.curveLine(course('0:0;10:10;20:0')), 'stroke M0,0 Q10,10 20,0'],
    [c => c.curveLine(course('0:0;10:10;20:0;30:9')), 'stroke M0,0 Q10,10 15,5 Q20,0 30,9'],
    [
      c => c.fillPath([['M', 0, 0], ['L', 5, 5], ['Z']], true),
      'fill M0,0 L5,5 Z #FFFFFF',
      'stroke M0,0 L5,5 Z',
    ],
    [c => c.putPixel(3, 4, '#ff0000'), 'stroke M3,4 L4,5 #ff0000'],
  ]
  for (const [draw, ...expected] of cases) assert.deepEqual(drawn(draw), expected)
})

test('rounded corners turn every way; a straight passage stays straight', () => {
  // With radius 8, the line toward the corner 0,100 stops at 0,92 and the arc turns around 8,92.
  // Angles start at the right and reach 90 at the bottom, since y grows downwards.
  const line = (text: string) => drawn(c => c.roundRectLine(course(text)))[0]
  assert.equal(line('0:0;0:100;100:100'), 'stroke M0,0 L0,92 A8,92 r8 180→90 ccw L100,100')
  assert.equal(
    line('0:0;100:0;100:100;0:100'),
    'stroke M0,0 L92,0 A92,8 r8 270→0 cw L100,92 A92,92 r8 0→90 cw L0,100',
  )
  assert.equal(line('0:0;0:-50;50:-50'), 'stroke M0,0 L0,-42 A8,-42 r8 180→270 cw L50,-50')
  assert.equal(line('0:0;-50:0;-50:50'), 'stroke M0,0 L-42,0 A-42,8 r8 270→180 ccw L-50,50')
  // Points in line, or one given twice, make no turn and so get no arc.
  assert.equal(line('0:0;50:0;90:0;90:0'), 'stroke M0,0 L50,0 L90,0 L90,0')
})

test('style is kept on a stack; the place on the screen is not', () => {
  const canvas = new Canvas(context)
  canvas.storeState()
  canvas.color = '#ff0000'
  // The font is changed in place, so storeState has to keep a copy; the same object on the stack
  // would come back with size 20.
  canvas.font.size = 20
  canvas.alpha = 0.5
  canvas.origin.x = 5
  canvas.line(0, 0, 1, 0, [4])
  canvas.restoreState()
  // The stack is empty by now, and a further restore must change nothing.
  canvas.restoreState()
  canvas.line(0, 0, 1, 0)
  assert.equal(canvas.font.size, 12)
  assert.deepEqual(context.take(), ['stroke M5,0 L6,0 #ff0000 dash 4 alpha 0.5', 'stroke M5,0 L6,0'])
})

// Letters are 6 wide here.
test('texts stand where their rectangle says', () => {
  const { AL_LEFT, AL_RIGHT, AL_CENTER, AL_TOP, AL_BOTTOM, AL_MIDDLE } = Canvas
  const rect = new Rect(0, 0, 60, 100)
  // The flags after the alignments turn the text upwards, wrap it and underline it. In upwards
  // text, left means the lower end and bottom the right side. Three wrapped lines aligned to the
  // bottom stand at 76, 88 and 100, two in the middle at 44 and 56, evenly around 50. A word wider
  // than the rectangle stays whole.
  const cases: [[string, number, number, boolean?, boolean?, boolean?], ...string[]][] = [
    [['abc', AL_LEFT, AL_TOP], 'text "abc" 0,0 left top'],
    [['abc', AL_RIGHT, AL_BOTTOM], 'text "abc" 60,100 right bottom'],
    [
      ['abc', AL_CENTER, AL_MIDDLE, false, false, true],
      'text "abc" 30,50 center middle',
      'stroke M21,56 L39,56',
    ],
    [['abc', AL_LEFT, AL_BOTTOM, true, false, true], 'text "abc" 60,100 left bottom upwards'],
    [['abc', AL_RIGHT, AL_TOP, true], 'text "abc" 0,0 right top upwards'],
    [
      ['aaaa bbbb cccc dddddddddddd', AL_LEFT, AL_BOTTOM, false, true],
      'text "aaaa bbbb" 0,76 left bottom',
      'text "cccc" 0,88 left bottom',
      'text "dddddddddddd" 0,100 left bottom',
    ],
    [
      ['aaaaaaa bbbbbbb', AL_LEFT, AL_MIDDLE, false, true],
      'text "aaaaaaa" 0,44 left middle',
      'text "bbbbbbb" 0,56 left middle',
    ],
  ]
  for (const [[text, ...values], ...expected] of cases) {
    assert.deepEqual(
      drawn(c => c.textOut2(rect, text, ...values)),
      expected,
    )
  }
})

test('extents and wrapping', () => {
  const canvas = new Canvas(context)
  const extent = (text: string, width?: number) => {
    const { x, y } = canvas.textExtent(text, width)
    return [x, y]
  }
  assert.deepEqual(extent('ab cd'), [30, 12])
  assert.deepEqual(extent('ab cd', 1), [12, 24])
  assert.deepEqual(extent(''), [0, 12])
  assert.deepEqual(extent('', 10), [0, 0])
  // Four characters of 6 fill the 24 exactly and still fit; the inner spaces stay, the one at the
  // break goes.
  assert.deepEqual(canvas.wordWrap('a  b c', 24), ['a  b', 'c'])
  canvas.font = new Font('Arial', 20, Font.FS_BOLD_ITALIC)
  assert.deepEqual(extent('ab'), [20, 20])
  assert.equal(Canvas.toHTML5Font(canvas.font), 'bold italic 20px Arial')
})

test('Chinese and Japanese words break between their signs, but for marks, and not into a few', () => {
  const canvas = new Canvas(context)
  // A sign is 12 wide, so 144 holds twelve, yet even at width 1 ten stay together. A comma or
  // small kana may not begin a line, nor an opening bracket end one: 132 would hold eleven signs
  // before the comma, but the eleventh moves down with it. Words with Korean letters, or with
  // Latin ones alone, stay whole at these widths.
  const cases: [text: string, width: number, lines: string[]][] = [
    ['订单提交以后系统会通知仓库管理员', 144, ['订单提交以后系统会通知仓', '库管理员']],
    ['订单提交以后系统会通知仓库管理员', 1, ['订单提交以后系统会通', '知仓库管理员']],
    ['订单提交以后系统会通', 1, ['订单提交以后系统会通']],
    ['  订单提交以后系统会通知仓库管理员', 144, ['  订单提交以后系统会通知', '仓库管理员']],
    ['一二三四五六七八九十一，二三', 132, ['一二三四五六七八九十', '一，二三']],
    ['一二三四五六七八九十一「二三」', 144, ['一二三四五六七八九十一', '「二三」']],
    ['コンピューターのソフトウェア', 144, ['コンピューターのソフト', 'ウェア']],
    ['在 GitHub 上打开拉取请求并等待审查结果', 144, ['在 GitHub 上打开拉取请求', '并等待审查结果']],
    ['使用GitHub进行代码托管以及测试', 144, ['使用GitHub进行代码托管以', '及测试']],
    ['주문이제출되면시스템이창고관리자에게', 60, ['주문이제출되면시스템이창고관리자에게']],
    ['大韓民國臨時政府樹立紀念日은', 60, ['大韓民國臨時政府樹立紀念日은']],
    ['Donaudampfschifffahrtsgesellschaft', 60, ['Donaudampfschifffahrtsgesellschaft']],
  ]
  for (const [text, width, lines] of cases) assert.deepEqual(canvas.wordWrap(text, width), lines)
})

test('pictures: on their way, arrived, unreadable', () => {
  // A complete picture with naturalWidth 0 could not be read, and a crossed box marks its place;
  // one still on its way leaves nothing.
  const picture = (fields: object) => ({ src: 'p', ...fields }) as HTMLImageElement
  const draw = (fields: object) => drawn(c => c.drawImage(picture(fields), 0, 0, 9, 9))
  assert.deepEqual(draw({ complete: false, naturalWidth: 0 }), [])
  assert.deepEqual(draw({ complete: true, naturalWidth: 5 }), ['picture p 0,0 9,9'])
  assert.deepEqual(draw({ complete: true, naturalWidth: 0 }), [
    'stroke R0,0 9,9 #808080',
    'stroke M0,0 L9,9 #808080',
    'stroke M0,9 L9,0 #808080',
  ])
})

test('icon scripts', () => {
  const icon = (script: string, rect = new Rect(10, 10, 110, 110), colors = {}) =>
    drawn(c => c.drawIconScript(rect, script, colors))
  // The size in !icon counts even when it follows the commands: 200 by 100 in a square of 100 is
  // halved and centred, so y starts at 10 + 25. Without that line, 100 by 100 is assumed.
  assert.deepEqual(icon('l 0 0 200 100\n!icon 200 100'), ['stroke M10,35 L110,85'])
  assert.deepEqual(icon('fr 0 0 100 100\r\n\n  zzz 1\n', new Rect(0, 0, 100, 50)), [
    'fill R25,0 75,50 #FFFFFF',
  ])
  assert.deepEqual(icon('pl 0 0 10 10 20\npg\n%l red\n%p 4 2\na 50px 50 10 0 90'), [
    'stroke M10,10 L20,20',
    'stroke',
    'stroke A60,60 r10 0→90 cw red dash 4 2',
  ])
  assert.deepEqual(
    icon('%f\nfe 0 0 0 0\n%f\n%l', undefined, { fillColor: '#123456' })[0].slice(-7),
    '#123456',
  )
  // A command named like an inherited object member, such as constructor, has to count as unknown.
  for (const script of ['!icon\nl 0 0 9 9', '!icon 0 0\nl 0 0 9 9', '', 'constructor 1'])
    assert.deepEqual(icon(script), [])

  const canvas = new Canvas(context)
  canvas.drawIconScript(
    new Rect(0, 0, 100, 100),
    '%a 0.3\n%w 4\n%l #ff0000\nl 0 0 9 0\n%a 7\n%w thick\nl 0 0 9 0',
  )
  assert.deepEqual(context.take(), ['stroke M0,0 L9,0 #ff0000 width 4 alpha 0.3', 'stroke M0,0 L9,0 #ff0000'])
  // The script's colour stays on the canvas after it ends, while alpha 7 and the width "thick"
  // both end as 1.
  assert.deepEqual([canvas.alpha, canvas.lineWidth, canvas.color], [1, 1, '#ff0000'])
})

test('marks keep their size on the screen, and leave no trace', () => {
  const canvas = new Canvas(context)
  canvas.zoomFactor.setScale(2)
  canvas.lineWidth = 3
  // At zoom 2 the right middle is 100,40; the mark stands outside it and keeps its 8 pixels. The
  // half pixel lets a line of width 1 fill whole pixels. With ratio 2, below, the line is 2 wide
  // and the shift is gone.
  GraphicUtils.drawHighlighter2(canvas, 10, 10, 50, 30, 8, GraphicUtils.CT_RM, true)
  GraphicUtils.drawHighlighter(canvas, 10, 10, 4)
  assert.deepEqual(context.take(), [
    'fill R100.5,36.5 108.5,44.5 #FFFFFF',
    'stroke R100.5,36.5 108.5,44.5 #4f99ff',
    'fill R16.5,16.5 24.5,24.5 #FFFFFF',
    'stroke R16.5,16.5 24.5,24.5 #4f99ff',
  ])
  assert.deepEqual([canvas.lineWidth, canvas.coordTransformApplied], [3, true])
  canvas.ratio = 2
  canvas.zoomFactor.setScale(1)
  GraphicUtils.drawHighlighter2(canvas, 10, 10, 50, 30, 8, GraphicUtils.CT_LT, false)
  assert.deepEqual(context.take(), ['fill R4,4 20,20 #D0D0D0', 'stroke R4,4 20,20 #4f99ff width 2'])
})

test('selection bands and rubber bands', () => {
  const band = (side: number, retouch: boolean) =>
    drawn(c => GraphicUtils.drawSelectionLine(c, 20, 10, 60, 10, 7, side, retouch))[0]
      .split(' ')
      .slice(1, 3)
      .join(' ')
  assert.equal(band(GraphicUtils.NWSE_N, false), 'R20.5,3.5 60.5,10.5')
  assert.equal(band(GraphicUtils.NWSE_N, true), 'R21.5,3.5 60.5,10.5')
  // The marks at the ends start 5 left of the rounded point: 0 - 5 + 0.5 is -4.5. An unknown kind
  // draws nothing.
  const range = (kind?: string, showEnds?: boolean) =>
    drawn(c => GraphicUtils.drawRange(c, 0.4, 0, 9.5, 9, kind, showEnds)).map(line => line.split(' ')[1])
  assert.deepEqual(range(), ['R0.5,0.5'])
  assert.deepEqual(range('point', false), ['M5.5,9.5'])
  assert.deepEqual(range('line', true), ['M0.5,0.5', 'M-4.5,0.5', 'M5.5,9.5'])
  assert.deepEqual(range('other', true), [])
})
