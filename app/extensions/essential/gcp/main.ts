/*
 * Connects the GCP extension to the application: what can be created and where, the commands, and
 * when the menu entries show. Templates are looked up relative to the folder of this module. The
 * two icon commands share one chooser and differ in the field they pass, name or product.
 */
import {
  newFromTemplate,
  offersDiagrams,
  offersModels,
  registerCommandTable,
  registerCreations,
  registerMenuStates,
} from 'tessaly/notation/notation.js'
import { chooseIcon } from '../aws/pictures.js'
import type { GCPGeneralNodeView } from './views.js'

type Place = { view: GCPGeneralNodeView }

export function init(): void {
  registerCreations({
    diagrams: { GCPDiagram: [{ for: 'Project', inside: ['GCPModel'] }, { for: 'Element' }] },
    models: ['GCPModel'],
    nodes: ['GCPUser', 'GCPZone', 'GCPProduct', 'GCPService'],
    links: { GCPPath: ['GCPElement'] },
  })
  registerCommandTable({
    'gcp:new-from-template': newFromTemplate(new URL('.', import.meta.url)),
    'gcp:set-icon': ({ view }: Place) => chooseIcon(view, 'name'),
    'gcp:set-product-icon': ({ view }: Place) => chooseIcon(view, 'product'),
  })
  registerMenuStates({
    visible: [
      [offersDiagrams, ['gcp.diagram']],
      [offersModels, ['gcp.model']],
    ],
  })
}
