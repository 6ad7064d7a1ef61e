import { Canvas, LabelView, Rect } from 'tessaly/core/core.js'
import { paint } from 'tessaly/core/views/figures.js'
import { addPart, setText } from 'tessaly/notation/notation.js'
import { drawIcon, drawPicture } from '../aws/pictures.js'
import type { GCPProduct } from './model.js'
import { BORDER, card, castShadow, ICON, ICON_COLUMN, PADDING } from './shapes.js'
import { BLUE, GCPGeneralNodeView } from './views.js'

const { max, round } = Math

/** Between the names of the element and of the product. */
const INTERVAL = 4
const MACHINE_ICON = 24

export interface GCPProductView extends Fields.GCPProductView {}

/**
 * A card with the picture of the product at the left; beside it stand the name of the element and that of the product.
 * Expanded, it also tells on which machines the product runs.
 */
export class GCPProductView extends GCPGeneralNodeView {
  declare model: GCPProduct | null
  lineColor = BORDER

  constructor() {
    super()
    this.productLabel = addPart(this, new LabelView())
    this.expandedLabel = addPart(this, new LabelView())
    this.productLabel.horizontalAlignment = this.expandedLabel.horizontalAlignment = Canvas.AL_LEFT
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    const { model, productLabel, expandedLabel, wordWrap } = this
    if (model) {
      setText(productLabel, model.product)
      setText(expandedLabel, model.expandedInfo)
    }
    // The labels have just taken the colours of the card.
    Object.assign(productLabel, { wordWrap, fontColor: '#707070' })
    Object.assign(expandedLabel, { wordWrap, fontColor: '#8E8E8E', visible: !!model?.expanded })
  }

  /** Width and height of the column of the picture, of the names beside it, of both together, and of what lies below. */
  getPartSizes() {
    const { model, nameLabel, productLabel, expandedLabel } = this
    const [iw, ih] = [ICON_COLUMN, ICON_COLUMN]
    const mw = max(nameLabel.minWidth, productLabel.minWidth) + PADDING
    const mh = PADDING + nameLabel.minHeight + INTERVAL + productLabel.minHeight + PADDING
    const parts = { iw, ih, mw, mh, cw: iw + mw, ch: max(ih, mh), ew: 0, eh: 0 }
    if (!model?.expanded) return parts
    const { machineType, diskType, additionalModifier } = model
    const hasIcons = [machineType, diskType, additionalModifier].some(each => each !== 'none')
    const icons = hasIcons ? PADDING + MACHINE_ICON + PADDING : 0
    parts.ew = PADDING + max(expandedLabel.minWidth, 3 * (MACHINE_ICON + PADDING)) + PADDING
    parts.eh = PADDING + expandedLabel.minHeight + icons + PADDING
    return parts
  }

  /** Texts are as high as the width of the card makes them, in the first pass as well. */
  sizeObject(canvas: Canvas): void {
    const { iw, mw, ew } = this.getPartSizes()
    for (const label of this.#labels) {
      label.width = max(this.width - iw, mw, ew) - PADDING
      label.sizeObject(canvas)
    }
    const { ih, mh, eh } = this.getPartSizes()
    Object.assign(this, { minWidth: iw + max(mw, ew), minHeight: max(ih, mh + eh) })
  }

  arrangeObject(_canvas: Canvas): void {
    const { left, top, width, nameLabel, productLabel, expandedLabel } = this
    const { iw, mh, ch } = this.getPartSizes()
    for (const label of this.#labels) {
      Object.assign(label, { left: left + iw, width: width - iw - PADDING, height: label.minHeight })
    }
    nameLabel.top = top + PADDING + round((ch - mh) / 2)
    productLabel.top = nameLabel.bottom + INTERVAL
    expandedLabel.top = top + mh + PADDING
  }

  drawObject(canvas: Canvas): void {
    const { model, left, top, right, bottom } = this
    if (model?.multiInstance) drawCard(canvas, new Rect(left + 6, top + 6, right + 6, bottom + 6))
    drawCard(canvas, this.getBoundingBox())
    if (!model) return
    if (model.expanded) {
      const { iw, mh } = this.getPartSizes()
      canvas.line(left + iw, top + mh, right, top + mh)
    }
    drawIcon(canvas, model, left + PADDING, top + PADDING, ICON, ICON)
    if (model.expanded) drawMachine(canvas, model, left + ICON_COLUMN, this.expandedLabel.bottom + PADDING)
  }

  get #labels(): LabelView[] {
    return [this.nameLabel, this.productLabel, this.expandedLabel]
  }
}

function drawCard(canvas: Canvas, place: Rect): void {
  castShadow(canvas, place)
  paint(canvas, card, place)
}

function drawMachine(canvas: Canvas, product: GCPProduct, x: number, y: number): void {
  const { machineType, cores, ram, diskType, disks, additionalModifier } = product
  const draw = (name: string, x: number) =>
    drawPicture(canvas, 'gcp/expanded-icons', `${name}.png`, x, y, MACHINE_ICON, MACHINE_ICON)
  const count = (value: number, x: number) => {
    if (value > 0) drawCircleNumber(canvas, x, y + MACHINE_ICON - 10, value)
  }
  if (machineType !== 'none') {
    draw(machineType, x)
    count(cores, x - 8)
    count(ram, x + 16)
  }
  if (diskType !== 'none') {
    draw('disk', x + 32)
    count(disks, x + 44)
  }
  if (additionalModifier !== 'none') draw(additionalModifier, x + 64)
}

/** As round as a coin, or longer for a longer number. */
function drawCircleNumber(canvas: Canvas, x: number, y: number, value: number): void {
  const text = String(value)
  const place = new Rect(x, y, x + max(16, canvas.widthOf(text) + 4), y + 16)
  canvas.storeState()
  canvas.fillColor = BLUE
  canvas.fontColor = '#FFFFFF'
  canvas.fillRoundRect(place.x1, place.y1, place.x2, place.y2, 8)
  canvas.textOut2(place, text, Canvas.AL_CENTER, Canvas.AL_MIDDLE)
  canvas.restoreState()
}
