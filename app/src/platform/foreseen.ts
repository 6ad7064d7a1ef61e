import { files } from './files-node.js'
import type { Foreseen } from './host.js'

/** What a page may ask of the files: the call and its values. */
export type Question = [call: 'exists' | 'makeFolder' | 'readText' | 'tree', ...values: unknown[]]

/** The answers by their questions. */
export const foresee = (questions: Question[]): Record<string, Foreseen> =>
  Object.fromEntries(questions.map(question => [JSON.stringify(question), answerTo(question)]))

function answerTo([call, ...values]: Question): Foreseen {
  try {
    return { answer: (files[call] as (...values: unknown[]) => unknown)(...values) }
  } catch (error) {
    const { message, code } = error as NodeJS.ErrnoException
    return { fault: { message, code } }
  }
}
