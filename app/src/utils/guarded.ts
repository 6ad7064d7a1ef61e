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
