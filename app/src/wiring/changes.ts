/*
 * Passes on what the repository announces to the explorer, the editors, the diagrams, the title
 * bar and the status bar. New models are added to the explorer and updated ones refreshed there,
 * while the editors are filled again only if the update touches what is selected. After an
 * operation the current diagram is repainted where it is concerned; undo and redo also arrange the
 * diagrams that aren't shown. Whether an element still exists is asked of the repository by its
 * identifier, not read from the object at hand.
 */
import { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import { Model } from '../core/model.js'
import type { Operation } from '../core/project/operation-builder.js'
import { putInPlace } from '../engine/arrangement.js'
import { recordConsequences } from '../engine/consequences/consequences.js'
import { viewsShowing } from '../engine/views-showing.js'
import { guarded } from '../utils/guarded.js'

/** Every change of the project shows in the diagram, the panels and the title. */
export function setupRepository(): void {
  const { repository, modelExplorer, diagrams, selections, titlebar, statusbar } = app
  recordConsequences(repository, diagrams.getEditor())
  repository.on('created', guarded(showCreated))
  repository.on('updated', guarded(showUpdated))
  repository.on('deleted', guarded(forgetDeleted))
  repository.on('reordered', guarded(showAtNewPlace))
  repository.on('relocated', guarded(showAtNewPlace))
  repository.on(
    'operationExecuted',
    guarded((operation: Operation) => {
      // Asks for presence, not for the kind of step: undoing a creation takes an element away just
      // as a deletion does.
      for (const { arg } of operation.ops) if (!repository.get(arg._id)) modelExplorer.remove(arg)
      const diagram = diagrams.getCurrentDiagram()
      if (diagram) diagrams.repaint(viewsShowing(repository, operation, diagram).get(diagram) ?? [])
      statusbar.setElement(selectedAlone()) // it may have another owner or name
    }),
  )
  repository.on('undo', guarded(arrangeOutOfSight))
  repository.on('redo', guarded(arrangeOutOfSight))
  repository.on(
    'modified',
    guarded(() => {
      titlebar.update()
      app.modifiedChanged()
    }),
  )

  /** Views get back their places; what they make of these by themselves, as the order of a list, they do here. */
  function arrangeOutOfSight(operation: Operation): void {
    const { diagram: shown, canvas } = diagrams.getEditor()
    // The shown diagram is left out because the handler of `operationExecuted` repaints it. The
    // others borrow the editor's canvas.
    for (const [diagram, views] of viewsShowing(repository, operation, null))
      if (diagram !== shown) putInPlace(diagram, canvas, views)
  }

  function showCreated(elements: Element[]): void {
    const models = elements.filter(each => each instanceof Model)
    modelExplorer.addAll(models, true)
    // Of several new models the last is selected. When only views were created, the selection in
    // the explorer stays.
    if (models.length > 0) modelExplorer.select(models.at(-1)!, true)
  }

  function forgetDeleted(): void {
    // Goes through a copy, so that no diagram is skipped if closing one shortens the list.
    for (const diagram of [...diagrams.getWorkingDiagrams()])
      if (!repository.get(diagram._id)) diagrams.closeDiagram(diagram)
    deselectDeleted()
  }

  function deselectDeleted(): void {
    const isPresent = ({ _id }: Element) => !!repository.get(_id)
    const views = selections.getSelectedViews()
    // Selected views go first: choosing their models instead would lose the selection on the
    // diagram. Models count only when no view is selected.
    if (views.length > 0) selections.selectViews(views.filter(isPresent))
    else selections.select(selections.getSelectedModels().filter(isPresent))
  }

  function showAtNewPlace(element: Element): void {
    // Views have no entry in the explorer, so a view with a new owner or place needs nothing here.
    if (element instanceof Model) modelExplorer.move(element, true)
  }
}

function showUpdated(elements: Element[]): void {
  const { repository, modelExplorer } = app
  // A set, so that each entry is refreshed once. Renaming a class with two relationships refreshes
  // three entries, even if one of the relationships is in the update itself.
  const outdated = new Set<Model>()
  const changed = new Set(elements) // an owner is listed once for each child added
  for (const element of changed) {
    if (element instanceof Diagram) app.diagrams.updateDiagram(element)
    if (!(element instanceof Model)) continue
    outdated.add(element)
    for (const each of repository.getRelationshipsOf(element)) outdated.add(each) // their texts name their ends
  }
  for (const element of outdated) modelExplorer.update(element)
  showInEditors(elements)
}

/** The editors show the selected views, and the selected elements with what they own: the ends of a relationship. */
function showInEditors(updated: Element[]): void {
  const views = app.selections.getSelectedViews()
  const viewIds = new Set(views.map(({ _id }) => _id))
  if (updated.some(({ _id }) => viewIds.has(_id))) app.styleEditor.show(views)
  const selected = app.selections.getSelectedModels()
  const ids = new Set(selected.map(({ _id }) => _id))
  // A child counts through its owner: a changed end refreshes the editors while its relationship
  // is selected. Otherwise they aren't filled again.
  if (!updated.some(({ _id, _parent }) => ids.has(_id) || (_parent && ids.has(_parent._id)))) return
  app.propertyEditor.show(selected)
  app.documentationEditor.show(selectedAlone())
}

/**
 * Null for an empty selection and for a multiple one: [A] gives A, [A, B] gives null.
 */
function selectedAlone(): Element | null {
  const [model, another] = app.selections.getSelectedModels()
  return model && !another ? model : null
}
