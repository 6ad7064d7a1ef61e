/** A small program on the desktop shell, for its tests and benches, and to try it out. */
import path from 'node:path'
import { type FileDialogOptions, showOpenDialog, showSaveDialog } from 'tessaly/platform/dialogs.js'
import { firstOrHandOver, surviveFaults } from 'tessaly/platform/first-start.js'
import type { NativeItem } from 'tessaly/platform/menu.js'
import { Shell } from 'tessaly/platform/shell.js'
import { userDataFolder } from 'tessaly/platform/system.js'
import type { NativeWindow, Question } from 'tessaly/platform/window.js'

const root = path.join(import.meta.dirname, '../..')
const folder = userDataFolder('Tessaly-Demo')

/**
 * A click only sends the name to the window's page, where `commands` in page.ts looks it up;
 * `more` adds to the item, such as its accelerator.
 */
const command = (label: string, name: string, more: NativeItem = {}): NativeItem => ({
  label,
  click: window => window.send('command', name),
  ...more,
})
/**
 * Kept in a variable because the 'shaded' handler below sets its tick.
 */
const shade = command('Shaded', 'shade', { type: 'checkbox', accelerator: 'Ctrl+Plus' })

function openWindow(): NativeWindow {
  // Shifts each new window by the number of those open: the first stands at 120, 80, and a second
  // beside it at 160, 120.
  const step = 40 * shell.windows.size
  const bounds = { left: 120 + step, top: 80 + step, width: 760, height: 520 }
  const window = shell.open({ page: '/demo/index.html', bounds })
  // Answers whether the window may close. An unchanged one may at once; otherwise the index of the
  // pressed button decides, 0 for 'Close' and 1 for 'Cancel'.
  window.mayClose = async () => {
    if (!changed.has(window)) return true
    const message = 'Do you want to save the changes?'
    return (await window.messageBox({ type: 'question', message, buttons: ['Close', 'Cancel'] })) === 0
  }
  return window
}

/**
 * Windows whose page has reported an edit. `openWindow` stands above this and `shell` but reads
 * them only when called, so it must not be called before both exist.
 */
const changed = new Set<NativeWindow>()
const shell = new Shell({
  name: 'Demo',
  folder,
  routes: { '/': path.join(root, 'app'), '/demo/': import.meta.dirname },
  icon: path.join(root, 'app/resources/icons/tessaly.png'),
})
shell.menu = [
  {
    label: 'File',
    submenu: [
      { label: 'New Window', accelerator: 'Ctrl+N', click: () => void openWindow() },
      command('Open...', 'open', { accelerator: 'Ctrl+O' }),
      command('Save As...', 'save', { accelerator: 'Ctrl+Shift+S' }),
      { type: 'separator' },
      { role: 'close' },
      { role: 'quit', accelerator: 'Ctrl+Q' },
    ],
  },
  {
    label: 'View',
    submenu: [shade, { label: 'More', submenu: [{ role: 'toggledevtools' }, { role: 'reload' }] }],
  },
]
shell.handle('changed', window => void changed.add(window))
// The page switches its own shading and reports the outcome; the tick follows that report.
shell.handle('shaded', (_window, shaded: boolean) => void (shade.checked = shaded))
shell.handle('message-box', (window, question: Question) => window.messageBox(question))
shell.handle('open-dialog', (window, options: FileDialogOptions) => showOpenDialog(window, options))
shell.handle('save-dialog', (window, options: FileDialogOptions) => showSaveDialog(window, options))
shell.handle('started', (_window, times: number) => {
  if (process.env.DEMO_REPORTS) console.log(`Ready, start ${times}`)
})
shell.handle('nothing', () => null)

surviveFaults()
// Only the first start opens a window here. A later one hands over to it, which then runs the
// callback, and prints the line below instead.
if (await firstOrHandOver(folder, 'open', () => void openWindow())) openWindow()
else console.log('The demo runs already; it opens another window.')
