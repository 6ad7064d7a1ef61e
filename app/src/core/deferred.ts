type Callback = (...values: any[]) => void

/**
 * A value that arrives once, now or later, as a success or a failure that carries any number of values.
 * Unlike a promise it calls back in the same statement in which it settles, and at once when it has settled.
 * `await` works on it and gives the first value.
 *
 *     new Deferred<[string]>((succeed, fail) => …)
 */
export class Deferred<Values extends unknown[] = any[]> implements PromiseLike<Values[0]> {
  #outcome: { succeeded: boolean; values: unknown[] } | null = null
  #callbacks: ((succeeded: boolean, values: unknown[]) => void)[] = []

  constructor(start: (succeed: (...values: Values) => void, fail: (...reasons: any[]) => void) => void) {
    start(
      (...values) => this.#settle(true, values),
      (...reasons) => this.#settle(false, reasons),
    )
  }

  /** Takes a promise, or a value that is already there, for a deferred one. */
  static from<T>(value: T | PromiseLike<T>): Deferred<[T]> {
    if (value instanceof Deferred) return value
    return new Deferred((succeed, fail) => {
      if (isPromise(value)) value.then(succeed, fail)
      else succeed(value)
    })
  }

  done(callback: (...values: Values) => void): this {
    return this.#watch((succeeded, values) => succeeded && callback(...(values as Values)))
  }

  fail(callback: Callback): this {
    return this.#watch((succeeded, reasons) => !succeeded && callback(...reasons))
  }

  always(callback: Callback): this {
    return this.#watch((_, values) => callback(...values))
  }

  // biome-ignore lint/suspicious/noThenProperty: this is what makes `await` work
  then<Next = Values[0], Caught = never>(
    succeeded?: ((value: Values[0]) => Next | PromiseLike<Next>) | null,
    failed?: ((reason: any) => Caught | PromiseLike<Caught>) | null,
  ): Promise<Next | Caught> {
    return new Promise<Values[0]>((resolve, reject) =>
      this.done((...values) => resolve(values[0])).fail(reject),
    ).then(succeeded, failed)
  }

  #settle(succeeded: boolean, values: unknown[]): void {
    if (this.#outcome) return
    this.#outcome = { succeeded, values }
    for (const callback of this.#callbacks.splice(0)) callback(succeeded, values)
  }

  /** One listener's fault must not keep the others waiting. */
  #watch(listener: (succeeded: boolean, values: unknown[]) => void): this {
    const guarded = (succeeded: boolean, values: unknown[]) => {
      try {
        listener(succeeded, values)
      } catch (error) {
        console.error(error)
      }
    }
    if (this.#outcome) guarded(this.#outcome.succeeded, this.#outcome.values)
    else this.#callbacks.push(guarded)
    return this
  }
}

const isPromise = (value: unknown): value is PromiseLike<any> =>
  typeof (value as PromiseLike<any> | null)?.then === 'function'
