import type { StartParameters } from '../start-parameters.js'
import type { Application } from './application.js'
import type { Window } from './window.js'

/** Has a request carried out by a window that nobody sees. That one also ends the program. */
export function sendToWindow(
  application: Application,
  parameters: StartParameters,
  command: string,
  values: unknown[],
): void {
  application.cliMode = true
  const window = application.openWindow(parameters)
  let isReady = false
  window.on('app-ready', () => {
    isReady = true
    window.sendCommand(command, ...values)
  })
  window.native.on('ready', () => isReady && fail('The window has loaded again and forgotten the request.'))
  window.native.on('crashed', () => fail('The window stopped working.'))
  // At the start only what is wrong with the user's extensions: without panels, the program's own tools for them fail.
  const isTold = (text: string) => isReady || (!parameters.onlyModel && text.startsWith('[Extension]'))
  window.native.on('console', (kind, text) => {
    if (kind === 'error' && isTold(text)) console.error(text)
    if (kind === 'exception') setTimeout(() => isReady || fail(text.split('\n')[0]), 5000).unref()
  })
  watchExtensions(window)
}

/** Nobody is there to close a window that hangs before it is ready. Until then its page answers within a minute. */
function watchExtensions(window: Window): void {
  let unanswered = 0
  const watch = setInterval(() => {
    const { startingExtension, begunExtensions, native } = window
    const suspects = startingExtension ? [startingExtension] : [...begunExtensions]
    if (unanswered++ >= 6 && suspects.length > 0)
      fail(`An extension keeps the request waiting: ${suspects.join(', ')}`)
    native.page?.evaluate('0').then(
      () => (unanswered = 0),
      () => {}, // it has ended
    )
  }, 10_000).unref()
  window.on('app-ready', () => clearInterval(watch))
}

function fail(reason: string): never {
  console.log(`[Error] ${reason}`)
  process.exit(1)
}
