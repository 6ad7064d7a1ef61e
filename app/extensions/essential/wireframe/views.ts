/*
 * Gives the wireframe elements their views: the size they start with, what they may contain and
 * how they are laid out. Views with and without text look up their shape in looks by class name,
 * while a tab picks its shape by position. A tab copies the position of its list on update, and
 * the list sizes itself from its tabs and lines them up. Sizing a list that was turned reads where
 * its tabs stood before, and arranging overwrites those places, so sizing has to come first.
 */
import { Canvas, NodeView, type View } from 'tessaly/core/core.js'
import type { Bands } from 'tessaly/core/views/node-view.js'
import {
  isKindOfAny,
  NamedNodeView,
  type Shape,
  ShapedNodeView,
  SIZE_AROUND_OTHERS,
} from 'tessaly/notation/notation.js'
import { looks, tabs } from './looks.js'

const lookOf = (view: View) => looks[view.getClassName()]

/** Of widgets that a click makes. */
const LENGTH = 120

/**
 * Shared by frames and panels. Frames are not listed, so neither takes one in, while a panel may
 * lie in another panel.
 */
const WIDGETS = [
  'WFGeneralNodeView',
  'WFSwitchView',
  'WFPanelView',
  'WFTabListView',
  'WFImageView',
  'WFSeparatorView',
  'WFAvatarView',
  'WFSliderView',
]

export class WFGeneralNodeView extends NamedNodeView {
  constructor() {
    super()
    this.containerChangeable = true
    this.nameLabel.horizontalAlignment = Canvas.AL_LEFT
  }

  getShape(): Shape {
    return lookOf(this) ?? super.getShape()
  }

  /** Its text would break at every word otherwise. */
  getUsualSize(): { width: number; height: number } | null {
    return { width: LENGTH, height: 0 }
  }
}

export class WFButtonView extends WFGeneralNodeView {
  constructor() {
    super()
    this.nameLabel.horizontalAlignment = Canvas.AL_CENTER
  }
}

export class WFTextView extends WFGeneralNodeView {}

export class WFLinkView extends WFTextView {
  constructor() {
    super()
    this.fontColor = '#2b71ff'
  }

  update(canvas: Canvas): void {
    this.nameLabel.underline = true
    super.update(canvas)
  }
}

/** What has no text. */
class Widget extends ShapedNodeView {
  constructor() {
    super()
    this.containerChangeable = true
  }

  getShape(): Shape {
    return lookOf(this) ?? super.getShape()
  }
}

export class WFFrameView extends Widget {
  constructor() {
    super()
    // Undoes what the constructor of Widget has just set, so it must follow super.
    this.containerChangeable = false
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, ...WIDGETS)
  }
}

export class WFPanelView extends Widget {
  getUsualSize() {
    return SIZE_AROUND_OTHERS
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, ...WIDGETS)
  }
}

export class WFImageView extends Widget {
  getUsualSize() {
    return { width: 100, height: 100 }
  }
}

export class WFSwitchView extends Widget {
  sizable = NodeView.SZ_NONE

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    // Assigned after super.sizeObject so that the fixed size wins. It equals the least size in
    // looks, where the place of the knob counts on it.
    Object.assign(this, { width: 26, height: 16 })
  }
}

export class WFSliderView extends Widget {
  sizable = NodeView.SZ_HORZ

  getUsualSize() {
    return { width: LENGTH, height: 0 }
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    this.height = 12
  }
}

export class WFAvatarView extends Widget {
  sizable = NodeView.SZ_RATIO

  arrangeObject(_canvas: Canvas): void {
    // The smaller side decides, so 40 by 30 becomes 30 by 30 and the ellipse a circle.
    this.width = this.height = Math.min(this.width, this.height)
  }
}

export class WFSeparatorView extends Widget {
  /**
   * Without a model, or with any value but true, the separator is horizontal.
   */
  get #isVertical(): boolean {
    return (this.model as any)?.isVertical === true
  }

  getUsualSize() {
    return this.#isVertical ? { width: 0, height: LENGTH } : { width: LENGTH, height: 0 }
  }

  update(canvas: Canvas): void {
    // Set at each update, as the direction is a property of the model that can change.
    this.sizable = this.#isVertical ? NodeView.SZ_VERT : NodeView.SZ_HORZ
    super.update(canvas)
  }

  sizeObject(_canvas: Canvas): void {
    // Only the thickness is fixed, at 8, and the line is drawn 4 in, at its middle. The length
    // keeps its value, with 16 as the least.
    const [minWidth, minHeight] = this.#isVertical ? [8, 16] : [16, 8]
    Object.assign(this, { minWidth, minHeight }, this.#isVertical ? { width: 8 } : { height: 8 })
  }

  drawObject(canvas: Canvas): void {
    const { left, top, right, bottom } = this
    if (this.#isVertical) canvas.line(left + 4, top, left + 4, bottom)
    else canvas.line(left, top + 4, right, top + 4)
  }
}

const isUpright = (position: string) => position === 'left' || position === 'right'

export class WFTabView extends WFGeneralNodeView {
  /** As wide as its text, and so are those beside it. */
  getUsualSize(): null {
    return null
  }

  getShape(): Shape {
    // A missing model or an unknown position gives the shape for the top.
    return tabs[(this.model as any)?.position] ?? tabs.top
  }

  /** In a list, it has the place of that list. */
  update(canvas: Canvas): void {
    const list = this.containerView
    if (list instanceof WFTabListView && this.model) (this.model as any).position = list.position
    super.update(canvas)
  }

  /**
   * The list's size and the places of the other tabs depend on this one, so the list is named as
   * following it. A tab outside a list has no followers.
   */
  getFollowers(): View[] {
    return this.containerView instanceof WFTabListView ? [this.containerView] : []
  }
}

/** Holds its tabs side by side, or one below the other. */
export class WFTabListView extends Widget {
  get position(): string {
    return (this.model as any)?.position ?? 'top'
  }

  getUsualSize() {
    return isUpright(this.position) ? { width: LENGTH, height: 160 } : { width: 240, height: 0 }
  }

  /**
   * The filter makes a new array, so sorting it in arrangeObject leaves the order of
   * containedViews alone.
   */
  get #tabs(): WFTabView[] {
    return this.containedViews.filter(each => each instanceof WFTabView)
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, 'WFTabView')
  }

  /**
   * Tabs in a row are upright bands, so this holds just when the list itself is not upright.
   */
  getBands(): Bands {
    return { views: this.#tabs, areUpright: !isUpright(this.position), header: 0, bandHeader: 0 }
  }

  sizeObject(_canvas: Canvas): void {
    const tabs = this.#tabs
    // Tabs 60 and 80 wide give 140; with no tabs the sum is 0 and 24 takes its place.
    const length = (side: 'width' | 'height') => tabs.reduce((sum, each) => sum + each[side], 0) || 24
    if (isUpright(this.position)) {
      if (isRow(tabs)) for (const tab of tabs) tab.height = tab.minHeight
      Object.assign(this, { minWidth: 24, minHeight: length('height') })
    } else {
      // Must come before length adds up the widths. Three tabs from a column 120 wide would
      // otherwise make a row of 360.
      if (isColumn(tabs)) for (const tab of tabs) tab.width = tab.minWidth
      Object.assign(this, { minWidth: length('width'), minHeight: 26 })
    }
  }

  arrangeObject(canvas: Canvas): void {
    const side = isUpright(this.position) ? 'top' : 'left'
    let { left, top, width, height } = this
    // Sorting by the present place lets a tab that was dragged past its neighbour change order
    // with it. Each one then begins where the last ended, which closes gaps: from 10, tabs 60 and
    // 80 wide begin at 10 and 70. Tabs at equal places keep their order, as the sort is stable.
    for (const tab of this.#tabs.sort((a, b) => a[side] - b[side])) {
      if (side === 'top') {
        Object.assign(tab, { left, top, width })
        top += tab.height
      } else {
        Object.assign(tab, { left, top, height })
        left += tab.width
      }
      tab.arrange(canvas)
    }
  }

  drawObject(canvas: Canvas): void {
    const { left, top, right, bottom, position } = this
    canvas.fillRect(left, top, right, bottom)
    // The line runs along the side that faces the content, opposite the round corners of the tabs.
    if (position === 'top') canvas.line(left, bottom, right, bottom)
    else if (position === 'bottom') canvas.line(left, top, right, top)
    else if (position === 'left') canvas.line(right, top, right, bottom)
    else canvas.line(left, top, left, bottom)
  }
}

// A list that was turned finds its tabs as they stood before. They had its full length across, and must not keep that.
const isRow = (tabs: NodeView[]) =>
  tabs.length > 1 &&
  tabs.every((each, i) => i === 0 || (each.top === tabs[0].top && each.left !== tabs[0].left))
/**
 * The tabs share one left edge, and none of the later ones has the top of the first. A single tab
 * is ruled out by its count, since it would pass the test and lose its width at each sizing.
 */
const isColumn = (tabs: NodeView[]) =>
  tabs.length > 1 &&
  tabs.every((each, i) => i === 0 || (each.left === tabs[0].left && each.top !== tabs[0].top))
