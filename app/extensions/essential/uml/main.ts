import { guarded } from 'tessaly/utils/guarded.js'
import { changeContainer, reconnect } from './gestures.js'
import { followInteraction } from './navigation.js'
import { loadStereotypeIcons } from './stereotype-icons.js'

export function init(): void {
  const { diagrams, project } = app
  diagrams.on('containerViewChanged', guarded(changeContainer))
  diagrams.on('edgeReconnected', guarded(reconnect))
  diagrams.on('viewDoubleClicked', followInteraction)
  project.on('projectLoaded', guarded(loadStereotypeIcons))
  project.on('imported', guarded(loadStereotypeIcons))
}
