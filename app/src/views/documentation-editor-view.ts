import type { Element } from '../core/element.js'
import { EventEmitter } from '../core/event-emitter.js'
import type { EditorsHolderView } from './editors-holder-view.js'

/** The documentation of the selected element. Announces `documentationChanged` (element, text). */
export class DocumentationEditorView extends EventEmitter {
  editorsHolder: EditorsHolderView

  htmlReady(): void {}

  show(_element: Element | null): void {}
}
