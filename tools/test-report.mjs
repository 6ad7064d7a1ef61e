// Shows what failed and why, then one line of figures. What passed needs no words.
import path from 'node:path'

export default async function* report(events) {
  const start = performance.now()
  let passed = 0
  let skipped = 0
  const failed = []
  for await (const { type, data } of events) {
    if (type === 'test:stdout' || type === 'test:stderr') yield data.message
    if (type === 'test:pass' && data.skip !== undefined) skipped++
    else if (type === 'test:pass' && isTest(data)) passed++
    // A file and a suite fail only because of what is in them, unless they never got that far.
    if (type === 'test:fail' && (isTest(data) || data.details.error.failureType !== 'subtestsFailed')) {
      failed.push(data.name)
      yield describe(data)
    }
  }
  const seconds = ((performance.now() - start) / 1000).toFixed(1)
  yield `\nIn ${seconds} s:\n`
  yield `${passed} passed, ${failed.length} failed${skipped ? `, ${skipped} skipped` : ''}\n`
  if (failed.length > 3) yield `${failed.map(name => `  ✖ ${name}`).join('\n')}\n`
}

const isTest = ({ details, name, file }) => details.type !== 'suite' && name !== file

function describe({ name, file, line, details: { error } }) {
  const cause = typeof error.cause === 'object' ? error.cause : error
  const text = String(cause?.stack ?? cause?.message ?? error.message).replace(/\n +at .*\bnode:.*/g, '')
  const place = `${path.relative('.', file ?? '')}${line ? `:${line}` : ''}`
  return `\n✖ ${name}  (${place})\n${text.replace(/^/gm, '    ')}\n`
}
