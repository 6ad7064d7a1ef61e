/*
 * Defines the wireframe elements, which of them may hold others, and the names of their
 * orientations and positions. Containment is decided in Holder, and its subclasses just name
 * another kind where they need to.
 */
import { Diagram, type Element, ExtensibleModel, isA } from 'tessaly/core/core.js'

export class WFElement extends ExtensibleModel {
  getDisplayClassName(): string {
    // Drops the first two letters, so WFButton is shown as Button; a new class needs the same
    // prefix.
    return this.getClassName().slice('WF'.length)
  }
}

/** What holds the elements of a screen. */
class Holder extends WFElement {
  static holds = 'WFElement'

  canContainKind(kind: string): boolean {
    // Read through the constructor so that a subclass can override it: a tab list takes tabs
    // alone, where Holder.holds would admit any element.
    return app.metamodels.isKindOf(kind, (this.constructor as typeof Holder).holds)
  }
}

export class WFFrame extends Holder {
  static readonly OK_PORTRAIT = 'portrait'
  static readonly OK_LANDSCAPE = 'landscape'
}

export class WFPanel extends Holder {}

export class WFTabList extends Holder {
  static holds = 'WFTab'
}

export class WFTab extends WFElement {
  static readonly PK_TOP = 'top'
  static readonly PK_BOTTOM = 'bottom'
  static readonly PK_LEFT = 'left'
  static readonly PK_RIGHT = 'right'
}

export class WFWireframeDiagram extends Diagram {
  canAcceptModel(model: Element): boolean {
    return isA(model, 'Hyperlink', 'Diagram', 'WFElement')
  }

  /** What lies beside what is what it shows. */
  layout(): void {}
}
