import type { CommandTable } from 'tessaly/notation/command-table.js'
import { newFromTemplate } from 'tessaly/notation/templates.js'
import { createBehavior, createConstraint, createFrame } from './creation.js'
import { displayCommands } from './display.js'
import { applyProfile, applyStandardProfile } from './profiles.js'

/** What menus and tools do beyond creating elements and diagrams, which the factory does for them. */
export const menuCommands: CommandTable = {
  'uml:new-from-template': newFromTemplate(new URL('..', import.meta.url)),
  'uml:apply-profile': applyProfile,
  'uml:apply-profile.uml-standard': ['UML: Apply UML Standard Profile', applyStandardProfile],
  'uml:create-model.constraint': createConstraint,
  'uml:create-model.entry-activity': () => createBehavior('an entry Activity', 'entryActivities'),
  'uml:create-model.do-activity': () => createBehavior('an do Activity', 'doActivities'),
  'uml:create-model.exit-activity': () => createBehavior('an exit Activity', 'exitActivities'),
  'uml:create-model.effect': () => createBehavior('an effect Behavior', 'effects'),
  'uml:create-model-and-view.frame': createFrame,
  ...displayCommands,
}
