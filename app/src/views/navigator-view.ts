import { HideableView } from './hideable-view.js'

/** The right column: the model explorer above the editors. */
export class NavigatorView extends HideableView {
  constructor() {
    super('navigator', 'Toggle Navigator')
  }
}
