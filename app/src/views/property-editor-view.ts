import type { Element } from '../core/element.js'
import { EventEmitter } from '../core/event-emitter.js'
import type { MetamodelManager } from '../core/metamodel-manager.js'
import type { Repository } from '../core/repository.js'
import type { EditorsHolderView } from './editors-holder-view.js'

/** Shows and changes what the selected elements have in common. Announces `propertyChanged` (elements, field, value). */
export class PropertyEditorView extends EventEmitter {
  metamodelManager: MetamodelManager
  repository: Repository
  editorsHolder: EditorsHolderView

  htmlReady(): void {}

  show(_elements: Element[] | null): void {}
}
