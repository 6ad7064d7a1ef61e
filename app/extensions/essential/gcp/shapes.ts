/** The cards that stand for users, products and services. */
import { type Canvas, Rect } from 'tessaly/core/core.js'
import { roundBox } from 'tessaly/core/views/figures.js'
import type { Shape } from 'tessaly/notation/notation.js'
import { drawIcon } from '../aws/pictures.js'

const { max, round } = Math

export const PADDING = 8
export const ICON = 32
/** What products and services keep free for their picture. */
export const ICON_COLUMN = PADDING + ICON + PADDING
const USER_ICON = 48

export const card = roundBox(() => 2)
export const BORDER = '#E2E2E2'

/** Cards lie close to the ground. */
export function castShadow(canvas: Canvas, { x1, y1, x2, y2 }: Rect): void {
  canvas.storeState()
  canvas.alpha = 0.5
  canvas.fillColor = BORDER
  card.fill(canvas, new Rect(x1 + 2, y1 + 2, x2 + 2, y2 + 2))
  canvas.restoreState()
}

/** The name stands at the top left. */
export const area: Shape = {
  figure: card,
  least: (width, height) => [width + 2 * PADDING, height + 2 * PADDING],
  nameIn: ({ x1, y1, x2 }, height) =>
    new Rect(x1 + PADDING, y1 + PADDING, x2 - PADDING, y1 + PADDING + height),
}

/** The picture stands above the name. */
export const user: Shape = {
  figure: card,
  hasShadow: true,
  least: (width, height) => [max(width + 2 * PADDING, USER_ICON), USER_ICON + PADDING + height + PADDING],
  nameIn({ x1, y1, x2 }, height) {
    const top = y1 + USER_ICON + PADDING
    return new Rect(x1 + PADDING, top, x2 - PADDING, top + height)
  },
  strokes(canvas, { x1, y1, x2 }, { model }) {
    if (model) drawIcon(canvas, model, x1 + round((x2 - x1 - USER_ICON) / 2), y1, USER_ICON, USER_ICON)
  },
}

/** The picture stands before the name. */
export const service: Shape = {
  figure: card,
  hasShadow: true,
  least: (width, height) => [ICON_COLUMN + width + PADDING, max(ICON_COLUMN, height + 2 * PADDING)],
  nameIn({ x1, y1, x2, y2 }, height) {
    const top = y1 + round((y2 - y1 - height) / 2)
    return new Rect(x1 + ICON_COLUMN, top, x2 - PADDING, top + height)
  },
  strokes(canvas, { x1, y1, y2 }, { model }) {
    if (model) drawIcon(canvas, model, x1 + PADDING, y1 + round((y2 - y1 - ICON) / 2), ICON, ICON)
  },
}
