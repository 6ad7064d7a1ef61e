import { BarView } from './bar-view.js'

/** The buttons at the right of the diagram. Whoever has one adds it to `#toolbar .buttons`. */
export class ToolbarView extends BarView {
  constructor() {
    super('toolbar', 'Toggle Toolbar', 'right', '.content-holder')
  }
}
