import { Deferred } from '../core/deferred.js'
import { isEndless } from '../core/graphics/picture-data.js'
import { basename, extname, files, fileUrl } from '../platform/files.js'
import { Strings } from '../strings.js'
import { format } from './string-utils.js'

export const IMAGE_MAX_WIDTH = 500
export const IMAGE_MAX_HEIGHT = 500

export interface PictureData {
  originalWidth: number
  originalHeight: number
  width: number
  height: number
  /** A data address. */
  data: string
}

const mediaTypes: Record<string, string> = { '.png': 'image/png', '.svg': 'image/svg+xml' }

export const mediaTypeOf = (path: string) => mediaTypes[extname(path).toLowerCase()] ?? 'image/jpeg'

/** Passes on the picture of a file, made small enough to be kept in a project. */
export function imageToDataURL(path: string, callback?: (picture: PictureData) => void): void {
  const type = mediaTypeOf(path)
  const address = URL.createObjectURL(new Blob([bytesOf(path)], { type }))
  loadImage(address, fileUrl(path))
    .done(image => callback?.(scaledDown(image, type)))
    .fail(() => complain(basename(path)))
    .always(() => URL.revokeObjectURL(address))
}

/** The picture of a file that was chosen or dropped, in its own size. */
export function fileToImageElement(file: File): Deferred<[HTMLImageElement]> {
  return new Deferred<[HTMLImageElement]>((succeed, fail) => {
    const reader = new FileReader()
    reader.onload = () =>
      loadImage(reader.result as string)
        .done(succeed)
        .fail(fail)
    reader.onerror = () => fail(reader.error)
    reader.readAsDataURL(file)
  }).fail(() => complain(file.name))
}

/** The longer side is at most 500 pixels; a small picture keeps its size. */
export function fittingSize(width: number, height: number): { width: number; height: number } {
  if (width >= height && width > IMAGE_MAX_WIDTH)
    return { width: IMAGE_MAX_WIDTH, height: scaled(height, IMAGE_MAX_WIDTH / width) }
  if (height > width && height > IMAGE_MAX_HEIGHT)
    return { width: scaled(width, IMAGE_MAX_HEIGHT / height), height: IMAGE_MAX_HEIGHT }
  return { width, height }
}

/** A line's width stays, or there would be no picture. */
const scaled = (length: number, factor: number) => Math.max(1, Math.round(length * factor))

/** Nobody who asks for a picture handles a failure, so the user hears of it here. */
const complain = (name: string) => app.toast.error(format(Strings.IMAGE_UNREADABLE, name))

/** Nothing for a file that can't be read: no picture either. */
function bytesOf(path: string): Uint8Array<ArrayBuffer> {
  try {
    return files.readBytes(path) as Uint8Array<ArrayBuffer>
  } catch (error) {
    console.error(error)
    return new Uint8Array()
  }
}

/** `source` is where the picture's text can be read. */
function loadImage(address: string, source = address): Deferred<[HTMLImageElement]> {
  return new Deferred<[HTMLImageElement]>((succeed, fail) => {
    const image = new Image()
    image.onload = () => succeed(image)
    image.onerror = fail
    if (isEndless(source)) fail()
    else image.src = address
  })
}

function scaledDown(image: HTMLImageElement, type: string): PictureData {
  const { naturalWidth: originalWidth, naturalHeight: originalHeight } = image
  const size = fittingSize(originalWidth, originalHeight)
  const canvas = Object.assign(document.createElement('canvas'), size)
  canvas.getContext('2d')!.drawImage(image, 0, 0, size.width, size.height)
  return { originalWidth, originalHeight, ...size, data: canvas.toDataURL(type) }
}
