import { DEFAULT_COLOR_PALETTE } from '../../core/graphics/palette.js'
import { make } from '../dom.js'
import { toHexColor } from './color-text.js'

// The element can only be defined where there is a page; tests of other things load this module without one.
if (globalThis.HTMLElement) await import('vanilla-colorful/hex-alpha-color-picker.js')

/** A colour field with sliders for hue and opacity, and the colour's text to read and type. */
export class ColorPicker {
  readonly #sliders = document.createElement('hex-alpha-color-picker')
  readonly #text = make('input', 'color-text')
  readonly element = make('div', 'color-picker', this.#sliders, this.#text)

  /** What the user picks is reported; what the program sets is not. */
  constructor(changed?: (color: string) => void) {
    this.#text.ariaLabel = 'Color as text'
    this.#text.spellcheck = false
    this.#sliders.addEventListener('color-changed', () => {
      this.#text.value = this.color
      changed?.(this.color)
    })
    this.#text.addEventListener('change', () => {
      const typed = toHexColor(this.#text.value)
      this.color = typed ?? this.color
      if (typed) changed?.(typed)
    })
  }

  get color(): string {
    return toHexColor(this.#sliders.color)!
  }

  set color(color: string) {
    this.#sliders.color = toHexColor(color) ?? '#ffffff'
    this.#text.value = this.color
  }
}

/** A small button in a colour that opens a picker below itself. It can also hold no colour. */
export class ColorBox {
  readonly button = make('button', 'color-button')
  readonly element = make('span', 'color-box', this.button)
  #color: string | null = null

  constructor(label: string, changed?: (color: string) => void) {
    const picker = new ColorPicker(color => {
      this.color = color
      changed?.(color)
    })
    picker.element.popover = 'auto'
    picker.element.addEventListener('beforetoggle', () => (picker.color = this.#color ?? '#ffffff'))
    this.element.append(picker.element)
    this.button.ariaLabel = label
    this.button.popoverTargetElement = picker.element
    this.color = null
  }

  get color(): string | null {
    return this.#color
  }

  set color(color: string | null) {
    this.#color = color
    this.button.style.setProperty('--color', color ?? 'transparent')
    this.button.title = color ?? 'No color'
  }
}

/** The usual colours to choose from, sixteen in a row. */
export function makePalette(chosen: (color: string) => void): HTMLElement {
  const palette = make('div', 'palette')
  palette.role = 'toolbar'
  palette.ariaLabel = 'Palette'
  palette.setAttribute('focusgroup', 'toolbar')
  for (const color of DEFAULT_COLOR_PALETTE) {
    const tile = make('button')
    tile.title = color
    tile.style.background = color
    tile.addEventListener('click', () => chosen(color))
    palette.append(tile)
  }
  return palette
}
