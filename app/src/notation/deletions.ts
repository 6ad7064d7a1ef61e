import { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import { endsOf } from '../core/model.js'
import { View } from '../core/views/view.js'
import { Deletion } from '../engine/deletion.js'
import { currentDiagram } from './picks.js'

/**
 * Deletes elements from the model, and says what that has taken along unseen: diagrams, and relationships of elements
 * that stay, unless the shown diagram has lost their lines.
 */
export function deleteModels(models: Element[]): void {
  const shown = currentDiagram()
  const deletion = new Deletion(app.repository, models, [])
  app.engine.edit('delete elements', builder => deletion.record(builder))
  const gone = deletion.all
  const drawn = new Set<Element | null>()
  for (const each of gone) if (each instanceof View && each.getDiagram() === shown) drawn.add(each.model)
  const meant = new Set(models)
  const others = [...gone].filter(each => !meant.has(each))
  const isMissed = (each: Element) => !drawn.has(each) && endsOf(each)?.some(end => end && !gone.has(end))
  const losses = [
    ...counted(others.filter(each => each instanceof Diagram).length, 'diagram'),
    ...counted(others.filter(isMissed).length, 'relationship'),
  ]
  if (losses.length > 0) app.toast.warning(`This also took ${losses.join(' and ')} from the model.`)
}

const counted = (count: number, name: string): string[] =>
  count > 0 ? [`${count} ${name}${count > 1 ? 's' : ''}`] : []
