/*
 * Defines the commands for the program as a whole and for its help pages. Most of them hand the
 * work to the host by message, since quitting, relaunching and opening a browser lie outside the
 * page. Quitting and reloading share one path, which saves the working diagrams first.
 */
import { showDialog as showAbout } from '../dialogs/about-dialog.js'
import { showDialog as showUpdates } from '../dialogs/check-updates-dialog.js'
import { showDialog as showPreferences } from '../dialogs/preference-dialog.js'
import type { CommandTable } from '../notation/command-table.js'
import { host } from '../platform/host.js'

export const applicationCommands: CommandTable = {
  'application:preferences': ['Preferences...', (schemaId?: string) => void showPreferences(schemaId)],
  'application:log': (...values) => console.log(...values),
  'application:main-log': (...values) => host.send('console-log', ...values),
  'application:quit': ['Quit', quit],
  'application:reload': () => {
    // The wish to start again goes out before the one to quit: after that, the window may be gone.
    host.send('relaunch')
    quit()
  },
}

export const helpCommands: CommandTable = {
  'help:about': ['Help: About', () => void showAbout()],
  'help:check-for-updates': ['Help: Check For Updates', checkForUpdates],
  'help:documentation': ['Help: Documentation', () => openAddress('documentation_url')],
  'help:forum': ['Help: Forum', () => openAddress('forum_url')],
  'help:release-notes': ['Help: Release Notes', () => openAddress('release_notes_url')],
  'help:request-feature': ['Help: Feature Request', () => openAddress('feature_request_url')],
}

function quit(): void {
  app.diagrams.saveWorkingDiagrams()
  host.send('quit')
}

function checkForUpdates(): void {
  if (app.updateManager.state === 'no-update') host.send('command', 'application:check-for-updates')
  showUpdates()
}

/** The addresses stand in the manifest; whoever distributes the program sets them. */
function openAddress(setting: string): void {
  const address = app.config[setting]
  // A missing or empty setting leads to a notice instead of a message to the host.
  if (address) host.send('open-external', address)
  else app.toast.info('No address is set for this page.')
}
