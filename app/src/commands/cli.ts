// Requests of the command line. The host has opened this window unseen, for one request only. It prints the lines
// sent as "console-log", and ends the program with the status that comes with "quit".
import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import { textOf } from '../core/error-text.js'
import { imageFormats, readyToExport } from '../engine/export/diagram-image.js'
import type { ImageFormat } from '../engine/export/image-formats.js'
import { inFolder, loadRenderer, renderPath } from '../engine/export/output-paths.js'
import type { PdfOptions } from '../engine/export/pdf.js'
import {
  failWith,
  forEach,
  freePaths,
  makeFolderOf,
  STDOUT,
  writeDiagrams,
  writeFiles,
} from '../engine/export/requested-files.js'
import { lostLetters } from '../engine/lost-letters.js'
import { unusedParts } from '../engine/reporting.js'
import type { CommandTable } from '../notation/command-table.js'
import { files } from '../platform/files.js'
import { host } from '../platform/host.js'

/**
 * These entries have no title, unlike those of the menus' commands. Each function is wrapped by
 * `request`, which reports the outcome and ends the program.
 */
export const cliCommands: CommandTable = {
  'cli:ejs': request(writeTexts),
  'cli:image': request(writeImages),
  'cli:html': request(writeHtml),
  'cli:pdf': request(writePdf),
  'cli:exec': request(execute),
}

/**
 * Line breaks count as white space, so "a\n  b" becomes "a b" and one message stays one line of
 * output.
 */
const inOneLine = (text: unknown) => String(text).trim().replace(/\s+/g, ' ')
const say = (text: string) => host.send('console-log', `[Tessaly] ${text}`)

/**
 * Wraps the work of a command so that the program ends with a status in either case. Whatever is
 * thrown while preparing or working is printed as one line and gives 1. The message "quit" stands
 * after the catch, so failures reach it too; without it, the unseen window would stay open.
 */
function request<Values extends unknown[]>(work: (...values: Values) => Promise<unknown>) {
  return async (...values: Values): Promise<void> => {
    let succeeded = false
    try {
      await app.extensionLoader?.initialized()
      refuseDialogs()
      if (!app.project.getProject()) throw new Error('There is no project.')
      // Parts of the project that could not be used are reported on a channel of their own and
      // don't fail the request.
      if (app.project.skipped.size > 0)
        host.send('console-error', `[Tessaly] ${unusedParts(app.project.skipped)}`)
      // Only a literal false counts as failure. Work that answers undefined, as most functions
      // here do, has succeeded.
      succeeded = (await work(...values)) !== false
    } catch (error) {
      host.send('console-log', `[Error] ${inOneLine(textOf(error))}`)
    }
    host.send('quit', succeeded ? 0 : 1)
  }
}

/** Nobody sees this window. Information is printed; any other message fails the request, and so does a question. */
function refuseDialogs(): void {
  // The error is thrown inside the dialog call, so it travels up through the code that wanted the
  // dialog and ends in the catch of `request`.
  const fail = (message: string) => {
    throw new Error(message)
  }
  const failToAsk = () => fail('This needs an answer from a person.')
  const print = (message: string) => {
    say(inOneLine(message))
    return 'ok'
  }
  // The methods are replaced on the dialog manager shared by the whole window and are not
  // restored, so code called later in the request meets them as well.
  Object.assign(app.dialogs, {
    ...{ showSimpleDialog: print, showInfoDialog: print },
    ...{ refuse: fail, showAlertDialog: fail, showErrorDialog: fail, showConfirmDialog: fail },
    ...{ showSaveConfirmDialog: failToAsk },
    ...{ showModalDialogUsingTemplate: failToAsk, showOpenDialog: failToAsk, showSaveDialog: failToAsk },
  })
}

async function writeTexts(template: string, selector: string, output?: string | null): Promise<void> {
  const render = await loadRenderer()
  // This has to precede the first rendering, because EJS asks its file loader as soon as a
  // template includes another.
  await protectIncluded()
  const elements = app.repository.select(selector)
  const contentOf = (element: Element) => render(readTemplate(template), element, { filename: template })
  if (!output) forEach(elements, element => host.send('console-log', contentOf(element)))
  else {
    const pathOf = (element: Element) => renderPath(render, output, element, 'output.txt')
    // A path with an EJS tag is rendered for each element and goes through `freePaths`. A plain
    // one, such as "all.txt", is meant to be the same each time, so it must not be made distinct.
    const isOne = !output.includes('<%') // a file with the last text
    const write = (element: Element, path: string) => files.write(path, contentOf(element))
    writeFiles(elements, isOne ? pathOf : freePaths(pathOf), write, say)
  }
  // When the texts themselves go to standard output, a closing message would mix with them.
  if (output !== STDOUT) say(`Total ${elements.length} files were generated`)
}

/** One in another encoding would write texts without some of their letters. */
function readTemplate(path: string): string {
  const text = files.readText(path)
  if (lostLetters(path, text).elements > 0) throw new Error(`${path} isn't in UTF-8.`)
  return text
}

/** Templates that the given one includes are read by this request, too. */
async function protectIncluded(): Promise<void> {
  const { default: ejs } = await import('ejs')
  const texts = new Map<string, string>()
  ejs.fileLoader = path => {
    // The loader is asked again for each element that is rendered. With the map, a header included
    // for 100 elements is protected, read and checked once.
    if (!texts.has(path)) {
      files.protect(path)
      texts.set(path, readTemplate(path))
    }
    return texts.get(path)!
  }
}

async function writeImages(format: ImageFormat, selector: string, output?: string | null): Promise<void> {
  const diagrams = selectDiagrams(selector)
  await readyToExport(diagrams)
  await writeDiagrams(diagrams, format, output, imageFormats[format].write, say)
}

async function writeHtml(folder: string): Promise<void> {
  const command = 'html-export:export'
  // Looking for the command first makes the request fail before a folder has been created for
  // nothing.
  if (!app.commands.commands[command]) throw new Error(`Command not found: ${command}`)
  files.makeFolder(folder)
  await app.commands.execute(command, folder)
  say(`HTML docs were exported on ${folder}`)
}

async function writePdf(selector: string, output: string, options: PdfOptions): Promise<void> {
  const { exportToPDF } = await import('../engine/export/pdf.js')
  const diagrams = selectDiagrams(selector)
  // An empty selection fails here, before the folder of the output is made.
  if (diagrams.length === 0) throw new Error(`No diagram was found by ${selector}`)
  const path = inFolder(output, 'output.pdf')
  makeFolderOf(path)
  await exportToPDF(diagrams, path, options)
  if (path !== STDOUT) say(`PDF document was exported as ${path}`)
}

/** Answers false when there is no such command. */
async function execute(id?: string | null, value?: unknown): Promise<boolean> {
  // The chain yields a message or something falsy: no id gives the first text, an unknown id the
  // second, and a known one gives false. The last line of defence is this check, since `id!` below
  // relies on it.
  const problem = !id ? 'No command specified' : !app.commands.commands[id] && `Command not found: ${id}`
  if (problem) {
    say(problem)
    return false
  }
  // A set keeps a failure that is both shown as a toast and thrown with the same message from
  // being listed twice.
  const failures = new Set<string>()
  const stop = new AbortController()
  app.toast.error = message => void failures.add(message)
  // The controller itself serves as the listener options, because it has a property `signal`. One
  // call of `abort` therefore removes both listeners.
  addEventListener('error', ({ error }) => error && failures.add(textOf(error)), stop)
  addEventListener('unhandledrejection', ({ reason }) => failures.add(textOf(reason)), stop)
  // A null from the command line becomes undefined, so that default values of the command's
  // parameters take effect.
  await app.commands.execute(id!, value ?? undefined)
  await new Promise(resolve => setTimeout(resolve, 500)) // some commands go on without saying when they are done
  stop.abort()
  failWith([...failures])
  return true
}

const selectDiagrams = (selector: string): Diagram[] =>
  app.repository.select(selector).filter(each => each instanceof type.Diagram)
