/*
 * Runs asynchronous helpers over tasks whose ends the tests decide, and checks the order of
 * events. A workshop's begin hands out a pending Deferred and keeps its ending function under the
 * item's name; calling that function settles the task, and watch writes the overall result into
 * the same story. The stories are compared without waiting, so the callbacks have to run
 * synchronously.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { Deferred } from '../../app/src/core/deferred.js'
import {
  doInParallel,
  doInParallelAggregateErrors,
  doSequentially,
  ERROR_TIMEOUT,
  withTimeout,
} from '../../app/src/utils/async.js'

/** Tasks that end when told to, and the story of what happened. */
function workshop() {
  const story: string[] = []
  const end: Record<string, (ok?: boolean) => void> = {}
  const begin = (item: string) => {
    story.push(`begin ${item}`)
    return new Deferred((succeed, fail) => {
      // Calling end.b() succeeds, end.a(false) fails with "no a". The entry exists only once its
      // task has begun.
      end[item] = (ok = true) => (ok ? succeed() : fail(`no ${item}`))
    })
  }
  const watch = (result: Deferred) =>
    result.done(() => story.push('succeeded')).fail(reason => story.push(`failed ${JSON.stringify(reason)}`))
  return { story, end, begin, watch }
}

test('tasks side by side: the end is told after the last one, or at the first failure', () => {
  for (const failFast of [false, true]) {
    const { story, end, begin, watch } = workshop()
    watch(doInParallel(['a', 'b'], begin, failFast))
    end.a(false)
    story.push('a ended')
    end.b()
    // With failFast the failure is told inside end.a(false), before 'a ended' is pushed; without
    // it, only end.b() brings it.
    const [first, second] = failFast ? ['failed undefined', 'a ended'] : ['a ended', 'failed undefined']
    assert.deepEqual(story, ['begin a', 'begin b', first, second])
  }
})

test('tasks one after the other go on past a failure unless told to stop', () => {
  for (const stop of [false, true]) {
    const { story, end, begin, watch } = workshop()
    watch(doSequentially(['a', 'b'], begin, stop))
    assert.deepEqual(story, ['begin a'])
    end.a(false)
    // When told to stop, b never begins and has no ending function, hence the optional call.
    end.b?.()
    assert.deepEqual(story, ['begin a', ...(stop ? [] : ['begin b']), 'failed undefined'])
  }
})

test('failures are gathered in the order in which they happened', () => {
  const { story, end, begin, watch } = workshop()
  watch(doInParallelAggregateErrors(['a', 'b', 'c'], begin))
  end.c(false)
  end.a(false)
  end.b()
  // The first three entries are the begins of a, b and c.
  assert.deepEqual(story.slice(3), ['failed [{"item":"c","error":"no c"},{"item":"a","error":"no a"}]'])
})

test('nothing to do succeeds at once', () => {
  for (const run of [doInParallel, doSequentially, doInParallelAggregateErrors]) {
    const { story, begin, watch } = workshop()
    watch(run([] as string[], begin))
    assert.deepEqual(story, ['succeeded'])
  }
})

test('whichever comes first settles a result with a time limit', async () => {
  const soon = new Deferred<[number, number]>(succeed => setTimeout(succeed, 1, 1, 2))
  // unref lets the process end without waiting two seconds for this timer.
  const late = new Deferred<[number]>(succeed => setTimeout(succeed, 2000, 1).unref())
  const values: number[] = []
  await withTimeout(soon, 1000).done((...both) => values.push(...both))
  assert.deepEqual(values, [1, 2])
  await assert.rejects(Promise.resolve(withTimeout(late, 1)), reason => reason === ERROR_TIMEOUT)
})
