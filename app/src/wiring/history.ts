import type { Memento } from '../core/element.js'
import type { Rect } from '../core/graphics/rect.js'
import { Model } from '../core/model.js'
import { type Operation, Operator, type Step } from '../core/project/operation-builder.js'
import { View } from '../core/views/view.js'
import { guarded } from '../utils/guarded.js'

/** So many views in sight tell whether an operation can be seen; it may be about thousands. */
const ENOUGH = 100

interface Place {
  /** Its identifier. */
  diagram: string | undefined
  box: Rect
  /** What can be seen there, to be compared; empty when it is out of sight. */
  sight: string
}

interface Moment {
  operation: Operation
  /** Of the views that the operation is about or that show such an element, by their identifiers. */
  places: Map<string, Place>
  selected: string[]
  /** The identifier of the shown diagram. */
  shown: string | undefined
}

/** Nothing is undone or redone unseen: unless some of it can be seen anyway, what has changed comes into sight. */
export function setupHistory(): void {
  const { repository } = app
  let before: Moment | null = null
  const begin = guarded((operation: Operation) => (before = momentOf(operation)))
  repository.on('beforeUndo', begin)
  repository.on('beforeRedo', begin)
  repository.on(
    'operationExecuted',
    guarded((operation: Operation) => {
      const moment = before
      if (moment?.operation !== operation) return
      before = null
      bringIntoSight(moment, momentOf(operation))
    }),
  )
}

function bringIntoSight(before: Moment, { operation, places, selected, shown }: Moment): void {
  if (shown !== before.shown) return // it has come or gone
  const hasChanged = (id: string) => (before.places.get(id)?.sight ?? '') !== (places.get(id)?.sight ?? '')
  if ([...before.places.keys(), ...places.keys()].some(hasChanged)) return
  const { repository, modelExplorer } = app
  const changed = identifiersIn(operation)
  const meant = new Set(identifiersIn(operation, isMeant))
  const placeAt = (id: string) => places.get(id) ?? before.places.get(id)
  const place = changed
    .filter(id => meant.has(id) || placeAt(id)?.diagram === shown)
    .map(placeAt)
    .find(each => each && repository.get(each.diagram!))
  if (place) {
    show(place)
  } else if (!changed.some(id => isEdited(id, [...before.selected, ...selected]))) {
    const owners = operation.ops.map(({ arg }) => arg._id)
    modelExplorer.reveal([...changed, ...owners].find(id => repository.get(id) instanceof Model))
  }
}

/** What has only moved on another diagram, as with a new name, is nothing to be led to. */
const isMeant = ({ op, follows }: Step): boolean => !follows || op !== Operator.FIELD_ASSIGN

/** Whether the editors beside the diagram show an element: of relationships they show the ends, too. */
function isEdited(id: string, selected: string[]): boolean {
  if (selected.includes(id)) return true
  const element = app.repository.get(id)
  const field = element?.getParentField()
  return !!field && selected.includes(element._parent._id) && !Array.isArray(element._parent[field])
}

function show({ diagram, box }: Place): void {
  const { diagrams, repository } = app
  if (diagrams.getCurrentDiagram()?._id !== diagram) diagrams.setCurrentDiagram(repository.get(diagram!))
  diagrams.bringIntoSight(box)
}

function momentOf(operation: Operation): Moment {
  const { repository, selections, diagrams } = app
  const places = new Map<string, Place>()
  let inSight = 0
  /** What an element looks like shows in parts of its view; what the operation does to a view is only about itself. */
  const note = (view: View, withParts: boolean) => {
    if (!isVisible(view)) return
    const place = placeOf(view, withParts)
    places.set(view._id, place)
    if (place.sight) inSight++
  }
  for (const id of identifiersIn(operation)) {
    if (inSight >= ENOUGH) break
    const element = repository.get(id)
    if (element instanceof View) note(element, false)
    else for (const view of repository.getViewsOf(element)) note(view, true)
  }
  const selected = selections.getSelectedModels().map(({ _id }) => _id)
  return { operation, places, selected, shown: diagrams.getCurrentDiagram()?._id }
}

/** Of the elements that are changed, come, go or move, not of the owners that list them. */
const identifiersIn = ({ ops }: Operation, isWanted = (_step: Step) => true): string[] => [
  ...new Set(ops.filter(isWanted).map(({ arg }) => arg.e ?? arg._id)),
]

const isVisible = ({ visible, _parent }: View): boolean =>
  visible && (!(_parent instanceof View) || isVisible(_parent))

function placeOf(view: View, withParts: boolean): Place {
  const { diagrams } = app
  const diagram = view.getDiagram()?._id
  const isShown = diagram === diagrams.getCurrentDiagram()?._id
  return {
    diagram,
    box: view.getBoundingBox(),
    sight: isShown ? sightOf(view, diagrams.getDiagramArea(), withParts) : '',
  }
}

/** Of a view that reaches out of the area, only the part inside counts. */
function sightOf(view: View, area: Rect, withParts: boolean): string {
  const box = view.getBoundingBox()
  if (!view.visible || !view.overlapRect(app.diagrams.getEditor().canvas, area)) return ''
  box.intersect(area)
  const look: Memento = {}
  view.assignTo(look)
  Object.assign(look, { left: box.x1, top: box.y1, width: box.x2, height: box.y2, selected: false })
  const parts = withParts ? view.subViews : []
  return JSON.stringify(look) + parts.map(each => sightOf(each, area, true)).join('')
}
