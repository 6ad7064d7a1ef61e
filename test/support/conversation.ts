/** Draws interactions as the program does: what an edit brings about is part of it, and a repaint follows. */
import assert from 'node:assert/strict'
import type { Element } from 'tessaly/core/core.js'
import { putInPlace } from 'tessaly/engine/arrangement.js'
import { recordConsequences } from 'tessaly/engine/consequences/consequences.js'
import { type Gesture, Studio } from './studio.js'

export class ConversationStudio extends Studio {
  constructor(kind: string) {
    super()
    recordConsequences(this.repository, this.editor)
    this.repository.on('operationExecuted', () => this.repaint())
    this.run('factory:create-diagram', { id: kind, parent: this.home })
    this.diagram = [...this.repository.getIdMap().values()].find(each => each.getClassName() === kind)
    this.repaint()
  }

  repaint(): void {
    putInPlace(this.diagram, this.editor.canvas)
  }

  /** Draws, and sees that one undo leads back, and that the picture is at rest. */
  draw(tool: string, gesture?: Gesture): any {
    return this.edited(() => this.use(tool, gesture))
  }

  edited(edit: () => any): any {
    const before = this.text()
    const made = edit()
    const after = this.text()
    this.repaint()
    assert.equal(this.text(), after, 'another repaint moves nothing')
    this.repository.undo()
    assert.equal(this.text(), before, 'undone')
    this.repository.redo()
    assert.equal(this.text(), after, 'redone')
    return made && this.live(made as Element)
  }
}
