/*
 * Registers a command for each kind of diagram that can be generated, and carries it out: the new
 * diagram and its views are inserted in one edit, laid out in the hidden editor, and then opened
 * unless the caller asks otherwise.
 */
import type { Diagram } from 'tessaly/core/core.js'
import { insertModel, insertView } from 'tessaly/notation/creation-steps.js'
import { selectedModel } from 'tessaly/notation/picks.js'
import { type Kind, kinds } from './kinds.js'
import { drawContents } from './views.js'

export function init(): void {
  for (const [id, kind] of Object.entries(kinds)) {
    const command = (base?: any, keepClosed?: boolean) => generate(kind, base, keepClosed)
    app.commands.register(`diagram-generator:${id}`, command, `Diagram Generator: ${kind.title}`)
  }
}

/** Draws what a package holds on a new diagram in it. Without a package the selected one is meant. */
function generate(kind: Kind, base = selectedPackage(), keepClosed = false): void {
  // A base that is left out falls back to the selection, but an explicit null does not and is
  // refused here.
  if (!base) {
    app.dialogs.refuse(`To generate ${kind.called} diagram, select a Package.`)
    return
  }
  const made: Diagram = app.engine.edit('add diagram', builder => {
    const diagram = Object.assign(new type[kind.diagram](), { name: kind.name, _parent: base })
    insertModel(builder, diagram)
    for (const view of drawContents(kind, base, diagram)) insertView(builder, view)
    return diagram
  })
  // Needs the finished diagram, so it runs after the edit has returned it.
  layOut(made, kind)
  if (!keepClosed) app.diagrams.setCurrentDiagram(made)
}

function selectedPackage(): any {
  const selected = selectedModel()
  return selected instanceof type.UMLPackage ? selected : null
}

/** Out of sight: the views need their sizes first. */
function layOut(diagram: Diagram, { direction, separations }: Kind): void {
  const editor = app.diagrams.getHiddenEditor()
  editor.diagram = diagram
  editor.repaint()
  app.engine.layoutDiagram(editor, diagram, direction, separations)
}
