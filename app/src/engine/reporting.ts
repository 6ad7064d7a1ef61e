import { textOf } from '../core/error-text.js'

/** What a command fails with when the user closed its dialog. */
export const USER_CANCELED = Object.freeze({ userCanceled: true })

/**
 * Does the work; when it fails, logs that, tells the user if they are the one who asked, and fails all the same: the
 * caller may have to know.
 */
export async function reporting<Result>(
  problem: string,
  isShown: boolean,
  work: () => Result | Promise<Result>,
): Promise<Result> {
  try {
    return await work()
  } catch (error) {
    console.error(problem, error)
    if (isShown) app.dialogs.showErrorDialog(`${problem} (Error=${textOf(error)})`)
    throw error
  }
}

/** For commands that report their failures themselves: nobody has to look at them again. */
export function reported<Values extends unknown[], Result>(
  command: (...values: Values) => Promise<Result>,
): (...values: Values) => Promise<Result> {
  return (...values) => {
    const result = command(...values)
    result.catch(() => {})
    return result
  }
}
