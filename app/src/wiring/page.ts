import { pictures } from '../core/graphics/pictures.js'
import { extname } from '../platform/files.js'
import { host } from '../platform/host.js'
import { renderFragment } from '../ui/fragments.js'

const PROJECT_ENDING = '.mdj'

/** Fills the page with the window's areas, and takes over what a browser would do with links and dropped files. */
export function buildPage(): void {
  document.body.innerHTML = renderFragment('main-view')
  document.body.addEventListener('click', followLink, true)
  document.addEventListener('contextmenu', event => event.preventDefault())
  for (const type of ['dragleave', 'dragend'])
    document.addEventListener(type, event => event.preventDefault())
  document.addEventListener('dragover', event => {
    if (event.defaultPrevented) return // an area has said whether it takes this
    event.preventDefault()
    if (!event.dataTransfer!.types.includes('Files')) event.dataTransfer!.dropEffect = 'none'
  })
  document.addEventListener('drop', event => {
    event.preventDefault()
    void openDropped([...(event.dataTransfer?.files ?? [])])
  })
  addEventListener('error', event => tellRefusal(event, event.error))
  addEventListener('unhandledrejection', event => tellRefusal(event, event.reason))

  // What has just arrived is missing in the diagram.
  const repaint = () => app.diagrams.repaint()
  document.fonts.addEventListener('loadingdone', repaint)
  pictures.on('arrived', repaint)
}

/** What a command refuses is a plain text, and reaches the page when it was chosen from a menu, by a key or by its name. */
function tellRefusal(event: Event, refusal: unknown): void {
  if (typeof refusal !== 'string') return
  event.preventDefault()
  app.toast.error(refusal)
}

/** Links lead to the system's browser. The page itself must stay, or unsaved work would be lost. */
function followLink(event: MouseEvent): void {
  const link = (event.target as Element).closest('a')
  if (!link) return
  event.preventDefault()
  const address = link.getAttribute('href')
  if (address && !address.startsWith('#')) host.send('open-external', address)
}

async function openDropped(dropped: File[]): Promise<void> {
  for (const file of dropped.filter(({ name }) => extname(name).toLowerCase() === PROJECT_ENDING))
    await app.commands.execute('project:open', await host.pathOf(file))
}
