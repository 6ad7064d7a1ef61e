import assert from 'node:assert/strict'
import type { TestProject } from './project.js'

/** Remembers what a project is after each edit, so that undo and redo can be seen to lead there again. */
export class History {
  /** By the last edit; none stands for the beginning. */
  readonly #texts = new Map<unknown, string>()

  constructor(readonly project: TestProject) {
    project.repository._undoStack.clear()
    this.check('the beginning')
  }

  /** Fails when the project was another one before at this place of its history. */
  check(place: string): void {
    const text = this.project.text()
    const edit = this.project.repository._undoStack.items.at(-1)
    const known = this.#texts.get(edit) ?? text
    this.#texts.set(edit, known)
    assert.equal(difference(text, known), '', place)
  }
}

/** The lines around the first one in which two texts differ. */
function difference(one: string, other: string): string {
  if (one === other) return ''
  const [a, b] = [one.split('\n'), other.split('\n')]
  const line = a.findIndex((text, i) => text !== b[i])
  return [...a.slice(line - 15, line + 1), `instead of ${b[line]}`].map(text => text.trim()).join('\n')
}
