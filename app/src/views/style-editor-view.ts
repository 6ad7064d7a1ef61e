/*
 * Keeps a panel of style controls in step with the selected views, in both directions. On show,
 * each control gets the merged value of its field; when the user works a control, it calls back
 * with a field and a value, which go out as an event, and show runs again. htmlReady must come
 * first, because it builds the section that appReady and show work on. appReady then adds the font
 * lists and starts with the panel hidden.
 */
import { EventEmitter } from '../core/event-emitter.js'
import { isA } from '../core/globals.js'
import type { View } from '../core/views/view.js'
import { finishTyping } from '../platform/typing.js'
import { find, make } from '../ui/dom.js'
import { cleanFontFace, cleanFontSize, FONT_SIZES, fontFaces } from '../ui/fonts.js'
import { buildFragment } from '../ui/fragments.js'
import { prepareIcons } from '../ui/prepared-icons.js'
import { addChoices } from '../ui/widgets/choices.js'
import type { EditorsHolderView } from './editors-holder-view.js'
import { mergeValues } from './merged-value.js'
import { areSame, presentOf } from './present-elements.js'
import {
  type Control,
  makeColorControl,
  makeCommands,
  makeDropdown,
  makeRadios,
  makeTextControl,
  makeToggles,
} from './styles/controls.js'
import * as options from './styles/options.js'

/** Shows and changes how the selected views look. Announces `styleChanged` (views, field, value). */
export class StyleEditorView extends EventEmitter {
  editorsHolder: EditorsHolderView

  #section: HTMLElement
  /**
   * Both the views on display and the ones that the next change is sent to.
   */
  #views: View[] = []
  /**
   * Filled once by #makeRow while the rows are built; show goes through it on each call.
   */
  readonly #controls: Control[] = []
  /** What is there only when all selected views are of a class. */
  #special: [className: string, element: HTMLElement][]

  htmlReady(): void {
    this.#section = buildFragment('editor-view', { id: 'styleEditor', title: 'Styles' })
    find(this.#section, '.editor-view-body').append(...this.#makeRows())
    this.editorsHolder.addEditorView(this.#section)
  }

  /** The fonts are known now. */
  appReady(): void {
    addChoices(find(this.#section, '.style-face input'), fontFaces())
    addChoices(find(this.#section, '.style-size input'), FONT_SIZES)
    this.show(null)
    prepareIcons(this.#section)
  }

  show(views: View[] | null): void {
    const present = presentOf(views ?? [])
    // `changed` reads #views at the moment it is called, so typing has to be finished before the
    // next line replaces them.
    if (!areSame(present, this.#views)) finishTyping(this.#section) // on the views shown until now
    this.#views = present
    this.#section.hidden = this.#views.length === 0
    if (this.#views.length === 0) return
    const fonts = this.#views.map(({ font }) => font)
    // Font settings sit in an object of their own: "font.size" is merged as `size` over the fonts,
    // while "fillColor" is merged over the views themselves.
    const merged = (field: string) =>
      field.startsWith('font.')
        ? mergeValues(fonts, field.slice('font.'.length))
        : mergeValues(this.#views, field)
    // Command buttons reflect no value and have no show, hence the `?.`.
    for (const control of this.#controls) control.show?.(merged)
    // One view of another class is enough to hide the element. This has to stay below the return
    // for no views, since `every` is true of an empty list.
    for (const [className, element] of this.#special)
      element.hidden = !this.#views.every(view => isA(view, className))
  }

  #makeRows(): HTMLElement[] {
    const changed = (field: string, value: unknown) => {
      const present = presentOf(this.#views)
      if (present.length > 0) this.emit('styleChanged', present, field, value)
      // Runs even when nothing was emitted: with no view left present, it hides the panel.
      this.show(present) // no button stays on for what none of the views has
    }
    const radios = (field: string, of: typeof options.lineModes) => makeRadios(field, of, changed)
    const toggles = (of: typeof options.formats) => makeToggles(of, changed)
    // Held in a variable because the same control is placed in the Line Style row and listed in
    // #special.
    const lineMode = radios('lineMode', options.lineModes)
    const lineEnd = this.#makeRow(
      'Line End',
      radios('tailEndStyle', options.tailEnds),
      radios('headEndStyle', options.headEnds),
    )
    const textAlignment = this.#makeRow(
      'Text Alignment',
      radios('horzAlign', options.horizontalAlignments),
      radios('vertAlign', options.verticalAlignments),
    )
    // lineMode is a single control, so the line styles beside it stay visible when it is hidden;
    // the other two entries are whole rows.
    this.#special = [
      ['FreelineEdgeView', lineMode.element],
      ['FreelineEdgeView', lineEnd],
      ['UMLCustomTextView', textAlignment],
    ]
    return [
      this.#makeRow(
        'Font',
        makeTextControl(['font.face', 'Font', 'style-face'], cleanFontFace, changed),
        makeTextControl(
          ['font.size', 'Font Size', 'style-size'],
          text => cleanFontSize(text) || null,
          changed,
        ),
      ),
      this.#makeRow('Color', ...options.colors.map(each => makeColorControl(each, changed))),
      this.#makeRow('Line Style', radios('lineStyle', options.lineStyles), lineMode),
      lineEnd,
      this.#makeRow(
        'Format',
        toggles(options.formats),
        makeDropdown('stereotypeDisplay', 'Stereotype Display', options.stereotypeDisplays, changed),
      ),
      this.#makeRow('', toggles(options.shownParts), toggles(options.suppressedParts)),
      textAlignment,
      this.#makeRow('Alignment', ...options.arrangements.map(makeCommands)),
    ]
  }

  /**
   * Registers the controls besides laying them out: one that bypasses this method would be on the
   * panel but never be told what to show.
   */
  #makeRow(label: string, ...controls: Control[]): HTMLElement {
    this.#controls.push(...controls)
    const elements = controls.map(({ element }) => element)
    const row = make(
      'div',
      'style-row',
      make('span', 'style-name', label),
      make('div', 'style-controls', ...elements),
    )
    row.role = 'group'
    // The row without a visible label still needs a name for screen readers.
    row.ariaLabel = label || 'Shown Parts'
    return row
  }
}
