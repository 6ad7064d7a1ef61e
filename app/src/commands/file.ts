/*
 * Moves projects, fragments and diagrams between the window and files. Commands take an optional
 * path: with one they go straight to work, without one they ask through a dialog. Opening or
 * replacing a project first commits typed text, so that the question about unsaved changes sees
 * it, and loading ends in `load`, which reports failures and skipped parts. Saving passes through
 * `maySave`, which asks before anything would be lost. The exports share one pattern: choose the
 * diagrams, choose the target, wait until they are ready, then write.
 */
import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import { textOf } from '../core/error-text.js'
import { showDialog as askHowToPrint } from '../dialogs/print-dialog.js'
import { exportAll, imageFormats, readyToExport } from '../engine/export/diagram-image.js'
import type { ImageFormat } from '../engine/export/image-formats.js'
import { fileNameOf } from '../engine/export/requested-files.js'
import { WORKING_FILE } from '../engine/project-manager.js'
import { reported, reporting, USER_CANCELED, unusedParts } from '../engine/reporting.js'
import type { CommandTable } from '../notation/command-table.js'
import { currentDiagram } from '../notation/picks.js'
import { files, fittingName, join, sanitizeFileName } from '../platform/files.js'
import { host } from '../platform/host.js'
import { commitTyping } from '../platform/typing.js'
import { Strings } from '../strings.js'

const ALL_FILES = { name: 'All Files', extensions: ['*'] }
const MODEL_FILE_FILTERS = [{ name: 'Models', extensions: ['mdj'] }, ALL_FILES]
const FRAGMENT_FILE_FILTERS = [{ name: 'Model Fragments', extensions: ['mfj'] }, ALL_FILES]
const PDF_FILE_FILTERS = [{ name: 'PDF', extensions: ['pdf'] }]

export const fileCommands: CommandTable = {
  'project:new': ['File: New', newProject],
  'project:open': ['File: Open...', open],
  'project:save': ['File: Save', save],
  'project:save-as': ['File: Save As...', () => save(null, true)],
  'project:import-fragment': ['File: Import Fragment...', reported(importFragment)],
  'project:export-fragment': ['File: Export Fragment...', reported(exportFragment)],
  'project:export-diagram-to-png': ['File: Export Diagram to PNG...', exportDiagram('png')],
  'project:export-diagram-to-jpeg': ['File: Export Diagram to JPEG...', exportDiagram('jpeg')],
  'project:export-diagram-to-svg': ['File: Export Diagram to SVG...', exportDiagram('svg')],
  'project:export-diagram-all-to-pngs': ['File: Export All Diagrams to PNGs...', exportDiagrams('png')],
  'project:export-diagram-all-to-jpegs': ['File: Export All Diagrams to JPEGs...', exportDiagrams('jpeg')],
  'project:export-diagram-all-to-svgs': ['File: Export All Diagrams to SVGs...', exportDiagrams('svg')],
  'project:print-to-pdf': ['File: Print to PDF...', reported(printToPdf)],
  'project:close': ['File: Close', () => host.send('close-window')],
}

/** Answers the project, or null when the user thought better of it. */
async function save(path?: string | null, saveAs = false): Promise<any> {
  // Text still in a field becomes part of the project first; otherwise the file would lack it.
  commitTyping()
  const { project, dialogs } = app
  try {
    // A given path wins, then the project's own file name. "Save As" turns the second into false,
    // so `save(null, true)` leads to the dialog, as does a project without a file.
    const known = path || (!saveAs && project.getFilename())
    const target =
      known || (await dialogs.showSaveDialog(Strings.SAVE_PROJECT_AS, 'Untitled.mdj', MODEL_FILE_FILTERS))
    // Both a cancelled dialog and a refusal in `maySave` answer null. `replaceProject` relies on
    // this: it opens the other project only after a truthy answer.
    return target && maySave(target) ? project.save(target) : null
  } catch (error) {
    dialogs.showErrorDialog(`File System Error (Error=${textOf(error)})`)
  }
}

/**
 * What somebody else wrote meanwhile, is damaged, or belongs to extensions that aren't installed here would be lost. A copy
 * may do without settings that nobody knows, but not without elements.
 */
function maySave(path: string): boolean {
  const { project, dialogs } = app
  // A project from a.mdj that is saved to b.mdj is a copy, and so is one that has no file yet. For
  // a copy, only skipped elements matter; for the same file, skipped settings count too, since
  // saving would erase them there.
  const isCopy = path !== project.getFilename()
  const isIncomplete = (isCopy ? project.skipped.elements : project.skipped.size) > 0
  // Conditions that don't hold leave false in the list, and the filter removes them. What remains
  // are the sentences of the question; with none, saving goes on unasked.
  const losses = [
    !isCopy && files.isChanged(path) && 'Somebody else has written changes into the file meanwhile.',
    isIncomplete && unusedParts(project.skipped),
  ].filter(Boolean)
  if (losses.length === 0) return true
  const result = isCopy ? 'The copy would lack them.' : 'Saving removes them from the file.'
  return dialogs.showConfirmDialog(`${losses.join(' ')} ${result} Do you want to save it?`) === 'ok'
}

function newProject(template?: string): any {
  return replaceProject(() => startFrom(template))
}

/** Opens another project, after a question about unsaved changes. Answers false when the open one stays. */
export function replaceProject(open: () => any): any {
  // This must come before `isModified`, because committing the text can be the very change that
  // makes the project modified.
  commitTyping()
  if (!app.repository.isModified()) return open()
  const answer = app.dialogs.showSaveConfirmDialog(app.project.getFilename())
  // The answer is a promise on this path, while the others pass on whatever `open` answers.
  // Callers have to cope with both.
  if (answer === 'save') return save().then(saved => (saved ? open() : false))
  // Anything but "dontsave" at this point, such as cancelling, answers false and leaves the
  // project open.
  return answer === 'dontsave' && open()
}

function startFrom(template?: string): any {
  const path = template || join(app.getAppPath(), 'resources/templates', app.config.defaultTemplate)
  host.store.remove(WORKING_FILE)
  const project = load(path, () => app.project.loadAsTemplate(path))
  // The host hears of a template that the caller named, not of the default one, and only after it
  // has loaded.
  if (project && template) host.send('project-change', { template }, app.project.skipped.toPlain())
  return project
}

async function open(path?: string): Promise<any> {
  // If the dialog answers an empty list, its first entry is undefined, and the next line ends the
  // command.
  const file = path || (await app.dialogs.showOpenDialog(Strings.OPEN_PROJECT, null, MODEL_FILE_FILTERS))[0]
  if (!file) return null
  commitTyping()
  // This window is used only while it has neither changes nor a file. An open project is therefore
  // not replaced, and the host gets the path instead.
  if (!app.repository.isModified() && !app.project.getFilename())
    return load(file, () => app.project.load(file))
  host.send('command', 'application:open', file) // in another window
  return null
}

/**
 * Reading is passed in as a function so that templates and projects share the handling of
 * failures. It has to be synchronous: a promise would count as a project at the check, and its
 * rejection would miss the catch. After a failure the answer is undefined.
 */
function load(path: string, read: () => any): any {
  try {
    const project = read()
    if (!project) throw new Error('The file is empty.')
    // Skipped parts don't prevent opening. The user is warned now, and `maySave` comes back to
    // them before they could be lost.
    if (app.project.skipped.size > 0) app.toast.warning(unusedParts(app.project.skipped))
    return project
  } catch (error) {
    console.error(error)
    app.dialogs.showErrorDialog(`Failed to open ${path}\n${textOf(error)}`)
  }
}

async function importFragment(given?: string): Promise<any> {
  const { project, dialogs } = app
  const path =
    given || (await dialogs.showOpenDialog(Strings.IMPORT_FRAGMENT, null, FRAGMENT_FILE_FILTERS))[0]
  if (!path) return null
  // The second argument is true if the user chose the file in the dialog, and false if the caller
  // gave the path. The diagram exports below do the same.
  return reporting('Failed to import the fragment.', !given, () =>
    project.importFromFile(project.getProject(), path),
  )
}

async function exportFragment(given?: Element, path?: string): Promise<Element> {
  const element = given || (await pickElement())
  const target =
    path || (await app.dialogs.showSaveDialog(Strings.EXPORT_FRAGMENT, 'Fragment.mfj', FRAGMENT_FILE_FILTERS))
  // Cancelling rejects instead of answering null, so a caller that waits for the exported element
  // can't mistake it for success.
  if (!target) throw USER_CANCELED
  return reporting('File System Error', true, () => app.project.exportToFile(element, target))
}

async function pickElement(): Promise<Element> {
  const { buttonId, returnValue } = await app.elementPickerDialog.showDialog(Strings.SELECT_ELEMENT_TO_EXPORT)
  if (buttonId !== 'ok' || !returnValue) throw USER_CANCELED
  return returnValue
}

function exportDiagram(format: ImageFormat) {
  // The outer part runs while the command table is being built, once per format. It must not touch
  // `app`, which belongs in the inner function that runs with the command.
  const { extension, write } = imageFormats[format]
  const kind = format.toUpperCase()
  return reported(async (given?: Diagram, path?: string): Promise<void> => {
    const diagram = given || currentDiagram()
    if (!diagram) return void app.dialogs.showAlertDialog('No diagram to export.')
    const name = fileNameOf(diagram, extension)
    const filters = [{ name: kind, extensions: [extension] }]
    const target = path || (await app.dialogs.showSaveDialog(`Export Diagram as ${kind}`, name, filters))
    if (!target) return
    await reporting(`Error while exporting diagram to ${kind}`, !path, async () => {
      // Writing has to wait for this step, and a failure in either is reported under the same
      // title.
      await readyToExport([diagram])
      write(diagram, target)
    })
  })
}

function exportDiagrams(format: ImageFormat) {
  const kinds = `${format.toUpperCase()}s`
  return reported(async (given?: string): Promise<void> => {
    const diagrams = allDiagrams()
    if (diagrams.length === 0) return void app.dialogs.showAlertDialog('No diagram to export.')
    const title = `Select a folder where all diagrams to be exported as ${kinds}`
    // The dialog is asked for a folder instead of files, so no filters are passed; its first entry
    // is the folder.
    const asFolder = { properties: ['openDirectory', 'createDirectory'] }
    const folder = given || (await app.dialogs.showOpenDialog(title, null, undefined, asFolder))[0]
    if (!folder) return
    await reporting(`Error while exporting all diagrams to ${kinds}`, !given, async () => {
      await readyToExport(diagrams)
      exportAll(imageFormats[format].extension, diagrams, folder)
    })
  })
}

async function printToPdf(): Promise<void> {
  const { buttonId, returnValue: options } = await askHowToPrint()
  if (buttonId !== 'save' || !options) return
  const current = currentDiagram()
  // Any range but "current" means all diagrams. "current" without an open diagram gives an empty
  // list, which the next line reports before a file is asked for.
  const diagrams = options.range !== 'current' ? allDiagrams() : current ? [current] : []
  if (diagrams.length === 0) return void app.dialogs.showAlertDialog('No current diagram.')
  const name = fittingName(sanitizeFileName(app.project.getProject().name), '.pdf')
  const target = await app.dialogs.showSaveDialog('Print to PDF', name, PDF_FILE_FILTERS)
  if (!target) throw USER_CANCELED
  await reporting('Failed to generate PDF.', true, async () => {
    const { exportToPDF } = await import('../engine/export/pdf.js') // large, and seldom needed
    await exportToPDF(diagrams, target, options)
  })
}

const allDiagrams = (): Diagram[] => app.repository.getInstancesOf('Diagram')
