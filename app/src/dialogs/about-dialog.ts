/*
 * Fills a modal dialog from the running app's own description each time it is called, and hands
 * that dialog back to the caller.
 */
import { files, join } from '../platform/files.js'
import { renderFragment } from '../ui/fragments.js'
import type { Dialog } from './dialog.js'

export function showDialog(): Dialog {
  const { name, version, metadata, config } = app
  // Without a configured icon no path is joined.
  const picture = config.app_icon && files.address(join(app.getAppPath(), config.app_icon))
  const licences = config.thirdparty_licenses_url // whoever distributes the program sets it
  const values = { name, version, copyright: metadata.copyright, picture, licences }
  return app.dialogs.showModalDialogUsingTemplate(renderFragment('about-dialog', values))
}
