/*
 * Lets the user choose, replace or remove the picture that an attribute holds. Both the value
 * button and the choose button go through chooseImage to imageToDataURL and storeImage, which
 * hands JSON text to the row. The row announces the change and refreshes, which calls the returned
 * function to redraw the buttons.
 */
import type { Element } from '../../core/element.js'
import { Strings } from '../../strings.js'
import {
  IMAGE_MAX_HEIGHT,
  IMAGE_MAX_WIDTH,
  imageToDataURL,
  type PictureData,
} from '../../utils/image-utils.js'
import { NOTHING } from '../text-field.js'
import { makeIconButton, makeValueButton } from './buttons.js'
import type { PropertyEditor, PropertyRow } from './property-row.js'

const PICTURES = [{ name: 'Images', extensions: ['jpg', 'jpeg', 'png', 'gif'] }]

/** A picture, kept as the JSON text of its size and data. */
export const defineImageProperty: PropertyEditor = row => {
  const value = makeValueButton(() => chooseImage(row))
  const remove = makeIconButton('remove', 'Remove Image', () => {
    if (app.dialogs.showConfirmDialog(Strings.WANT_TO_DELETE_IMAGE) === 'ok') row.change(null)
  })
  remove.tabIndex = 0
  row.addControl(value)
  row.add(
    remove,
    makeIconButton('choose', 'Select Image', () => chooseImage(row)),
  )
  return merged => {
    value.textContent = merged.value ? '(Image)' : NOTHING
    remove.hidden = !merged.value
  }
}

async function chooseImage(row: PropertyRow): Promise<void> {
  // Taken before the dialog opens: row.show can give the row other elements while the user is
  // choosing, and the picture is meant for these.
  const { elements } = row
  const [path] = await app.dialogs.showOpenDialog(Strings.SELECT_IMAGE, null, PICTURES)
  // An empty answer leaves path undefined, and the attribute stays as it was.
  if (path) imageToDataURL(path, picture => storeImage(row, elements, picture))
}

function storeImage(row: PropertyRow, elements: Element[], picture: PictureData): void {
  const { originalWidth, originalHeight, width, height, data } = picture
  // The notice stops nothing: the picture is stored all the same, with width and height and
  // without the original size.
  if (originalWidth > IMAGE_MAX_WIDTH || originalHeight > IMAGE_MAX_HEIGHT)
    app.dialogs.showInfoDialog(Strings.IMAGE_TOO_LARGE)
  row.change(JSON.stringify({ width, height, data }), elements)
}
