import { files } from 'tessaly/platform/files.js'
import { host } from 'tessaly/platform/host.js'
import { readStartParameters } from 'tessaly/start-parameters.js'
import type { MenuItem } from 'tessaly/ui/menu-helpers.js'
import { guarded } from 'tessaly/utils/guarded.js'

const RECENT_FILES = 'recent-files'
const MAX_RECENT_FILES = 10

/** What this window's menu lists. It keeps its items and their order until the next start. */
const listed = new Set<string>()

export function init(): void {
  for (const path of readRecent()) addItem(path, 'last')
  app.commands.register('project:open-recent', open)
  if (readStartParameters().hide) return // a request leaves no trace
  for (const event of ['projectLoaded', 'projectSaved'] as const)
    app.project.on(
      event,
      guarded((...[path]) => remember(path)),
    )
}

/** The newest first. All windows share the list, so it is read anew for each change. */
function readRecent(): string[] {
  const stored = host.store.get(RECENT_FILES)
  if (!stored) return []
  try {
    return JSON.parse(stored).map(String)
  } catch (error) {
    console.error(`Failed to load a list of recently opened files - ${error}`)
    return []
  }
}

function addItem(path: string, position: MenuItem['position']): void {
  const item = { label: path, command: 'project:open-recent', 'command-arg': path, position }
  app.menu.add([{ id: 'file.open-recent', submenu: [{ id: `file.open-recent.${listed.size}`, ...item }] }])
  listed.add(path)
}

function open(path: string): unknown {
  if (files.exists(path)) return app.commands.execute('project:open', path)
  app.toast.error(`File not found: ${path}`)
  store(without(path))
}

/** A project from a template or a backup has no file yet. */
function remember(path: string | null): void {
  if (!path) return
  if (!listed.has(path)) {
    addItem(path, 'first')
    app.menu.setup()
  }
  store([path, ...without(path)].slice(0, MAX_RECENT_FILES))
}

const without = (path: string) => readRecent().filter(each => each !== path)
const store = (paths: string[]) => host.store.set(RECENT_FILES, JSON.stringify(paths))
