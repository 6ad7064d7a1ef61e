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

  WANT_TO_DELETE_TAG: 'Delete this tag?',

  CHECKING_FOR_UPDATES: 'Checking for updates...',
  UP_TO_DATE: 'Already up to date.',
  NEW_RELEASE: 'New release {0} ({1}) is available.',
  DOWNLOADING: 'Downloading...',
  DOWNLOADING_PERCENT: 'Downloading... ({0}%)',
  READY_TO_INSTALL: 'Download complete. Now ready to install.',
  UPDATE_FAILED: 'Error during update.',
  INSTALL_AND_RESTART: 'Install and Restart',

  EXTENSIONS_BY_HAND: 'Put extensions into {0} and start the program again.',
}
