/*
 * Registers the drawings, links and tags that are common to all diagrams, with a command that adds
 * a tag to the 'tags' of the selected model. Its menu item shows for an ExtensibleModel.
 */
import { registerCreations } from 'tessaly/notation/creations.js'
import { isAny, registerMenuStates } from 'tessaly/notation/menu-states.js'
import { selectedModel } from 'tessaly/notation/picks.js'
import { creations } from './common-factory.js'

export function init(): void {
  registerCreations(creations)
  app.commands.register('common:tag', addTag, 'Add Tag')
  registerMenuStates({ visible: [[isAny('ExtensibleModel'), ['common.tag']]] })
}

function addTag(): void {
  app.factory.createModel({ id: 'Tag', parent: selectedModel(), field: 'tags' })
}
