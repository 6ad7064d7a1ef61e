/*
 * Chooses what a double click does by the kind of view under it and, for links and frames, by the
 * model behind it. The cases are tried in order and the first that fits wins; a link or frame
 * without a fitting model falls through to the quick edit.
 */
import { Diagram } from '../core/diagram.js'
import { isA } from '../core/globals.js'
import { Hyperlink, Model } from '../core/model.js'
import type { View } from '../core/views/view.js'
import { host } from '../platform/host.js'
import { choosePicture } from './pictures.js'

/** A double click follows links, opens frames and asks for pictures. Elsewhere it begins a text. */
export function openView(view: View | null, x?: number, y?: number): void {
  const model = view?.model
  // Without a view the position is required, as the new text is placed there.
  if (!view) writeText(x!, y!)
  else if (isA(view, 'HyperlinkView') && model instanceof Hyperlink) follow(model)
  else if (isA(view, 'UMLFrameView') && model instanceof Diagram) app.diagrams.setCurrentDiagram(model)
  else if (isA(view, 'ImageView')) void choosePicture(view)
  else app.quickedits.open(view, x, y)
}

function follow({ reference, url }: Hyperlink): void {
  if (reference instanceof Model) app.modelExplorer.select(reference, true)
  // The address is used only when the link refers to no model.
  if (reference instanceof Diagram) app.diagrams.setCurrentDiagram(reference)
  else if (!(reference instanceof Model) && url) host.send('open-external', complete(url))
}

/** People write "www.example.com", as in the address field of a browser. */
const complete = (url: string) => (/^[\w-]+(\.[\w-]+)+([/:?#]|$)/.test(url) ? `https://${url}` : url)

function writeText(x: number, y: number): void {
  const diagram = app.diagrams.getCurrentDiagram()
  if (!diagram) return
  // The outline starts flat: a double click at (40, 30) gives a line from there to (140, 30).
  const view: View | null = app.factory.createModelAndView({
    id: 'Text',
    parent: diagram._parent,
    diagram,
    ...{ x1: x, y1: y, x2: x + 100, y2: y },
    viewInitializer: text => (text.text = 'Text'),
  })
  if (view) app.quickedits.open(view, x, y)
}
