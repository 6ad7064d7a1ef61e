import { Deferred } from '../core/deferred.js'

type Task<Item> = (item: Item, index: number) => PromiseLike<unknown>

/** What a result that ran out of time fails with. */
export const ERROR_TIMEOUT = Object.freeze({ name: 'timeout' })

export interface Failure<Item> {
  item: Item
  error: unknown
}

/** Starts all tasks at once. With `failFast` the first failure counts at once, else when every task has ended. */
export function doInParallel<Item>(
  items: Item[],
  beginProcessItem: Task<Item>,
  failFast = false,
): Deferred<[]> {
  return new Deferred<[]>((succeed, fail) => {
    let left = items.length
    let failed = false
    if (left === 0) succeed()
    for (const [index, item] of items.entries()) {
      Deferred.from(beginProcessItem(item, index))
        .fail(() => {
          failed = true
          if (failFast) fail()
        })
        .always(() => {
          left--
          if (left === 0) failed ? fail() : succeed()
        })
    }
  })
}

/** Starts each task when the one before it has ended. */
export function doSequentially<Item>(
  items: Item[],
  beginProcessItem: Task<Item>,
  failAndStopFast = false,
): Deferred<[]> {
  return new Deferred<[]>((succeed, fail) => {
    let failed = false
    const begin = (index: number) => {
      if (index >= items.length) {
        failed ? fail() : succeed()
        return
      }
      Deferred.from(beginProcessItem(items[index], index))
        .done(() => begin(index + 1))
        .fail(() => {
          failed = true
          failAndStopFast ? fail() : begin(index + 1)
        })
    }
    begin(0)
  })
}

/** Starts all tasks at once; fails with the list of failures, in the order in which they happened. */
export function doInParallelAggregateErrors<Item>(items: Item[], beginProcessItem: Task<Item>): Deferred<[]> {
  const failures: Failure<Item>[] = []
  return new Deferred<[]>((succeed, fail) => {
    doInParallel(items, (item, index) =>
      Deferred.from(beginProcessItem(item, index)).fail(error => failures.push({ item, error })),
    )
      .done(succeed)
      .fail(() => fail(failures))
  })
}

/** Settles like the given result, or fails with `ERROR_TIMEOUT` after that many milliseconds. */
export function withTimeout<Values extends unknown[]>(
  result: Deferred<Values>,
  timeout: number,
): Deferred<Values> {
  return new Deferred<Values>((succeed, fail) => {
    const timer = setTimeout(fail, timeout, ERROR_TIMEOUT)
    result
      .always(() => clearTimeout(timer))
      .done(succeed)
      .fail(fail)
  })
}
