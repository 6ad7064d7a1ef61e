import { format } from 'node:util'
import { textOf } from '../core/error-text.js'

const inOneLine = (values: unknown[]) =>
  format(...values.map(value => (value instanceof Error ? textOf(value) : value)))
    .replace(/\n\s+at .*/g, '') // where in the program
    .trim()
    .replace(/\s+/g, ' ')

/**
 * Whatever keeps a request from its end is told in one line that begins with "[Error]". What it got over is told beside
 * its output. Answers what isn't told yet.
 */
export function tellInLines(): Set<string> {
  const complaints = new Set<string>()
  let isTold = false
  const { log } = console
  console.log = (...values) => {
    isTold ||= String(values[0]).startsWith('[Error]')
    log(...values)
  }
  console.error = (...values) => void complaints.add(inOneLine(values))
  process.on('uncaughtException', error => {
    console.error(error)
    process.exit(1)
  })
  process.on('exit', status => {
    const [first] = complaints
    if (status === 0) for (const complaint of complaints) process.stderr.write(`${complaint}\n`)
    else if (first && !isTold) log(`[Error] ${first}`)
  })
  return complaints
}
