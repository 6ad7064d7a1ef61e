// node test/window/web-shop.js draws an order in a web shop with mouse and keys.
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import { Sample } from '../support/sample.js'

const hand = await Sample.begin()
const { main } = hand
/**
 * The selected row of the explorer, which is where an element is picked up to be carried onto a
 * diagram.
 */
const chosen = '#model-explorer [aria-selected="true"]'

await hand.rename('Untitled', 'Web Shop')
await hand.press('#model-explorer .tree-text', 'Model')
await hand.add('Actor', 'Customer')
await hand.addDiagram('Sequence Diagram', 'Order')
await hand.remove('Main')
// A function declaration can be called before its place in the module is reached, unlike a
// constant.
await choose('Customer')
// Carrying the actor onto the diagram creates a lifeline, which is then found as Lifeline1 and
// given a name with its type.
await main.carry([chosen, { x: 244, y: 160 }])
await hand.doubleClick('Lifeline1')
await hand.type('anna: Customer')
// A row holds the tool, then left, top, width and height, then the name. The middle of a lifeline
// is where its messages end: 224 + 96 / 2 = 272 for the shop, and 432, 592 and 752 for the others.
await hand.drawNodes(`
  Lifeline | 224 40 96 640 | shop: Shop
  Lifeline | 384 40 96 300 | cart: Cart
  Lifeline | 544 40 96 640 | bank: Bank
  Lifeline | 704 40 96 420 | order: Order`)
// Here the two middle columns are the start and the end of the line. Messages must be drawn from
// top to bottom at growing heights to read in order.
await hand.drawLines(`
  Message | 88 136 | 272 136 | check out
  Message | 272 160 | 432 160 | list items
  Reply Message | 432 184 | 272 184 | items`)
await hand.draw('Self Message', [272, 216])
await hand.type('total = add up(items)')
await hand.drawLines(`
  Create Message | 272 280 | 752 280 | open(items)
  Message | 272 376 | 592 376 | charge(total)
  Reply Message | 592 400 | 272 400 | receipt
  Message | 272 472 | 752 472 | send invoice
  Delete Message | 272 608 | 432 608 | empty
  Reply Message | 272 656 | 88 656 | confirmation`)
await hand.click([272, 150])
// Reaches down to 672, just below the confirmation at 656.
await hand.drag([272, 165], [272, 400], [272, 672])

// From 320 to 520, which takes in the charge at 376, the receipt at 400 and the invoice at 472.
await hand.draw('Combined Fragment', [160, 320], [816, 520])
await hand.type('Payment')
await hand.press('#property-interactionOperator')
// Home goes to the first operator in the list and Enter takes it.
await main.key('Home')
await main.key('Enter')
await hand.doubleClick([230, 331])
await hand.press('#quick-edit-uml-add-operand')
await main.key('Escape')
await hand.click([170, 360])
// Moves the border between the two operands to 435, so the charge and the receipt belong to "by
// card" and the invoice to "else".
await hand.drag([488, 387], [488, 400], [488, 435])
await hand.doubleClick([170, 360])
await hand.type('by card')
await hand.doubleClick([170, 450])
await hand.type('else')
// Chosen by the name it has until the loop near the end, so renaming must not come earlier.
await choose('Collaboration1')
await hand.add('Interaction', 'Deliver')
// Fills the gap between the invoice at 472 and the message at 608.
await hand.draw('Interaction Use', [160, 536], [816, 568])
await hand.pick('refersTo', 'Deliver')
await hand.click([30, 580])
await hand.drag([701, 601], [760, 640], [848, 704])
await hand.click([1000, 700])

await hand.addDiagram('Communication Diagram', 'Order in Short')
await choose('Customer')
await main.carry([chosen, { x: 230, y: 218 }])
await hand.doubleClick('Lifeline1')
await hand.type('anna: Customer')
await hand.drawNodes(`
  Lifeline | 296 224 112 40 | shop: Shop
  Lifeline | 296 56 112 40 | cart: Cart
  Lifeline | 560 112 112 40 | bank: Bank
  Lifeline | 560 336 112 40 | order: Order`)
await hand.drawLines(`
  Forward Message | 78 240 | 330 250 | check out
  Forward Message | 350 240 | 350 76 | list items
  Forward Message | 340 250 | 600 350 | open(items)
  Forward Message | 340 250 | 600 130 | charge(total)
  Reverse Message | 200 300 | 220 244 | confirmation`)
await hand.click([30, 580])
await hand.stretch(720, 416)

await hand.addDiagram('Timing Diagram', 'Traffic Light')
// Rows with two numbers are placed by a click, those with four are drawn to a size. The segments
// meet the states by their height: those at 56 belong to green, 88 to yellow and 112 to red.
await hand.drawNodes(`
  Lifeline | 100 60 | light: Light
  Lifeline | 100 400 | car: Car
  State/Condition | 200 40 | green
  State/Condition | 200 70 | yellow
  State/Condition | 200 100 | red
  State/Condition | 200 180 | driving
  State/Condition | 200 210 | waiting
  Time Segment | 90 56 136 10
  Time Segment | 240 88 40 10
  Time Segment | 280 112 168 10
  Time Segment | 460 56 120 10
  Time Segment | 90 192 192 10
  Time Segment | 290 216 160 10
  Time Segment | 450 192 112 10`)
await hand.drawLines('Message | 264 114 | 284 214 | stop')
await hand.click([300, 500])
await hand.stretch(620, 296)
for (const time of ['0', '5', '10', '15', '20']) {
  await hand.drawNodes(`Time Tick | 520 272 | ${time}`)
  // The new tick is the selected view. Its right edge is read from the program, and the drag takes
  // hold 4 beyond it.
  const x = await main.run(() => (app.diagrams.getCurrentDiagram()!.selectedViews[0] as any).getRight() + 4)
  await hand.drag([x, 289], [x + 40, 289], [x + 77, 289]) // a tick is as wide as the time up to the next one
}

await hand.addDiagram('Interaction Overview Diagram', 'Shopping')
await hand.drawNodes(`
  Initial | 203 60
  Interaction Use | 144 112 128 32
  Decision | 201 192
  Interaction Use | 392 184 128 32
  Final | 200 528`)
await hand.click([1000, 700])
await hand.rename('Interaction2', 'Fill the Cart')
await hand.click([1000, 700])
await hand.rename('Interaction3', 'Look Elsewhere')
await choose('Order')
await main.carry([chosen, { x: 292, y: 287 }])
await hand.click([104, 290])
await hand.stretch(324, 496)
// Texts in square brackets go with the two flows that leave the decision at 208, 200.
await hand.drawLines(`
  Control Flow | 208 70 | 208 136
  Control Flow | 208 136 | 208 200
  Control Flow | 208 200 | 450 206 | [nothing found]
  Control Flow | 208 200 | 208 280 | [else]
  Control Flow | 208 480 | 208 538
  Control Flow | 450 206 | 208 538`)
await hand.straighten()
// The last flow comes from the right branch. It is pulled down from 496 to 537, about the height
// of the final node, so that it enters from the side.
await hand.bend('400 496 | 400 537')
// The generated names count from 1 and the index from 0, so Collaboration1 becomes Order and
// Collaboration4 becomes Visit.
for (const [i, name] of ['Order', 'Order in Short', 'Street', 'Visit'].entries()) {
  await hand.find(`Collaboration${i + 1}`)
  await hand.setProperty('name', name)
}
await hand.click([1000, 700])
// Comes after saving, since the picture is made from the saved file, which is loaded anew.
await takePicture(await hand.save('web-shop'))
await hand.end()

/** Chooses an element in the explorer, which may have to be scrolled up. */
async function choose(name: string): Promise<void> {
  await main.wheel('#model-explorer .tree-text', 0, -2000)
  await hand.press('#model-explorer .tree-text', name)
}

/** Of the sequence diagram, for the README. */
async function takePicture(file: string): Promise<void> {
  const data = await main.run(async file => {
    app.project.load(file)
    const { getImageData } = await import('tessaly/engine/export/diagram-image.js')
    // The collaboration around the diagram is called Order as well, so the name alone would not
    // do.
    const isMeant = (each: any) => each.getClassName() === 'UMLSequenceDiagram' && each.name === 'Order'
    return getImageData(app.repository.findAll(isMeant)[0] as any, 'image/png')
  }, file)
  // The picture arrives as base64 text and is decoded while writing.
  writeFileSync(path.join(import.meta.dirname, '../../docs/sequence.png'), data, 'base64')
}
