// node test/window/garden.js draws how a garden centre handles orders, and a garden's year, with mouse and keys.
import { rows, Sample } from '../support/sample.js'

const hand = await Sample.begin()

// Elements are found by the names they have at that moment, so a step that renames one has to come
// before those that use its new name.
await hand.rename('Untitled', 'Garden Centre')
await hand.addDiagram('Data Flow Diagram', 'From Order to Delivery')
await hand.remove('Model')
await hand.rename('DataFlowModel1', 'Orders')
// The first cell is the id, and the others are joined again into a row for `drawNodes`, such as
// "Process | 360 48 160 56 | Take the Order".
for (const [id, ...node] of rows(`
     | External Entity | 40 60 160 32 | Customer
  1  | Process | 360 48 160 56 | Take the Order
  D1 | Data Store | 760 60 160 32 | Open Orders
  2  | Process | 760 216 160 56 | Pick the Plants
  3  | Process | 360 216 160 56 | Deliver
  D2 | Data Store | 760 396 160 32 | Plants in Stock
  4  | Process | 360 384 160 56 | Reorder
     | External Entity | 40 396 160 32 | Nursery
  5  | Process | 360 552 160 56 | Unpack`)) {
  await hand.drawNodes(node.join(' | '))
  // This names no node, so it has to follow the drawing of its node at once. The external entities
  // have an empty first cell and get no id.
  if (id) await hand.setProperty('id', id)
}
// Each row gives the kind, the two ends and the label. The ends are names, so all nodes have to be
// there first.
await hand.drawLines(`
  Data Flow | Customer | Take the Order | order
  Data Flow | Take the Order | Open Orders | order
  Data Flow | Open Orders | Pick the Plants | next order
  Data Flow | Plants in Stock | Pick the Plants | place
  Data Flow | Pick the Plants | Deliver | packing list
  Data Flow | Deliver | Customer | invoice
  Data Flow | Plants in Stock | Reorder | what runs out
  Data Flow | Reorder | Nursery | purchase order
  Data Flow | Nursery | Unpack | delivery note
  Data Flow | Unpack | Plants in Stock | new plants`)
await hand.bend('240 235 | 240 250')

await hand.addDiagram('Mindmap Diagram', "A Garden's Year")
await hand.rename('Mindmap1', 'Year')
await hand.drawNodes("Node | 464 208 144 40 | A Garden's Year")
await grow("A Garden's Year", 'right', 'Spring', 'Summer')
await grow("A Garden's Year", 'left', 'Autumn', 'Winter')
await hand.bend(`
  Spring | 760 112
  Summer | 760 344
  Autumn | 344 112
  Winter | 344 344`)
// `top` is the height of the first idea, and the others follow 48 apart: Spring has 64, 112 and
// 160, so that the middle one is level with Spring itself at 112.
for (const [idea, side, top, first, ...others] of [
  ['Spring', 'right', 64, 'Sow Vegetables', 'Prune Roses', 'Mow'],
  ['Summer', 'right', 296, 'Water', 'Weed', 'Pick Berries'],
  ['Autumn', 'left', 64, 'Plant Bulbs', 'Rake Leaves', 'Store Apples'],
  ['Winter', 'left', 296, 'Order Seeds', 'Feed Birds', 'Mend Tools'],
] as const) {
  const x = side === 'right' ? 908 : 212
  await grow(idea, side, first)
  await hand.bend(`${first} | ${x} ${top}`)
  await grow(idea, side, ...others)
  for (const [i, name] of others.entries()) await hand.bend(`${name} | ${x} ${top + 48 * (i + 1)}`)
}
await hand.click([1040, 700])
await hand.save('garden')
await hand.end()

/** Adds ideas beside one that is there. Each gets its name before the next one comes below it. */
async function grow(idea: string, side: 'left' | 'right', ...names: string[]): Promise<void> {
  // It goes back to the same idea for each name, so the new ones become its children and not a
  // chain. As ideas are found by name, no name may occur twice.
  for (const name of names) {
    await hand.doubleClick(idea)
    await hand.press(`#quick-edit-mindmap-add-node-${side}`)
    await hand.type(name)
  }
}
