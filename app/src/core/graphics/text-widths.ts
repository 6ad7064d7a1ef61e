/** Widths of texts by font and text: views ask for the same ones in every drawing pass. */
const widths = new Map<string, Map<string, number>>()
let count = 0

/** Enough for the largest diagrams; beyond it the table starts anew. */
const MOST = 200_000

export function knownTextWidth(font: string, text: string): number | undefined {
  return widths.get(font)?.get(text)
}

export function keepTextWidth(font: string, text: string, width: number): void {
  if (++count > MOST) forgetTextWidths()
  const known = widths.get(font)
  if (known) known.set(text, width)
  else widths.set(font, new Map([[text, width]]))
}

export function forgetTextWidths(): void {
  widths.clear()
  count = 0
}

// Until a font has arrived, another one stands in for it.
globalThis.document?.fonts?.addEventListener('loadingdone', forgetTextWidths)
