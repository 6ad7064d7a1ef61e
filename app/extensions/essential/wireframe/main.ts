/*
 * Registers what can be created in a wireframe diagram, the commands for templates and tabs, and
 * the rules for when two menu items are visible. Calling init sets all this up; addTab runs later,
 * when its command is given.
 */
import {
  addNode,
  newFromTemplate,
  offersDiagrams,
  offersModels,
  registerCommandTable,
  registerCreations,
  registerMenuStates,
} from 'tessaly/notation/notation.js'
import type { WFTabListView } from './views.js'

export function init(): void {
  registerCreations({
    diagrams: {
      WFWireframeDiagram: [{ for: 'WFWireframe' }, { for: 'Element', inside: ['WFWireframe'] }],
    },
    models: ['WFWireframe'],
    nodes: [
      ...['WFFrame', 'WFMobileFrame', 'WFWebFrame', 'WFDesktopFrame', 'WFPanel', 'WFTabList', 'WFTab'],
      ...['WFButton', 'WFText', 'WFRadio', 'WFCheckbox', 'WFSwitch', 'WFLink', 'WFInput', 'WFDropdown'],
      ...['WFImage', 'WFSeparator', 'WFAvatar', 'WFSlider'],
    ],
  })
  registerCommandTable({
    'wireframe:new-from-template': newFromTemplate(new URL('.', import.meta.url)),
    'wireframe:add-tab': addTab,
  })
  registerMenuStates({
    visible: [
      [offersDiagrams, ['wireframe.diagram']],
      [offersModels, ['wireframe.wireframe']],
    ],
  })
}

/** From its far corner, the new tab becomes the last one, whichever way the list runs. */
function addTab({ view }: { view: WFTabListView }): WFTabListView {
  // Both corners of the new box are the same point. The list sorts its tabs by left or top when it
  // arranges them, so a tab that begins at the far edge comes after the others.
  const { right: x, bottom: y, model } = view
  return addNode('WFTab', { parent: model, containerView: view, x1: x, y1: y, x2: x, y2: y })
}
