/*
 * Tells the program what the C4 notation can create and when its menu items show. init hands over
 * three tables: the creations, a command for templates that lie beside this module, and the menu
 * rules, which judge an element that may be null.
 */
import { isA } from 'tessaly/core/core.js'
import {
  isAny,
  newFromTemplate,
  registerCommandTable,
  registerCreations,
  registerMenuStates,
} from 'tessaly/notation/notation.js'

const elements = ['C4Person', 'C4SoftwareSystem', 'C4Container', 'C4Component']
/**
 * Gives names such as C4ContainerDatabase. They are offered as nodes only; the models list has
 * just the plain C4Container.
 */
const containers = ['Database', 'WebApp', 'DesktopApp', 'MobileApp'].map(kind => `C4Container${kind}`)

export function init(): void {
  registerCreations({
    diagrams: { C4Diagram: [{ for: 'Project', inside: ['C4Model'] }, { for: 'Element' }] },
    models: ['C4Model', ...elements],
    nodes: [...elements, ...containers, 'C4Element'],
    links: { C4Relationship: ['C4Element'] },
  })
  registerCommandTable({ 'c4:new-from-template': newFromTemplate(new URL('.', import.meta.url)) })
  // The last rule answers true or undefined, not false, for the UML items that it shares with
  // another notation.
  registerMenuStates({
    visible: [
      [element => element === null || isA(element, 'Project', 'C4Element'), ['c4.diagram']],
      [isAny('Project'), ['c4.model']],
      [isAny('C4Element'), ['c4.person', 'c4.software-system', 'c4.container', 'c4.component']],
      // They hold packages and classes, too.
      [
        element => isA(element, 'C4Element') || undefined,
        ['uml.class-diagram', 'uml.package-diagram', 'uml.package'],
      ],
    ],
  })
}
