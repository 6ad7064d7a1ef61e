import { host } from '../platform/host.js'

const INTERVAL = 10 * 60 * 1000

/**
 * Every ten minutes the host keeps a copy of the project, for the case that the window ends without a farewell. Of
 * several windows the last one wins: there is one copy.
 */
export function backUpRegularly(): void {
  setInterval(backUp, INTERVAL)
  addEventListener('beforeunload', () => host.send('forget-backup')) // runs only when the page really goes
}

export async function backUp(): Promise<void> {
  const project = app.project.getProject()
  if (!project || !app.preferences.get('general.auto-backup', true)) return
  try {
    const path = await host.request('back-up', app.repository.writeObject(project))
    if (path) console.log(`[AutoBackup] Temporal backup has done at ${path}`)
  } catch (error) {
    console.error('[AutoBackup] Failed to backup file: ', error)
  }
}
