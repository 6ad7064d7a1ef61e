import { UMLClass } from './classifiers.js'
import { UMLModelElement } from './element.js'
import { UMLPackage } from './packages.js'

export class UMLProfile extends UMLPackage {
  canContainDiagramKind(kind: string): boolean {
    return kind === 'UMLProfileDiagram'
  }
}

export interface UMLImage extends Fields.UMLImage {}

/** A stereotype's icon: a drawing script or a picture, and a small one for the explorer. */
export class UMLImage extends UMLModelElement {
  constructor() {
    super()
    this.width = 40
    this.height = 40
  }
}

export interface UMLStereotype extends Fields.UMLStereotype {}

export class UMLStereotype extends UMLClass {
  constructor() {
    super()
    this.icon = new UMLImage()
    this.icon._parent = this
  }

  /** Its icon once had no owner. */
  modernize(): boolean {
    if (!(this.icon instanceof UMLImage) || this.icon._parent === this) return false
    this.icon._parent = this
    return true
  }

  /** The style classes of the explorer icon, named after the stereotype's path. */
  getIconClass(): string {
    const path = this.getPathname()
    const isPlain = /^\p{ASCII}*$/u.test(path)
    // Dashes alone would give all names of one length in, say, Japanese the same icon.
    const name = isPlain
      ? path.replace(/::|[^\w-]/g, '-')
      : path.replace(/[^A-Za-z0-9]/gu, character => `_${character.codePointAt(0)?.toString(16)}_`)
    return `tessaly-icon icon-${name}`
  }
}
