/*
 * Shows how an update is getting on, in a dialog and as a button in the tool bar that opens it.
 * The dialog subscribes to the update manager's events and then fills itself once from the state
 * the manager already holds. From there on the events rewrite its two lines of text. Closing it
 * ends the subscriptions.
 */
import { host } from '../platform/host.js'
import { Strings } from '../strings.js'
import { find, make } from '../ui/dom.js'
import { renderFragment } from '../ui/fragments.js'
import { format } from '../utils/string-utils.js'
import type { Dialog } from './dialog.js'

interface UpdateInfo {
  version: string
  releaseDate: string
}

/** Follows the update while it is open. */
export function showDialog(): Dialog {
  const { updateManager } = app
  const subscriptions: (() => void)[] = []
  const dialog = app.dialogs.showModalDialogUsingTemplate(
    renderFragment('check-updates-dialog'),
    true,
    () => {
      // Whichever way the dialog closes, this runs, so no listener goes on writing into elements
      // that have left the page.
      for (const unsubscribe of subscriptions) unsubscribe()
    },
  )
  const element = dialog.getElement()
  const message = find(element, '.update-message')
  const detail = find(element, '.update-detail')
  const install = find(element, '.primary')
  install.addEventListener('click', () => host.send('command', 'application:install-and-restart'))

  const show = (state: string, info: UpdateInfo | null) => {
    message.textContent = messageFor(state, info)
    // A state without an entry, such as 'available', empties the line, so that an old percentage
    // or error doesn't linger there.
    detail.textContent = details[state] ?? ''
    install.hidden = state !== 'ready'
    if (state === 'ready') install.focus()
  }
  const follow = (event: string, listener: (value: any) => void) =>
    subscriptions.push(updateManager.on(event, listener))
  follow('update-available', info => show('available', info))
  follow('update-not-available', info => show('no-update', info))
  follow('update-downloaded', info => show('ready', info))
  follow('download-progress', ({ percent }) => {
    // Cut, not rounded: 99.9 is shown as 99, so 100 appears only once it is reached.
    detail.textContent = format(Strings.DOWNLOADING_PERCENT, Math.trunc(percent))
  })
  follow('update-error', error => {
    // A plain text says why there was no check at all, such as that no feed is set.
    const text = typeof error === 'string' ? error : Strings.UPDATE_FAILED
    // A check that fails replaces the text saying it is under way. Later errors go below, and the
    // news of the release stays.
    const place = message.textContent === Strings.CHECKING_FOR_UPDATES ? message : detail
    place.textContent = text
  })
  show(updateManager.state, updateManager.updateInfo)
  // The command that opens the dialog in this state has just asked for a check.
  if (updateManager.state === 'no-update') message.textContent = Strings.CHECKING_FOR_UPDATES
  return dialog
}

const details: Record<string, string> = {
  downloading: Strings.DOWNLOADING,
  ready: Strings.READY_TO_INSTALL,
}

function messageFor(state: string, info: UpdateInfo | null): string {
  if (state === 'no-update') return Strings.UP_TO_DATE
  const date = info ? new Date(info.releaseDate) : new Date()
  // Months count from zero, so March is 2 + 1 = 3, written without a leading zero.
  const written = [date.getFullYear(), date.getMonth() + 1, date.getDate()].join('-')
  return format(Strings.NEW_RELEASE, info?.version, written)
}

const ICON_ID = 'toolbar-updates-available'

/** Shows in the tool bar that an update waits, or takes the mark away. */
export function setUpdateAvailableIcon(show: boolean): void {
  // Taking the old button away first keeps the id unique when this is called twice with true.
  document.getElementById(ICON_ID)?.remove()
  if (!show) return
  const button = make('button', 'icon-button', make('i', 'tessaly-icon icon-tool-updates'))
  Object.assign(button, { id: ICON_ID, title: 'Updates Available' })
  button.addEventListener('click', () => showDialog())
  find(document, '#toolbar .buttons').append(button)
}
