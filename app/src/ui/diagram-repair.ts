import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import { isA } from '../core/globals.js'
import { LABEL_FIELDS } from '../core/load-repairs.js'

/**
 * Takes views off a diagram that can't be drawn or edited, as damaged files may have them, and relationships that lead
 * nowhere out of the project. That is no edit: nobody can undo it, and the project doesn't count as modified.
 */
export function repairDiagram(diagram: Diagram): void {
  const removed: Element[] = []
  for (const view of [...diagram.ownedViews]) {
    const model = view.model
    const leadsNowhere = isRelationshipWithoutEnd(model)
    if (!leadsNowhere && !isFaulty(view) && !isStrayMessage(diagram, view)) continue
    diagram.removeOwnedView(view)
    removed.push(view)
    if (leadsNowhere && removeFromOwner(model!)) removed.push(model!)
  }
  if (removed.length === 0) return
  const { repository } = app
  for (const each of removed) each.traverse(part => repository.getIdMap().delete(part._id))
  repository.countReferences()
}

function isFaulty(view: any): boolean {
  return (
    (!view.model && isA(view, 'UMLGeneralNodeView', 'UMLGeneralEdgeView')) ||
    !view._parent ||
    (isA(view, 'EdgeView') && !isA(view, 'FreelineEdgeView') && (!view.head || !view.tail)) ||
    LABEL_FIELDS.some(name => view[name] && !app.repository.get(view[name]._id))
  )
}

function isStrayMessage(diagram: Diagram, view: any): boolean {
  return isA(diagram, 'UMLCommunicationDiagram') && isA(view, 'UMLCommMessageView') && view.hostEdge === null
}

function isRelationshipWithoutEnd(model: any): boolean {
  if (isA(model, 'UndirectedRelationship')) return !model.end1?.reference || !model.end2?.reference
  return isA(model, 'DirectedRelationship') && (!model.source || !model.target)
}

function removeFromOwner(model: Element): boolean {
  const list = (model._parent as any)?.[model.getParentField() ?? '']
  if (!Array.isArray(list)) return false
  list.splice(list.indexOf(model), 1)
  return true
}
