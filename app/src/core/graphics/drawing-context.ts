/** Builds the outline of a shape. */
export interface Pen {
  moveTo(x: number, y: number): unknown
  lineTo(x: number, y: number): unknown
  quadraticCurveTo(cx: number, cy: number, x: number, y: number): unknown
  bezierCurveTo(c1x: number, c1y: number, c2x: number, c2y: number, x: number, y: number): unknown
  arc(x: number, y: number, r: number, start: number, end: number, counterClockwise?: boolean): unknown
  closePath(): unknown
}

/** What a canvas draws into: a page's 2D context, or anything else that does the same with these members. */
export interface DrawingContext extends Pen {
  save(): void
  restore(): void
  translate(x: number, y: number): void
  scale(x: number, y: number): void
  rotate(angle: number): void
  beginPath(): void
  rect(x: number, y: number, width: number, height: number): void
  stroke(): void
  fill(): void
  fillRect(x: number, y: number, width: number, height: number): void
  fillText(text: string, x: number, y: number): void
  measureText(text: string): { width: number }
  drawImage(image: CanvasImageSource, x: number, y: number, width: number, height: number): void
  setLineDash(lengths: number[]): void
  strokeStyle: unknown
  fillStyle: unknown
  lineWidth: number
  globalAlpha: number
  font: string
  textAlign: CanvasTextAlign
  textBaseline: CanvasTextBaseline
  /** Pictures made of pixels have a size; what lies outside needs no painting. */
  canvas?: { width: number; height: number }
  getTransform?(): DOMMatrix
}
