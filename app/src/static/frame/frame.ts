/**
 * The frame page: menus and message boxes around the application's page.
 * It has a process of its own and never waits, so it draws while the application is blocked.
 */
import { ask } from './box.js'
import { closeMenus, focusMenuBar, showMenu, showMenuBar } from './menu.js'
import { application, tellHost } from './page.js'

/** The host puts it there. */
declare const setup: { address: string; titles: string[]; name: string }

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
    focusMenuBar,
    load: () => void (application.src = setup.address),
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

// Some text must be there at once: the browser shows a page only when it has some.
showMenuBar(setup.titles.length > 0 ? setup.titles : [setup.name])
document.title = setup.name
