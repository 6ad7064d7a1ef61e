import { host } from '../platform/host.js'
import { Strings } from '../strings.js'
import { find } from '../ui/dom.js'
import { renderFragment } from '../ui/fragments.js'
import { type Choice, fillDropdown } from '../ui/widgets/choices.js'
import { openColorDialog } from './color-dialog.js'
import {
  type BeforeClosing,
  DIALOG_BTN_CANCEL,
  DIALOG_BTN_DONTSAVE,
  DIALOG_BTN_OK,
  DIALOG_BTN_SAVE,
  DIALOG_CANCELED,
  Dialog,
} from './dialog.js'
import { placeToBegin, rememberPlace } from './file-places.js'
import { type FontChoice, openFontDialog } from './font-dialog.js'

export * from './dialog.js'

export interface DialogButton {
  id: string
  text: string
  /** "primary" for the default button, "primary deletes" if it deletes; "left" for one at the left end. */
  className?: string
}

export interface FileFilter {
  name: string
  /** Without the point. */
  extensions: string[]
}

export const DEFAULT_FILE_FILTERS: FileFilter[] = [{ name: 'All Files', extensions: ['*'] }]

/**
 * Asks the user. Dialogs of the page answer later; the system's message boxes hold the window until they are
 * answered. Messages are markup: whoever calls escapes what comes from a project.
 */
export class DialogManager {
  /** Told before a message box holds the window up. */
  beforeHolding = () => {}
  readonly #open = new Set<Dialog>()

  /** Shows any markup that follows the marks described at `Dialog`. */
  showModalDialogUsingTemplate<Value = any>(
    template: string,
    autoDismiss = true,
    beforeClosing?: BeforeClosing<Value>,
  ): Dialog<Value> {
    const dialog = new Dialog<Value>(template, autoDismiss, beforeClosing)
    this.#open.add(dialog)
    void dialog.then(() => this.#open.delete(dialog))
    return dialog
  }

  showModalDialog(
    dlgClass: string,
    title?: string,
    message?: string,
    buttons: DialogButton[] = [{ id: DIALOG_BTN_OK, text: Strings.OK, className: 'primary' }],
    autoDismiss = true,
  ): Dialog {
    const values = { dlgClass, title, message, buttons, hasButtons: buttons.length > 0 }
    return this.showModalDialogUsingTemplate(renderFragment('modal-dialog', values), autoDismiss)
  }

  showInputDialog(message: string, initialValue?: string): Dialog<string> {
    const template = renderFragment('input-dialog', { message, initialValue })
    const dialog = this.showModalDialogUsingTemplate<string>(template, true, (_element, result) => {
      result.returnValue = field.value === shown ? String(initialValue ?? '') : field.value
    })
    const field = find<HTMLInputElement>(dialog.getElement(), 'input')
    const shown = field.value // without the line breaks that a line can't hold
    field.focus()
    field.select()
    return dialog
  }

  showTextDialog(message: string, text: string): Dialog<string> {
    const dialog = this.showModalDialogUsingTemplate<string>(
      renderFragment('text-dialog', { message }),
      true,
      (element, result) => {
        result.returnValue = find<HTMLTextAreaElement>(element, 'textarea').value
      },
    )
    find<HTMLTextAreaElement>(dialog.getElement(), 'textarea').value = text
    return dialog
  }

  showSelectRadioDialog(message: string, options: (Choice & { checked?: boolean })[]): Dialog<string> {
    const template = renderFragment('select-radio-dialog', { message, options })
    return this.showModalDialogUsingTemplate<string>(template, true, (element, result) => {
      result.returnValue = element.querySelector<HTMLInputElement>('input:checked')?.value
    })
  }

  showSelectDropdownDialog(message: string, options: Choice[]): Dialog<string> {
    const template = renderFragment('select-dropdown-dialog', { message })
    const dialog = this.showModalDialogUsingTemplate<string>(template, true, (element, result) => {
      result.returnValue = find<HTMLSelectElement>(element, 'select').value
    })
    fillDropdown(find(dialog.getElement(), 'select'), options, options[0]?.value)
    return dialog
  }

  /** The value is "#" and six hex digits, and two more when the colour is not opaque. */
  showColorDialog(color?: string | null): Dialog<string> {
    return openColorDialog(this, color || '#ffffff')
  }

  showFontDialog(font: FontChoice): Dialog<FontChoice> {
    return openFontDialog(this, font)
  }

  /** Closes every open dialog of a style class. */
  cancelModalDialogIfOpen(dlgClass: string, buttonId = DIALOG_CANCELED): void {
    for (const dialog of [...this.#open]) {
      if (dialog.getElement().classList.contains(dlgClass) && dialog.isShown) dialog._dismissDialog(buttonId)
    }
  }

  showSimpleDialog(message: string): string {
    return this.#askSystem({ type: 'none', message }, [DIALOG_BTN_OK])
  }

  showConfirmDialog(message: string): string {
    const box = { type: 'question', title: Strings.CONFIRMATION, message }
    return this.#askSystem(box, [DIALOG_BTN_OK, DIALOG_BTN_CANCEL])
  }

  showAlertDialog(message: string): string {
    return this.#askSystem({ type: 'warning', title: Strings.ALERT, message }, [DIALOG_BTN_OK])
  }

  showInfoDialog(message: string): string {
    return this.#askSystem({ type: 'info', title: Strings.INFORMATION, message }, [DIALOG_BTN_OK])
  }

  /** Says why a command does nothing. In a window for the terminal that fails; other information only gets printed there. */
  refuse(message: string): void {
    this.showInfoDialog(message)
  }

  showSaveConfirmDialog(_filename?: string | null): string {
    const box = { type: 'question', title: Strings.SAVE_CHANGES, message: Strings.WANT_TO_SAVE_CHANGES }
    return this.#askSystem(box, [DIALOG_BTN_SAVE, DIALOG_BTN_DONTSAVE, DIALOG_BTN_CANCEL])
  }

  showErrorDialog(message: string): void {
    this.#hold('show-error-box', message)
  }

  /** The chosen paths; none when the user cancelled. */
  async showOpenDialog(
    title: string,
    defaultPath?: string | null,
    filters = DEFAULT_FILE_FILTERS,
    options: { defaultPath?: string; [more: string]: unknown } = {},
  ): Promise<string[]> {
    const wanted = defaultPath ?? options.defaultPath
    const chosen = await this.#askForFile('show-open-dialog', wanted, { title, filters, ...options })
    rememberPlace(chosen[0])
    return chosen
  }

  /** The chosen path, or null. */
  async showSaveDialog(
    title: string,
    defaultPath?: string | null,
    filters = DEFAULT_FILE_FILTERS,
  ): Promise<string | null> {
    const chosen = await this.#askForFile('show-save-dialog', defaultPath, { title, filters })
    rememberPlace(chosen)
    return chosen
  }

  #askForFile(message: string, wanted: string | null | undefined, options: object): Promise<any> {
    const defaultPath = placeToBegin(wanted)
    return host.request(message, { ...options, ...(defaultPath && { defaultPath }) })
  }

  #askSystem(box: { type: string; title?: string; message: string }, buttonIds: string[]): string {
    const buttons = buttonIds.map(id => labels[id])
    return buttonIds[this.#hold('show-message-box', { ...box, buttons })] ?? DIALOG_BTN_CANCEL
  }

  #hold(message: string, question: unknown): number {
    this.beforeHolding()
    return host.call(message, question)
  }
}

const labels: Record<string, string> = {
  [DIALOG_BTN_OK]: Strings.OK,
  [DIALOG_BTN_CANCEL]: Strings.CANCEL,
  [DIALOG_BTN_SAVE]: Strings.SAVE,
  [DIALOG_BTN_DONTSAVE]: Strings.DONTSAVE,
}
