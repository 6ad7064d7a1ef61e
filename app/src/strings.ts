/**
 * What panels and dialogs say to the user, and the texts that several parts share. `format` puts values in place of
 * "{0}". The name of a single control stands where the control is made.
 */
export const Strings = {
  OK: 'OK',
  CANCEL: 'Cancel',
  CLOSE: 'Close',
  SAVE: 'Save',
  DONTSAVE: "Don't Save",

  CONFIRMATION: 'Confirmation',
  ALERT: 'Alert',
  INFORMATION: 'Information',
  SAVE_CHANGES: 'Save Changes',
  WANT_TO_SAVE_CHANGES: 'Do you want to save the changes?',

  OPEN_PROJECT: 'Open Project',
  SAVE_PROJECT_AS: 'Save Project As',
  IMPORT_FRAGMENT: 'Import Fragment',
  EXPORT_FRAGMENT: 'Export Fragment',
  SELECT_ELEMENT_TO_EXPORT: 'Select Element to Export',

  SELECT_ELEMENT: 'Select Element',
  SELECT_ELEMENT_TO_ADD: 'Select Element to Add',
  NOT_AN_INSTANCE: 'Selected element ({0}) is not an instance of {1}',

  SELECT_IMAGE: 'Select an image',
  WANT_TO_DELETE_IMAGE: 'Do you want to delete this image?',
  IMAGE_TOO_LARGE: 'Image is too large, so it will be resized smaller.',
  IMAGE_UNREADABLE: "{0} can't be read as a picture.",

  TEXT_REFUSED: '"{0}" was not understood, and is gone.',

  WANT_TO_DELETE_TAG: 'Delete this tag?',

  CHECKING_FOR_UPDATES: 'Checking for updates...',
  UP_TO_DATE: 'Already up to date.',
  NEW_RELEASE: 'New release {0} ({1}) is available.',
  DOWNLOADING: 'Downloading...',
  DOWNLOADING_PERCENT: 'Downloading... ({0}%)',
  READY_TO_INSTALL: 'Download complete. Now ready to install.',
  UPDATE_FAILED: 'Error during update.',
  INSTALL_AND_RESTART: 'Install and Restart',

  REGISTRY_SANITY_CHECK_WARNING:
    'Extensions are made by others, and may do all that the program may. Install only those that you trust.',
  EXTENSION_MANAGER_ERROR_LOAD: "The extension registry can't be reached. Try again later.",
  NO_EXTENSIONS: 'There are no extensions yet.',
  NO_EXTENSION_MATCHES: 'No extension matches your search.',
  EXTENSION_NOT_INSTALLED: '{0} is not installed.',

  INSTALL: 'Install',
  EXTENSION_INSTALLED: 'Installed',
  UPDATE: 'Update',
  REMOVE: 'Remove',
  CANT_UPDATE: 'The new version needs another version of the program.',
  CANT_UPDATE_DEV: 'Only extensions in your own extension folder can be updated here.',
  CANT_REMOVE_DEV: 'Only extensions in your own extension folder can be removed here.',
  EXTENSION_ERROR: "It couldn't be loaded",
  MARKED_FOR_REMOVAL: 'Will be removed',
  UNDO_REMOVE: 'Undo',
  MARKED_FOR_UPDATE: 'Will be updated',
  UNDO_UPDATE: 'Undo',
  EXTENSION_NO_DESCRIPTION: 'No description',
  EXTENSION_ISSUES: 'Issues',
  EXTENSION_MORE_INFO: 'More Info',
  EXTENSION_KEYWORDS: 'Keywords',
  EXTENSION_INCOMPATIBLE_NEWER: 'This extension needs a newer version of the program.',
  EXTENSION_INCOMPATIBLE_OLDER: 'This extension was made for an older version of the program.',
  EXTENSION_LEFT_OUT:
    'The extension "{0}" may have kept the last start from going on. This one has left it out; the next one tries it again, unless you remove it in the Extension Manager.',
  EXTENSION_LATE: 'The extension "{0}" isn\'t ready yet. The program has started without it.',
  EXTENSION_LATEST_INCOMPATIBLE_NEWER:
    'Version {0} needs a newer version of the program. Version {1} will be installed.',
  EXTENSION_LATEST_INCOMPATIBLE_OLDER:
    'Version {0} was made for an older version of the program. Version {1} will be installed.',

  INSTALL_EXTENSION_TITLE: 'Install Extension',
  UPDATE_EXTENSION_TITLE: 'Update Extension',
  INSTALL_EXTENSION_HINT: 'Address of a package or a GitHub repository',
  INSTALLING_FROM: 'Installing from {0}',
  CANCELING_INSTALL: 'Cancelling...',
  CANCELING_HUNG: 'It takes long to cancel. You can close this: the installation may still succeed.',
  INSTALL_CANCELED: 'The installation was cancelled.',
  INSTALL_FAILED: 'The extension was not installed.',
  EXTENSION_INSTALL_DONE: '{0} is installed. It works when the program has restarted.',
  EXTENSION_UPDATE_INSTALLED: '{0} {1} is downloaded. It is installed when you close the Extension Manager.',
  EXTENSION_ALREADY_INSTALLED: 'This extension is installed already.',
  EXTENSION_SAME_VERSION: 'This version of the extension is installed already.',
  EXTENSION_OLDER_VERSION: 'The package has version {0}, which is older than the installed {1}.',
  OVERWRITE: 'Overwrite',
  RELOAD: 'Restart Now',

  CHANGE_AND_RELOAD_TITLE: 'Change Extensions',
  CHANGE_AND_RELOAD_MESSAGE: 'The program restarts to update or remove the marked extensions.',
  CHANGE_AND_RELOAD: 'Change and Restart',
  REMOVE_AND_RELOAD: 'Remove and Restart',
  UPDATE_AND_RELOAD: 'Update and Restart',
  PROCESSING_EXTENSIONS: 'Changing extensions...',
  EXTENSION_MANAGER_REMOVE_ERROR: "These extensions couldn't be removed: {0}",
  EXTENSION_MANAGER_UPDATE_ERROR: "These extensions couldn't be updated: {0}",

  // Why a package is refused; each key is the code of an error.
  MALFORMED_URL: 'This is no complete address.',
  UNSUPPORTED_PROTOCOL:
    'Extensions come only from addresses that begin with "https://", and lead on to no other kind.',
  NO_SERVER_RESPONSE: "The server doesn't answer, or its answer broke off.",
  BAD_HTTP_STATUS: 'The server has no package at this address. It answers with status {0}.',
  PACKAGE_TOO_LARGE: 'The package is too large: it may hold 1 GB at most.',
  CANNOT_WRITE_TEMP: "The package can't be written to the disk.",
  DOWNLOAD_ID_IN_USE: 'Another installation has not ended yet.',
  NOT_FOUND_ERR: 'The package file is missing.',
  INVALID_ZIP_FILE: 'The package is no sound ZIP file, or holds files that would lie outside of its folder.',
  INVALID_PACKAGE_JSON: "The package's manifest, package.json, can't be read: {0}",
  MISSING_PACKAGE_JSON: 'The package has no manifest, package.json.',
  MISSING_PACKAGE_NAME: "The package's manifest gives no name.",
  BAD_PACKAGE_NAME:
    'The package is named "{0}". That is no valid name, or belongs to the program, or to another extension than the one chosen.',
  MISSING_PACKAGE_VERSION: "The package's manifest gives no version.",
  INVALID_VERSION_NUMBER: 'The package\'s manifest gives "{0}", which is no valid version.',
  INVALID_ENGINE_VERSION: 'The package asks for versions "{0}" of the program, which is no valid range.',
  MISSING_MAIN: 'The package is no extension: it has no file main.js.',
  DISALLOWED_WORDS: 'The {0} of the package holds words that are not allowed: {1}',
  ERROR_LOADING: "The extension is installed, but couldn't be announced.",
  UNKNOWN_ERROR: 'Something unexpected went wrong.',
}
