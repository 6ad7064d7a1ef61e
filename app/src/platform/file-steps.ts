import { execFile, execFileSync } from 'node:child_process'
import fs from 'node:fs'
import { promisify } from 'node:util'

/** A function of Node's `fs` by its name, or "execFile", with its values; or something else to be done between two of them. */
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

const programs: Record<string, any> = { execFile, execFileSync }

const functionNamed = (name: string) => programs[name] ?? (fs as any)[name]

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
