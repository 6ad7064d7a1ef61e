/*
 * Announces to the notation layer what can be created for AWS diagrams, and adds their commands
 * and menu states, all from init.
 */
import type { View } from 'tessaly/core/core.js'
import {
  newFromTemplate,
  offersDiagrams,
  offersModels,
  registerCommandTable,
  registerCreations,
  registerMenuStates,
} from 'tessaly/notation/notation.js'
import { chooseIcon } from './pictures.js'

export function init(): void {
  registerCreations({
    diagrams: { AWSDiagram: [{ for: 'Project', inside: ['AWSModel'] }, { for: 'Element' }] },
    models: ['AWSModel'],
    nodes: [
      ...['AWSElement', 'AWSGroup', 'AWSGenericGroup', 'AWSAvailabilityZone', 'AWSSecurityGroup'],
      ...['AWSService', 'AWSResource', 'AWSGeneralResource'],
      ['AWSCallout', { 'model-init': { name: '1' } }],
    ],
    links: { AWSArrow: ['AWSElement'] },
  })
  // Templates are looked for from this module's own folder. What chooseIcon returns is dropped, so
  // whoever runs the command can't wait for it.
  registerCommandTable({
    'aws:new-from-template': newFromTemplate(new URL('.', import.meta.url)),
    'aws:set-icon': ({ view }: { view: View }) => void chooseIcon(view, 'name'),
  })
  registerMenuStates({
    visible: [
      [offersDiagrams, ['aws.diagram']],
      [offersModels, ['aws.model']],
    ],
  })
}
