import { execFile, execFileSync } from 'node:child_process'
import fs from 'node:fs'
import { promisify } from 'node:util'

/** A function of Node's `fs` or of `others` by its name, with its values; or something to be done between two of them. */
export type Step = [name: string, ...values: unknown[]] | (() => unknown)

/** Work with files, told once for those who wait for it and for the host, which goes on answering meanwhile. */
export type Steps<Result> = Generator<Step, Result, any>

export function atOnce<Result>(steps: Steps<Result>): Result {
  let next = steps.next()
  while (!next.done) {
    let result: unknown
    try {
      result = run(next.value, name => functionNamed(`${name}Sync`))
    } catch (error) {
      next = steps.throw(error)
      continue
    }
    next = steps.next(result)
  }
  return next.value
}

export async function inTurn<Result>(steps: Steps<Result>): Promise<Result> {
  let next = steps.next()
  while (!next.done) {
    let result: unknown
    try {
      result = await run(next.value, name => promisify(functionNamed(name)))
    } catch (error) {
      next = steps.throw(error)
      continue
    }
    next = steps.next(result)
  }
  return next.value
}

const others: Record<string, any> = {
  execFile,
  execFileSync,
  pause: setTimeout,
  pauseSync: (time: number) => Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, time),
}

const functionNamed = (name: string) => others[name] ?? (fs as any)[name]

const run = (step: Step, find: (name: string) => (...values: unknown[]) => unknown): unknown =>
  typeof step === 'function' ? step() : find(step[0])(...step.slice(1))

/** The steps' result; undefined when they fail. For what may be missing, and for what is good to have but no more. */
export function* attempt<Result>(steps: Steps<Result>): Steps<Result | undefined> {
  try {
    return yield* steps
  } catch {
    return undefined
  }
}

/**
 * Moves a file or folder, or opens a file to write. Windows refuses that while somebody reads what is there, as virus
 * scanners do with whatever is new: then it is tried again for a moment.
 */
export function* patiently<Result>(step: Step): Steps<Result> {
  for (let time = 10; ; time *= 2) {
    try {
      return yield step
    } catch (error) {
      const mayBeRead = ['EACCES', 'EBUSY', 'EPERM'].includes((error as NodeJS.ErrnoException).code!)
      if (process.platform !== 'win32' || !mayBeRead || time > 1000) throw error
    }
    yield ['pause', time]
  }
}
