// Elements are changed by typing the line that describes them. A notation says in a grammar how its lines are read.
import peggy from 'peggy'
import { valueAt } from '../core/property-path.js'
import type { Command } from '../engine/command-manager.js'
import { files } from '../platform/files.js'

/** What a quick edit's text field hands over. A command refuses the text by setting the result to false. */
export interface TypedText {
  value: string
  model: any
  /** The way from the model to the element that is meant: "end1". */
  'set-model'?: string
  result?: boolean
}

/** Answers how lines are read that follow a grammar, written in one file or in several. Each is read when needed. */
export function grammar(...addresses: URL[]): (text: string) => any {
  let parser: peggy.Parser | undefined
  return text => {
    parser ??= peggy.generate(addresses.map(textOf).join('\n'))
    return parser.parse(text)
  }
}

const textOf = (address: URL) => files.readText(files.pathOf(address.href)!)

/** A command for text fields. Whatever the grammar doesn't know stays in the field, and nothing changes. */
export function textCommand<Parsed>(
  parse: (text: string) => Parsed,
  write: (element: any, parsed: Parsed) => void,
): Command {
  return (options: TypedText) => {
    const { value, model, 'set-model': path } = options
    try {
      write(path ? valueAt(model, path) : model, parse(value))
    } catch (error) {
      options.result = false
      if (isSyntaxError(error)) app.toast.error(explain(value.slice(error.location.start.offset)))
      else console.error(error)
    }
  }
}

const isSyntaxError = (error: any): error is peggy.parser.SyntaxError => error.name === 'SyntaxError'

const explain = (rest: string) =>
  rest
    ? `"${rest}" is not understood here. The Properties take any text as a name.`
    : 'Something is missing here.'
