import type { View } from 'tessaly/core/core.js'
import { UMLAction, UMLDiagram, UMLInteractionInlineView, UMLInteractionUseView } from './elements.js'

/** A double click on an interaction that stands for another one leads there. */
export function followInteraction(view: View | null): void {
  const model: any = view?.model
  const target = model instanceof UMLAction ? (model.target as any) : model
  if (view instanceof UMLInteractionInlineView && target instanceof UMLDiagram) {
    app.diagrams.setCurrentDiagram(target)
    app.modelExplorer.select(target, true)
  } else if (view instanceof UMLInteractionUseView && target?.refersTo) {
    app.modelExplorer.select(target.refersTo, true)
  }
}
