import { Worker } from 'node:worker_threads'
import type { Failure } from '../core/validator.js'

type Answer = (failures: Failure[]) => void

/** Until a window that has just opened a file is ready for work, it needs the machine for itself. */
const DELAY = 1000

/**
 * Has project files checked, and answers in the order in which they were handed in. The worker holds all notations and a
 * whole project: it ends when nothing is left to check.
 */
export class Validation {
  #worker?: Worker
  #waiting: Answer[] = []

  constructor(readonly folders: { appPath: string; userPath: string }) {}

  validate(file: string, answer: Answer): void {
    setTimeout(() => {
      this.#waiting.push(answer)
      this.#worker ??= this.#start()
      this.#worker.postMessage(file)
    }, DELAY).unref()
  }

  #start(): Worker {
    const worker = new Worker(new URL('validation-worker.js', import.meta.url), { workerData: this.folders })
    worker.on('message', failures => {
      this.#waiting.shift()?.(failures)
      if (this.#waiting.length > 0) return
      this.#worker = undefined
      void worker.terminate()
    })
    worker.on('error', ({ message }) => {
      this.#worker = undefined
      const failure = { id: '', ruleId: 'file', message: `The model can't be checked: ${message}` }
      for (const answer of this.#waiting.splice(0)) answer([failure])
    })
    worker.unref() // the program ends without waiting for it; listening to messages would undo this
    return worker
  }
}
