import { dirname, files, resolve } from '../platform/files.js'
import { host } from '../platform/host.js'

/** Under this name the store keeps the folder of the file chosen last. */
const LAST_FOLDER = '__last_folder'

/** File dialogs begin in the project's folder, else in the one used last. */
export function placeToBegin(name?: string | null): string | null | undefined {
  const project = app.project.getFilename()
  const known = [project && dirname(project), host.store.get(LAST_FOLDER)]
  const folder = known.find(each => each && files.isFolder(each))
  return folder ? resolve(folder, name ?? '') : name
}

export function rememberPlace(chosen?: string | null): void {
  if (chosen) host.store.set(LAST_FOLDER, files.isFolder(chosen) ? chosen : dirname(chosen))
}
