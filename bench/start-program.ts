/** Starts the program and says when its first window is ready for work. */
import { Shell } from 'tessaly/platform/shell.js'

await import('tessaly/main-process/main.js')
Shell.running!.handle('window-event-propagate', () => console.log('Ready'))
