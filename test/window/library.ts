// node test/window/library.js draws the sample project with mouse and keys, and takes the picture for the README.
import { rmSync } from 'node:fs'
import path from 'node:path'
import { Drafter, type Spot } from '../support/drafter.js'
import { startProgram } from '../support/driver.js'
import {
  bends,
  classes,
  classLines,
  componentLines,
  components,
  multiplicities,
  packages,
  useCaseLines,
  useCases,
} from '../support/library-drawing.js'

const file = path.join(import.meta.dirname, '../../samples/library.mdj')

const main = await startProgram()
const hand = new Drafter(main)
const nothing: Spot = [1040, 826]

await main.window.setBounds({ left: 0, top: 0, width: 1600, height: 920 })

await rename('Model', 'Domain')
await hand.press('#model-explorer .tree-text', 'Domain')
await main.key('ArrowRight')
await rename('Main', 'Classes')
await rename('Untitled', 'City Library')
await drawClasses()
await addDiagram('Use Case Diagram', 'Use Cases')
await drawNodes(useCases)
await drawLines(useCaseLines)
await hand.doubleClick('Return a Copy')
await hand.type('Return a Copy', 'Control+Enter')
await hand.type('overdue')
await paint(...rows(useCases).flatMap(([tool, , name]) => (tool === 'Use Case' ? name : [])))
await addDiagram('Component Diagram', 'Components')
await drawNodes(components)
await drawLines(componentLines)
await straighten()
await paint(...rows(components).flatMap(([tool, , name]) => (tool === 'Component' ? name : [])))
await main.key('Control+s')
rmSync(file, { force: true })
await main.answer('Save', file)
await main.until(() => !app.repository.isModified())
await takePicture()
console.log(main.errors)
await main.close()
process.exit()

function rows(text: string): string[][] {
  return text
    .trim()
    .split('\n')
    .map(row => row.split('|').map(part => part.trim()))
}

function numbers(text: string): number[] {
  return text.split(' ').map(Number)
}

/** Two numbers are a point, everything else a name. */
function spot(text: string): Spot {
  const [x, y] = numbers(text)
  return y === undefined || Number.isNaN(x + y) ? text : [x, y]
}

async function drawNodes(nodes: string): Promise<void> {
  for (const [tool, place, name, about] of rows(nodes)) {
    const [x, y, width, height] = numbers(place)
    await hand.draw(tool, [x, y], [x + width, y + height])
    await hand.type(name)
    await describe(about)
  }
}

async function drawLines(lines: string): Promise<void> {
  for (const [tool, from, to] of rows(lines)) {
    await hand.draw(tool, spot(from), spot(to))
    if (/Class|Containment/.test(tool)) continue // has no name to type
    await main.until(() => document.querySelector('#quick-edit input:focus'))
    await main.key('Escape')
  }
}

async function drawClasses(): Promise<void> {
  await drawNodes(packages)
  for (const [place, name, about, attributes, operations] of rows(classes)) {
    const [x, y, width] = numbers(place)
    await hand.draw('Class', [x, y + 48], [x + width, y + 88])
    await fill(name, attributes, operations)
    await hand.drag([x + 16, y + 56], [x + 16, y + 24], [x + 16, y + 8]) // what moves over a package goes into it
    await describe(about)
  }
  await drawNodes('Interface | 992 536 24 40 | Notifiable | Takes messages, such as that a work is back.')
  await hand.drag([1029, 548], [1029, 590], [1029, 612])
  await hand.doubleClick('Queue')
  await hand.press('#quick-edit-uml-add-template-parameter')
  await hand.type('T')
  await hand.click('Queue')
  await hand.drag([884, 748], [900, 748], [925, 748])
  await drawLines(`${classLines}\n Association Class | Member | Copy`)
  await hand.doubleClick('AssociationClass1')
  await fill('Loan', '-borrowed: Date, -due: Date', 'renew()')
  await hand.drag('Loan', [600, 700], [627, 655])
  await describe('A copy that a member has at home.')

  await straighten()
  for (const [from, to] of rows(bends)) {
    await hand.click(spot(from))
    await hand.drag(spot(from), spot(to))
  }
  for (const [place, text] of rows(multiplicities)) {
    await hand.doubleClick(spot(place))
    await hand.press('#quick-edit-uml-multiplicity')
    await main.type(text)
    await main.key('Enter')
  }
  await hand.doubleClick([236, 121])
  await hand.type('writes')
  await hand.click([236, 121])
  await main.key('Control+Shift+v')
  await hand.doubleClick([236, 121])
  await hand.press('#quick-edit-uml-end-order')
  await hand.press('#quick-edit-uml-end-order-dropdown button', 'Forward (End1 to End2)')
  await main.key('Escape')
  await hand.doubleClick([850, 746])
  await hand.press('#quick-edit-uml-add-template-parameter-substitution')
  await main.key('Escape')
  await hand.press('#property-formal')
  await main.until(() => document.querySelector('.element-picker-dialog input:focus'))
  await main.type('T')
  await main.until(() => document.querySelector('.element-picker-dialog .list-row'))
  await main.wheel('.element-picker-dialog .list-row', 0, 300)
  await hand.press('.element-picker-dialog .list-row .row-text', 'T')
  await hand.press('.element-picker-dialog button', 'OK')
  await setProperty('actual', 'Member')
  for (const name of ['Work', 'Person']) {
    await hand.click(name)
    await hand.press('#property-isAbstract')
  }
  await hand.drag([757, 396], [753, 396], [749, 396])
  await hand.drag([502, 560], [498, 560], [493, 560])
  await paint(...rows(classes).map(([, name]) => name.replace(/<.*> /, '')), 'Loan')
}

/** Types the lines of a new class, whose quick edit is open. */
async function fill(name: string, attributes: string, operations = ''): Promise<void> {
  const write = async (texts: string[]) => {
    for (const text of texts) await hand.type(text, text === texts.at(-1) ? 'Enter' : 'Control+Enter')
  }
  await write([name, ...(attributes ? attributes.split(', ') : [])])
  if (!operations) return
  await hand.doubleClick(name.replace(/<.*> /, ''))
  await hand.type(name, 'Control+Shift+Enter')
  await write([operations])
}

async function describe(about: string): Promise<void> {
  await hand.press('#documentation')
  await main.type(about)
}

/** Lets all lines run at right angles. */
async function straighten(): Promise<void> {
  await hand.click(nothing)
  await main.key('Control+a')
  await main.key('Control+l')
}

async function paint(...names: string[]): Promise<void> {
  await hand.click(nothing)
  for (const name of names) await hand.click(name, 'Shift')
  await main.key('Control+Shift+i')
  await hand.press('.color-dialog input')
  await main.key('Control+a')
  await main.type('#eaf1fb')
  await hand.press('.color-dialog button', 'OK')
  await main.until(() => !document.querySelector('.color-dialog'))
  await hand.click(nothing)
}

async function setProperty(name: string, text: string): Promise<void> {
  await hand.press(`#property-${name}`)
  await main.key('Control+a')
  await main.type(text)
  await main.key('Enter')
}

async function rename(before: string, name: string): Promise<void> {
  await hand.press('#model-explorer .tree-text', before)
  await main.until(name => (app.selections.getSelected() as any)?.name === name, before)
  await setProperty('name', name)
}

/** A diagram for which nothing is selected gets a model of its own. */
async function addDiagram(kind: string, name: string): Promise<void> {
  await hand.click(nothing)
  const before = await main.run(() => app.diagrams.getCurrentDiagram()!._id)
  await main.menu('Model', 'Add Diagram', kind)
  await main.until(before => app.diagrams.getCurrentDiagram()!._id !== before, before)
  await setProperty('name', name)
  await rename('Model1', name)
}

/** Of the window as it is when somebody works on the saved project. */
async function takePicture(): Promise<void> {
  await main.menu('View', 'Toolbar')
  await main.run(file => void app.project.load(file), file)
  await hand.click('Loan')
  await main.key('Control+e')
  await main.until(() => document.querySelector('#property-name'))
  await main.screenshot(path.join(import.meta.dirname, '../../docs/window.png'))
}
