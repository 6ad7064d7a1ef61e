import { make } from '../dom.js'

export interface Section {
  element: HTMLDetailsElement
  header: HTMLElement
  body: HTMLElement
}

/** A titled part that the user opens and closes; `element.open` says and sets which it is. */
export function makeSection(title: string): Section {
  const header = make('summary', 'section-header', title)
  const body = make('div', 'section-body')
  return { element: make('details', 'section', header, body), header, body }
}

const DURATION = 150

/** Slides an element open or shut; done when the promise is kept. */
export async function slide(element: HTMLElement, open: boolean): Promise<void> {
  element.hidden = false
  const height = `${element.scrollHeight}px`
  const frames = { height: open ? ['0px', height] : [height, '0px'], overflow: ['clip', 'clip'] }
  const duration = matchMedia('(prefers-reduced-motion: reduce)').matches ? 0 : DURATION
  await element.animate(frames, { duration, easing: 'ease-out' }).finished
  element.hidden = !open
}
