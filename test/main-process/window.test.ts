/*
 * Builds a window with a fake application that only notes the bounds it is asked to open, to test
 * how a stored place is read.
 */
import assert from 'node:assert/strict'
import { EventEmitter } from 'node:events'
import test from 'node:test'
import { Window } from 'tessaly/main-process/window.js'

function placeFrom(stored: string | null): number[] {
  let place: number[] = []
  const open = ({ bounds: { left, top, width, height } }: any) => {
    place = [left, top, width, height]
    return new EventEmitter()
  }
  new Window({ open, store: { get: () => stored } } as any, {})
  return place
}

test('a window opens where the last one was left, if that makes sense', () => {
  // A negative left edge is moved to 0, while the other three values stay.
  assert.deepEqual(placeFrom('{"x":-5,"y":40,"width":800,"height":600}'), [0, 40, 800, 600])
  const senseless = ['{', 'null', '{"x":"a"}', '{"width":0}', '{"height":-600}', '{"x":1e300}', '{"y":null}']
  for (const stored of [null, ...senseless])
    assert.deepEqual(placeFrom(stored), [0, 0, 1200, 900], String(stored))
})
