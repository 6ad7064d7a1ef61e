// Requests of the command line. The host has opened this window unseen, for one request only. It prints the lines
// sent as "console-log", and ends the program with the status that comes with "quit".
import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import { textOf } from '../core/error-text.js'
import { type ImageFormat, imageFormats, readyToExport } from '../engine/export/diagram-image.js'
import type { PdfOptions } from '../engine/export/pdf.js'
import type { CommandTable } from '../notation/command-table.js'
import { dirname, extname, files, fittingName, sanitizeFileName } from '../platform/files.js'
import { host } from '../platform/host.js'
import { fileNameOf } from './file.js'

export const cliCommands: CommandTable = {
  'cli:ejs': request(writeTexts),
  'cli:image': request(writeImages),
  'cli:html': request(writeHtml),
  'cli:pdf': request(writePdf),
  'cli:exec': request(execute),
}

const say = (text: string) => host.send('console-log', `[Tessaly] ${text}`)

function request<Values extends unknown[]>(work: (...values: Values) => Promise<unknown>) {
  return async (...values: Values): Promise<void> => {
    let succeeded = false
    try {
      refuseDialogs()
      if (!app.project.getProject()) throw new Error('There is no project.')
      succeeded = (await work(...values)) !== false
    } catch (error) {
      host.send('console-log', `[Error] ${textOf(error).trim().replace(/\s+/g, ' ')}`)
    }
    host.send('quit', succeeded ? 0 : 1)
  }
}

/** Nobody sees this window. A message fails the request that it is about, and so does a question. */
function refuseDialogs(): void {
  const fail = (message: string) => {
    throw new Error(message)
  }
  const failToAsk = () => fail('This needs an answer from a person.')
  Object.assign(app.dialogs, {
    ...{ showSimpleDialog: fail, showAlertDialog: fail, showInfoDialog: fail, showErrorDialog: fail },
    ...{ showConfirmDialog: fail, showSaveConfirmDialog: failToAsk },
    ...{ showModalDialogUsingTemplate: failToAsk, showOpenDialog: failToAsk, showSaveDialog: failToAsk },
  })
}

async function writeTexts(template: string, selector: string, output?: string | null): Promise<void> {
  const render = await loadRenderer()
  const elements = app.repository.select(selector)
  const contentOf = (element: Element) => render(files.readText(template), element, { filename: template })
  if (!output) forEach(elements, element => host.send('console-log', contentOf(element)))
  else {
    const pathOf = (element: Element) => renderPath(render, output, element)
    const isOne = !output.includes('<%') // a file with the last text
    writeFiles(elements, isOne ? () => output : freePaths(pathOf), (element, path) =>
      files.write(path, contentOf(element)),
    )
  }
  if (output !== STDOUT) say(`Total ${elements.length} files were generated`)
}

async function writeImages(format: string, selector: string, output?: string | null): Promise<void> {
  const render = await loadRenderer()
  const diagrams = selectDiagrams(selector)
  await readyToExport(diagrams)
  const pathOf = (diagram: Diagram) =>
    output ? renderPath(render, output, diagram) : fileNameOf(diagram, format)
  const { write } = imageFormats[format.toUpperCase() as ImageFormat]
  writeFiles(diagrams, freePaths(pathOf), write)
  if (output !== STDOUT) say(`Total ${diagrams.length} diagrams were exported`)
}

async function writeHtml(folder: string): Promise<void> {
  const command = 'html-export:export'
  if (!app.commands.commands[command]) throw new Error(`Command not found: ${command}`)
  files.makeFolder(folder)
  await app.commands.execute(command, folder)
  say(`HTML docs were exported on ${folder}`)
}

async function writePdf(selector: string, path: string, options: PdfOptions): Promise<void> {
  const { exportToPDF } = await import('../engine/export/pdf.js')
  makeFolderOf(path)
  await exportToPDF(selectDiagrams(selector), path, options)
  if (path !== STDOUT) say(`PDF document was exported as ${path}`)
}

/** Answers false when there is no such command. */
async function execute(id?: string | null, value?: unknown): Promise<boolean> {
  const problem = !id ? 'No command specified' : !app.commands.commands[id] && `Command not found: ${id}`
  if (problem) {
    say(problem)
    return false
  }
  await app.commands.execute(id!, value ?? undefined)
  await new Promise(resolve => setTimeout(resolve, 500)) // some commands go on without saying when they are done
  return true
}

const selectDiagrams = (selector: string): Diagram[] =>
  app.repository.select(selector).filter(each => each instanceof type.Diagram)

const makeFolderOf = (path: string) => files.makeFolder(dirname(path))

/** What fails for one element doesn't keep the others from their turn; it is told at the end. */
function forEach<Each>(elements: Each[], work: (element: Each) => void): void {
  const failures: string[] = []
  for (const element of elements) {
    try {
      work(element)
    } catch (error) {
      failures.push(textOf(error))
    }
  }
  const more = failures.length > 1 ? ` (and ${failures.length - 1} more)` : ''
  if (failures.length > 0) throw new Error(failures[0] + more)
}

function writeFiles<Each extends Element>(
  elements: Each[],
  pathOf: (element: Each) => string,
  write: (element: Each, path: string) => void,
): void {
  forEach(elements, element => {
    const path = pathOf(element)
    makeFolderOf(path)
    write(element, path)
    if (path !== STDOUT) say(path)
  })
}

/** Whoever has files written there wants nothing else between them. */
const STDOUT = '/dev/stdout'

type Render = Awaited<ReturnType<typeof loadRenderer>>

async function loadRenderer() {
  const { default: ejs } = await import('ejs')
  return (template: string, element: Element, options: object) =>
    ejs.render(template, { app, element, sanitizeFileName }, options)
}

function renderPath(render: Render, template: string, element: Element): string {
  return render(template.replaceAll('<%-', '<%='), element, asPath)
}

/** Names from a model may lead into folders, but never out of the one that the template names. */
const asPath = {
  escape: (value: unknown) =>
    String(value ?? '')
      .split('/')
      .map(sanitizeFileName)
      .filter(Boolean)
      .join('/'),
}

/** Elements of the same name give a file each, and long names are cut to fit. */
function freePaths<Each>(wantedPathOf: (element: Each) => string): (element: Each) => string {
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
    .split('/')
    .map((name, i, { length }) => fittingName(name, i === length - 1 ? ending : ''))
    .join('/')
