/*
 * Fills a modal form from one values object and lets the change listeners write back into that
 * same object, which is also the dialog's return value. Nothing is gathered at the end, so the
 * caller sees whatever the listeners last stored. The result and the element have to be set before
 * any control is filled, because the helpers look controls up in the one and read the enum's value
 * from the other.
 */
import type { Model, Tag } from '../core/model.js'
import { Strings } from '../strings.js'
import { find } from '../ui/dom.js'
import { renderFragment } from '../ui/fragments.js'
import { choicesOf, fillDropdown } from '../ui/widgets/choices.js'
import type { Dialog } from './dialog.js'
import { emptyTag, type TagValues, valuesForSlot, valuesOf } from './tag-values.js'

const kinds = ['string', 'reference', 'boolean', 'number', 'enum']

/** Edits one tag: what it is called, of which kind it is, and its value. It answers the values and changes nothing. */
export class TagValueEditorDialog {
  #result: TagValues
  #element: HTMLElement

  /** For a tag, for the empty slot that a stereotype's attribute makes, or for a new tag. */
  showDialog(tag: Tag | null, attr: (Model & { type: unknown }) | null): Dialog<TagValues> {
    // A tag wins over an attribute. The values are a fresh object in all three cases, so typing
    // leaves the tag itself alone. An attribute of type 'Integer', for example, starts as kind
    // 'number' with 0.
    const result = tag ? valuesOf(tag) : attr ? valuesForSlot(attr) : emptyTag()
    const dialog = app.dialogs.showModalDialogUsingTemplate(
      renderFragment('tag-value-editor-dialog'),
      true,
      (_element, answer) => {
        answer.returnValue = result
      },
    )
    this.#result = result
    this.#element = dialog.getElement()
    fillDropdown(this.#control('tag-kind'), choicesOf(kinds), result.kind)
    fillDropdown(this.#control('tag-checked'), choicesOf(['false', 'true']), 'false')
    const name = this.#control<HTMLInputElement>('tag-name')
    name.value = result.name
    name.disabled = attr !== null // a slot's tag is found by its name
    this.#control<HTMLInputElement>('tag-hidden').checked = result.hidden
    this.adaptToKind(result.kind)
    this.setValue(result)
    this.#listen(result)
    if (!name.disabled) name.focus()
    return dialog
  }

  /** Shows the controls of a kind; a kind of no other control is a text. */
  adaptToKind(kind: string): void {
    const shown = kinds.includes(kind) ? kind : 'string'
    for (const field of this.#element.querySelectorAll<HTMLElement>('[data-kind]')) {
      // Hidden controls keep their contents, so going back to an earlier kind shows again what was
      // entered there.
      field.hidden = field.dataset.kind !== shown
    }
  }

  setValue(tag: Pick<TagValues, 'value' | 'checked' | 'number' | 'reference' | 'options'>): void {
    this.#control<HTMLTextAreaElement>('tag-text').value = tag.value
    this.#control<HTMLSelectElement>('tag-checked').value = String(tag.checked)
    // Only the display is cut: 3.7 shows as 3, while the result holds 3.7 until this field
    // changes.
    this.#control<HTMLInputElement>('tag-number').value = String(Math.trunc(tag.number))
    this.#control<HTMLTextAreaElement>('tag-options').value = tag.options
    this.updateEnumOptions(tag.options)
    this.#showReference(tag.reference)
  }

  /** Each line is a choice. None is shown as chosen until the tag has a value. */
  updateEnumOptions(options: string): void {
    // Trimming first keeps a last line break from adding an empty choice: 'A\nB\n' gives A and B.
    fillDropdown(this.#control('tag-enum'), choicesOf(options.trim().split('\n')), this.#result.value)
  }

  #control<E extends HTMLElement>(name: string): E {
    return find<E>(this.#element, `.${name}`)
  }

  #showReference(reference: Model | null): void {
    // Assigning the class name drops the icon of the former reference. The base class must stay in
    // it, since the next lookup finds the element by that class.
    this.#control('tag-reference-icon').className = `tag-reference-icon ${reference?.getNodeIcon() ?? ''}`
    this.#control('tag-reference-name').textContent = reference?.name ?? '—'
  }

  #listen(result: TagValues): void {
    const on = <E extends HTMLElement>(name: string, changed: (control: E) => void) => {
      const control = this.#control<E>(name)
      control.addEventListener('change', () => changed(control))
    }
    on<HTMLInputElement>('tag-name', ({ value }) => (result.name = value))
    on<HTMLTextAreaElement>('tag-text', ({ value }) => (result.value = value))
    on<HTMLSelectElement>('tag-checked', ({ value }) => (result.checked = value === 'true'))
    // '12.9' becomes 12, and text that is no number gives NaN, which turns into 0.
    on<HTMLInputElement>('tag-number', ({ value }) => (result.number = Math.trunc(Number(value)) || 0))
    // Shares its field with the text control, so the later change of the two wins.
    on<HTMLSelectElement>('tag-enum', ({ value }) => (result.value = value))
    on<HTMLInputElement>('tag-hidden', ({ checked }) => (result.hidden = checked))
    on<HTMLSelectElement>('tag-kind', ({ value }) => {
      result.kind = value
      this.adaptToKind(value)
    })
    on<HTMLTextAreaElement>('tag-options', ({ value }) => {
      result.options = value
      this.updateEnumOptions(value)
    })
    this.#control('tag-choose').addEventListener('click', async () => {
      const picker = app.elementPickerDialog
      const answer = await picker.showDialog(Strings.SELECT_ELEMENT, result.reference, type.Model)
      // Leaving the picker any other way keeps the earlier reference.
      if (answer.buttonId !== 'ok') return
      result.reference = answer.returnValue as Model
      this.#showReference(result.reference)
    })
  }
}
