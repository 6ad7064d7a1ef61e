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
      fontCallback?(family: string, bold: boolean, italic: boolean): string
      imageCallback?(address: string): string
      warningCallback?(warning: string): void
    },
  ): void
}
