import { keyName } from '../../platform/keys.js'
import type { ShownItem } from '../../platform/menu.js'
import { application, element, tellHost } from './page.js'

const bar = document.querySelector('nav')!

/** Covers the application while a menu is open: a click beside the menu only closes it. */
const shield = element('div', { className: 'shield', hidden: true, onpointerdown: closeMenus })
document.body.append(shield)

/** The open menu and its open submenus, the outermost first. */
const open: HTMLMenuElement[] = []

/** The number of the title whose menu is open. */
let openTitle = -1

export function showMenuBar(titles: string[]): void {
  // Items change more often than titles, and the user may just be looking at some.
  if ([...bar.children].map(each => each.textContent).join('\n') === titles.join('\n')) return
  closeMenus()
  bar.replaceChildren(
    ...titles.map((label, number) =>
      element('button', {
        role: 'menuitem',
        ariaHasPopup: 'menu',
        textContent: label,
        tabIndex: -1,
        onpointerdown: () => (openTitle === number ? closeMenus() : askForMenu(number)),
        onpointerenter: () => openTitle >= 0 && openTitle !== number && askForMenu(number),
        onclick: event => event.detail === 0 && askForMenu(number), // by a key
      }),
    ),
  )
}

export const focusMenuBar = () => focusNext(bar)

/** The host knows the states of the items; it answers with showMenu. */
const askForMenu = (title: number) => tellHost('shell:open-menu', title)

/** Below a title of the menu bar, or at a point of the application. */
export function showMenu(items: ShownItem[], at: { title: number } | { x: number; y: number }): void {
  closeMenus()
  shield.hidden = false
  if ('title' in at) {
    const title = bar.children[at.title] as HTMLElement
    title.ariaExpanded = 'true'
    openTitle = at.title
    addMenu(items, title.offsetLeft, bar.offsetHeight)
  } else addMenu(items, at.x + application.offsetLeft, at.y + application.offsetTop)
  focusNext(open[0])
}

export function closeMenus(): void {
  if (open.length === 0) return
  closeFrom(0)
  shield.hidden = true
  openTitle = -1
  if (document.hasFocus()) application.focus()
}

function closeFrom(depth: number): void {
  for (const menu of open.splice(depth)) menu.remove()
  openerOf(depth)?.removeAttribute('aria-expanded')
}

/** The title or item whose menu is open at this depth. */
const openerOf = (depth: number) =>
  (open[depth - 1] ?? bar).querySelector<HTMLElement>(':scope > [aria-expanded]')

/** Without room at the right it opens to the left of `edge`. */
function addMenu(items: ShownItem[], x: number, y: number, edge = x): void {
  const depth = open.length
  const menu = element('menu', { role: 'menu' }, ...items.map(item => draw(item, depth)))
  open.push(menu)
  document.body.append(menu)
  const left = x + menu.offsetWidth > innerWidth ? edge - menu.offsetWidth : x
  menu.style.left = `${Math.max(left, 0)}px`
  menu.style.top = `${Math.max(Math.min(y, innerHeight - menu.offsetHeight), 0)}px`
}

let hover: ReturnType<typeof setTimeout>

/** The item that the pointer has moved to. Browsers also say that it enters what comes up below it while it rests. */
let pointedAt: HTMLElement | undefined

function draw(item: ShownItem, depth: number): HTMLElement {
  if (item.type === 'separator') return element('hr')
  const { label, submenu, checked } = item
  const key = element('kbd', {}, submenu ? '▸' : item.key)
  const button = element(
    'button',
    { role: 'menuitem', disabled: !item.enabled, ariaHasPopup: submenu ? 'menu' : null },
    element('span', {}, label),
    key,
  )
  if (item.type === 'checkbox')
    Object.assign(button, { role: 'menuitemcheckbox', ariaChecked: String(checked) })

  function openSubmenu(): void {
    closeFrom(depth + 1)
    if (!submenu || !item.enabled) return
    const { left, right, top } = button.getBoundingClientRect()
    button.ariaExpanded = 'true'
    addMenu(submenu, right, top - 5, left)
  }
  button.onpointermove = () => {
    if (pointedAt === button) return
    pointedAt = button
    button.focus()
    clearTimeout(hover)
    hover = setTimeout(openSubmenu, 120) // the way to a submenu may lead over other items
  }
  button.onpointerleave = () => (pointedAt = undefined)
  button.onclick = () => {
    clearTimeout(hover)
    if (submenu) {
      openSubmenu()
      focusNext(open[depth + 1])
    } else {
      closeMenus()
      tellHost('shell:choose', item.number)
    }
  }
  return button
}

/** Goes round in a menu or the menu bar; with letters to the next item that begins with one of them. */
function focusNext(list: HTMLElement, step: 1 | -1 = 1, letters = ['']): void {
  const items = [...list.querySelectorAll<HTMLElement>(':scope > button:enabled')]
  const after = items.indexOf(document.activeElement as HTMLElement) + 1
  const round = [...items.slice(after), ...items.slice(0, after)]
  if (step < 0) round.pop() // the focused one
  const fitting = round.filter(({ textContent }) =>
    letters.some(letter => textContent!.toLowerCase().startsWith(letter)),
  )
  fitting.at(step > 0 ? 0 : -1)?.focus()
}

/** Enter and Space press the focused item by themselves. */
addEventListener('keydown', event => {
  const focused = document.activeElement as HTMLElement
  const depth = open.findLastIndex(menu => menu.contains(focused))
  const list = open[depth] ?? (bar.contains(focused) ? bar : undefined)
  if (!list) return

  const hasSubmenu = focused.querySelector('kbd')?.textContent === '▸'
  const neighbour = (step: number) =>
    askForMenu((openTitle + step + bar.children.length) % bar.children.length)
  const goBack = () => {
    const opener = openerOf(depth)
    closeFrom(depth)
    opener?.focus()
  }
  const inBar: Record<string, () => void> = {
    ArrowDown: () => focused.click(),
    ArrowLeft: () => focusNext(bar, -1),
    ArrowRight: () => focusNext(bar),
    Escape: () => application.focus(),
    Alt: () => application.focus(),
  }
  const inMenu: Record<string, () => void> = {
    ArrowDown: () => focusNext(list),
    ArrowUp: () => focusNext(list, -1),
    ArrowLeft: () => (depth > 0 ? goBack() : openTitle >= 0 && neighbour(-1)),
    ArrowRight: () => (hasSubmenu ? focused.click() : openTitle >= 0 && neighbour(1)),
    Escape: () => (depth > 0 ? goBack() : closeMenus()),
    Alt: closeMenus,
    Tab: closeMenus,
  }
  const act = (list === bar ? inBar : inMenu)[event.key]
  if (act) act()
  else if (/^[^ ]$/u.test(event.key)) focusNext(list, 1, [event.key.toLowerCase(), keyName(event)])
  else return
  event.preventDefault()
})
