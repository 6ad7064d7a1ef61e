import { extensionManager } from '../extensibility/extension-manager.js'
import { canUpdate, type InstallResult } from '../extensibility/installation.js'
import { formatError, type InstallHandle, installFromURL } from '../extensibility/package.js'
import { files } from '../platform/files.js'
import { Strings } from '../strings.js'
import { find, make } from '../ui/dom.js'
import { renderFragment } from '../ui/fragments.js'
import { format } from '../utils/string-utils.js'
import type { Dialog } from './dialog.js'

/** What the user has accepted: an extension that is new, or a package for one that is installed; null for neither. */
type Outcome = Promise<InstallResult | null>

/** Asks for an address. */
export const showDialog = (): Outcome =>
  new InstallExtensionDialog(Strings.INSTALL_EXTENSION_TITLE).getOutcome()

/** Installs the package of a certain extension at once. */
export function installUsingDialog(address: string, id: string, isUpdate = false): Outcome {
  const title = isUpdate ? Strings.UPDATE_EXTENSION_TITLE : Strings.INSTALL_EXTENSION_TITLE
  const dialog = new InstallExtensionDialog(title, id)
  dialog.install(address)
  return dialog.getOutcome()
}

/** After that many milliseconds nobody need wait for a cancel any longer. */
const CANCEL_TIMEOUT = 10_000

/** Its two buttons mean something else at each step, so they are none that the dialog would close for. */
class InstallExtensionDialog {
  readonly #dialog: Dialog
  readonly #field: HTMLInputElement
  readonly #message: HTMLElement
  readonly #ok: HTMLButtonElement
  readonly #cancel: HTMLButtonElement
  #confirm = () => this.install(this.#field.value.trim())
  #decline = () => this.#dialog.close()
  /** The one that runs. */
  #installation: InstallHandle | null = null
  #result: InstallResult | null = null
  #isAccepted = false
  #isOpen = true

  constructor(
    title: string,
    readonly id?: string,
  ) {
    const markup = renderFragment('install-extension-dialog', { title })
    this.#dialog = app.dialogs.showModalDialogUsingTemplate(markup, false, () => this.#leave())
    const element = this.#dialog.getElement()
    this.#field = find(element, '.url')
    this.#message = find(element, '.message')
    this.#ok = find(element, '.ok')
    this.#cancel = find(element, '.cancel')
    this.#ok.addEventListener('click', () => this.#confirm())
    this.#cancel.addEventListener('click', () => this.#decline())
    element.addEventListener('buttonClick', () => this.#decline()) // the Escape key
    this.#field.addEventListener('input', () => (this.#ok.disabled = !this.#field.value.trim()))
    this.#field.focus()
  }

  getOutcome(): Outcome {
    return this.#dialog.then(() => (this.#isAccepted ? this.#result : null))
  }

  install(address: string): void {
    this.#show([format(Strings.INSTALLING_FROM, address), make('div', 'spinner')], null, Strings.CANCEL)
    this.#decline = () => this.#cancelInstallation()
    this.#installation = installFromURL(address, this.id)
    this.#installation.promise
      .finally(() => (this.#installation = null))
      .then(
        result => this.#finish(result),
        error => {
          if (error === 'CANCELED') this.#end(Strings.INSTALL_CANCELED)
          else this.#end(Strings.INSTALL_FAILED, formatError(error))
        },
      )
  }

  #cancelInstallation(): void {
    this.#show([Strings.CANCELING_INSTALL, make('div', 'spinner')], null, null)
    this.#decline = () => {}
    this.#installation?.cancel()
    setTimeout(() => this.#installation && this.#end(Strings.CANCELING_HUNG), CANCEL_TIMEOUT)
  }

  #finish(result: InstallResult): void {
    this.#result = result
    if (!this.#isOpen) {
      this.#leave()
      return
    }
    const { installationStatus, name, metadata, installedVersion } = result
    const title = metadata?.title || name
    this.#isAccepted = ['INSTALLED', 'NEEDS_UPDATE'].includes(installationStatus)
    if (installationStatus === 'NEEDS_UPDATE')
      this.#end(format(Strings.EXTENSION_UPDATE_INSTALLED, title, metadata?.version))
    else if (installationStatus !== 'INSTALLED') {
      const text = (Strings as Record<string, string>)[`EXTENSION_${installationStatus}`]
      const message = format(text, metadata?.version, installedVersion)
      this.#show([message], Strings.OVERWRITE, Strings.CANCEL, () => (this.#isAccepted = true))
    } else if (extensionManager.hasExtensionsToRemove() || extensionManager.hasExtensionsToUpdate())
      this.#end(format(Strings.EXTENSION_INSTALL_DONE, title)) // the manager restarts when it has done what is marked
    else {
      const message = make('strong', '', format(Strings.EXTENSION_INSTALL_DONE, title))
      const reload = () => app.commands.execute('application:reload')
      this.#show([message], Strings.RELOAD, Strings.CLOSE, reload)
    }
  }

  /** Nothing is left to decide. */
  #end(message: string, detail = ''): void {
    this.#show([make('strong', '', message), detail], Strings.CLOSE, null)
  }

  /** A message in the place of the address, and the buttons that it leaves: both close the dialog. */
  #show(
    message: (Node | string)[],
    ok: string | null,
    cancel: string | null,
    confirmed: () => unknown = () => {},
  ): void {
    this.#confirm = () => {
      confirmed()
      this.#dialog.close()
    }
    this.#decline = () => this.#dialog.close()
    this.#field.hidden = true
    this.#message.replaceChildren(...message)
    this.#ok.disabled = false
    for (const [button, label] of [[this.#cancel, cancel] as const, [this.#ok, ok] as const]) {
      button.hidden = label === null
      button.textContent = label
      if (label) button.focus()
    }
  }

  /** However the dialog closes, and for a result that comes later still. */
  #leave(): void {
    this.#isOpen = false
    this.#installation?.cancel()
    if (this.#result && canUpdate(this.#result) && !this.#isAccepted) files.remove(this.#result.localPath)
  }
}
