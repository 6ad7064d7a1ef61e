/** The time that half of them exceed. */
export const middle = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)]

/** The middle of several runs, in milliseconds; the first run only warms up. */
export async function measure(action: () => unknown, runs = 9): Promise<number> {
  return (await measureInTurns([action], runs))[0]
}

/**
 * The same for some actions that take turns, so that a busy machine slows all of them alike. What they need before is not
 * counted.
 */
export async function measureInTurns(
  actions: (() => unknown)[],
  runs = 9,
  prepare: () => unknown = () => {},
): Promise<number[]> {
  const times: number[][] = actions.map(() => [])
  for (let run = 0; run <= runs; run++) {
    for (const [index, action] of actions.entries()) {
      await prepare()
      const start = performance.now()
      await action()
      if (run > 0) times[index].push(performance.now() - start)
    }
  }
  return times.map(middle)
}

/**
 * Machines differ: what counts is how often a yardstick, measured in the same run, fits into the time. More than `most`
 * times fails the run.
 */
export function report(
  what: string,
  time: number,
  yardstick: string,
  yardstickTime: number,
  most = Number.POSITIVE_INFINITY,
  unit = 'ms',
): void {
  const ratio = time / yardstickTime
  const figures = `${time.toFixed(1).padStart(8)} ${unit}  ${ratio.toFixed(1).padStart(6)} × ${yardstick}`
  console.log(`  ${what.padEnd(44)} ${figures}${ratio > most ? ', TOO SLOW' : ''}`)
  if (ratio > most) process.exitCode = 1
}

/** Reports a time against the most that it may be; a longer one fails the run. */
export function check(what: string, time: number, most: number): void {
  report(what, time, `the ${Math.round(most)} ms that it may take`, most, 1)
}
