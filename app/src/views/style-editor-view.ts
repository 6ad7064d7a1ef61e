import { EventEmitter } from '../core/event-emitter.js'
import type { View } from '../core/views/view.js'
import type { EditorsHolderView } from './editors-holder-view.js'

/** Shows and changes how the selected views look. Announces `styleChanged` (views, field, value). */
export class StyleEditorView extends EventEmitter {
  editorsHolder: EditorsHolderView

  htmlReady(): void {}

  appReady(): void {}

  show(_views: View[]): void {}
}
