/** A bare window for the parts around the canvas: its areas, with nothing in them, and the managers they need. */
import 'tessaly/core/core.js'
import { EventEmitter } from 'tessaly/core/event-emitter.js'
import { MetamodelManager } from 'tessaly/core/metamodel-manager.js'
import { PreferenceManager } from 'tessaly/core/preference-manager.js'
import { Repository } from 'tessaly/core/project/repository.js'
import { CommandManager } from 'tessaly/engine/command-manager.js'
import { host } from 'tessaly/platform/host.js'
import { CommandPalette } from 'tessaly/ui/command-palette.js'
import { fromMarkup } from 'tessaly/ui/dom.js'
import { KeymapManager } from 'tessaly/ui/keymap-manager.js'
import { PanelManager } from 'tessaly/ui/panel-manager.js'
import { QuickFind } from 'tessaly/ui/quick-find.js'
import * as Resizer from 'tessaly/ui/resizer.js'
import { StylesheetManager } from 'tessaly/ui/stylesheet-manager.js'
import { ToastManager } from 'tessaly/ui/toast-manager.js'
import * as ValidationPanel from 'tessaly/ui/validation-panel.js'

/** What happened since it was last asked for. */
const happened: string[] = []
/**
 * Taking everything out with `splice(0)` empties the array in place, so the listeners and managers
 * below go on pushing into the same one, and each entry is told once.
 */
export const story = () => happened.splice(0)

/** Left, top, width and height of an area; empty for a hidden one. */
export function boxOf(id: string): number[] {
  // The id has to exist in the page: for an unknown one this is null, and the next line throws.
  const area = document.getElementById(id)!
  const { x, y, width, height } = area.getBoundingClientRect()
  return area.checkVisibility() ? [x, y, width, height] : []
}

/**
 * The sizes are round so that tests can reckon with them: the main view is 600 high, the toolbox
 * takes the lower 400 of it, and the content starts at 200, where the side bar ends.
 */
const layout = `<style>
  #main-view, #sidebar, .content, #toolbox, #working-diagrams, #statusbar { position: absolute }
  #main-view { inset: 0 0 auto; height: 600px }
  #sidebar { inset: 0 auto 0 0; width: 200px }
  #toolbox { inset: auto 0 0; height: 400px }
  #working-diagrams { inset: 0 0 400px }
  .content { inset: 0 0 0 200px }
  #statusbar { inset: auto 0 0; height: 26px }
</style>`
const areas = `<div id="main-view">
  <div id="sidebar" class="horz-resizable right-resizer collapsible" data-minsize="0" data-forcesize="content">
    <div id="working-diagrams" class="working-diagrams"></div>
    <div id="toolbox" class="vert-resizable top-resizer collapsible" data-minsize="60" data-forcesize="working-diagrams"></div>
  </div>
  <div class="content">
    <div class="content-holder"><div id="diagram-area-wrapper" tabindex="0"></div></div>
    <div id="toolbar"></div>
    <div id="toast-holder"></div>
  </div>
  <div id="navigator"></div>
</div>`

document.head.append(fromMarkup(layout))
document.body.append(fromMarkup(areas), fromMarkup('<div id="statusbar"><b class="validation">?</b></div>'))

const commandManager = new CommandManager()
/**
 * Keys, palette and quick find get the very manager that is `app.commands`, so a command that a
 * test registers there can be run from each of them.
 */
const keymapManager = Object.assign(new KeymapManager(), { commandManager })
// Only what is listed here exists on this `app`, hence the cast. Status bar, explorer and diagrams
// merely write down what they are asked to do.
globalThis.app = {
  platform: 'linux',
  project: new EventEmitter(),
  commands: commandManager,
  keymaps: keymapManager,
  metamodels: new MetamodelManager(),
  preferences: new PreferenceManager(),
  repository: new Repository(),
  panelManager: new PanelManager(),
  stylesheets: new StylesheetManager(),
  toast: new ToastManager(),
  commandPalette: Object.assign(new CommandPalette(), { commandManager, keymapManager }),
  quickFind: Object.assign(new QuickFind(), { commandManager, keymapManager }),
  statusbar: { setValidity: (valid: boolean) => happened.push(`valid: ${valid}`) },
  modelExplorer: {
    select: (element: any) => happened.push(`selected ${element.name}`),
    // Takes an id where `select` takes an element, and ends in the same "selected" entry. An id
    // that the repository doesn't know would throw at `name`.
    reveal(id: string) {
      this.select(app.repository.get(id))
    },
  },
  diagrams: { setCurrentDiagram: (diagram: any) => happened.push(`opened ${diagram.name}`) },
} as unknown as typeof app
app.metamodels.register(await (await fetch('/resources/default/metamodel.json')).json())

const { send } = host
// A `validate` message is written down and goes no further, so a test has to hand in the result
// itself. Any other message is sent as before.
host.send = (message, ...values) => {
  if (message === 'validate') happened.push(`validate ${values}`)
  else send(message, ...values)
}
// Makes `panelResizeStart`, `panelResizeEnd`, `panelCollapsed` and `panelExpanded`. One listener
// on the document hears them for all panels, and the target's id tells which one it was, as in
// "sidebar panelResizeStart 250".
for (const event of ['Start', 'End']
  .map(each => `panelResize${each}`)
  .concat('panelCollapsed', 'panelExpanded')) {
  document.addEventListener(event, change => {
    happened.push(`${(change.target as Element).id} ${event} ${(change as CustomEvent).detail}`)
  })
}

app.stylesheets.setThemeCSS('dark')
const theme = document.getElementById('theme-css')!
// The listener is added in the same turn as the link, so the load can't be missed. Whoever imports
// this module waits here too, and then measures a page that has its styles.
await new Promise(resolve => theme.addEventListener('load', resolve))
Resizer.htmlReady()
app.commandPalette.htmlReady()
app.quickFind.htmlReady()
app.toast.htmlReady()
app.panelManager.htmlReady()
ValidationPanel.htmlReady()
app.panelManager._notifyLayoutChange()
keymapManager.setup()
