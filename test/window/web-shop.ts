// node test/window/web-shop.js draws an order in a web shop with mouse and keys.
import { Sample } from '../support/sample.js'

const hand = await Sample.begin()
const { main } = hand

await hand.rename('Untitled', 'Web Shop')
await hand.press('#model-explorer .tree-text', 'Model')
await main.menu('Model', 'Add', 'Actor')
await hand.setProperty('name', 'Customer')
await hand.addDiagram('Sequence Diagram', 'Order')
await main.carry([`#model-explorer [aria-selected="true"]`, { x: 600, y: 300 }])
await hand.drawNodes(`
  Lifeline | 240 40 96 300 | shop: Shop
  Lifeline | 400 40 96 300 | cart: Cart
  Lifeline | 560 40 96 300 | bank: Bank
  Lifeline | 720 40 96 300 | order: Order`)
await hand.drawLines(`
  Message | 288 120 | 448 120 | list items
  Reply Message | 448 160 | 288 160 | items
  Message | 288 200 | 608 200 | pay(total)
  Create Message | 288 250 | 768 250 |`)
await main.screenshot('/tmp/interactions/a.png')
await hand.end()
