import { defaultKeymap, history, historyKeymap } from '@codemirror/commands'
import { markdown, markdownLanguage } from '@codemirror/lang-markdown'
import { bracketMatching, HighlightStyle, syntaxHighlighting } from '@codemirror/language'
import { EditorState, type Extension } from '@codemirror/state'
import { drawSelection, EditorView, highlightActiveLine, keymap } from '@codemirror/view'
import { tags } from '@lezer/highlight'

const colors = HighlightStyle.define([
  { tag: tags.heading, color: 'var(--icon-diagram)', fontWeight: 'bold' },
  { tag: tags.strong, fontWeight: 'bold' },
  { tag: tags.emphasis, fontStyle: 'italic' },
  { tag: tags.strikethrough, textDecoration: 'line-through' },
  { tag: [tags.link, tags.url], color: 'var(--link)' },
  { tag: tags.monospace, color: 'var(--icon-relationship)' },
  { tag: tags.quote, color: 'var(--text-quiet)' },
  { tag: [tags.processingInstruction, tags.contentSeparator], color: 'var(--icon-element)' },
])

/** Enter and the like are commands here, which the page doesn't hear of as of other fields. */
const reportInput = (field: HTMLElement) => field.dispatchEvent(new Event('input', { bubbles: true }))

const extensions: Extension = [
  history(),
  drawSelection(),
  highlightActiveLine(),
  bracketMatching({ brackets: '(){}' }),
  markdown({ base: markdownLanguage }),
  syntaxHighlighting(colors),
  keymap.of([...defaultKeymap, ...historyKeymap]),
  EditorView.lineWrapping,
  EditorView.updateListener.of(({ docChanged, view }) => docChanged && reportInput(view.contentDOM)),
  EditorView.contentAttributes.of({ 'aria-label': 'Markdown' }),
]

/** A field for Markdown texts. It keeps their line ends. */
export class TextEditor {
  readonly #view: EditorView
  #lineEnd = '\n'
  /** The text as it was given, and what the field made of it. */
  #given = ''
  #shown = ''

  /** `finished` runs when the field loses the keyboard, at once. */
  constructor(parent: HTMLElement, finished: () => void) {
    this.#view = new EditorView({ parent })
    this.#view.contentDOM.addEventListener('blur', finished)
  }

  /** Where people type. */
  get field(): HTMLElement {
    return this.#view.contentDOM
  }

  /** What was given comes back as it was, as long as nobody has typed. */
  get text(): string {
    const text = this.#view.state.doc.toString()
    return text === this.#shown ? this.#given : text.replaceAll('\n', this.#lineEnd)
  }

  /** Another text begins a history of its own; null is for a field that takes none. */
  show(text: string | null): void {
    this.#given = text ?? ''
    this.#lineEnd = this.#given.includes('\r\n') ? '\r\n' : '\n'
    const isFixed = text === null
    const fixed = [EditorState.readOnly.of(isFixed), EditorView.editable.of(!isFixed)]
    this.#view.setState(EditorState.create({ doc: this.#given, extensions: [extensions, fixed] }))
    this.#shown = this.#view.state.doc.toString()
  }
}
