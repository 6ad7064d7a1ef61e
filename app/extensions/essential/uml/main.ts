/*
 * Connects the UML extension to the editor when init is called: it hands over creations, command
 * tables and menu states, then listens to diagrams and projects.
 */
import { registerCommandTable } from 'tessaly/notation/command-table.js'
import { registerCreations } from 'tessaly/notation/creations.js'
import { registerMenuStates } from 'tessaly/notation/menu-states.js'
import { guarded } from 'tessaly/utils/guarded.js'
import { menuCommands } from './commands/commands.js'
import { menuStates } from './commands/menu-states.js'
import { activityCreations } from './factory/activities.js'
import { creations } from './factory/creations.js'
import { interactionCreations } from './factory/interactions.js'
import { stateCreations } from './factory/states.js'
import { followInteraction } from './navigation.js'
import { quickCommands } from './quick-commands/commands.js'
import { loadStereotypeIcons } from './stereotype-icons.js'
import { notationCommands } from './typed-texts/commands.js'

export function init(): void {
  for (const each of [creations, stateCreations, activityCreations, interactionCreations])
    registerCreations(each)
  registerCommandTable(menuCommands)
  registerCommandTable(notationCommands)
  registerCommandTable(quickCommands)
  registerMenuStates(menuStates)
  // Read when init runs, so app must have its diagrams and project by then.
  const { diagrams, project } = app
  diagrams.on('viewDoubleClicked', followInteraction)
  project.on('projectLoaded', guarded(loadStereotypeIcons))
  // An import can bring stereotypes into a project that is already open, so the icons are loaded
  // then too, not only with a project.
  project.on('imported', guarded(loadStereotypeIcons))
}
