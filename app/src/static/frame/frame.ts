/**
 * The frame page: menus and message boxes around the application's page.
 * It has a process of its own and never waits, so it draws while the application is blocked.
 */
import { ask, cancelBoxes } from './box.js'
import { closeMenus, focusMenuBar, showMenu, showMenuBar } from './menu.js'
import { application, element, tellHost } from './page.js'

declare global {
  /** The host puts it there, before or after this script has run. */
  var setup: { address: string; titles: string[]; name: string; icon: string } | undefined
}

document.documentElement.style.colorScheme = location.hash.slice(1) // until the application's page says more

application.onload = () => application.focus()
addEventListener('focus', () => {
  tellHost('shell:focus')
  if (document.activeElement === document.body) application.focus()
})
addEventListener('blur', () => {
  closeMenus()
  tellHost('shell:focus')
})

// Nothing tells that a window was moved.
let place = ''
setInterval(() => {
  const now = [screenX, screenY, outerWidth, outerHeight].join()
  if (place && now !== place) tellHost('shell:bounds')
  place = now
}, 300)

/** What the host calls. */
Object.assign(globalThis, {
  frame: {
    ask,
    cancelBoxes,
    focusMenuBar,
    begin,
    load: (address: string) => void (application.src = address),
    removePage: () => application.remove(),
    showMenu,
    showMenuBar,
    setLook(title: string, colorScheme: string) {
      document.title = title
      document.documentElement.style.colorScheme = colorScheme
    },
    setBusy(busy: boolean) {
      document.body.inert = busy // but not the box
      if (!busy) application.focus()
    },
  },
})

function begin(): void {
  const { address, titles, name, icon } = globalThis.setup!
  application.src = address
  // Some text must be there at once: the browser shows a page only when it has some.
  showMenuBar(titles.length > 0 ? titles : [name])
  document.title = name
  document.head.append(element('link', { rel: 'icon', href: icon }))
  tellHost('shell:framed')
}

if (globalThis.setup) begin()
