// Shows what failed and why, then one line of figures. What passed needs no words; only a long silence is explained.
import path from 'node:path'

/** In milliseconds. */
const PATIENCE = 30_000

export default async function* report(events) {
  const start = performance.now()
  let passed = 0
  let skipped = 0
  const failed = []
  const running = new Set()
  for await (const event of withSilences(events)) {
    if (!event) yield `Still running: ${[...running].map(file => path.relative('.', file)).join(', ')}\n`
    if (!event) continue
    const { type, data } = event
    if (type === 'test:dequeue' && data.name === data.file) running.add(data.file)
    if (type === 'test:complete' && data.name === data.file) running.delete(data.file)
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

/** The events, and null for each time in which none came. */
async function* withSilences(events) {
  const source = events[Symbol.asyncIterator]()
  let next = source.next()
  for (;;) {
    let timer
    const silence = new Promise(resolve => {
      timer = setTimeout(resolve, PATIENCE, null)
    })
    const step = await Promise.race([next, silence])
    clearTimeout(timer)
    if (step?.done) return
    yield step?.value
    if (step) next = source.next()
  }
}

const isTest = ({ details, name, file }) => details.type !== 'suite' && name !== file

function describe({ name, file, line, details: { error } }) {
  const cause = typeof error.cause === 'object' ? error.cause : error
  const text = String(cause?.stack ?? cause?.message ?? error.message).replace(/\n +at .*\bnode:.*/g, '')
  const place = `${path.relative('.', file ?? '')}${line ? `:${line}` : ''}`
  return `\n✖ ${name}  (${place})\n${text.replace(/^/gm, '    ')}\n`
}
