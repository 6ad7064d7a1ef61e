import { files, join } from '../platform/files.js'
import { host } from '../platform/host.js'

/** A command that begins a project with one of an extension's templates, in a window of its own. */
export function newFromTemplate(extension: URL) {
  return (file: string, folder = files.pathOf(extension.href)!): void =>
    host.send('command', 'application:new-from-template', join(folder, file))
}
