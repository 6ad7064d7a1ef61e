/**
 * The browser takes longest to start, so it does so while the host still loads the rest of itself: import here only what
 * comes before that.
 */
import path from 'node:path'
import { startAhead } from '../platform/browser.js'
import { firstOrHandOver, surviveFaults } from '../platform/first-start.js'
import { lastScheme, StoreFile, storeFileIn } from '../platform/store.js'
import { makeUserFolder } from '../platform/system.js'
import type { StartParameters } from '../start-parameters.js'
import type { Application } from './application.js'
import { lastBounds } from './last-bounds.js'
import { wantedWindows } from './wanted-windows.js'

/** Starts the program with the windows that it is asked for, unless it runs already: then that one opens them. */
export async function open(userPath: string, values: string[]): Promise<void> {
  const windows = wantedWindows(values)
  // What comes while the program still starts waits for its first window.
  let tellStarted!: (application: Application) => void
  const started = new Promise<Application>(resolve => (tellStarted = resolve))
  const receive = async (later: StartParameters[]) => {
    const application = await started
    if (application.shell.isEnding) return false
    application.start(later.map(each => ({ ...each, loadWorking: false })))
    return true
  }
  if (!(await firstOrHandOver(userPath, windows, receive))) return
  surviveFaults()
  const application = await start(userPath, Boolean(process.env.TESSALY_HEADLESS), async () => {
    const { ExtensionFolder } = await import('../extensibility/extension-folder.js')
    await new ExtensionFolder(path.join(userPath, 'extensions/user')).recover().catch(console.error)
  })
  application.start(windows)
  tellStarted(application)
}

export async function start(
  userPath: string,
  hidden: boolean,
  prepare?: () => Promise<void>,
): Promise<Application> {
  makeUserFolder(userPath)
  const store = new StoreFile(storeFileIn(userPath))
  startAhead('Tessaly', userPath, hidden, lastBounds(store), lastScheme(store))
  const [{ Application }] = await Promise.all([import('./application.js'), prepare?.()])
  return new Application(userPath)
}
