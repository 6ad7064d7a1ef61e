/*
 * Commands that change how the selected views look: font, colors, line style and two flags. Each
 * one asks for the selection when it runs and passes the change on to app.engine. Dialogs open
 * with what the selected views have in common, and nothing changes unless they are closed with
 * "ok". The setters ask for the selection once more after that, so a change goes to what is
 * selected by then.
 */
import { Element } from '../core/element.js'
import type { OperationBuilder } from '../core/project/operation-builder.js'
import { EdgeView } from '../core/views/edge-view.js'
import type { FontChoice } from '../dialogs/font-dialog.js'
import type { CommandTable } from '../notation/command-table.js'
import { editor, selectedViews } from '../notation/picks.js'

/**
 * Fill color also takes a color from the caller and then sets it without a dialog; an empty string
 * counts as none and opens it.
 */
export const formatCommands: CommandTable = {
  'format:font': ['Format: Font...', chooseFont],
  'format:fill-color': [
    'Format: Fill Color...',
    (color?: string) => (color ? setFillColor(color) : chooseColor('fillColor', setFillColor)),
  ],
  'format:line-color': ['Format: Line Color...', () => chooseColor('lineColor', setLineColor)],
  'format:linestyle-rectilinear': [
    'Format: Line Style to Rectilinear',
    () => setLineStyle(EdgeView.LS_RECTILINEAR),
  ],
  'format:linestyle-oblique': ['Format: Line Style to Oblique', () => setLineStyle(EdgeView.LS_OBLIQUE)],
  'format:linestyle-roundrect': [
    'Format: Line Style to Rounded Rectilinear',
    () => setLineStyle(EdgeView.LS_ROUNDRECT),
  ],
  'format:linestyle-curve': ['Format: Line Style to Curve', () => setLineStyle(EdgeView.LS_CURVE)],
  'format:auto-resize': ['Format: Auto Resize', () => toggle('autoResize')],
  'format:show-shadow': ['Format: Show Shadow', () => toggle('showShadow')],
}

/**
 * Fills the dialogs in advance, and decides for toggle which way a flag goes.
 */
const common = (field: string) => Element.mergeProps(selectedViews(), field)
const setFillColor = (color: string) => app.engine.setFillColor(editor(), selectedViews(), color)
const setLineColor = (color: string) => app.engine.setLineColor(editor(), selectedViews(), color)
const setLineStyle = (style: number) => app.engine.setLineStyle(editor(), selectedViews(), style)

/** Sets a flag of all selected views that have it, or clears it where all agree that it is set. */
export const toggle = (field: string) => app.engine.setElemsProperty(selectedViews(), field, !common(field))

/**
 * The field serves only to find the color shown at first; what is written is up to the setter, so
 * both have to mean the same property.
 */
async function chooseColor(field: string, set: (color: string) => void): Promise<void> {
  const { buttonId, returnValue } = await app.dialogs.showColorDialog(common(field))
  if (buttonId === 'ok') set(returnValue!)
}

async function chooseFont(): Promise<void> {
  const fonts = selectedViews().map(view => view.font)
  // Face and size are merged apart from each other, so that two views with the same face in sizes
  // 12 and 14 still agree on the face.
  const [face, size] = ['face', 'size'].map(part => Element.mergeProps(fonts, part))
  const { buttonId, returnValue } = await app.dialogs.showFontDialog({
    face,
    size,
    color: common('fontColor'),
  })
  if (buttonId === 'ok') setFont(returnValue!)
}

/** What was left empty stays as each view has it. */
function setFont({ face, size, color }: FontChoice): void {
  app.engine.edit('change font', (builder: OperationBuilder) => {
    for (const view of selectedViews()) {
      // A question mark holds the place of a part that stays: size 14 alone gives "?;14;?". The
      // third part isn't among the choices here, so it is kept throughout.
      if (face || size) builder.fieldAssign(view, 'font', `${face || '?'};${size || '?'};?`)
      if (color) builder.fieldAssign(view, 'fontColor', color)
    }
  })
}
