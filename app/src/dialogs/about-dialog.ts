import { files, join } from '../platform/files.js'
import { renderFragment } from '../ui/fragments.js'
import type { Dialog } from './dialog.js'

export function showDialog(): Dialog {
  const { name, productName = name, version, copyright } = app.metadata
  const { app_icon: icon, thirdparty_licenses_url: licences } = app.config
  const picture = icon && files.address(join(app.getAppPath(), icon))
  const values = { name: productName, version, copyright, picture, licences }
  return app.dialogs.showModalDialogUsingTemplate(renderFragment('about-dialog', values))
}
