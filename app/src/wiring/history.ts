import type { Memento } from '../core/element.js'
import type { Rect } from '../core/graphics/rect.js'
import type { Operation } from '../core/operation-builder.js'
import { View } from '../core/views/view.js'
import { guarded } from '../utils/guarded.js'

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

function bringIntoSight(before: Moment, { operation, places, selected }: Moment): void {
  const hasChanged = (id: string) => (before.places.get(id)?.sight ?? '') !== (places.get(id)?.sight ?? '')
  if ([...before.places.keys(), ...places.keys()].some(hasChanged)) return
  const { repository, modelExplorer } = app
  const changed = identifiersIn(operation)
  const place = changed
    .map(id => places.get(id) ?? before.places.get(id))
    .find(each => each && repository.get(each.diagram!))
  if (place) {
    show(place)
  } else if (!changed.some(id => isEdited(id, [...before.selected, ...selected]))) {
    const owners = operation.ops.map(({ arg }) => arg._id)
    modelExplorer.reveal([...changed, ...owners].find(id => repository.get(id)))
  }
}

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
  const { repository, selections } = app
  const places = new Map<string, Place>()
  for (const id of identifiersIn(operation)) {
    const element = repository.get(id)
    const views: View[] = element instanceof View ? [element] : repository.getViewsOf(element)
    for (const view of views) if (isVisible(view)) places.set(view._id, placeOf(view))
  }
  return { operation, places, selected: selections.getSelectedModels().map(({ _id }) => _id) }
}

/** Of the elements that are changed, come, go or move, not of the owners that list them. */
const identifiersIn = ({ ops }: Operation): string[] => [...new Set(ops.map(({ arg }) => arg.e ?? arg._id))]

const isVisible = ({ visible, _parent }: View): boolean =>
  visible && (!(_parent instanceof View) || isVisible(_parent))

function placeOf(view: View): Place {
  const { diagrams } = app
  const diagram = view.getDiagram()?._id
  const isShown = diagram === diagrams.getCurrentDiagram()?._id
  return {
    diagram,
    box: view.getBoundingBox(),
    sight: isShown ? sightOf(view, diagrams.getDiagramArea()) : '',
  }
}

/** Of a view that reaches out of the area, only the part inside counts. */
function sightOf(view: View, area: Rect): string {
  const box = view.getBoundingBox()
  if (!view.visible || !view.overlapRect(app.diagrams.getEditor().canvas, area)) return ''
  box.intersect(area)
  const look: Memento = {}
  view.assignTo(look)
  Object.assign(look, { left: box.x1, top: box.y1, width: box.x2, height: box.y2, selected: false })
  return JSON.stringify(look) + view.subViews.map(each => sightOf(each, area)).join('')
}
