/*
 * Holds entities, their columns and the relationships between them. Columns also turn themselves
 * into texts: key marks, name and type, which the views show as a row and quick edits as a line.
 * Entities don't store their relationships but ask the repository for them, and a relationship
 * gets its two ends when it is made.
 */
import { Diagram, type Element, ExtensibleModel, isA, UndirectedRelationship } from 'tessaly/core/core.js'
import type { Reader } from 'tessaly/core/files/reader.js'
import { createEnds } from 'tessaly/notation/notation.js'

export class ERDElement extends ExtensibleModel {
  getDisplayClassName(): string {
    // ERDEntity is shown as Entity.
    return this.getClassName().slice('ERD'.length)
  }
}

export interface ERDColumn extends Fields.ERDColumn {}

export class ERDColumn extends ERDElement {
  /** Older files hold the number 0 where there is none. The text is a length: TIMESTAMP(0). */
  load(reader: Reader): void {
    super.load(reader)
    // Runs after the base class has loaded the field, and looks at the raw value, so only the
    // number 0 is cleared and the text '0' stays.
    if (reader.current.length === 0) this.length = ''
  }

  getKeyString(): string {
    const { primaryKey, foreignKey, nullable, unique } = this
    // A primary key hides N and U but not FK. Primary, foreign and unique give PK,FK; foreign and
    // nullable give FK,N.
    const marks = [
      primaryKey && 'PK',
      foreignKey && 'FK',
      nullable && !primaryKey && 'N',
      unique && !primaryKey && 'U',
    ]
    return marks.filter(Boolean).join()
  }

  getNameString(): string {
    return this.name ?? ''
  }

  getTypeString(): string {
    // Type VARCHAR and length 20 give VARCHAR(20). A length without a type would come out as (20)
    // alone.
    return (this.type ?? '') + (this.length ? `(${this.length})` : '')
  }

  /** The line that quick edits show and read back. */
  get textualNotation(): string {
    // Tests the type, not the type text, so a length alone never reaches the line; writeColumn in
    // main.ts relies on this.
    return this.getNameString() + (this.type ? `: ${this.getTypeString()}` : '')
  }
}

export interface ERDEntity extends Fields.ERDEntity {}

export class ERDEntity extends ERDElement {
  getRelationships(): ERDRelationship[] {
    return app.repository.getRelationshipsOf(this, each => each instanceof ERDRelationship)
  }

  /** Its own ends, or those opposite to them. */
  getRelationshipEnds(opposite = false): Element[] {
    // With the entity at end2, the call without an argument gives end2 and the one with true gives
    // end1. If a relationship leads back to the same entity, its own end is end1 and the opposite
    // one end2.
    return this.getRelationships().map(({ end1, end2 }) =>
      (end1.reference === this) === opposite ? end2 : end1,
    )
  }
}

export interface ERDRelationship extends Fields.ERDRelationship {
  end1: Made.ERDRelationshipEnd
  end2: Made.ERDRelationshipEnd
}

export class ERDRelationship extends UndirectedRelationship {
  constructor() {
    super()
    createEnds(this, type.ERDRelationshipEnd)
  }
}

export class ERDDiagram extends Diagram {
  canAcceptModel(model: Element): boolean {
    return isA(model, 'Hyperlink', 'Diagram', 'ERDEntity', 'ERDColumn', 'ERDRelationship')
  }
}
