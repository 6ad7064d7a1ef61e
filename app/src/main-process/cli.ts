/** Requests from a terminal: `tessaly image model.mdj -f svg`. */
import { existsSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { Command, Option } from 'commander'
import { formatNames } from '../engine/export/image-formats.js'
import { files } from '../platform/files.js'
import { hasExtensions } from './additions.js'
import type { Application } from './application.js'
import { runCompiled } from './compiled-script.js'
import { tellInLines } from './complaints.js'
import { folderForRequest } from './request-folder.js'
import { sendToWindow } from './window-request.js'

interface Request {
  help: string
  options: Option[]
  /** What the window's command takes of the options. */
  values: (options: any) => unknown[]
}

const option = (flags: string, help: string, value?: unknown) => new Option(flags, help).default(value)
const selectDiagrams = option('-s, --select <selector>', 'query to select diagrams', '@Diagram')
const isTrue = (text: string) => text !== 'false'

/** Each is carried out by the window's command "cli:…" of the same name. */
const requests: Record<string, Request> = {
  ejs: {
    help: 'generates codes with ejs template',
    options: [
      option('-t, --template <file>', 'template file (.ejs) to apply').makeOptionMandatory(),
      option('-o, --output <file>', 'output file', 'output.txt'),
      option('-s, --select <selector>', 'query to select elements', '@Project'),
    ],
    values: ({ template, select, output }) => [template, select, output],
  },
  image: {
    help: 'export diagram images',
    options: [
      option('-f, --format <format>', 'image file format', 'png').choices(formatNames),
      option('-o, --output <file>', 'output file'),
      selectDiagrams,
    ],
    values: ({ format, select, output }) => [format, select, output],
  },
  html: {
    help: 'export HTML docs',
    options: [option('-o, --output <folder>', 'output path', './html-docs')],
    values: ({ output }) => [output],
  },
  pdf: {
    help: 'export diagrams as PDF',
    options: [
      option('-o, --output <file>', 'output file', 'output.pdf'),
      selectDiagrams,
      option('-z, --size <size>', 'page size', 'A4'),
      option('-l, --layout <layout>', 'page layout', 'landscape').choices(['landscape', 'portrait']),
      option('-n, --showname [boolean]', 'show diagram name', true).argParser(isTrue),
    ],
    values: ({ select, output, size, layout, showname }) => [
      select,
      output,
      { size, layout, showName: showname },
    ],
  },
  exec: {
    help: 'execute a command',
    options: [
      option('-c, --command <id>', 'command id to execute', null),
      option('-a, --arg <value>', 'argument for the command', null),
    ],
    values: ({ command, arg }) => [command, arg],
  },
}

/**
 * The program that carries the request out starts only when everything is in order. An option that may stand without a
 * value never takes the file's name for one.
 */
export async function handle(
  values: string[],
  userPath: string,
  start: (userPath: string) => Promise<Application>,
): Promise<void> {
  const { version } = JSON.parse(readFileSync(path.join(import.meta.dirname, '../../package.json'), 'utf8'))
  const program = new Command('tessaly')
    .usage('<cmd> [args]')
    .version(version, '--version')
    .showHelpAfterError()
    .helpCommand(false) // "help" is the name of a file, like every other word
  for (const [name, { help, options, values }] of Object.entries(requests)) {
    const command = program.command(name).description(help).argument('<file>', 'model file (.mdj) to load')
    for (const each of options) command.addOption(each)
    command.action(async (file, given) => {
      if (areMissing(file, given.template)) return
      process.stdout.on('error', ({ code, message }: NodeJS.ErrnoException) => {
        if (code !== 'EPIPE') process.stderr.write(`[Error] ${message}\n`) // else whoever reads it has seen enough
        process.exit(1)
      })
      const complaints = tellInLines()
      const folder = folderForRequest(userPath)
      if (name === 'image' && given.format === 'svg') {
        const joined = path.join(import.meta.dirname, '../../.joined/svg-request.cjs') // quicker than many modules
        const { writeWithoutWindow }: typeof import('./svg-request.js') = existsSync(joined)
          ? runCompiled(joined).exports
          : await import('./svg-request.js')
        if (await writeWithoutWindow(file, given.select, given.output, folder)) return
        complaints.clear() // the window finds the same
      }
      for (const each of [file, given.template]) if (each) files.protect(each, name === 'exec')
      // A command of somebody else's may need any part of the window, and so may their extensions.
      const onlyModel = name !== 'exec' && !hasExtensions(folder)
      const parameters = { fileToOpen: path.resolve(file), hide: true, onlyModel }
      sendToWindow(await start(folder), parameters, `cli:${name}`, values(given))
    })
  }
  const complete = values.flatMap((value, index) =>
    /^(-n|--showname)$/.test(value) && !/^(true|false)$/.test(values[index + 1]) ? [value, 'true'] : value,
  )
  await program.parseAsync(values.includes('--version') ? ['--version'] : complete, { from: 'user' })
}

function areMissing(...files: (string | undefined)[]): boolean {
  const missing = files.find(each => each && !existsSync(each))
  if (!missing) return false
  console.log('[Error] File not found: ', missing)
  process.exitCode = 1
  return true
}
