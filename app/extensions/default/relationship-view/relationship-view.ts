/*
 * Lists the relationships of the selected element in a panel and leads from a row to the
 * relationship or to the element at its other end. A change of selection goes to the inherited
 * `outdated`; `refresh` then fills the list, with `otherEnd` deciding what each row leads to and
 * `showRow` drawing it. Rows hold texts and ids instead of elements, so ids are what the model
 * explorer gets.
 */
import {
  DirectedRelationship,
  type Element,
  type Model,
  type UndirectedRelationship,
} from 'tessaly/core/core.js'
import { find, make } from 'tessaly/ui/dom.js'
import { List } from 'tessaly/ui/widgets/list.js'
import { ToolView } from 'tessaly/views/tool-view.js'

/** A relationship and what it leads to, as they were when the element was selected. */
interface Row {
  relationship: Shown
  /** The part that the related element plays, with a colon; may be empty. */
  role: string
  related: Shown
}

interface Shown {
  id: string
  icon: string
  name: string
  className: string
}

/** The relationships of the selected element, each with the element at its other end. */
export class RelationshipView extends ToolView {
  readonly #list: List<Row>

  constructor() {
    super(app.panelManager.createListPanel('relationship-view', 'Relationships').element, {
      id: 'relationship-view',
      commandName: 'Toggle Relationships View',
      button: 'toolbar-relationship-view',
      title: 'Relationship View',
      icon: 'relationship-view',
      preference: 'view.relationships.visibility',
    })
    const element = find(this.element, '.listview')
    // The list is looked up when the command runs, so this may stand before `#list` is assigned.
    // Without a selected row `reveal` gets undefined.
    const select = (part: 'related' | 'relationship') => () =>
      app.modelExplorer.reveal(this.#list.selected?.[part].id)
    this.#list = new List<Row>(element, {
      label: 'Relationships',
      text: ({ relationship }) => relationship.name,
      fill: showRow,
      activated: select('relationship'),
    })
    // The context menu is about the row under the pointer.
    element.addEventListener('contextmenu', ({ target }) => (target as HTMLElement).click())
    app.commands.register('relationship-view:select-related-element', select('related'))
    app.commands.register('relationship-view:select-relationship', select('relationship'))
    app.selections.on('selectionChanged', this.outdated)
    this.restore()
  }

  protected refresh(): void {
    const models: Element[] = app.selections.getSelectedModels()
    // False unless exactly one element is selected, which empties the list. The object must be the
    // repository's present one, because `otherEnd` compares with `===`.
    const element = models.length === 1 && app.repository.get(models[0]!._id) // undo may have made a new object of it
    this.#list.items = element ? app.repository.getRelationshipsOf(element).flatMap(rowFor(element)) : []
  }
}

const rowFor =
  (element: Model) =>
  (relationship: any): Row[] => {
    const [role, related] = otherEnd(relationship, element)
    // An end may refer to nothing; the empty array makes `flatMap` drop that relationship.
    if (!related) return []
    // An empty role stays empty instead of becoming a lone colon.
    return [{ relationship: shown(relationship), role: role && `${role}:`, related: shown(related) }]
  }

function otherEnd(
  relationship: DirectedRelationship | UndirectedRelationship,
  element: Model,
): [role: string, related: Model | null | undefined] {
  if (relationship instanceof DirectedRelationship) {
    const { source, target } = relationship
    // For an element related to itself the first case holds, so the row shows it as the target.
    return source === element ? ['(target)', target] : ['(source)', source]
  }
  const { end1, end2 } = relationship
  // If end1 refers to the element, end2 is the other one. This holds also when both ends refer to
  // it.
  const end = end1?.reference === element ? end2 : end1
  return [end?.name ?? '', end?.reference]
}

const shown = (model: Model): Shown => ({
  id: model._id,
  icon: model.getNodeIcon(),
  name: model.name,
  className: model.getClassName(),
})

function showRow(row: HTMLElement, { relationship, role, related }: Row): void {
  row.replaceChildren(...partsOf(relationship), '—', make('span', 'row-text', role), ...partsOf(related))
}

const partsOf = ({ icon, name, className }: Shown): HTMLElement[] => [
  make('i', icon),
  make('span', 'row-text', name),
  make('span', 'row-detail', `[${className}]`),
]
