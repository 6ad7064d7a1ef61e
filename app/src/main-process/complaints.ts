import { format } from 'node:util'
import { textOf } from '../core/error-text.js'

const inOneLine = (values: unknown[]) =>
  format(...values.map(value => (value instanceof Error ? textOf(value) : value)))
    .trim()
    .replace(/\s+/g, ' ')

/**
 * Whatever keeps a request from its end is told in one line that begins with "[Error]". What it got over is told beside
 * its output.
 */
export function tellInLines(): void {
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
    if (status === 0) for (const complaint of complaints) process.stderr.write(`${complaint}\n`)
    else if (!isTold) log(`[Error] ${[...complaints][0] ?? `The program ended with status ${status}.`}`)
  })
}
