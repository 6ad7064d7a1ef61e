import { EventEmitter } from '../core/event-emitter.js'
import type { Window } from './window.js'

/** The buttons of each control, from left to right, and their commands. */
const controls = {
  diagrams: ['view:previous-diagram', 'view:next-diagram'],
  fillColor: ['format:fill-color'],
  lineStyle: [
    'format:linestyle-rectilinear',
    'format:linestyle-oblique',
    'format:linestyle-roundrect',
    'format:linestyle-curve',
  ],
  format: ['format:word-wrap', 'format:show-visibility', 'format:show-namespace', 'format:show-type'],
  compartments: ['format:suppress-attributes', 'format:suppress-operations', 'erd:suppress-columns'],
  zoom: ['view:zoom-in', 'view:zoom-out'],
}

/** What the strip of keys above some keyboards would show for a window. No browser can draw there. */
export class Touchbar extends EventEmitter {
  /** The number of the selected line style; null for none. */
  lineStyle: number | null = null

  constructor(readonly window: Window) {
    super()
  }

  press(control: keyof typeof controls, button: number, ...values: unknown[]): void {
    this.window.sendCommand(controls[control][button], ...values)
    if (control === 'lineStyle') this.lineStyle = button
  }

  updateStates({ lineStyle }: { lineStyle: number | null }): void {
    this.lineStyle = lineStyle
  }
}
