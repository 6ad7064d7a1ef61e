import type { View } from '../core/views/view.js'
import { basename, files } from '../platform/files.js'
import { fileToImageElement, mediaTypeOf } from '../utils/image-utils.js'

const filters = [{ name: 'Image files', extensions: ['png', 'jpeg', 'jpg', 'svg'] }]

/** The fields of a view that shows a picture in its own size. */
function fieldsFor({ naturalWidth: width, naturalHeight: height, src: imageData }: HTMLImageElement) {
  return { width, height, imageWidth: width, imageHeight: height, imageData }
}

/** Lets the user choose the picture of a view. */
export async function choosePicture({ _id }: View): Promise<void> {
  const [path] = await app.dialogs.showOpenDialog('Open Image', null, filters)
  if (!path) return
  const file = new File([files.readBytes(path) as BlobPart], basename(path), { type: mediaTypeOf(path) })
  fileToImageElement(file).done(picture => {
    const view = app.repository.get(_id) // it may be gone, or another object
    if (view) app.engine.setProperties(view, fieldsFor(picture))
  })
}

/** A picture that was dropped becomes a part of the diagram, with its middle where it was dropped. */
export function dropPicture([file]: File[], x: number, y: number): void {
  const diagram = app.diagrams.getCurrentDiagram()
  if (!diagram || !file || /\.mdj$/i.test(file.name)) return
  fileToImageElement(file).done(picture => {
    const fields = fieldsFor(picture)
    const [x1, y1] = [x - Math.round(fields.width / 2), y - Math.round(fields.height / 2)]
    app.factory.createModelAndView({
      id: 'Image',
      parent: diagram._parent,
      diagram,
      ...{ x1, y1, x2: x1 + fields.width, y2: y1 + fields.height },
      viewInitializer: view => Object.assign(view, fields),
    })
  })
}
