import { files, join } from '../platform/files.js'

/** What the user's `config.json` holds now; empty when there is none that can be read. */
export function getConfigJson(): Record<string, any> {
  const path = join(app.getUserPath(), 'config.json')
  if (!files.exists(path)) return {}
  try {
    return JSON.parse(files.readText(path))
  } catch (error) {
    console.error(error)
    return {}
  }
}
