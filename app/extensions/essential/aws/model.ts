/*
 * Defines the AWS elements and their diagram, including what may lie in what. Subclasses differ
 * mainly in their initial icon and the folder its picture comes from.
 */
import { Diagram, type Element, ExtensibleModel, isA } from 'tessaly/core/core.js'
import { isKindOfAny } from 'tessaly/notation/notation.js'
import type { Pictured } from './pictures.js'

/**
 * Merges with the class below, which gets the types of its fields without declaring them.
 */
export interface AWSElement extends Fields.AWSElement {}

export class AWSElement extends ExtensibleModel implements Pictured {
  __assetBaseDir = ''
}

/** Holds nothing but parts of the architecture. */
class Enclosure extends AWSElement {
  /**
   * Groups derive from AWSElement too, so they can nest; a kind outside that family is refused.
   */
  canContainKind(kind: string): boolean {
    return isKindOfAny(kind, 'AWSElement')
  }
}

export class AWSGroup extends Enclosure {
  icon = 'AWS-Cloud.svg'
  __assetBaseDir = 'aws/group-icons'
}

export interface AWSGenericGroup extends Fields.AWSGenericGroup {}

export class AWSGenericGroup extends Enclosure {}

export class AWSAvailabilityZone extends Enclosure {}
export class AWSSecurityGroup extends Enclosure {}

export class AWSService extends AWSElement {
  icon = 'Amazon-EC2.svg'
  __assetBaseDir = 'aws/service-icons'
}

export class AWSResource extends AWSElement {
  icon = 'Amazon-EC2_Instance.svg'
  __assetBaseDir = 'aws/resource-icons'
}

export class AWSGeneralResource extends AWSElement {
  icon = 'Users.svg'
  __assetBaseDir = 'aws/general-icons'
}

export class AWSCallout extends AWSElement {
  name = '1'
}

export class AWSDiagram extends Diagram {
  layoutDirection = Diagram.LD_BT

  /**
   * Unlike a group, it also takes arrows, hyperlinks and other diagrams.
   */
  canAcceptModel(model: Element): boolean {
    return isA(model, 'Hyperlink', 'Diagram', 'AWSElement', 'AWSArrow')
  }
}
