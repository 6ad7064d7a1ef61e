/*
 * Checks how an identifier is packed and counted, by writing the same bytes independently and by
 * reading the counter back from generated ones.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { encodeIdentifier, IdGenerator } from 'tessaly/core/id-generator.js'

test('an identifier holds time, counter and random number', () => {
  assert.equal(encodeIdentifier(1400060678797, 41782, 7655), 'AAAAAAFF+h6SjaM2Hec=')
  const bytes = Buffer.alloc(14, 0)
  // The two leading bytes stay 0; time takes eight, counter and random number two each. The last
  // time needs more than 32 bits, which bitwise operators on numbers would cut off.
  for (const [time, counter, random] of [
    [0, 0, 0],
    [255, 65535, 65535],
    [256, 1, 32768],
    [2 ** 45 + 1, 4096, 63],
  ]) {
    bytes.writeBigUInt64BE(BigInt(time), 2)
    bytes.writeUInt16BE(counter, 10)
    bytes.writeUInt16BE(random, 12)
    assert.equal(encodeIdentifier(time, counter, random), bytes.toString('base64'))
  }
})

test('the counter goes round after 65535', () => {
  const counterOf = (id: string) => Buffer.from(id, 'base64').readUInt16BE(10)
  let last = counterOf(IdGenerator.generateGuid())
  for (let i = 0; i < 0x10000; i++) {
    const next = counterOf(IdGenerator.generateGuid())
    assert.equal(next, (last + 1) % 0x10000)
    last = next
  }
})
