import type { Driver } from './driver.js'

/** Draws in the page, in a box or from one view to another; the name finds the view again, also after an undo. */
declare const draw: (id: string, name: string, place: number[] | [string, string], container?: string) => void
declare const view: (name: string) => any

/** For tests of one diagram in a page: gives its functions `draw` and `view`, and here what they left. */
export async function drawOn(page: Driver, diagram: string) {
  await page.run(kind => {
    const { diagrams, engine, factory, project, quickedits } = app
    factory.createDiagram({ id: kind, parent: project.getProject() })
    const diagram: any = diagrams.getCurrentDiagram()
    const view = (name: string) => diagram.ownedViews.find((each: any) => each.model?.name === name)
    const draw = (id: string, name: string, place: any[], container?: string) => {
      const home = container && { containerView: view(container), parent: view(container).model }
      const [x1, y1, x2, y2] = place.length === 4 ? place : []
      const ends = place.length === 2 && quickedits.getEdgeViewOption(view(place[0]), view(place[1]))
      const options = { id, diagram, parent: diagram._parent, x1, y1, x2, y2, ...home, ...ends }
      const made = factory.createModelAndView(options)
      if (made.model) engine.setProperty(made.model, 'name', name)
    }
    Object.assign(globalThis, { draw, view })
  }, diagram)
  const boxes = (...names: string[]) =>
    page.run(
      names =>
        names.map(name => ['left', 'top', 'right', 'bottom'].map(side => Math.round(view(name)[side]))),
      names,
    )
  return { boxes }
}
