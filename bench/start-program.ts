/** Starts the program as its command does, and says when the first window is ready for work. */
await import('../app/src/main-process/main.js')
const { Shell } = await import('../app/src/platform/shell.js') // not before: the browser starts while the host loads this
Shell.running!.handle('window-event-propagate', () => console.log('Ready'))

export {}
