// The files that requests of the command line write: where they lie, and what is printed of them.
import type { Diagram } from '../../core/diagram.js'
import type { Element } from '../../core/element.js'
import { textOf } from '../../core/error-text.js'
import { dirname, extname, files, fittingName, sanitizeFileName } from '../../platform/files.js'
import { loadRenderer, renderPath } from './output-paths.js'

/** Whoever has files written there wants nothing else between them. */
export const STDOUT = '/dev/stdout'

type Say = (text: string) => void

export const makeFolderOf = (path: string) => files.makeFolder(dirname(path))

/** Never a hidden file. */
export const fileNameOf = ({ name }: Diagram, extension: string) =>
  fittingName(sanitizeFileName(name || '').replace(/^\.+/, '') || 'diagram', `.${extension}`)

export async function writeDiagrams(
  diagrams: Diagram[],
  format: string,
  output: string | null | undefined,
  write: (diagram: Diagram, path: string) => void,
  say: Say,
): Promise<void> {
  const render = output && (await loadRenderer())
  const pathOf = (diagram: Diagram) => {
    const name = fileNameOf(diagram, format)
    return render ? renderPath(render, output, diagram, name) : name
  }
  writeFiles(diagrams, freePaths(pathOf), write, say)
  if (output !== STDOUT) say(`Total ${diagrams.length} diagrams were exported`)
}

/** What fails for one element doesn't keep the others from their turn; it is told at the end. */
export function forEach<Each>(elements: Each[], work: (element: Each) => void): void {
  const failures: string[] = []
  for (const element of elements) {
    try {
      work(element)
    } catch (error) {
      if ((error as { code?: string }).code === 'EINPUT') throw error // the others' names were made from that one
      failures.push(textOf(error))
    }
  }
  failWith(failures)
}

/** One line tells of all failures; without any, nothing happens. */
export function failWith(failures: string[]): void {
  const more = failures.length > 1 ? ` (and ${failures.length - 1} more)` : ''
  if (failures.length > 0) throw new Error(failures[0] + more)
}

export function writeFiles<Each extends Element>(
  elements: Each[],
  pathOf: (element: Each) => string,
  write: (element: Each, path: string) => void,
  say: Say,
): void {
  forEach(elements, element => {
    const path = pathOf(element)
    makeFolderOf(path)
    write(element, path)
    if (path !== STDOUT) say(path)
  })
}

/** Elements of the same name give a file each, and long names are cut to fit. */
export function freePaths<Each>(wantedPathOf: (element: Each) => string): (element: Each) => string {
  const taken = new Set<string>()
  return element => {
    const wanted = wantedPathOf(element)
    if (wanted.startsWith('/dev/')) return wanted // takes them all
    const ending = extname(wanted)
    const start = wanted.slice(0, wanted.length - ending.length)
    for (let number = 1; ; number++) {
      const path = fittingPath(start, number > 1 ? `-${number}${ending}` : ending)
      if (taken.has(path.toLowerCase())) continue
      taken.add(path.toLowerCase())
      return path
    }
  }
}

const fittingPath = (start: string, ending: string) =>
  start
    .split(/([\\/])/) // keeps what parts the names
    .map((name, i, { length }) => fittingName(name, i === length - 1 ? ending : ''))
    .join('')
