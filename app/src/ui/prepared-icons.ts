import { atRest, whenIdle } from '../utils/at-rest.js'
import { make } from './dom.js'

/** How long the window may work on them at a stretch, in milliseconds. */
const STRETCH = 4

/**
 * A browser takes more than a millisecond to read an icon that it shows for the first time. It reads those of a part that
 * is hidden as yet while the window is idle, so that the part can come up within a frame.
 */
export function prepareIcons(part: HTMLElement): void {
  const icons = [...part.querySelectorAll('.tessaly-icon')]
  const place = make('div')
  place.style.cssText = 'position: fixed; visibility: hidden'
  const prepare = () => {
    document.body.append(place)
    for (const end = performance.now() + STRETCH; icons.length > 0 && performance.now() < end; ) {
      place.append(icons.pop()!.cloneNode())
      place.getBoundingClientRect() // lets the browser look at it now
    }
    if (icons.length > 0) whenIdle(prepare, 100)
    else place.remove()
  }
  atRest(prepare)() // the window starts first
}
