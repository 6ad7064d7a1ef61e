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

/** What a file holds and nothing here can use: names, each with its number where that is known. */
export function unusedParts(parts: Iterable<string | [name: string, count: number]>): string {
  const names = Array.from(parts, each => (typeof each === 'string' ? each : `${each[0]} (${each[1]})`))
  return `The file has parts that can't be used here: ${names.join(', ')}.`
}
