/** Where the program begins. */
import path from 'node:path'
import { ExtensionFolder } from '../extensibility/extension-folder.js'
import { firstOrHandOver } from '../platform/first-start.js'
import { surviveFaults } from '../platform/shell.js'
import { userDataFolder } from '../platform/system.js'
import type { StartParameters } from '../start-parameters.js'
import { Application } from './application.js'

const userPath = userDataFolder('Tessaly')
const values = process.argv.slice(2)

if (isRequest(values)) {
  const { handle } = await import('./cli.js')
  await handle(values, () => new Application(userPath))
} else await open(values.find(value => !value.startsWith('-')))

/** Starts the program, unless it runs already: then that one opens another window. */
async function open(file?: string): Promise<void> {
  surviveFaults()
  const parameters: StartParameters = file ? { fileToOpen: path.resolve(file) } : {}
  let application: Application | undefined
  const receive = (later: StartParameters) => void application?.openWindow(later)
  if (!(await firstOrHandOver(userPath, parameters, receive))) return
  await new ExtensionFolder(path.join(userPath, 'extensions/user')).recover().catch(console.error)
  application = new Application(userPath)
  application.openWindow(file ? parameters : { loadWorking: true })
}

function isRequest([first, ...others]: string[]): boolean {
  const asks = (value: string) => /^(-h|--help|--version)$/.test(value)
  return ['ejs', 'image', 'html', 'pdf', 'exec'].includes(first) || [first, ...others].some(asks)
}
