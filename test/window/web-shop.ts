// node test/window/web-shop.js draws an order in a web shop with mouse and keys.
import { Sample } from '../support/sample.js'

const hand = await Sample.begin()
const { main } = hand
const chosen = '#model-explorer [aria-selected="true"]'

await hand.rename('Untitled', 'Web Shop')
await hand.press('#model-explorer .tree-text', 'Model')
await main.menu('Model', 'Add', 'Actor')
await hand.rename('Actor1', 'Customer')
await hand.addDiagram('Sequence Diagram', 'Order')
await choose('Customer')
await main.carry([chosen, { x: 244, y: 160 }])
await hand.doubleClick('Lifeline1')
await hand.type('anna: Customer')
await hand.drawNodes(`
  Lifeline | 224 40 96 300 | shop: Shop
  Lifeline | 384 40 96 300 | cart: Cart
  Lifeline | 544 40 96 300 | bank: Bank
  Lifeline | 704 40 96 300 | order: Order`)
await hand.drawLines(`
  Message | 88 136 | 272 136 | check out
  Message | 272 160 | 432 160 | list items
  Reply Message | 432 192 | 272 192 | items`)
await hand.draw('Self Message', [272, 216])
await hand.type('total = add up(items)')
await hand.drawLines(`
  Create Message | 272 280 | 752 280 | open(items)
  Message | 272 376 | 592 376 | charge(total)
  Reply Message | 592 408 | 272 408 | receipt
  Message | 272 472 | 752 472 | send invoice
  Delete Message | 272 608 | 432 608 | empty
  Reply Message | 272 656 | 88 656 | confirmation`)
await hand.drag([272, 150], [272, 150])
await hand.drag([272, 165], [272, 400], [272, 656])

await hand.draw('Combined Fragment', [160, 320], [816, 520])
await hand.type('Payment')
await hand.press('#property-interactionOperator')
await main.key('Home')
await main.key('Enter')
await hand.doubleClick([230, 331])
await hand.press('#quick-edit-uml-add-operand')
await main.key('Escape')
await hand.click([170, 360])
await hand.drag([488, 387], [488, 400], [488, 435])
await hand.doubleClick([170, 360])
await hand.type('by card')
await hand.doubleClick([170, 450])
await hand.type('else')
await choose('Collaboration1')
await main.menu('Model', 'Add', 'Interaction')
await hand.rename('Interaction2', 'Deliver')
await main.carry([chosen, { x: 376, y: 592 }])
await hand.click([200, 585])
await hand.drag([268, 587], [400, 587], [816, 587])
await hand.click([30, 580])
await hand.drag([701, 601], [760, 640], [848, 704])
await hand.click([1000, 700])
await main.screenshot('/tmp/interactions/1.png')

await hand.addDiagram('Communication Diagram', 'Order in Short')
await choose('Customer')
await main.carry([chosen, { x: 230, y: 240 }])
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
  Forward Message | 340 250 | 600 130 | charge(total)`)
await hand.click([1000, 700])
await main.screenshot('/tmp/interactions/2.png')

await hand.addDiagram('Timing Diagram', 'Traffic Light')
await hand.drawNodes(`
  Lifeline | 100 60 | light: Light
  Lifeline | 100 400 | car: Car
  State/Condition | 200 40 | green
  State/Condition | 200 70 | yellow
  State/Condition | 200 100 | red
  State/Condition | 200 180 | waiting
  State/Condition | 200 210 | driving`)
await main.screenshot('/tmp/interactions/3.png')
await hand.end()

/** Chooses an element in the explorer, which may have to be scrolled up. */
async function choose(name: string): Promise<void> {
  await main.wheel('#model-explorer .tree-text', 0, -2000)
  await hand.press('#model-explorer .tree-text', name)
}
