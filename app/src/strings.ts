/** The texts that several parts of the interface share. */
export const Strings = {
  OK: 'OK',
  CANCEL: 'Cancel',
  CLOSE: 'Close',
  SAVE: 'Save',
  DONTSAVE: "Don't Save",
  SAVE_CHANGES: 'Save Changes',
  OPEN_PROJECT: 'Open Project',
  SAVE_PROJECT_AS: 'Save Project As',
  IMPORT_FRAGMENT: 'Import Fragment',
  EXPORT_FRAGMENT: 'Export Fragment',
  SELECT_ELEMENT_TO_EXPORT: 'Select Element to Export',
  INSTALL_AND_RESTART: 'Install and Restart',
}
