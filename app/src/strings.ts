/** The texts that several parts of the interface share. */
export const Strings = {
  OK: 'OK',
  CANCEL: 'Cancel',
  CLOSE: 'Close',
  SAVE: 'Save',
  DONTSAVE: "Don't Save",
  SAVE_CHANGES: 'Save Changes',
  INSTALL_AND_RESTART: 'Install and Restart',
}
