// Its own types are wrong about how Node imports it.
declare module 'bidi-js' {
  interface Order {
    /** Odd ones run leftward. */
    levels: Uint8Array
  }
  export default function makeBidi(): {
    getEmbeddingLevels(text: string, direction: 'ltr' | 'rtl'): Order
    /**
     * Places in the text as they stand from left to right: three Hebrew letters give 2, 1, 0, so
     * neighbours in a stretch may step down by one.
     */
    getReorderedIndices(text: string, order: Order): number[]
    /**
     * Null without a mirror image; stretchesOf then keeps the character.
     */
    getMirroredCharacter(character: string): string | null
  }
}

declare module 'pdfkit/standard-fonts/*' {
  const metrics: { name: string }
  export default metrics
}

declare module 'svg-to-pdfkit' {
  export default function drawSvg(
    document: PDFKit.PDFDocument,
    svg: string,
    x: number,
    y: number,
    options: {
      width: number
      height: number
      preserveAspectRatio?: string
      assumePt?: boolean
      /**
       * PdfDocument selects the font before it returns the name, so a font file is registered by
       * then.
       */
      fontCallback?(family: string, bold: boolean, italic: boolean): string
      imageCallback?(address: string): string
      warningCallback?(warning: string): void
    },
  ): void
}
