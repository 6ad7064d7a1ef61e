/** Widths of texts by font and text: views ask for the same ones in every drawing pass. */
const widths = new Map<string, Map<string, number>>()
let count = 0

/** Enough for the largest diagrams; beyond it the table starts anew. */
const MOST = 200_000

export function textWidth(font: string, text: string, measure: () => number): number {
  let known = widths.get(font)
  let width = known?.get(text)
  if (width !== undefined) return width
  width = measure()
  if (++count > MOST) forgetTextWidths()
  known = widths.get(font)
  if (known) known.set(text, width)
  else widths.set(font, new Map([[text, width]]))
  return width
}

export function forgetTextWidths(): void {
  widths.clear()
  count = 0
}

// Until a font has arrived, another one stands in for it.
globalThis.document?.fonts?.addEventListener('loadingdone', forgetTextWidths)
