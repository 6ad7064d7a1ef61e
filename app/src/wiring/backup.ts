import { files } from '../platform/files.js'
import { host } from '../platform/host.js'
import { commitTyping } from '../platform/typing.js'
import { whenIdle } from '../utils/at-rest.js'

/** A change is copied after that many milliseconds, and with it those that follow meanwhile. */
const SOON = 5000
/**
 * Nobody shall feel the copying. It holds the window up for some ten milliseconds per million characters, so a project of
 * more than five is copied later: one second for each.
 */
const CHARACTERS_PER_MILLISECOND = 1000

let delay = SOON
let hasChanged = false
let isFollowing = false
/** How many copies this page has made. */
let copies = 0
let lastCopy = Promise.resolve()

/** The host keeps a copy of unsaved work, for the case that the window ends without a farewell. */
export function backUpRegularly(): void {
  const forget = () => host.send('forget-backup', copies)
  app.repository.on('modified', followChanges)
  app.project.on('beforeProjectClose', (_filename, project) => {
    delay = SOON // the next one may be smaller
    if (project) forget()
  })
  app.project.on('projectSaved', forget)
  host.on('back-up', () => {
    commitTyping()
    return hasChanged ? backUp() : lastCopy
  })
}

async function followChanges(): Promise<void> {
  hasChanged = true
  if (isFollowing) return
  isFollowing = true
  while (hasChanged) {
    await new Promise<void>(resolve => setTimeout(() => whenIdle(resolve, 1000), delay))
    hasChanged = false
    lastCopy = backUp()
    await lastCopy
  }
  isFollowing = false
}

export async function backUp(): Promise<void> {
  const { project, repository, preferences } = app
  if (!repository.isModified() || !preferences.get('general.auto-backup', true)) return
  try {
    const text = repository.writeObject(project.getProject())
    delay = Math.max(SOON, text.length / CHARACTERS_PER_MILLISECOND)
    const path = await files.keepCopy(text, ++copies)
    if (path) console.log(`[AutoBackup] Temporal backup has done at ${path}`)
  } catch (error) {
    console.error('[AutoBackup] Failed to backup file: ', error)
  }
}
