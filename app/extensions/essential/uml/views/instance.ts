import type { UMLInstance } from '../model/index.js'
import { UMLGeneralNodeView } from './general-node.js'

/** The base of the nodes that show an instance with its classifier. */
export class InstanceView extends UMLGeneralNodeView {
  declare model: UMLInstance | null

  constructor() {
    super()
    this.containerChangeable = true
  }

  getNameLabelText(): string {
    return this.model!.getString(this)
  }
}
