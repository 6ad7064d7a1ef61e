/** Where the program begins. Each road loads only what it needs. */
import { userDataFolder } from '../platform/system.js'

const userPath = userDataFolder('Tessaly')
const values = process.argv.slice(2)

if (isRequest(values)) {
  const { handle } = await import('./cli.js')
  // Passed as a function, so that the browser starts, hidden, only once handle needs a window.
  await handle(values, userPath, async folder => (await import('./first-window.js')).start(folder, true))
} else {
  const { open } = await import('./first-window.js')
  await open(userPath, values)
}

/**
 * A command's name counts only in first place, a help or version flag anywhere: "a.mdj --help" is
 * a request, "a.mdj pdf" opens windows.
 */
function isRequest([first, ...others]: string[]): boolean {
  const asks = (value: string) => /^(-h|--help|--version)$/.test(value)
  return ['ejs', 'image', 'html', 'pdf', 'exec'].includes(first) || [first, ...others].some(asks)
}
