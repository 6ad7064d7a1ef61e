/*
 * Declares composite structure elements by inheritance alone: ports behave as attributes,
 * collaborations as classifiers, and collaboration uses as plain elements.
 */
import { UMLClassifier } from './classifiers.js'
import { UMLModelElement } from './element.js'
import { UMLAttribute } from './features.js'

export interface UMLPort extends Fields.UMLPort {}

export class UMLPort extends UMLAttribute {}

export class UMLCollaboration extends UMLClassifier {}

export interface UMLCollaborationUse extends Fields.UMLCollaborationUse {}

export class UMLCollaborationUse extends UMLModelElement {}
