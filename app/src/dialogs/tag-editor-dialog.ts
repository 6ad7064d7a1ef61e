/*
 * Edits the tags of one element in a dialog where a row stands for a tag, for an attribute of the
 * stereotype that has no tag yet, or for both together. showDialog comes first, because it makes
 * the list that the other methods fill and refresh. #add and #edit ask the tag value editor for
 * fields, then write the model and bring the rows in line; #delete takes the tag away. The rows
 * are copies of what the model says, so a change has to be made in both places.
 */
import type { ExtensibleModel, Model, Tag } from '../core/model.js'
import { Strings } from '../strings.js'
import { find, make } from '../ui/dom.js'
import { renderFragment } from '../ui/fragments.js'
import { addScrollerShadow } from '../ui/view-utils.js'
import { List } from '../ui/widgets/list.js'
import type { Dialog } from './dialog.js'
import { getValidFields, type TagValues } from './tag-values.js'

type Attribute = Model & { type: unknown }

/** A tag, or the empty slot that an attribute of the element's stereotype makes. */
export interface TagRow {
  /**
   * The tag's id, or the attribute's while there is no tag.
   */
  id: string
  tagId: string | null
  attrId: string | null
  icon: string
  text: string
  stereotype: string
  kind: string
  value: string
  valueIcon: string
}

/** Lists an element's tags and what its stereotype asks for; adds, edits and deletes them. */
export class TagEditorDialog {
  #rows: TagRow[] = []
  #list: List<TagRow>

  showDialog(elem: ExtensibleModel): Dialog {
    const title = `Tag Editor - ${elem.name || elem.getNodeText()}`
    const dialog = app.dialogs.showModalDialogUsingTemplate(renderFragment('tag-editor-dialog', { title }))
    const element = dialog.getElement()
    this.#list = new List(find(element, '.tag-list'), {
      label: 'Tags',
      text: row => row.text,
      fill: showRow,
      activated: () => this.#edit(elem),
    })
    addScrollerShadow(this.#list.element, null, true)
    this.updateDataSource(elem)
    find(element, '.add').addEventListener('click', () => this.#add(elem))
    find(element, '.delete').addEventListener('click', () => this.#delete())
    find(element, '.edit').addEventListener('click', () => this.#edit(elem))
    return dialog
  }

  /** The slots come first, each with the tag of its name; then the other tags. All by name. */
  updateDataSource(elem: ExtensibleModel): void {
    const tags = elem.tags.toSorted(byName)
    const slots = attributesOfStereotype(elem).toSorted(byName)
    // The first tag of that name is taken, so a second one of the same name stays among the
    // others. With slots b and d and tags a, b and c the rows are b, d without a tag, a and c.
    const bound = slots.map(attr => tags.find(tag => tag.name === attr.name) ?? null)
    this.#rows = [
      ...slots.map((attr, index) => this.toDataItem(bound[index]!, attr)),
      ...tags.filter(tag => !bound.includes(tag)).map(tag => this.toDataItem(tag, null)),
    ]
    this.#list.items = this.#rows
  }

  /**
   * At least one of the two must be given. With both, the tag supplies id, text and value, and the
   * attribute adds its own id and the stereotype's name.
   */
  toDataItem(tag: Tag | null, attr: Attribute | null): TagRow {
    const declaring = attr?._parent as Model | undefined
    return {
      id: (tag ?? attr)!._id,
      tagId: tag?._id ?? null,
      attrId: attr?._id ?? null,
      icon: tag?.getNodeIcon() ?? '',
      text: (tag ?? attr)!.name,
      stereotype: declaring ? `«${declaring.name}»` : '',
      kind: tag?.kind ?? 'string',
      value: tag?.getValueString() ?? '',
      valueIcon: tag ? iconOfReference(tag) : '',
    }
  }

  /** Shows in a row what became of its tag. */
  updateDataItem(row: TagRow, values: Partial<TagValues>): void {
    // The row needs its tagId by now; for a slot just filled, #edit sets it before calling this.
    const tag: Tag = app.repository.get(row.tagId!)
    if (values.name) row.text = values.name
    row.kind = values.kind!
    row.value = tag.getValueString() ?? ''
    row.valueIcon = iconOfReference(tag)
    this.#list.refresh()
  }

  getValidFields(tag: TagValues): Partial<TagValues> {
    return getValidFields(tag)
  }

  async #add(elem: ExtensibleModel): Promise<void> {
    const values = await this.#ask(null, null)
    if (!values) return
    // The new row goes to the end, whatever its name, so the last index selects it.
    this.#rows = [...this.#rows, this.toDataItem(createTag(elem, values), null)]
    this.#list.items = this.#rows
    this.#list.select(this.#rows.length - 1)
  }

  async #edit(elem: ExtensibleModel): Promise<void> {
    const row = this.#list.selected
    if (!row) return
    const tag: Tag | null = elementOf(row.tagId)
    const values = await this.#ask(tag, elementOf(row.attrId))
    if (!values) return
    if (tag) app.engine.setProperties(tag, values)
    else {
      const created = createTag(elem, values)
      // The slot turns into a row with a tag but keeps its attrId, by which #delete can make it a
      // slot again.
      Object.assign(row, { id: created._id, tagId: created._id, icon: created.getNodeIcon() })
    }
    this.updateDataItem(row, values)
    app.diagrams.repaint()
  }

  /** The fields to write, or null when the user cancelled. */
  async #ask(tag: Tag | null, attr: Attribute | null): Promise<Partial<TagValues> | null> {
    const { buttonId, returnValue } = await app.tagValueEditorDialog.showDialog(tag, attr)
    // The returnValue counts only after OK; otherwise it isn't looked at.
    return buttonId === 'ok' ? this.getValidFields(returnValue!) : null
  }

  #delete(): void {
    const row = this.#list.selected
    // A slot without a tag gives null here, so there is nothing to delete and no question is
    // asked.
    const tag: Tag | null = elementOf(row?.tagId)
    if (!row || !tag || app.dialogs.showConfirmDialog(Strings.WANT_TO_DELETE_TAG) !== 'ok') return
    app.engine.deleteElements([tag], [])
    if (row.attrId) {
      Object.assign(row, { id: row.attrId, tagId: null, icon: '', value: '', valueIcon: '' })
      this.#list.refresh()
    } else {
      this.#rows = this.#rows.filter(other => other !== row)
      this.#list.items = this.#rows
    }
  }
}

const byName = (a: Model, b: Model) => a.name.localeCompare(b.name)

const elementOf = (id?: string | null) => (id ? (app.repository.get(id) ?? null) : null)

const iconOfReference = (tag: Tag) =>
  tag.kind === 'reference' && tag.reference ? tag.reference.getNodeIcon() : ''

function attributesOfStereotype(elem: ExtensibleModel): Attribute[] {
  const { stereotype } = elem as { stereotype?: any }
  // Without a UMLStereotype there are no slots. Otherwise its own attributes come before the
  // inherited ones, an order that the stable sort in updateDataSource keeps for equal names.
  if (!(stereotype instanceof type.UMLStereotype)) return []
  return [...stereotype.attributes, ...stereotype.getInheritedAttributes()]
}

const createTag = (elem: ExtensibleModel, values: Partial<TagValues>): Tag =>
  app.factory.createModel({
    id: 'Tag',
    parent: elem,
    field: 'tags',
    modelInitializer: (tag: Tag) => Object.assign(tag, values),
  })

function showRow(element: HTMLElement, row: TagRow): void {
  // The class also comes off again when a slot has got its tag and the row is drawn anew.
  element.classList.toggle('empty-slot', row.tagId === null)
  element.replaceChildren(
    make('i', row.icon),
    make('span', 'row-text', row.text),
    make('span', 'row-detail', row.stereotype),
    make('i', row.valueIcon),
    make('span', 'tag-value', row.value),
  )
}
