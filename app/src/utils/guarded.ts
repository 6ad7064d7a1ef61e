/** What a command has thrown: a refusal, which is a plain text, is told to the user; anything else is our own fault. */
export function reportFailure(error: unknown): void {
  if (typeof error === 'string') app.toast.error(error)
  else console.error(error)
}

/** A listener whose own faults are logged, so that they stop neither the announcer nor the other listeners. */
export function guarded<Values extends unknown[]>(
  listener: (...values: Values) => void,
): (...values: Values) => void {
  return (...values) => {
    try {
      listener(...values)
    } catch (error) {
      console.error(error)
    }
  }
}
