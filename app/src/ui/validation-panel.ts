import { host } from '../platform/host.js'
import { readStartParameters } from '../start-parameters.js'
import { guarded } from '../utils/guarded.js'
import { find, make } from './dom.js'
import { List } from './widgets/list.js'

/** One element that breaks a rule, as the host reports it. */
export interface ValidationError {
  /** The element's identifier. */
  id: string
  ruleId: string
  message: string
}

let list: List<ValidationError>

/** Builds the panel "Validation Errors" and has each file checked when it is opened or saved. */
export function htmlReady(): void {
  const title = 'Validation Errors'
  const panel = app.panelManager.createListPanel('validation-results', title)
  list = new List<ValidationError>(find(panel.element, '.listview'), {
    label: title,
    nothing: 'No errors',
    text: error => error.message,
    fill: showError,
    selected: ({ id }) => app.modelExplorer.reveal(id),
  })
  find(document, '#statusbar .validation').addEventListener('click', () => {
    panel.setVisible(!panel.isVisible())
  })
  app.project.on('projectLoaded', guarded(validateIfWanted))
  app.project.on('projectSaved', guarded(validateIfWanted))
  app.project.on(
    'projectClosed',
    guarded(() => setValidationErrors()),
  )
  host.on('validation-result', setValidationErrors)
}

/** The host answers later; until then the list stays as it is. */
export function validate(filename: string): void {
  host.send('validate', filename)
}

export function setValidationErrors(errors: ValidationError[] = []): void {
  list.items = errors
  app.statusbar.setValidity(errors.length === 0)
}

/** A project from a template or a backup has no file yet, and requests of the command line have nobody who looks here. */
function validateIfWanted(filename: string | null): void {
  if (filename && !readStartParameters().hide && app.preferences.get('validation.validateModel', true))
    validate(filename)
}

function showError(row: HTMLElement, { id, ruleId, message }: ValidationError): void {
  const element = app.repository.get(id)
  row.replaceChildren(
    make('i', 'tessaly-icon icon-tool-validation-error'),
    make('span', 'row-text', `${message} (${ruleId})`),
  )
  if (element)
    row.append(
      '—',
      make('i', element.getNodeIcon()),
      make('span', 'row-text', element.getNodeText()),
      make('span', 'row-detail', `[${element.getClassName()}]`),
    )
}
