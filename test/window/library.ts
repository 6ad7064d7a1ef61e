// node test/window/library.js draws the sample project with mouse and keys, and takes the picture for the README.
import path from 'node:path'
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
import { numbers, rows, Sample, spot } from '../support/sample.js'

/**
 * All that follows is one long session in a single window. Steps find things by the names and
 * places that earlier steps gave them, so their order can't be changed freely.
 */
const hand = await Sample.begin()
const { main } = hand

await hand.rename('Model', 'Domain')
await hand.press('#model-explorer .tree-text', 'Domain')
await main.key('ArrowRight')
await hand.rename('Main', 'Classes')
await hand.rename('Untitled', 'City Library')
await drawClasses()
await hand.addDiagram('Use Case Diagram', 'Use Cases')
// The new name also frees "Model1", which is looked for again after the component diagram is
// added.
await hand.rename('Model1', 'Use Cases')
await hand.drawNodes(useCases)
await hand.drawLines(useCaseLines)
await hand.doubleClick('Return a Copy')
// Control+Enter goes on to a further line of the quick edit, which then takes "overdue".
await hand.type('Return a Copy', 'Control+Enter')
await hand.type('overdue')
// The place in each row is skipped, and rows of other tools yield an empty list that flatMap
// drops, so only use cases are painted.
await hand.paint('#eaf1fb', ...rows(useCases).flatMap(([tool, , name]) => (tool === 'Use Case' ? name : [])))
await hand.addDiagram('Component Diagram', 'Components')
await hand.rename('Model1', 'Components')
await hand.drawNodes(components)
await hand.drawLines(componentLines)
await hand.straighten()
await hand.paint(
  '#eaf1fb',
  ...rows(components).flatMap(([tool, , name]) => (tool === 'Component' ? name : [])),
)
// The picture needs the saved file, whose path save answers, and the window must still be open.
await takePicture(await hand.save('library'))
await hand.end()

async function drawClasses(): Promise<void> {
  await hand.drawNodes(packages)
  for (const [place, name, about, attributes, operations] of rows(classes)) {
    const [x, y, width] = numbers(place)
    // The class is drawn 48 too low and then carried up: the grip at y + 56 ends at y + 8, which
    // brings the top to y.
    await hand.draw('Class', [x, y + 48], [x + width, y + 88])
    await fill(name, attributes, operations)
    await hand.drag([x + 16, y + 56], [x + 16, y + 24], [x + 16, y + 8]) // what moves over a package goes into it
    await hand.describe(about)
  }
  await hand.drawNodes(
    'Interface | 699 736 24 40 | Notifiable | Takes messages, such as that a work is back.',
  )
  await hand.drag([736, 748], [736, 730], [736, 708])
  await hand.doubleClick('Queue')
  await hand.press('#quick-edit-uml-add-template-parameter')
  await hand.type('T')
  await hand.click('Queue')
  await hand.drag([1006, 524], [990, 524], [975, 524])
  // The association class is added as a last row, after the lines of the list. It gets the name
  // AssociationClass1, by which it is opened next.
  await hand.drawLines(`${classLines}\n Association Class | Member | Copy`)
  await hand.doubleClick('AssociationClass1')
  await fill('Loan', '-borrowed: Date, -due: Date', 'renew()')
  await hand.drag('Loan', [600, 560], [572, 509])
  await hand.describe('A copy that a member has at home.')

  // The places in the bends hold for lines that are already straightened, so this has to come
  // first.
  await hand.straighten()
  await hand.bend(bends)
  for (const [place, text] of rows(multiplicities)) {
    await hand.doubleClick(spot(place))
    await hand.press('#quick-edit-uml-multiplicity')
    await main.type(text)
    await main.key('Enter')
  }
  // This line is reached by a point on it, since it has no name to be found by; the same point
  // serves for the steps below.
  await hand.doubleClick([204, 528])
  await hand.type('writes')
  await hand.click([204, 528])
  await main.key('Control+Shift+v')
  await hand.doubleClick([204, 528])
  await hand.press('#quick-edit-uml-end-order')
  await hand.press('#quick-edit-uml-end-order-dropdown button', 'Backward (End2 to End1)')
  await main.key('Escape')
  await hand.doubleClick([901, 620])
  await hand.press('#quick-edit-uml-add-template-parameter-substitution')
  await main.key('Escape')
  await hand.press('#property-formal')
  // Letters typed before the picker's input has the focus would go elsewhere.
  await main.until(() => document.querySelector('.element-picker-dialog input:focus'))
  await main.type('T')
  await main.until(() => document.querySelector('.element-picker-dialog .list-row'))
  await main.wheel('.element-picker-dialog .list-row', 0, 300)
  // The row called exactly "T" has to be in the page before it can be pressed, so the list is
  // scrolled and then watched.
  await main.until(() =>
    [...document.querySelectorAll('.element-picker-dialog .row-text')].some(row => row.textContent === 'T'),
  )
  await hand.press('.element-picker-dialog .list-row .row-text', 'T')
  await hand.press('.element-picker-dialog button', 'OK')
  await hand.setProperty('actual', 'Member')
  for (const name of ['Work', 'Person']) {
    await hand.click(name)
    await hand.press('#property-isAbstract')
  }
  // The pattern takes off a leading stereotype, as in "<<entity>> Book", which leaves "Book". Loan
  // is no row of the classes and is therefore added by hand.
  await hand.paint('#eaf1fb', ...rows(classes).map(([, name]) => name.replace(/<.*> /, '')), 'Loan')
}

/** Types the lines of a new class, whose quick edit is open. */
async function fill(name: string, attributes: string, operations = ''): Promise<void> {
  // Only the last text ends with Enter; the others open a further line. Texts are compared by
  // value, so none of the earlier ones may equal the last.
  const write = async (texts: string[]) => {
    for (const text of texts) await hand.type(text, text === texts.at(-1) ? 'Enter' : 'Control+Enter')
  }
  // An empty string would split into one empty attribute, hence the check. For Loan this writes
  // three lines: the name, "-borrowed: Date" and "-due: Date".
  await write([name, ...(attributes ? attributes.split(', ') : [])])
  if (!operations) return
  // The class is found on the diagram by its bare name, but the whole name is typed again,
  // stereotype included, so that nothing of it is lost on the way to the operations.
  await hand.doubleClick(name.replace(/<.*> /, ''))
  await hand.type(name, 'Control+Shift+Enter')
  // The operations go in as one text and are not split at commas as the attributes are.
  await write([operations])
}

/** Of the window as it is when somebody works on the saved project. */
async function takePicture(file: string): Promise<void> {
  await main.menu('View', 'Toolbar')
  // Loading the file anew gives the window the state of a freshly opened project. The page
  // function answers nothing, so the result of load isn't sent back.
  await main.run(file => void app.project.load(file), file)
  await hand.click('Loan')
  await main.key('Control+e')
  // The picture shall show the properties of Loan, so it waits until their name field is there.
  await main.until(() => document.querySelector('#property-name'))
  await main.screenshot(path.join(import.meta.dirname, '../../docs/window.png'))
}
