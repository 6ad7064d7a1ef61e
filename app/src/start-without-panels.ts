import { files } from './platform/files.js'
import { host } from './platform/host.js'
import { loadFont, registerDefaults } from './start.js'
import { readStartParameters } from './start-parameters.js'

/** Brings a window to life that nobody sees: it has a project and can draw it, for one request of the command line. */
export async function startWithoutPanels(): Promise<void> {
  const { fileToOpen } = readStartParameters()
  const reading = files.readAhead(fileToOpen!)
  host.on('command', (id: string, ...values) => void app.commands.execute(id, ...values))
  app.toast.htmlReady()
  app.fontManager.loadDefaultFonts()
  app.fontManager.loadCustomFonts()
  registerDefaults()
  const font = loadFont()
  await app.extensionLoader.init(undefined, ['metamodel', 'elements', 'preferences', 'entryPoint'])
  await Promise.all([font, reading])
  await app.commands.execute('project:open', fileToOpen)
  host.send('window-event-propagate', 'window:app-ready')
}
