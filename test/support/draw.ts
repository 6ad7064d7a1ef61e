/** Drawings for tests, in Node and in a page. They need the small notation, and the application's engine. */

/**
 * Adds a diagram to the project and draws on it what a text says: "Box A 0,0 80x40; Group G 200,0 300x200; Box B 220,40
 * in G; Line A B". What lies in a group belongs to it in the model, too; a line belongs to its source, which names it.
 * Answers the present view of a name ("A", "A→B"), or without one the diagram.
 */
export function draw(project: any, text: string): (name?: string) => any {
  const { engine, repository } = app
  const made = engine.addModel(project, 'ownedElements', new type.SketchDiagram())
  const find = (name?: string) => {
    const diagram = repository.get(made!._id)
    return name ? diagram.find((each: any) => each.model && nameOf(each) === name) : diagram
  }
  for (const statement of text.split(';')) {
    const [kind, ...words] = statement.trim().split(' ')
    const model = new type[`Sketch${kind}`]()
    const view = new type[`Sketch${kind}View`]()
    if (kind === 'Line') {
      const [tail, head] = words.map(find)
      Object.assign(model, { source: tail.model, target: head.model })
      Object.assign(view, { tail, head })
      view.initialize(null, 0, 0, 0, 0)
      engine.addModelAndView(find(), model, view, tail.model)
    } else {
      const [name, place, ...more] = words
      const [left, top] = place.split(',').map(Number)
      const [width, height] = (more[0]?.includes('x') ? more.shift()! : '80x40').split('x').map(Number)
      const container = more[0] === 'in' ? find(more[1]) : null
      Object.assign(view, { left, top, width, height })
      engine.addModelAndView(
        find(),
        Object.assign(model, { name }),
        view,
        container?.model ?? project,
        'ownedElements',
        container,
      )
    }
  }
  return find
}

export const nameOf = ({ model }: any): string =>
  model.source ? `${model.source.name}→${model.target.name}` : model.name
