import { bytesAt, fromBase64 } from '../../core/graphics/picture-data.js'

/** A picture as documents can hold it: drawn by an SVG text that fills any box, or made of pixels. */
export type PictureContent = { svg: string } | { type: 'image/png' | 'image/jpeg'; bytes: Uint8Array }

const contents = new WeakMap<CanvasImageSource, PictureContent>()

/** What a loaded picture consists of: as it came where every viewer understands that, else painted anew. */
export function contentOf(image: CanvasImageSource): PictureContent {
  let content = contents.get(image)
  if (!content) {
    content = ('src' in image && read(image as HTMLImageElement)) || paint(image)
    contents.set(image, content)
  }
  return content
}

/** The picture as a data address, so that a document needs no other file. */
export function addressOf(image: CanvasImageSource, width: number, height: number): string {
  const content = contentOf(image)
  if ('bytes' in content) return `data:${content.type};base64,${toBase64(content.bytes)}`
  // Some viewers turn the picture into pixels of its own size first, so it gets more than it needs.
  const sized = content.svg.replace('<svg', `<svg width="${width * 4}" height="${height * 4}"`)
  return `data:image/svg+xml;base64,${toBase64(new TextEncoder().encode(sized))}`
}

/** Goes by the first bytes; an ending may be missing or wrong. */
function read(image: HTMLImageElement): PictureContent | null {
  const bytes = bytesAt(image.src)
  if (!bytes) return null
  if (bytes[0] === 0x89 && bytes[1] === 0x50) return { type: 'image/png', bytes }
  if (bytes[0] === 0xff && bytes[1] === 0xd8) return { type: 'image/jpeg', bytes }
  const text = new TextDecoder().decode(bytes)
  const root = /<svg\b[^>]*>/.exec(text)?.[0]
  return root
    ? { svg: text.replace(root, () => scalable(root, image)).replaceAll('currentColor', '#000000') }
    : null
}

/**
 * The root of an SVG picture without a size of its own. It is stretched over its box, as on screen, and its texts have
 * the font that pages begin with.
 */
function scalable(root: string, image: HTMLImageElement): string {
  const box = /\sviewBox=/.test(root) ? '' : ` viewBox="0 0 ${image.naturalWidth} ${image.naturalHeight}"`
  const font = /\sfont-family=/.test(root) ? '' : ' font-family="Times New Roman, serif"'
  return root
    .replace(/\s(width|height|preserveAspectRatio)=("[^"]*"|'[^']*')/g, '')
    .replace('<svg', `<svg preserveAspectRatio="none"${box}${font}`)
}

function paint(image: CanvasImageSource): PictureContent {
  const { naturalWidth, naturalHeight } = image as HTMLImageElement
  const surface = document.createElement('canvas')
  surface.width = naturalWidth ?? (image as HTMLCanvasElement).width
  surface.height = naturalHeight ?? (image as HTMLCanvasElement).height
  surface.getContext('2d')!.drawImage(image, 0, 0)
  return { type: 'image/png', bytes: fromBase64(surface.toDataURL().split(',')[1]) }
}

function toBase64(bytes: Uint8Array): string {
  let text = ''
  for (let at = 0; at < bytes.length; at += 10_000)
    text += String.fromCharCode(...bytes.subarray(at, at + 10_000))
  return btoa(text)
}
