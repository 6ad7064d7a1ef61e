import { HideableView } from './hideable-view.js'

/** The left column: the working diagrams above the toolbox. */
export class SidebarView extends HideableView {
  constructor() {
    super('sidebar', 'Toggle Sidebar')
  }
}
