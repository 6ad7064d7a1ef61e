/*
 * Runs the extension manager dialog, from the toolbar button that opens it to the restart that
 * follows. Each tab is a view on its own model, and a single search field filters the models
 * together. Installing works at once through the install dialog, whereas removals and updates are
 * only marked in the shared extensionManager. When the dialog has closed, _performChanges reads
 * those marks, asks for consent and lets applyMarks carry them out, removals before updates.
 * Without consent the marks are dropped.
 */
import { extensionManager } from '../extensibility/extension-manager.js'
import { ExtensionManagerView } from '../extensibility/extension-manager-view.js'
import { InstalledViewModel, RegistryViewModel } from '../extensibility/extension-manager-view-model.js'
import { formatError } from '../extensibility/package.js'
import { Strings } from '../strings.js'
import { find, make } from '../ui/dom.js'
import { renderFragment } from '../ui/fragments.js'
import type { Failure } from '../utils/async.js'
import { format } from '../utils/string-utils.js'
import type { Dialog } from './dialog.js'
import { installUsingDialog, showDialog as showInstallDialog } from './install-extension-dialog.js'

export function htmlReady(): void {
  find(document, '#toolbar-extension-manager').addEventListener('click', () => void showDialog())
}

/** Lists the extensions of the registry, if there is one, and the installed ones. What is marked here is done at the end. */
export function showDialog(): Dialog {
  const installed = new InstalledViewModel(extensionManager)
  // Without a configured registry there is no registry model, and models[0], which is shown first,
  // is the installed one.
  const registry = app.config.extension_registry ? new RegistryViewModel(extensionManager) : null
  const models = registry ? [registry, installed] : [installed]
  const markup = renderFragment('extension-manager-dialog', { hasRegistry: registry !== null })
  const dialog = app.dialogs.showModalDialogUsingTemplate(markup, true, () => {
    for (const model of models) model.dispose()
  })
  dialog.then(_performChanges)

  const element = dialog.getElement()
  const search = find<HTMLInputElement>(element, '.search input')
  const filter = () => {
    for (const model of models) model.filter(search.value)
  }
  const views = models.map(model => new ExtensionManagerView(model, installUsingDialog))
  find(element, '.dialog-body').append(...views.map(view => view.element))
  // Only the view whose model's source equals the tab's value stays visible. The search is emptied
  // and applied again, so no tab opens with a text typed for another one.
  const showTab = (source: string) => {
    for (const view of views) view.element.hidden = view.model.source !== source
    search.value = ''
    filter()
  }
  for (const tab of element.querySelectorAll<HTMLInputElement>('[name="extension-tab"]'))
    tab.addEventListener('change', () => showTab(tab.value))
  if (registry) {
    const badge = find(element, '.update-notifications')
    const count = () => {
      badge.textContent = String(installed.notifyCount)
      badge.hidden = installed.notifyCount === 0
    }
    // The listeners are in place before initialize runs below, so that the events it causes reach
    // the badge.
    for (const event of ['filter', 'change']) installed.on(event, count)
  }
  search.addEventListener('input', filter)
  find(element, '.install-from-url').addEventListener('click', async () => {
    const result = await showInstallDialog()
    if (result) extensionManager.updateFromDownload(result)
  })
  for (const model of models) void model.initialize()
  showTab(models[0].source)
  search.focus()
  return dialog
}

/** Removes and updates what is marked, if the user agrees, and starts the program again. */
async function _performChanges(): Promise<void> {
  const removes = extensionManager.hasExtensionsToRemove()
  const updates = extensionManager.hasExtensionsToUpdate()
  if (!removes && !updates) return
  // With both kinds marked the label is CHANGE_AND_RELOAD, with removals alone REMOVE_AND_RELOAD,
  // else UPDATE_AND_RELOAD.
  const label = removes && updates ? 'CHANGE_AND_RELOAD' : removes ? 'REMOVE_AND_RELOAD' : 'UPDATE_AND_RELOAD'
  const dialog = app.dialogs.showModalDialog(
    'change-marked-extensions',
    Strings.CHANGE_AND_RELOAD_TITLE,
    Strings.CHANGE_AND_RELOAD_MESSAGE,
    [
      { id: 'cancel', text: Strings.CANCEL },
      { id: 'ok', text: Strings[label], className: removes ? 'primary deletes' : 'primary' },
    ],
    false,
  )
  const element = dialog.getElement()
  // Whichever comes first settles the promise. The later dialog.close() may also reach the then
  // callback, but its false no longer changes an answer given by a button.
  const isConfirmed = await new Promise(resolve => {
    element.addEventListener('buttonClick', event => resolve((event as CustomEvent).detail === 'ok'))
    dialog.then(() => resolve(false)) // the cross in its title bar
  })
  if (!isConfirmed) {
    dialog.close()
    extensionManager.cleanupUpdates()
    extensionManager.unmarkAllForRemoval()
    return
  }
  // The dialog stays up to show progress, and its disabled buttons can't be clicked again while
  // the marks are carried out.
  for (const button of element.querySelectorAll('button')) button.disabled = true
  find(element, '.dialog-message').replaceChildren(Strings.PROCESSING_EXTENSIONS, make('div', 'spinner'))
  const problem = await applyMarks()
  dialog.close()
  if (problem) app.dialogs.showErrorDialog(problem)
  app.commands.execute('application:reload')
}

/** Answers what the user has to hear about it. After a failed removal nothing is updated. */
async function applyMarks(): Promise<string | undefined> {
  const idsOf = (failures: Failure<string>[]) => failures.map(({ item }) => item).join(', ')
  try {
    await extensionManager.removeMarkedExtensions()
  } catch (failures) {
    extensionManager.cleanupUpdates()
    return format(Strings.EXTENSION_MANAGER_REMOVE_ERROR, idsOf(failures as Failure<string>[]))
  }
  try {
    await extensionManager.updateExtensions()
  } catch (failures) {
    // An error may be a single one or an array: flat(1) leaves [e] as it is and turns [[e1, e2]]
    // into [e1, e2], so each is formatted by itself.
    for (const { item, error } of failures as Failure<string>[])
      console.error(`Errors for ${item}`, ...[error].flat(1).map(formatError))
    return format(Strings.EXTENSION_MANAGER_UPDATE_ERROR, idsOf(failures as Failure<string>[]))
  }
}
