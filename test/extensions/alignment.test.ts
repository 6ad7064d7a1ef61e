/*
 * Runs the alignment extension's commands on drawn diagrams and compares the resulting positions,
 * sizes and stacking order. The extension is initialised once against a hand-made app with a real
 * command manager and selection manager. Each test then sets the current diagram, selects views
 * and executes a command by its id. Drawings and expected results are written in a small text
 * notation, so a case reads as before and after.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { CommandManager } from 'tessaly/engine/command-manager.js'
import { SelectionManager } from 'tessaly/engine/selection-manager.js'
import { init } from '../../app/extensions/default/alignment/main.js'
import { draw } from '../support/draw.js'
import { loadNotation, sketch } from '../support/model.js'
import { TestProject } from '../support/project.js'

await loadNotation(sketch)
await loadNotation('sysml')

const project = new TestProject()
const selections = new SelectionManager()
/**
 * Collects every enabled value sent to the menu; the last one is the current state.
 */
const states: unknown[] = []
/**
 * Read anew at each call of getCurrentDiagram, so a test switches diagrams by assigning this
 * variable.
 */
let diagram: () => any
Object.assign(app, {
  engine: project.engine,
  commands: new CommandManager(),
  selections,
  diagrams: { getCurrentDiagram: () => diagram?.() ?? null, repaint() {} },
  menu: { updateStates: (_visible: unknown, enabled: object) => states.push(...Object.values(enabled)) },
  on() {},
})
// Has to come after app is filled in, because from here on the extension's commands can be
// executed by name.
init()

/** Draws, selects the views named, runs the command and answers the boxes of all. */
function run(command: string, drawing: string, selected: string): string {
  const view = draw(project.root, drawing)
  diagram = view
  selections.selectViews(selected.split(' ').map(view))
  app.commands.execute(`alignment:${command}`)
  // Called without a name, view gives the diagram itself; with a name it gives the view of that
  // element.
  return view()
    .ownedViews.map(
      ({ model, left, top, width, height }: any) => `${model.name} ${left},${top} ${width}x${height}`,
    )
    .join('; ')
}

test('selected nodes are aligned, spaced and sized with each other', () => {
  // Centering uses the whole extent: A and B reach from 0 to 101, the middle is 50.5, so A goes to
  // 40.5, rounded to 41, and B to 40. Spacing keeps the outer boxes: 120 less 40 for three boxes
  // leaves two gaps of 40, which puts C at 50. Two boxes have nothing between them and stay. Equal
  // sizes take the largest.
  for (const [command, drawing, expected] of [
    ['align-left', 'Box A 10,0 20x10; Box B 5,20 30x10', 'A 5,0 20x10; B 5,20 30x10'],
    ['align-right', 'Box A 80,0 20x10; Box B 100,20 50x10', 'A 130,0 20x10; B 100,20 50x10'],
    ['align-center', 'Box A 0,0 20x10; Box B 80,20 21x10', 'A 41,0 20x10; B 40,20 21x10'],
    ['align-top', 'Box A 0,7 20x10; Box B 80,20 20x10', 'A 0,7 20x10; B 80,7 20x10'],
    ['align-bottom', 'Box A 0,7 20x10; Box B 80,20 20x10', 'A 0,20 20x10; B 80,20 20x10'],
    ['align-middle', 'Box A 0,0 10x20; Box B 20,80 10x21', 'A 0,41 10x20; B 20,40 10x21'],
    [
      'space-equally-horizontally',
      'Box A 100,0 20x9; Box B 0,1 10x9; Box C 15,2 10x9',
      'A 100,0 20x9; B 0,1 10x9; C 50,2 10x9',
    ],
    [
      'space-equally-vertically',
      'Box A 0,0 9x10; Box B 1,15 9x10; Box C 2,100 9x20',
      'A 0,0 9x10; B 1,50 9x10; C 2,100 9x20',
    ],
    ['space-equally-vertically', 'Box A 0,0 9x10; Box B 1,5 9x10', 'A 0,0 9x10; B 1,5 9x10'],
    ['set-width-equally', 'Box A 0,0 10x30; Box B 50,0 20x15', 'A 0,0 20x30; B 50,0 20x15'],
    ['set-height-equally', 'Box A 0,0 10x30; Box B 50,0 20x15', 'A 0,0 10x30; B 50,0 20x30'],
    ['set-size-equally', 'Box A 0,0 10x30; Box B 50,0 20x15', 'A 0,0 20x30; B 50,0 20x30'],
  ]) {
    // The selection is read from the capitals in the expected text, so all boxes of the drawing
    // are selected.
    const names = expected.match(/[A-C]/g)!.join(' ')
    assert.equal(run(command, drawing, names), expected, command)
  }
})

test('what lies in a group moves with it, and so do the lines in it; what is selected itself has its own place', () => {
  const drawing = 'Group G 100,50 300x200; Box A 150,80 in G; Box B 250,180 in G; Line A B; Box X 20,300'
  const view = draw(project.root, drawing)
  diagram = view
  // The line gets bends of its own, so the test can show that inner points move along and not just
  // the ends.
  view('A→B').points.__read('160:90;160:190;260:190')
  const places = () => [view('G'), view('A'), view('B')].map(({ left, top }) => `${left},${top}`).join(' ')
  const align = (...names: string[]) => {
    selections.deselectAll()
    selections.selectViews(names.map(view))
    project.edit(() => app.commands.execute('alignment:align-left'))
  }
  align('X', 'G')
  // G goes from 100 to 20, and A, B and the line's points move by the same -80: 150 becomes 70,
  // and 250 becomes 170.
  assert.equal(places(), '20,50 70,80 170,180')
  assert.equal(view('A→B').points.__write(), '80:90;80:190;180:190')
  // Brings the drawing back to its first positions for the second case.
  project.repository.undo()
  align('X', 'A', 'G')
  // A is selected too and is aligned to 20 itself, not shifted to 70; B isn't selected and still
  // follows G by -80.
  assert.equal(places(), '20,50 20,80 170,180')
})

test('what sits on the border of a selected group keeps its place there; alone it is arranged like others', () => {
  // P and Q reach from 90 to 110 and so straddle the right border of G at 100.
  const drawing = 'Group G 0,50 100x100; Box P 90,80 20x20 in G; Box Q 90,120 20x20 in G; Box X 200,20 20x200'
  // With G selected, P moves by G's own -30, from 80 to 50, instead of going to the common top at
  // 20, and it keeps its height of 20 when heights are made equal. With just P and Q selected,
  // both go to 80.
  for (const [command, selected, expected] of [
    ['align-top', 'G P Q X', 'G 0,20 100x100; P 90,50 20x20; Q 90,90 20x20; X 200,20 20x200'],
    ['set-height-equally', 'G P Q', 'G 0,50 100x100; P 90,80 20x20; Q 90,120 20x20; X 200,20 20x200'],
    ['align-top', 'P Q', 'G 0,50 100x100; P 90,80 20x20; Q 90,80 20x20; X 200,20 20x200'],
  ])
    assert.equal(run(command, drawing, selected), expected)
})

test('ports and parameters that are arranged with their hosts stay at the border', () => {
  // The path is relative, so the tests must be run from the folder that holds samples.
  project.manager.loadFromJson(readFileSync('samples/espresso.mdj', 'utf8'))
  for (const [name, kinds, command] of [
    ['Time to Heat Up', /Constraint/, 'align-left'],
    ['Water Circuit', /Port|Part/, 'set-height-equally'],
  ] as const) {
    const shown: any = project.repository.find(each => each instanceof type.Diagram && each.name === name)
    diagram = () => shown
    selections.selectViews(shown.ownedViews.filter((view: any) => kinds.test(view.getClassName())))
    const before = project.text()
    app.commands.execute(`alignment:${command}`)
    // Comparing the text of the whole project catches any shift, including that of views that
    // weren't selected.
    assert.equal(project.text(), before, name)
  }
})

test('views go to the back and to the front in the order of their selection', () => {
  // Cuts positions and sizes out of the result, leaving just the names. Later names lie further to
  // the front.
  const order = (command: string, selected: string) =>
    run(command, 'Box X 0,0; Box A 0,0; Box Y 0,0; Box B 0,0', selected).replace(/ [\dx,]+ [\dx]+;?/g, '')
  assert.equal(order('send-to-back', 'A B'), 'A B X Y')
  assert.equal(order('bring-to-front', 'A B'), 'X Y A B')
  assert.equal(order('bring-to-front', 'B A'), 'X Y B A')
  // Undoes the last run alone, since each run makes its own drawing; this one has to return to X A
  // Y B.
  project.repository.undo()
  assert.deepEqual(
    diagram().ownedViews.map((view: any) => view.model.name),
    ['X', 'A', 'Y', 'B'],
  )
})

test('labels stay beside what they belong to, and the menu needs a selection', () => {
  const view = draw(project.root, 'Box A 50,0; Box B 90,40; Line A B')
  diagram = view
  const { nameLabel } = view('A→B')
  // At 10 the label would be the leftmost of the selection. The boxes still align to 50, so it
  // neither moves nor counts towards the edge.
  nameLabel.left = 10
  selections.selectViews([view('A'), view('B'), nameLabel])
  app.commands.execute('alignment:align-left')
  assert.deepEqual([view('A').left, view('B').left, nameLabel.left], [50, 50, 10])
  selections.deselectAll()
  assert.equal(states.at(-1), false)
  // A line is no node to be aligned, yet selecting it is enough to enable the menu.
  selections.selectViews([view('A→B')])
  assert.equal(states.at(-1), true)
})
