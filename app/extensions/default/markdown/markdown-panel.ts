import { type Element, ExtensibleModel } from 'tessaly/core/core.js'
import { finishTyping, tellTyped } from 'tessaly/platform/typing.js'
import { find, fromMarkup, make } from 'tessaly/ui/dom.js'
import { whenIdle } from 'tessaly/utils/at-rest.js'
import { guarded } from 'tessaly/utils/guarded.js'
import { ToolView } from 'tessaly/views/tool-view.js'
import type { TextEditor } from './text-editor.js'

const MODES = `<div class="segments" role="radiogroup" aria-label="Mode">
  <label><input type="radio" name="markdown-mode" value="edit" checked>Edit</label>
  <label><input type="radio" name="markdown-mode" value="preview">Preview</label>
</div>`

/** The documentation of the selected element, as a Markdown text to edit or as it looks. */
export class MarkdownPanel extends ToolView {
  readonly #field = make('div', 'markdown-text')
  readonly #preview = make('div', 'markdown-preview')
  /** Large, and loaded when the panel is first shown. */
  #libraries: Promise<void> | null = null
  #editor: TextEditor
  #render: (text: string) => string
  /** The element that the editor shows, with the documentation that it had then. */
  #shown: { id: string; text: string } | null = null

  constructor() {
    super(app.panelManager.createListPanel('markdown-documentation', 'Markdown Documentation').element, {
      id: 'markdown-doc',
      commandName: 'Toggle Markdown Documentation View',
      button: 'toolbar-markdown',
      title: 'Markdown Documentation',
      icon: 'markdown',
      preference: 'view.markdown.visibility',
    })
    const modes = fromMarkup(MODES)
    find(this.element, '.close').before(modes)
    find(this.element, '.listview').replaceWith(this.#field, this.#preview)
    modes.addEventListener('change', () => this.#setMode(find<HTMLInputElement>(modes, ':checked').value))
    this.#setMode('edit')
    app.selections.on(
      'selectionChanged',
      guarded(() => {
        if (selected()?._id !== this.#shown?.id) finishTyping(this.element) // on the element shown until now
        this.outdated()
      }),
    )
    app.repository.on('updated', (elements: Element[]) => {
      if (elements.some(({ _id }) => _id === this.#shown?.id)) this.outdated()
    })
    this.restore()
  }

  hide(): void {
    finishTyping(this.element)
    super.hide()
  }

  /** The rest of the window shows a new selection first. */
  protected refresh(): void {
    this.#libraries ??= this.#load()
    const show = guarded(() => this.#show(selected()))
    void this.#libraries.then(() => whenIdle(show, 100), console.error)
  }

  async #load(): Promise<void> {
    const [{ TextEditor }, { markdownPreview }] = await Promise.all([
      import('./text-editor.js'),
      import('tessaly/utils/markdown.js'),
    ])
    this.#render = markdownPreview
    this.#editor = new TextEditor(
      this.#field,
      guarded(() => this.#write()),
    )
    tellTyped(this.#editor.field, () => [
      { element: selected(), field: 'documentation', text: this.#editor.text },
    ])
    this.#editor.show(null)
  }

  /** What is being typed stays as long as the documentation is the same as before. */
  #show(element: ExtensibleModel | null): void {
    const text = element?.documentation ?? ''
    if (element?._id === this.#shown?.id && text === (this.#shown?.text ?? '')) return
    if (element?._id !== this.#shown?.id) finishTyping(this.element)
    this.#shown = element && { id: element._id, text }
    this.#editor.show(element && text)
    this.#preview.innerHTML = this.#render(text)
  }

  /** Only what was typed: a look at a text changes nothing. */
  #write(): void {
    const { text } = this.#editor
    const element = this.#shown && app.repository.get(this.#shown.id)
    if (!element || text === this.#shown!.text) return
    this.#shown!.text = text
    this.#preview.innerHTML = this.#render(text)
    app.engine.setProperty(element, 'documentation', text)
  }

  #setMode(mode: string): void {
    finishTyping(this.element)
    this.#field.hidden = mode !== 'edit'
    this.#preview.hidden = mode === 'edit'
  }
}

function selected(): ExtensibleModel | null {
  const element = app.selections.getSelected()
  const present = element && app.repository.get(element._id) // undo may have made a new object of it
  return present instanceof ExtensibleModel ? present : null
}
