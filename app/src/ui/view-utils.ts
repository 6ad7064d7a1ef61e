/*
 * Helpers for scrolling views and for lists of files. The shadow and marker functions measure the
 * page and write inline styles, then measure again upon scrolling, a new size or an event that the
 * caller sends. What an earlier shadow call set up is kept by its scrolling element, so that a
 * later call can end it; the marker functions share one window listener for resizing. The
 * functions for file names and folders work on plain strings and touch no page.
 */
import { make } from './dom.js'

/** The height of each shadow strip, in pixels. */
export const SCROLL_SHADOW_HEIGHT = 5

export interface Sides {
  top: number
  right: number
  bottom: number
  left: number
}

/**
 * Keyed by the element that scrolls; aborting the controller ends both the listeners and the
 * observers of that call.
 */
const shadowListeners = new WeakMap<HTMLElement, AbortController>()
const resizeHandlers: (() => void)[] = []

if (globalThis.window)
  addEventListener('resize', () => {
    for (const handler of resizeHandlers) handler()
  })

/**
 * Shows by a shadow along the upper (and lower) edge that more lies beyond it. Without a scroll element the
 * display element scrolls itself; a caller that moved it sends it a "scroll" event.
 */
export function addScrollerShadow(
  displayElement: HTMLElement,
  scrollElement?: HTMLElement | null,
  showBottom = false,
): void {
  const scroller = scrollElement ?? displayElement
  const top = getOrCreateShadow(displayElement, 'top', !scrollElement)
  const bottom = showBottom ? getOrCreateShadow(displayElement, 'bottom', !scrollElement) : null
  const update = () => _updateScrollerShadow(displayElement, scrollElement, top, bottom)
  // A second call for the same scroller replaces the first one's listeners instead of doubling
  // them.
  shadowListeners.get(scroller)?.abort()
  const listeners = new AbortController()
  const { signal } = listeners
  shadowListeners.set(scroller, listeners)
  scroller.addEventListener('scroll', update, { signal })
  displayElement.addEventListener('contentChanged', update, { signal })
  const sizes = new ResizeObserver(update)
  const observeAll = () => {
    // The strips are left out because update itself sets their width; observing them would let it
    // trigger itself.
    const parts = [...scroller.children].filter(each => each !== top && each !== bottom)
    for (const each of [displayElement, ...parts]) sizes.observe(each)
  }
  const content = new MutationObserver(observeAll)
  content.observe(scroller, { childList: true })
  // Observers take no signal, so they are disconnected by hand.
  signal.addEventListener('abort', () => {
    sizes.disconnect()
    content.disconnect()
  })
  observeAll()
  update()
}

/**
 * Needs the same scroll element as the call that added the shadow, since that is the key to its
 * listeners.
 */
export function removeScrollerShadow(displayElement: HTMLElement, scrollElement?: HTMLElement | null): void {
  shadowListeners.get(scrollElement ?? displayElement)?.abort()
  for (const strip of displayElement.querySelectorAll(':scope > .scroller-shadow')) strip.remove()
}

function getOrCreateShadow(
  displayElement: HTMLElement,
  position: 'top' | 'bottom',
  fixed: boolean,
): HTMLElement {
  const found = displayElement.querySelector<HTMLElement>(`:scope > .scroller-shadow.${position}`)
  if (found) return found
  const strip = make('div', `scroller-shadow ${position}`)
  // With a separate scroller the strip sits still inside the display element. Otherwise its
  // position is left to the style sheet, and each update writes its top in window coordinates.
  if (!fixed) Object.assign(strip.style, { position: 'absolute', [position]: '0' })
  displayElement.append(strip)
  return strip
}

function _updateScrollerShadow(
  displayElement: HTMLElement,
  scrollElement: HTMLElement | null | undefined,
  top: HTMLElement,
  bottom: HTMLElement | null,
): void {
  const pageTop = scrollElement ? null : displayElement.getBoundingClientRect().top
  const width = `${displayElement.clientWidth}px`
  const { scrollTop, clientHeight, scrollHeight } = scrollElement ?? displayElement
  // Slides the shadow in over the first pixels: scrollTop 0 gives -5px, 2 gives -3px, and 5 or
  // more gives 0.
  top.style.backgroundPosition = `0 ${Math.min(scrollTop - SCROLL_SHADOW_HEIGHT, 0)}px`
  if (pageTop !== null) Object.assign(top.style, { top: `${pageTop}px`, width })
  if (!bottom) return
  // A fractional scrollTop can push the difference slightly below zero, hence the limit. With 3
  // pixels left below, the offset becomes 2px; with none it is 5px.
  const below = Math.max(scrollHeight - (scrollTop + clientHeight), 0)
  bottom.style.backgroundPosition = `0 ${SCROLL_SHADOW_HEIGHT - Math.min(SCROLL_SHADOW_HEIGHT, below)}px`
  bottom.style.top = `${(pageTop ?? 0) + displayElement.offsetHeight - SCROLL_SHADOW_HEIGHT}px`
  bottom.style.width = width
}

/**
 * Marks the selected item of a scrolling list by a bar behind it and a triangle beside the side bar.
 * The list tells of another selection with a "selectionChanged" event; its detail says whether to scroll there.
 */
export function sidebarList(
  scroller: HTMLElement,
  selectedClassName = 'selected',
  leafClassName?: string | null,
): void {
  const sidebar = document.getElementById('sidebar')
  const marker = make('div', 'sidebar-selection')
  const triangle = make('div', 'sidebar-selection-triangle')
  let showTriangle = true
  scroller.prepend(marker)
  scroller.append(triangle)
  scroller.style.overflow = 'auto'
  if (getComputedStyle(scroller).position === 'static') scroller.style.position = 'relative'

  const updateTriangle = () => {
    if (marker.hidden) return
    triangle.classList.toggle('triangle-visible', showTriangle)
    const top = marker.getBoundingClientRect().top
    const height = triangle.offsetHeight
    // Half of the height by which the bar exceeds the triangle: a bar of 30 and a triangle of 24
    // give 3.
    const inset = Math.floor((marker.offsetHeight - height) / 2)
    const bottom = top + height + inset
    const view = scroller.getBoundingClientRect()
    triangle.style.top = `${top}px`
    triangle.style.left = `${(sidebar?.clientWidth ?? 0) - triangle.offsetWidth}px`
    // The triangle stands in window coordinates, so the part outside the list is clipped here.
    // With the view's top at 100, the bar at 90 and an inset of 3, 7 pixels go.
    const above = Math.max(view.top - top - inset, 0)
    const below = Math.max(bottom - view.bottom, 0)
    triangle.style.clipPath = top < view.top || bottom > view.bottom ? `inset(${above}px 0 ${below}px 0)` : ''
  }

  const updateMarker = (reveal: boolean) => {
    const selected = [...scroller.querySelectorAll<HTMLElement>('ul li')].filter(
      item => item.matches(`.${selectedClassName}`) || item.querySelector(`.${selectedClassName}`),
    )
    marker.hidden = triangle.hidden = true
    // An item also matches through a selected descendant, so nested items can give several
    // matches; then, as with none, nothing is marked.
    if (selected.length !== 1) return
    const [item] = selected
    if (leafClassName) showTriangle = item.classList.contains(leafClassName)
    // From window to content coordinates: an item at 340 in a scroller at 100, scrolled by 60,
    // lies at 300.
    const top = item.getBoundingClientRect().top - scroller.getBoundingClientRect().top + scroller.scrollTop
    marker.style.top = `${top}px`
    marker.style.width = `${scroller.scrollWidth}px`
    // Must come before updateTriangle, which returns at once while the marker is hidden.
    marker.hidden = triangle.hidden = false
    updateTriangle()
    if (!reveal) return
    // Scrolls only when the row is wholly out of sight; one that is partly visible stays where it
    // is.
    if (top >= scroller.scrollTop + scroller.clientHeight) item.scrollIntoView({ block: 'end' })
    else if (top + marker.offsetHeight <= scroller.scrollTop) item.scrollIntoView({ block: 'start' })
  }

  for (const list of scroller.querySelectorAll('ul'))
    list.addEventListener('selectionChanged', event => updateMarker(Boolean((event as CustomEvent).detail)))
  scroller.addEventListener('scroll', updateTriangle)
  scroller.addEventListener('selectionRedraw', updateTriangle)
  resizeHandlers.push(updateTriangle)
  updateMarker(false)
}

/** How far the rectangle reaches beyond each side of the view. */
export function getElementClipSize(
  view: HTMLElement,
  rect: { top: number; left: number; height: number; width: number },
): Sides {
  const box = view.getBoundingClientRect()
  return {
    top: Math.max(box.top - rect.top, 0),
    right: Math.max(rect.left + rect.width - box.right, 0),
    bottom: Math.max(rect.top + rect.height - box.bottom, 0),
    left: Math.max(box.left - rect.left, 0),
  }
}

/** Scrolls no further than needed. */
export function scrollElementIntoView(
  view: HTMLElement,
  element: HTMLElement,
  scrollHorizontal = false,
): void {
  const clip = getElementClipSize(view, element.getBoundingClientRect())
  // The lower edge goes first: an element that sticks out on both sides is scrolled down until its
  // end shows.
  if (clip.bottom > 0) view.scrollTop += clip.bottom
  else if (clip.top > 0) view.scrollTop -= clip.top
  if (!scrollHorizontal) return
  if (clip.left > 0) view.scrollLeft -= clip.left
  else if (clip.right > 0) view.scrollLeft += clip.right
}

/** Markup that sets a file name's extension apart. */
export function getFileEntryDisplay({ name }: { name: string }): string {
  // Only the last dot counts: "a.tar.gz" splits into "a.tar" and ".gz".
  const dot = name.lastIndexOf('.')
  if (dot < 0) return escapeMarkup(name)
  return `${escapeMarkup(name.slice(0, dot))}<span class="extension">${escapeMarkup(name.slice(dot))}</span>`
}

const escapeMarkup = (text: string) => text.replace(/[&<>"']/g, character => `&#${character.charCodeAt(0)};`)

/** The shortest folder paths that tell files of one name apart. */
export function getDirNamesForDuplicateFiles(files: { fullPath: string }[]): string[] {
  if (files.length < 2) return []
  const paths = files.map(({ fullPath }) => {
    const folders = fullPath.split('/').slice(0, -1)
    return { shown: folders.pop() ?? '', folders }
  })
  // Each round puts one more parent folder before every name that still occurs twice. For /a/x/f
  // and /b/x/f both start as "x" and become "a/x" and "b/x"; the next round changes nothing and
  // ends the loop.
  for (let extended = true; extended; ) {
    const all = paths.map(path => path.shown)
    extended = false
    for (const path of paths.filter(({ shown }) => all.indexOf(shown) !== all.lastIndexOf(shown))) {
      const folder = path.folders.pop()
      // Equal full paths run out of folders and stay alike; not setting extended here lets the
      // loop end.
      if (folder === undefined) continue
      path.shown = `${folder}/${path.shown}`
      extended = true
    }
  }
  return paths.map(path => path.shown)
}

export function toggleClass(element: Element, className: string, add: unknown): void {
  // Empty names are dropped because classList rejects them. Without Boolean, an undefined flag
  // would flip the class instead of removing it.
  for (const name of className.split(/\s+/).filter(Boolean)) element.classList.toggle(name, Boolean(add))
}
