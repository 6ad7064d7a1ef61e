import type { Diagram } from '../core/diagram.js'
import { WORKING_FILE } from '../engine/project-manager.js'
import { unusedParts } from '../engine/reporting.js'
import { host } from '../platform/host.js'
import { readStartParameters } from '../start-parameters.js'
import { guarded } from '../utils/guarded.js'

/** The window follows its project from one file to the next. */
export function setupProjectManager(): void {
  const { project, diagrams, modelExplorer, titlebar, toolbox } = app
  const on: typeof project.on = (event, listener) => project.on(event, guarded(listener))
  const showState = () => {
    titlebar.update()
    app.modifiedChanged()
  }

  for (const event of ['projectCreated', 'projectClosed'] as const)
    on(event, () => {
      diagrams.closeAll()
      modelExplorer.rebuild()
      toolbox.setDiagram(null)
      app.selections.deselectAll() // the same elements may come back with the next file
      showState()
    })
  on('projectLoaded', (filename, root) => {
    modelExplorer.rebuild()
    modelExplorer.expand(root)
    showState()
    rememberFile(filename)
    diagrams.restoreWorkingDiagrams()
    const allDiagrams: Diagram[] = app.repository.getInstancesOf('Diagram')
    const byDefault = allDiagrams.filter(each => each.defaultDiagram)
    for (const diagram of byDefault) diagrams.openDiagram(diagram)
    // Somebody else's file begins with a picture, not with an empty window. Templates say themselves what they begin with.
    const isNew = filename && !diagrams.getWorkingRecord()
    const first = byDefault[0] ?? (isNew ? allDiagrams[0] : null)
    if (first) diagrams.setCurrentDiagram(first)
    diagrams.repaintSoon()
    // Has the references counted while the user still looks: the first edit would wait for that.
    setTimeout(() => project.getProject() === root && app.repository.getReferrers(root), 1000)
  })
  on('projectSaved', filename => {
    showState()
    rememberFile(filename)
    diagrams.saveWorkingDiagrams()
  })
  on('beforeProjectClose', () => diagrams.saveWorkingDiagrams())
  addEventListener('beforeunload', () => diagrams.saveWorkingDiagrams()) // runs only when the page really goes
  on('imported', (_filename, element, skipped) => {
    modelExplorer.add(element, true)
    if (skipped.size > 0) app.toast.warning(unusedParts(skipped))
  })
}

/** For a window that starts again, and for a start that goes on with it. A request of the command line leaves no trace. */
function rememberFile(filename: string | null): void {
  if (readStartParameters().hide) return
  host.send('project-change', filename ? { fileToOpen: filename } : {}, app.project.skipped.toPlain())
  if (filename) host.store.set(WORKING_FILE, filename)
}
