import { files, pathOfUrl } from '../../platform/files.js'
import { EventEmitter } from '../event-emitter.js'
import type { Canvas } from './canvas.js'
import { isEndless } from './picture-data.js'

/**
 * The pictures that diagrams show. Each address is loaded once, when somebody first asks for it; until the picture
 * has arrived, drawing it draws nothing. Announces `arrived` when no picture is on its way any more, so that
 * diagrams are drawn again.
 */
class Pictures extends EventEmitter {
  #pictures = new Map<string, HTMLImageElement>()
  #loading = new Set<Promise<void>>()

  /** The picture at an address: a data address, one from `files.address`, or "file://…". */
  get(address: string): HTMLImageElement {
    let picture = this.#pictures.get(address)
    if (!picture) {
      picture = this.#load(address)
      this.#pictures.set(address, picture)
    }
    return picture
  }

  /** Waits for all pictures asked for so far, those that can't be read included. */
  async ready(): Promise<void> {
    while (this.#loading.size > 0) await Promise.all(this.#loading)
  }

  #load(address: string): HTMLImageElement {
    if (!globalThis.Image) return { src: address, complete: false } as HTMLImageElement // no page, no pictures
    const picture = new Image()
    const arrival = load(picture, address)
      .catch(() => console.error(`A picture can't be read: ${String(address).slice(0, 100)}`))
      .then(() => {
        this.#loading.delete(arrival)
        if (this.#loading.size === 0) this.emit('arrived')
      })
    this.#loading.add(arrival)
    return picture
  }
}

/** Addresses come from project files: one that leads nowhere fails in the same way as a damaged picture. */
async function load(picture: HTMLImageElement, address: string): Promise<void> {
  const path = pathOfUrl(address)
  if (!path && isEndless(address)) throw new Error('It draws too many copies.')
  picture.src = path ? files.address(path) : address
  await picture.decode()
  arrived.add(picture)
}

/** They can be read and never change. The browser takes longer to say so. */
const arrived = new WeakSet<object>()

export const hasArrived = (picture: object): picture is HTMLImageElement => arrived.has(picture)

export const pictures = new Pictures()

export function isBroken(picture: object): boolean {
  if (hasArrived(picture) || !('naturalWidth' in picture)) return false
  return (picture as HTMLImageElement).complete && picture.naturalWidth === 0
}

/** Stands where a picture can't be read. */
export function drawCrossedBox(canvas: Canvas, x: number, y: number, width: number, height: number): void {
  canvas.storeState()
  canvas.color = '#808080'
  canvas.lineWidth = 1
  canvas.rect(x, y, x + width, y + height)
  canvas.line(x, y, x + width, y + height)
  canvas.line(x, y + height, x + width, y)
  canvas.restoreState()
}
