/** The time that half of them exceed. */
export const middle = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)]

/** The middle of several runs, in milliseconds; the first run only warms up. */
export async function measure(action: () => unknown, runs = 9): Promise<number> {
  await action()
  const times: number[] = []
  for (let run = 0; run < runs; run++) {
    const start = performance.now()
    await action()
    times.push(performance.now() - start)
  }
  return middle(times)
}

/** Machines differ: what counts is how often a yardstick, measured in the same run, fits into the time. */
export function report(what: string, time: number, yardstick: string, yardstickTime: number): void {
  const ratio = (time / yardstickTime).toFixed(1)
  console.log(`  ${what.padEnd(44)} ${time.toFixed(1).padStart(8)} ms  ${ratio.padStart(6)} × ${yardstick}`)
}

/** Reports a time against the most that it may be; a longer one fails the run. */
export function check(what: string, time: number, most: number): void {
  report(what, time, 'the time that it may take', most)
  if (time > most) process.exitCode = 1
}
