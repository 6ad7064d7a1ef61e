import { registerCreations } from 'tessaly/notation/creations.js'
import { isAny, registerMenuStates } from 'tessaly/notation/menu-states.js'

const boxes = ['SketchBox', 'SketchGroup', 'SketchStone']

/** Says how the notation's elements are created, what its quick edits do, and when its menu items fit. */
export function init(): void {
  registerCreations({
    diagrams: { SketchDiagram: [{ for: 'Element' }] },
    models: boxes,
    nodes: boxes,
    links: { SketchLine: ['SketchBox'] },
  })
  app.commands.register('sketch:rename', rename)
  registerMenuStates({ visible: [[isAny('Project', 'SketchGroup'), ['sketch.box']]] })
}

/** A name without a letter is refused. */
function rename(options: any): void {
  if (/\p{L}/u.test(options.value)) app.engine.setProperty(options.model, 'name', options.value)
  else options.result = false
}
