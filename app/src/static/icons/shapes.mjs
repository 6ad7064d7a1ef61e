// Pieces of drawings, 16 by 16, joined with "+". Straight lines run through half pixels, so that they stay sharp.

export const path = data => `<path d='${data}'/>`
/** Drawn more quietly, as what surrounds the thing meant. */
export const faint = data => `<path d='${data}' opacity='.5'/>`
export const dashed = data => `<path d='${data}' stroke-dasharray='2 2'/>`
export const filled = data => `<path d='${data}' fill='black'/>`

const rectangle = (x, y, width, height) => `M${x} ${y}h${width}v${height}h${-width}z`
const rounded = (x, y, w, h, r) =>
  `M${x + r} ${y}h${w - 2 * r}a${r} ${r} 0 0 1 ${r} ${r}v${h - 2 * r}a${r} ${r} 0 0 1 ${-r} ${r}` +
  `h${2 * r - w}a${r} ${r} 0 0 1 ${-r} ${-r}v${2 * r - h}a${r} ${r} 0 0 1 ${r} ${-r}z`
const ellipse = (x, y, rx, ry = rx) =>
  `M${x - rx} ${y}a${rx} ${ry} 0 1 0 ${2 * rx} 0a${rx} ${ry} 0 1 0 ${-2 * rx} 0z`

export const data = { rectangle, rounded, ellipse }
export const box = (...place) => path(rectangle(...place))
export const round = (x, y, w, h, r = 2.5) => path(rounded(x, y, w, h, r))
export const circle = (...place) => path(ellipse(...place))
export const dot = (...place) => filled(ellipse(...place))

// Lines rise from the lower left to the upper right, where their heads are.
export const line = path('M2 14L14 2')
export const lineToTriangle = path('M2 14L9.5 6.5')
export const dashes = path('M2 14l1.6-1.6M5.2 10.8l1.6-1.6M8.4 7.6l1.6-1.6M11.6 4.4L14 2')
export const dashesToTriangle = path('M2 14l1.6-1.6M5.2 10.8l1.6-1.6M8.2 7.8l1.3-1.3')
export const lineToDiamond = path('M2 14L9 7')
export const stick = path('M8.5 2h5.5v5.5')
export const triangle = path('M14 2L12 9L7 4z')
export const solidTriangle = filled('M14 2L12 9L7 4z')
export const smallTriangle = filled('M14 2L12.5 7.2L8.8 3.5z')
const diamondData = 'M14 2L13.2 6.2L9 7L9.8 2.8z'
export const diamond = path(diamondData)
export const solidDiamond = filled(diamondData)

// Arrows to the right, for messages and flows.
export const across = (from = 1.5, to = 14.5, y = 8) => path(`M${from} ${y}H${to}`)
export const dashedAcross = path('M1.5 8h2.2M5.5 8h2.2M9.5 8h2.2')
export const arrow = (x = 14.5, y = 8) => path(`M${x - 4} ${y - 3.5}l4 3.5l-4 3.5`)
export const solidArrow = (x = 14.5, y = 8) => filled(`M${x - 5} ${y - 3}l5 3l-5 3z`)

/** A sign of addition in the lower right corner; what it is added to keeps out of there. */
export const plus = path('M12.5 9.5v6M9.5 12.5h6')

/** Capital letters, 5 wide and 6 high around the middle. */
export const letter = {
  D: path('M6 5h1.8a3 3 0 0 1 0 6H6z'),
  P: path('M6.3 11.2V5h2.2a1.7 1.7 0 0 1 0 3.6H6.3'),
  H: path('M6 5v6M10 5v6M6 8h4'),
  T: path('M5.5 5h5M8 5v6.2'),
  A: path('M5.5 11.2L8 5l2.5 6.2M6.4 9h3.2'),
  I: path('M8 5v6'),
}
