import type { NativeWindow } from './window.js'

/** Menus are plain data. Their states may be changed at any time: a window asks for them when it opens a menu. */
export interface NativeItem {
  id?: string
  label?: string
  type?: 'separator' | 'checkbox'
  /** "Ctrl+Shift+S", "F4", "Ctrl+Plus", in any case. */
  accelerator?: string | null
  role?: string
  submenu?: NativeItem[]
  visible?: boolean
  enabled?: boolean
  checked?: boolean
  click?(window: NativeWindow): unknown
}

/** What a window draws of an item. */
export interface ShownItem {
  number: number
  label: string
  key: string
  type?: string
  enabled: boolean
  checked: boolean
  submenu?: ShownItem[]
}

/** A pressed key, as a window reports it. */
export interface PressedKey {
  /** See `menuNames`. */
  names: string[]
  ctrl: boolean
  alt: boolean
  shift: boolean
  meta: boolean
}

const editing = (action: string) => (window: NativeWindow) => window.edit(action)

const onAll = (act: (window: NativeWindow) => Promise<void>) => (window: NativeWindow) =>
  Promise.all([...window.shell.windows].map(act))

/** The standard actions: their usual names and what they do. */
const roles: Record<string, [label: string, act?: (window: NativeWindow) => unknown]> = {
  undo: ['Undo', editing('undo')],
  redo: ['Redo', editing('redo')],
  cut: ['Cut', editing('cut')],
  copy: ['Copy', editing('copy')],
  paste: ['Paste', editing('paste')],
  delete: ['Delete', editing('delete')],
  selectall: ['Select All', editing('selectAll')],
  reload: ['Reload', window => window.reload()],
  toggledevtools: ['Developer Tools', window => window.openDevTools()],
  minimize: ['Minimize', window => window.setState('minimized')],
  zoom: ['Zoom', window => window.toggleState('maximized')],
  togglefullscreen: ['Full Screen', window => window.toggleState('fullscreen')],
  close: ['Close', window => window.close()],
  quit: ['Quit', window => window.shell.quit()],
  front: ['Bring All to Front', onAll(window => window.bringToFront())],
  hide: ['Hide', onAll(window => window.setState('minimized'))],
  hideothers: ['Hide Others'],
  unhide: ['Show All', onAll(window => window.setState('normal'))],
  services: ['Services'],
  window: ['Window'],
  help: ['Help'],
}

export const labelOf = ({ label, role }: NativeItem) => label ?? roles[role ?? '']?.[0] ?? ''

export function choose(item: NativeItem, window: NativeWindow): unknown {
  const act = item.role ? roles[item.role]?.[1] : item.click
  return act?.call(item, window)
}

/**
 * Numbers the visible items for a window; the number of a chosen item is its place in `numbered`. An item whose submenu
 * shows nothing is disabled.
 */
export function show(items: NativeItem[], numbered: NativeItem[]): ShownItem[] {
  return items
    .filter(({ visible }) => visible !== false)
    .map(item => {
      const number = numbered.push(item) - 1
      const submenu = item.submenu && show(item.submenu, numbered)
      return {
        number,
        label: labelOf(item),
        key: keyText(item.accelerator),
        type: item.type,
        enabled: item.enabled !== false && submenu?.length !== 0,
        checked: item.checked === true,
        submenu,
      }
    })
}

/** The item that a pressed key stands for, if it can be chosen now. */
export function itemOfKey(items: NativeItem[], pressed: PressedKey): NativeItem | undefined {
  for (const item of items) {
    if (item.visible === false || item.enabled === false) continue
    if (item.accelerator && matches(item.accelerator, pressed)) return item
    const below = item.submenu && itemOfKey(item.submenu, pressed)
    if (below) return below
  }
}

const modifiers: Record<string, keyof PressedKey> = {
  ctrl: 'ctrl',
  control: 'ctrl',
  alt: 'alt',
  option: 'alt',
  shift: 'shift',
  cmd: 'meta',
  command: 'meta',
  meta: 'meta',
  super: 'meta',
}

/** Every "+" parts two terms, but for one at the end. */
const termsOf = (accelerator: string) => accelerator.toLowerCase().split(/\+(?=.)/)

function matches(accelerator: string, pressed: PressedKey): boolean {
  const terms = termsOf(accelerator)
  const name = terms.pop()!
  const plus = name === 'plus' || name === '+'
  const same = pressed.names.includes(plus ? 'plus' : name)
  const wanted = terms.map(term => modifiers[term])
  const held = (['ctrl', 'alt', 'shift', 'meta'] as const).filter(
    each => pressed[each] && !(plus && each === 'shift'),
  )
  return same && held.length === wanted.length && held.every(each => wanted.includes(each))
}

const macSigns: Record<string, string> = {
  ctrl: '⌃',
  alt: '⌥',
  shift: '⇧',
  cmd: '⌘',
  backspace: '⌫',
  delete: '⌫',
}

function keyText(accelerator?: string | null): string {
  if (!accelerator) return ''
  const names = termsOf(accelerator).map(term =>
    term === 'plus' ? '+' : term[0].toUpperCase() + term.slice(1),
  )
  if (process.platform !== 'darwin') return names.join('+')
  return names.map(name => macSigns[name.toLowerCase()] ?? name).join('')
}
