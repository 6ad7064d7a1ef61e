import { host } from '../platform/host.js'

const INTERVAL = 10 * 60 * 1000

/**
 * Every ten minutes the host keeps a copy of unsaved work, for the case that the window ends without a farewell. Saving
 * ends it by itself.
 */
export function backUpRegularly(): void {
  setInterval(backUp, INTERVAL)
  addEventListener('beforeunload', () => host.send('forget-backup')) // runs only when the page really goes
  app.project.on('beforeProjectClose', (_filename, project) => project && host.send('forget-backup'))
}

export async function backUp(): Promise<void> {
  const { project, repository, preferences } = app
  if (!repository.isModified() || !preferences.get('general.auto-backup', true)) return
  try {
    const path = await host.request('back-up', repository.writeObject(project.getProject()))
    if (path) console.log(`[AutoBackup] Temporal backup has done at ${path}`)
    if (!repository.isModified()) host.send('forget-backup') // the project was saved meanwhile
  } catch (error) {
    console.error('[AutoBackup] Failed to backup file: ', error)
  }
}
