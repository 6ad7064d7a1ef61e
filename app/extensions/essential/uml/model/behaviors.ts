import { UMLModelElement } from './element.js'

export interface UMLBehavior extends Fields.UMLBehavior {}

/** The base of state machines, activities, interactions and of what they run. */
export class UMLBehavior extends UMLModelElement {}

export class UMLOpaqueBehavior extends UMLBehavior {}

export interface UMLEvent extends Fields.UMLEvent {}

/** What triggers a transition or an action. */
export class UMLEvent extends UMLModelElement {
  static readonly EK_SIGNAL = 'signal'
  static readonly EK_CALL = 'call'
  static readonly EK_CHANGE = 'change'
  static readonly EK_TIME = 'time'
  static readonly EK_ANYRECEIVE = 'anyReceive'
}
