/*
 * Adds the find command and the panel with its results. A search asks for a query, turns the
 * matches into rows of plain strings and fills the list; since the rows hold no elements, a chosen
 * one is revealed by its id.
 */
import type { Model } from 'tessaly/core/core.js'
import { find } from 'tessaly/ui/dom.js'
import type { Panel } from 'tessaly/ui/panel-manager.js'
import { List, showElement } from 'tessaly/ui/widgets/list.js'
import { askForQuery, findElements } from './query.js'

/** An element as it was when it was found. */
interface Row {
  id: string
  icon: string
  path: string
}

const TITLE = 'Find Results'

export function init(): void {
  const panel: Panel = app.panelManager.createListPanel('find-results', TITLE)
  const list = new List<Row>(find(panel.element, '.listview'), {
    label: TITLE,
    text: ({ path }) => path,
    fill: (row, { icon, path }) => showElement(row, icon, path),
    selected: ({ id }) => app.modelExplorer.reveal(id),
  })

  async function search(): Promise<void> {
    const query = await askForQuery()
    // A cancelled dialog leaves the results of the last search as they were.
    if (!query) return
    list.items = findElements(query).map(toRow)
    const title = `${TITLE} "${query.keyword}" — ${list.items.length} elements.`
    find(panel.element, '.title').textContent = title
    panel.show()
  }
  app.commands.register('find:find', () => void search(), 'Find')
}

const toRow = (element: Model): Row => ({
  id: element._id,
  icon: element.getNodeIcon(),
  path: element.getPathname(),
})
