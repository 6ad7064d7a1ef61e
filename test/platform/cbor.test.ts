/*
 * Sends values through `encode` and `decode` and compares them, then decodes a message put
 * together by hand in a form that browsers use.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { decode, encode, lengthOf } from 'tessaly/platform/cbor.js'

test('a message comes back as it was, and tells its length', () => {
  // The whole numbers lie on both sides of the limits where CBOR needs a longer head, such as 23
  // and 24, or 255 and 256.
  const values = [0, 23, 24, 255, 256, 65_536, -1, -70_000, 2 ** 31, 0.5, -(2 ** 40), true, false, null]
  const message = { id: 1, texts: ['', 'Größe', '図 🙂', 'x'.repeat(70_000)], nested: [[], {}, { values }] }
  const bytes = encode({ ...message, missing: undefined, body: Uint8Array.of(0, 255) })
  assert.deepEqual(decode(bytes), { ...message, body: Buffer.of(0, 255) })
  assert.equal(lengthOf(bytes), bytes.length)
  // Three bytes of the beginning already suffice to learn that more must arrive.
  assert(lengthOf(bytes.subarray(0, 3)) > 3)
})

test('what comes twice is passed over once', () => {
  // With `postDataEntries` present, `postData` repeats the same body and is dropped.
  const request = { method: 'POST', postData: 'Größe'.repeat(100), postDataEntries: [{ bytes: 'a' }] }
  assert.deepEqual(decode(encode(request)), { ...request, postData: undefined })
})

test('short values and texts in UTF-16, as browsers write them', () => {
  const utf16 = Buffer.from('Öl', 'utf16le')
  const content = Buffer.of(
    0xbf,
    0x61,
    0x61,
    0x18,
    200,
    0x61,
    0x62,
    0x44,
    ...utf16,
    0x61,
    0x63,
    0x39,
    1,
    0,
    0xff,
  )
  // The length fills only the last of its four bytes, so `content` must stay below 256 bytes.
  const message = Buffer.of(0xd8, 0x18, 0x5a, 0, 0, 0, content.length, ...content)
  assert.deepEqual(decode(message), { a: 200, b: 'Öl', c: -257 })
})
