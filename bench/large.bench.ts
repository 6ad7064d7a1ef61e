/** Whether a large diagram feels like a small one: the same edits on both. */
import { benchCrowds } from './crowd.js'
import { report } from './measure.js'
import { startOnStage } from './stage.js'

const { page, stage } = await startOnStage<typeof import('./large-page.js')>('large-page')
/** So many times as long it may take on the large diagram, whatever the machine does beside. */
const most: Record<string, number> = {
  'rename a class': 8,
  'write its documentation': 8,
  'add an attribute': 3,
  'undo that': 8,
  'redo it': 4,
  'rename a type that a ninth of them name': 60,
  'find what lies under the mouse': 30,
  'select what lies in an area': 30,
  'add a sub-class, until it is seen': 9,
}

console.log('  2,000 classes in the program, with all panels')
for (const [edit, [large, small]] of Object.entries(await stage('timeEdits')))
  report(edit, large, `the same among 20 classes (${most[edit]} at most)`, small, most[edit])
console.log('  200 classes and 300 lines that hardly have room')
await benchCrowds(page, stage)
await page.close()
process.exit()
