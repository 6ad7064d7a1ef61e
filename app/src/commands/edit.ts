/*
 * Carries out the editing commands: history, clipboard, deletion, reordering and finding what is
 * selected. While a text has the focus, commands shared with text editing go to the page or its
 * editor instead of the model. The others read the current selection, ask the elements or the
 * diagram what is allowed, and leave changes to the engine or `deleteModels`. Copying and pasting
 * meet in `app.clipboard`, which holds either a model or views together with the context they came
 * from. Functions that delete clear the selection afterwards, since it would name things that are
 * gone.
 */
import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import { unionRect } from '../core/graphics/coord.js'
import { outermost, type View } from '../core/views/view.js'
import { addInnerEdges, withContents } from '../engine/affected-views.js'
import { getImageBlob } from '../engine/export/diagram-image.js'
import type { CommandTable } from '../notation/command-table.js'
import { isListed } from '../notation/compartments.js'
import { deleteModels } from '../notation/deletions.js'
import {
  currentDiagram,
  editor,
  selectedModel,
  selectedModels,
  selectedViews,
  selectOnDiagram,
} from '../notation/picks.js'
import { host } from '../platform/host.js'
import { isTextFocused } from '../platform/typing.js'
import { Strings } from '../strings.js'

export const editCommands: CommandTable = {
  'edit:undo': ['Edit: Undo', unlessTyping('undo', () => app.repository.undo())],
  'edit:redo': ['Edit: Redo', unlessTyping('redo', () => app.repository.redo())],
  'edit:cut': ['Edit: Cut', unlessTyping('cut', cut)],
  'edit:copy': ['Edit: Copy', unlessTyping('copy', copy)],
  'edit:copy-diagram-as-image': ['Edit: Copy Diagram As Image', copyDiagramAsImage],
  'edit:paste': ['Edit: Paste', unlessTyping('paste', paste)],
  'edit:delete': ['Edit: Delete', unlessTyping('forwardDelete', deleteViews)],
  'edit:delete-from-model': ['Edit: Delete from Model', deleteFromModel],
  'edit:move-up': ['Edit: Move Up', () => moveAmongSiblings('moveUp')],
  'edit:move-down': ['Edit: Move Down', () => moveAmongSiblings('moveDown')],
  'edit:select-all': ['Edit: Select All', selectAll],
  'edit:select-in-explorer': ['Edit: Select In Model Explorer', selectInExplorer],
  'edit:select-in-diagram': ['Edit: Select In Diagram', selectInDiagram],
  'edit:open-sub-diagram': ['Edit: Open Sub-Diagram', openSubDiagram],
}

/** While the user types, the page's own editing action is meant. */
function unlessTyping(action: string, command: () => void) {
  // The focus is examined when the command runs, not when the table is built. An editor with its
  // own history is asked first; if it doesn't take the action, the host is told to perform the
  // browser's, as in "web-contents:undo".
  return () => {
    if (!isTextFocused()) command()
    else if (!isTakenByEditor(action)) host.send(`web-contents:${action}`)
  }
}

const historyInputs: Record<string, string> = { undo: 'historyUndo', redo: 'historyRedo' }

/** Editors with a history of their own, as that of Markdown texts, take what browsers announce before their own steps. */
function isTakenByEditor(action: string): boolean {
  // Only undo and redo are listed, so "cut" or "paste" answers false here without an event.
  const inputType = historyInputs[action]
  if (!inputType || !(document.activeElement as HTMLElement).isContentEditable) return false
  // An event made by a script changes nothing in the page by itself. `dispatchEvent` answers false
  // when a listener has prevented the default, which is how an editor shows that it has done the
  // step. The event must be cancelable for that.
  const event = new InputEvent('beforeinput', { inputType, bubbles: true, cancelable: true })
  return !document.activeElement!.dispatchEvent(event)
}

function cut(): void {
  const [model, another] = selectedModels()
  const views = selectedViews()
  // A model is cut only when it is the sole one selected and no view is. The branch below can't
  // follow this one, for `views` was read beforehand and is empty here.
  if (model && !another && views.length === 0 && model.canCopy() && model.canDelete()) {
    app.clipboard.setModel(model)
    deleteFromModel()
  }
  const diagram = currentDiagram()
  if (views.length > 0 && diagram?.canCopyViews() && diagram.canDeleteViews()) {
    // The selection is first reduced to what may be removed and then widened by its contents and
    // edges, so that the clipboard gets whole shapes. Filtering `ownedViews` puts them in the
    // diagram's own order, whatever the order of selection.
    const taken = withContents(views.flatMap(removable))
    addInnerEdges(diagram, taken)
    app.clipboard.setViews(diagram.ownedViews.filter(view => taken.has(view)))
    deleteViews()
  }
}

function copy(): void {
  const [model, another] = selectedModels()
  const views = selectedViews()
  const diagram = currentDiagram()
  if (model && !another && views.length === 0 && model.canCopy()) app.clipboard.setModel(model)
  if (views.length > 0 && diagram) copyViews(diagram, views)
}

function copyViews(diagram: Diagram, views: View[]): void {
  // Views that can't be copied are deselected first, and the next line keeps those still selected.
  // The selection on screen then matches what lands in the clipboard.
  for (const view of views) if (!view.canCopy()) diagram.deselectView(view)
  const copied = views.filter(view => view.selected)
  app.selections.selectViews(copied)
  if (copied.length > 0 && diagram.canCopyViews()) app.clipboard.setViews(inDrawingOrder(diagram, copied))
  else app.dialogs.refuse(isInteraction(diagram) ? NO_PARTS_OF_INTERACTIONS : NO_VIEWS)
}

/** A container stays behind what lies in it, in whichever order they were selected. */
function inDrawingOrder({ ownedViews }: Diagram, views: View[]): View[] {
  // If a diagram owns A and then B, and the user picked B before A, their places 0 and 1 put A
  // first again. A nested view takes the place of its outermost one. Views with equal places keep
  // the order of selection, because sorting is stable.
  const places = new Map(ownedViews.map((view, place) => [view, place]))
  const placeOf = (view: View) => places.get(outermost(view)) ?? 0
  return views.toSorted((a, b) => placeOf(a) - placeOf(b))
}

const NO_VIEWS = 'No views to copy or some fo selected views cannot be copied.'
const NO_PARTS_OF_INTERACTIONS =
  'Copying view elements in Sequence or Communication Diagram is not supported.\n' +
  " To copy the entire Sequence or Communication Diagram, copy 'Interaction' or 'Collaboration (or Classifier)' containing the Diagram in Explorer."

const isInteraction = (diagram: Diagram) =>
  ['UMLSequenceDiagram', 'UMLCommunicationDiagram'].some(kind =>
    app.metamodels.isKindOf(diagram.getClassName(), kind),
  )

async function copyDiagramAsImage(): Promise<void> {
  const diagram = currentDiagram()
  if (!diagram) return
  app.diagrams.deselectAll()
  app.selections.deselectAll()
  try {
    await host.clipboard.writeImage(await getImageBlob(diagram, app.platform !== 'darwin'))
  } catch (error) {
    console.error(error)
  }
}

function paste(): void {
  if (app.clipboard.hasModel()) pasteModel()
  else if (app.clipboard.hasViews()) pasteViews()
}

/** The selection that pasting has led to: a list that the next change of the selection replaces. */
let selectedByPasting: Element[] | null = null

/** Who pastes several times means the same owner, although the last copy is selected then. */
function pasteModel(): void {
  const { clipboard, engine, selections } = app
  const context = clipboard.getCopyContext()
  // The lists are compared by identity, not by content. Say that C was pasted into P and is
  // selected: the list is still the remembered one, so the parent is P and the next copy lands
  // beside C. Once the user selects C by hand, the list is another, and the copy goes into C.
  const isJustPasted = selections.getSelectedModels() === selectedByPasting
  const parent = isJustPasted ? selectedModel()?._parent : selectedModel()
  const { field } = context ?? {}
  if (!field || !parent?.canPaste(clipboard.getElementType()!, { ...context, field })) return
  if (!Array.isArray((parent as any)[field])) return // an association has its two ends, and no more
  const model = clipboard.getModel()
  const pasted = model && engine.addModel(parent, field, model)
  // The list is remembered only if pasting has really selected the new element. Otherwise null
  // makes the next paste start from the selection itself.
  selectedByPasting = pasted && selectedModel() === pasted ? selections.getSelectedModels() : null
}

function pasteViews(): void {
  const { clipboard, repository, engine } = app
  const diagram = currentDiagram()
  const refs: string[] | undefined = clipboard.getCopyContext()?.refs
  // Pasted views refer to elements by identifier, and each of these must still be in the
  // repository. Without a list nothing is pasted, while an empty list passes.
  if (!diagram || !refs?.every(identifier => repository.get(identifier))) return
  const views = clipboard.getViews(diagram) ?? []
  if (views.length === 0) return
  if (!diagram.canPasteViews(views)) {
    app.dialogs.refuse('Views in clipboard cannot be pasted in this diagram.')
    return
  }
  // The views are moved before they are added. Afterwards they would be among the diagram's own
  // views, and their corners would count as taken by themselves.
  moveToCenter(diagram, views)
  engine.addViews(diagram, views)
  selectOnDiagram(views.map(view => repository.get(view._id)))
}

/** How far aside views go that would hide those pasted before. */
const STEP = 20

/** Nothing comes to begin left of zero or above it, where nobody can scroll. */
function moveToCenter({ ownedViews }: Diagram, views: View[]): void {
  const { canvas } = editor()
  const boxOf = (view: View) => view.getBoundingBox(canvas)
  const boxes = views.map(boxOf)
  // `reduce` has no initial value here and would throw on an empty list; `pasteViews` has returned
  // by then if there are no views.
  const [from, to] = [boxes.reduce(unionRect).getCenter(), editor().getCenter()]
  const { x1, y1 } = views.map(view => view.getReach()).reduce(unionRect)
  // If the views are centred at 100, the editor at 40, and their reach begins at 30, the wish is
  // -60 but the limit is -30. The larger wins, so they begin exactly at 0. Rounding the limit up
  // keeps fractions from ending below zero.
  let dx = Math.max(Math.round(to.x - from.x), Math.ceil(-x1))
  let dy = Math.max(Math.round(to.y - from.y), Math.ceil(-y1))
  const taken = new Set(ownedViews.map(boxOf).map(({ x1, y1 }) => `${x1} ${y1}`))
  // With the corner 100 100 taken, the views go to 120 120, and to 140 140 if that is taken too.
  // One shift applies to all, so their arrangement is kept. The loop ends because the taken
  // corners are finite in number.
  while (boxes.some(({ x1, y1 }) => taken.has(`${x1 + dx} ${y1 + dy}`))) {
    dx += STEP
    dy += STEP
  }
  for (const view of views) view.move(canvas, dx, dy)
}

/**
 * The diagram decides among three ways: views are deleted, hidden, or the user is asked. Without a
 * current diagram the question comes as well, since selected models may still be deleted.
 */
function deleteViews(): unknown {
  const diagram = currentDiagram()
  if (diagram?.canDeleteViews()) return deleteViewsOnly()
  if (!diagram?.canHideViews()) return askWhatToDelete()
  app.engine.setElemsProperty(selectedViews(), 'visible', false)
  app.selections.deselectAll()
}

function deleteViewsOnly(): void {
  const views = selectedViews().flatMap(removable)
  if (views.length === 0) return
  app.engine.deleteElements([], views)
  app.selections.deselectAll()
}

/** Lines of text and labels go only with what they belong to. Neither can a region go alone: its state goes with it. */
function removable(view: View): View[] {
  if (view.isNeeded()) return []
  if (!isListed(view)) return [view]
  // A listed view other than a label stands for the outermost view around it: deleting such a line
  // takes the whole shape. A label yields nothing, and `flatMap` drops it.
  return view instanceof type.LabelView ? [] : [outermost(view)]
}

async function askWhatToDelete(): Promise<void> {
  const question = 'Do you want to delete views only?'
  const { buttonId } = await app.dialogs.showModalDialog('', 'Delete Views Only', question, [
    { id: 'delete-views-only', text: 'Delete Views Only', className: 'left' },
    { id: 'delete-from-model', text: 'Delete from Model', className: 'primary deletes' },
    { id: 'cancel', text: Strings.CANCEL },
  ])
  if (buttonId === 'delete-views-only') deleteViewsOnly()
  // A single model that can't be deleted stops this path altogether, whereas `deleteFromModel`
  // called directly skips it and deletes the rest.
  const isAllowed = selectedModels().every(model => model.canDelete())
  if (buttonId === 'delete-from-model' && isAllowed) app.commands.execute('edit:delete-from-model')
}

/**
 * Deletes what is selected and what the selected views show, except for parts that their owners need, and except for the
 * diagram on which they lie: its frame shows it.
 */
function deleteFromModel(): void {
  const views = selectedViews()
  // The set joins a model that is both selected and shown by a selected view. Views without a
  // model add nothing.
  const meant = new Set([...selectedModels(), ...views.flatMap(view => view.model ?? [])])
  for (const view of views) meant.delete(view.getDiagram()!)
  const models = [...meant].filter(model => model.canDelete())
  if (models.length === 0) return
  // Diagrams are closed while they still exist, before the deletion takes them out of the model.
  for (const model of models) if (model instanceof type.Diagram) app.diagrams.closeDiagram(model)
  deleteModels(models)
  app.selections.deselectAll()
}

function moveAmongSiblings(direction: 'moveUp' | 'moveDown'): void {
  const model = selectedModel()
  const field = model?.getParentField()
  const owner: any = model?._parent
  // A field with a single value has no order, so nothing moves there. An empty `field` also covers
  // the case without a selected model.
  if (field && Array.isArray(owner[field])) app.engine[direction](owner, field, model!)
}

function selectAll(): void {
  if (isTextFocused()) document.execCommand('selectAll')
  else app.diagrams.selectAll()
}

function selectInExplorer(): void {
  const model = selectedModel()
  if (model) app.modelExplorer.select(model, true)
}

async function selectInDiagram(): Promise<void> {
  const model = selectedModel()
  if (!model) return
  // Views nested in others are dropped: `pickView` takes the parent of each view for a diagram.
  const views = app.repository.getViewsOf(model).filter(view => view._parent instanceof type.Diagram)
  if (views.length === 0) app.toast.info('No diagrams to show')
  const view = views.length > 1 ? await pickView(views) : views[0]
  if (view) app.diagrams.selectInDiagram(view)
}

async function pickView(views: View[]): Promise<View | undefined> {
  const diagrams = views.map(view => view._parent as Diagram)
  const { buttonId, returnValue } = await app.elementListPickerDialog.showDialog(
    'Select Diagram to show',
    diagrams,
  )
  // A diagram that shows the model twice is offered twice, and either choice leads to the last of
  // its views. Any button but "ok" gives undefined, and the selection stays as it is.
  return buttonId === 'ok' ? views.findLast(view => view._parent === returnValue) : undefined
}

function openSubDiagram(): void {
  const [model, another] = selectedModels()
  if (!model || another) return
  let found: Diagram | undefined
  model.traverseField('ownedElements', (element: Element) => {
    // The traversal isn't stopped by a find; `??=` keeps the first diagram and ignores later ones.
    if (element instanceof type.Diagram) found ??= element
  })
  if (found) app.diagrams.setCurrentDiagram(found)
  else app.toast.info('No sub-diagram in the selected element')
}
