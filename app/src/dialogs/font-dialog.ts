/*
 * Asks for a face, a size and a colour and shows them in a preview. The fields are filled from the
 * given font first, then the three show functions bring the preview in line, and later each runs
 * again when its control changes. The answer is read from the controls as the dialog ends, with
 * face and size cleaned on the way.
 */
import { find } from '../ui/dom.js'
import { cleanFontFace, cleanFontSize, FONT_SIZES, fontFaces } from '../ui/fonts.js'
import { renderFragment } from '../ui/fragments.js'
import { addChoices } from '../ui/widgets/choices.js'
import { ColorBox, makePalette } from '../ui/widgets/color-picker.js'
import type { Dialog } from './dialog.js'
import type { DialogManager } from './dialog-manager.js'

/** What a font is, or null for what differs among those that it is about. The dialog answers the size as typed. */
export interface FontChoice {
  face: string | null
  size: number | string | null
  color: string | null
}

export function openFontDialog(dialogs: DialogManager, font: FontChoice): Dialog<FontChoice> {
  const dialog = dialogs.showModalDialogUsingTemplate<FontChoice>(
    renderFragment('font-dialog'),
    true,
    (_element, result) => {
      const [typedFace, typedSize] = [cleanFontFace(face.value), cleanFontSize(size.value)]
      result.returnValue = { face: typedFace, size: typedSize, color: color.color }
    },
  )
  const element = dialog.getElement()
  const face = find<HTMLInputElement>(element, '.font-face')
  const size = find<HTMLInputElement>(element, '.font-size')
  const preview = find(element, '.font-preview')

  const color = new ColorBox('Color', showColor)
  find(element, '.font-color').append(color.element)
  const palette = makePalette(chosen => {
    color.color = chosen
    showColor()
  })
  find(element, '.font-palette').append(palette)
  addChoices(face, fontFaces())
  addChoices(size, FONT_SIZES)

  face.value = font.face ?? ''
  // Anything but a number, such as null for mixed sizes, leaves the field blank.
  size.value = typeof font.size === 'number' ? String(font.size) : ''
  color.color = font.color
  face.addEventListener('change', showFace)
  size.addEventListener('change', showSize)
  showFace()
  showSize()
  showColor()
  return dialog

  function showFace(): void {
    // An empty face clears the inline style. Otherwise the escaping keeps a quotation mark in the
    // name from ending the CSS string.
    preview.style.fontFamily = face.value && `"${CSS.escape(face.value)}"`
  }

  function showSize(): void {
    // Typing 12.5 gives 12.5px; a blank text gives NaN, which fails the test, so the preview keeps
    // its former size.
    const pixels = Number.parseFloat(size.value)
    if (pixels > 0) preview.style.fontSize = `${pixels}px`
  }

  function showColor(): void {
    preview.style.color = color.color ?? ''
  }
}
