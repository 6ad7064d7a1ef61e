import { Strings } from '../strings.js'
import { format } from '../utils/string-utils.js'

/** Extensions are folders that people put in their place by hand. */
export function showDialog(): void {
  app.toast.info(format(Strings.EXTENSIONS_BY_HAND, app.extensionLoader.getUserExtensionPath()))
}
