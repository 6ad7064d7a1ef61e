// The texts that fonts, the courses of lines and other objects without an identifier are kept as.

/**
 * What a value is kept as. One that can't tell, as after a fault in an extension, is reported and left out: all that is
 * around it can still be saved, copied and undone.
 */
export function textOf(value: any): any {
  try {
    return value.__write()
  } catch (error) {
    console.error(`A ${value.constructor?.name} can't be written.`, value, error)
  }
}

/** Gives a value back what it was kept as. Where that was left out, it stays as it is. */
export function restoreFrom(text: unknown, value: any): void {
  if (text !== undefined && text !== null) value.__read(text)
}
