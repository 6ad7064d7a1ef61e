// The pictures of cloud services. They lie in folders below the program's assets, and elements keep only file names.
import { type Canvas, pictures, Rect, type View } from 'tessaly/core/core.js'
import { crossedBox } from 'tessaly/core/views/figures.js'
import { basename, extname, files, join, sanitizeFileName } from 'tessaly/platform/files.js'

export interface Pictured {
  icon: string
  /** The folder with the pictures to choose from; elements without a picture have none. */
  __assetBaseDir?: string
}

/** Draws a picture from a folder, such as "aws/group-icons", or where it is missing a crossed box in the line colour. */
export function drawPicture(
  canvas: Canvas,
  folder: string,
  file: string,
  x: number,
  y: number,
  width: number,
  height: number,
): void {
  const address = addressOf(folder, file)
  if (address) canvas.drawImage(pictures.get(address), x, y, width, height, drawMissing)
  else drawMissing(canvas, x, y, width, height)
}

const drawMissing = (canvas: Canvas, x: number, y: number, width: number, height: number) =>
  crossedBox.outline(canvas, new Rect(x, y, x + width, y + height))

export function drawIcon(
  canvas: Canvas,
  { icon, __assetBaseDir: folder }: Pictured,
  x: number,
  y: number,
  width: number,
  height: number,
): void {
  drawPicture(canvas, folder ?? '', folder ? icon : '', x, y, width, height)
}

/** Lets the user choose another picture for the element of a view. One of its fields takes the name of the picture. */
export async function chooseIcon({ model }: View, field: 'name' | 'product'): Promise<void> {
  const folder = (model as Pictured | null)?.__assetBaseDir
  if (!folder) return
  const { buttonId, returnValue: icon } = await app.iconPickerDialog.showDialog(folder)
  if (buttonId !== 'ok' || !icon) return
  const name = basename(icon, extname(icon)).replace(/[-_]/g, ' ')
  app.engine.setProperties(model!, { icon, [field]: name })
}

/** Known addresses by folder and file: a diagram asks for a thousand in every pass. */
const addresses = new Map<string, Map<unknown, string>>()

/** Names come from project files: they may be anything, and must not lead out of the folder. Such a one has no address. */
function addressOf(folder: string, file: unknown): string {
  let known = addresses.get(folder)
  if (!known) addresses.set(folder, (known = new Map()))
  let address = known.get(file)
  if (address === undefined) {
    const isPlainName = typeof file === 'string' && file && sanitizeFileName(file) === file
    address = isPlainName ? files.address(join(app.getAppPath(), 'resources/assets', folder, file)) : ''
    known.set(file, address)
  }
  return address
}
