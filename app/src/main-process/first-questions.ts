import type { Question } from '../platform/foreseen.js'

/**
 * What every window asks of the files until it is ready. It has the answers from the beginning, and needn't wait for each;
 * a question that is missing here is asked when it comes up.
 */
export const firstQuestions = (program: string, user: string): Question[] => [
  ['readText', `${program}/package.json`],
  ['tree', `${program}/src/static/html-contents`, 1],
  ['tree', `${program}/resources/default`, 2],
  ['tree', `${program}/resources/fonts`, 2],
  ['exists', `${user}/fonts`],
  ['exists', `${user}/keymap.json`],
  ['makeFolder', `${user}/extensions/user`],
  ['makeFolder', `${user}/extensions/disabled`],
  ['tree', `${program}/extensions/essential`, 3],
  ['tree', `${program}/extensions/default`, 3],
  ['tree', `${program}/extensions/dev`, 3],
  ['tree', `${user}/extensions/user`, 3],
]
