/*
 * Checks the widths at which a phrase needs one line more, using a context whose signs all have
 * the same width so that the results can be worked out by hand.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Canvas, Font, NodeLabelView } from 'tessaly/core/core.js'
import { widthsOfPhrase } from 'tessaly/notation/parts.js'
import '../support/model.js'
import { RecordingContext } from '../support/recording-context.js'

test('a phrase becomes narrower with each further line, also where a font draws its signs a little wider', () => {
  // The 16 signs at 12 take 192, and the expected width is 193: rounded up, plus one. At 12.001
  // they take 192.016, which gives 194. The words at 6 give 55 for all nine signs, 31 for `ab cd`
  // and 19 for `efg`.
  const cases: [text: string, signWidth: number, widths: number[]][] = [
    ['检查客户订单是否已经全部付款完成', 12, [193, 181, 169, 157, 145, 133, 121]],
    ['检查客户订单是否已经全部付款完成', 12.001, [194, 182, 170, 158, 146, 134, 122]],
    ['检查客户订单是否已经全部付款完成', 12.2, [197, 184, 172, 160, 148, 136, 123]],
    ['ab cd efg', 6, [55, 31, 19]],
  ]
  for (const [text, signWidth, widths] of cases) {
    const context = Object.assign(new RecordingContext(), {
      measureText: (text: string) => ({ width: text.length * signWidth }),
    })
    const font = new Font(`Font ${signWidth}`, 12)
    const label = Object.assign(new NodeLabelView(), { text, font })
    assert.deepEqual(widthsOfPhrase(label, new Canvas(context), Infinity), widths)
  }
})
