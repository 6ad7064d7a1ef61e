/** What becomes of views that are dragged on a diagram, and the way back. */
import assert from 'node:assert/strict'
import { afterEach, test } from 'node:test'
import { Drafter } from '../support/drafter.js'
import { startProgram } from '../support/driver.js'

const main = await startProgram()
const hand = new Drafter(main)

// An error in the page fails the test that caused it, even if its own checks passed.
afterEach(() => assert.deepEqual(main.errors, []))

/**
 * The whole project as text, so that comparing two of them also shows changes that no test looks
 * for.
 */
const text = () => main.run(() => app.repository.writeObject(app.project.getProject()))

/** Does something that is one step, and sees that undo leads back. */
async function step(action: () => Promise<void>): Promise<void> {
  const before = await text()
  await action()
  const after = await text()
  // Without a change the comparisons after undo and redo would hold for nothing.
  assert.notEqual(after, before)
  await main.key('Control+z')
  assert.equal(await text(), before)
  await main.key('Control+y')
  assert.equal(await text(), after)
}

/**
 * The void keeps the diagram in the page, as it is not needed here.
 */
const addDiagram = (id: string) =>
  main.run(id => void app.factory.createDiagram({ id, parent: app.project.getProject() }), id)

async function draw(tool: string, name: string, ...corners: [number, number][]): Promise<void> {
  await hand.draw(tool, ...corners)
  await hand.type(name)
}

/** What lies in what, from the back to the front. */
const order = () =>
  main.run(() =>
    app.diagrams
      .getCurrentDiagram()!
      .ownedViews.map(({ model, containerView }: any) => `${model.name} ${containerView?.model.name ?? ''}`),
  )

test('a package that goes into another one covers nothing that has stood on it, or on that', async () => {
  await addDiagram('UMLClassDiagram')
  await draw('Package', 'Late', [480, 40], [580, 120])
  await draw('Package', 'Shop', [24, 24], [460, 440])
  await draw('Package', 'Orders', [64, 88], [280, 360])
  await draw('Class', 'Order', [120, 160], [240, 220])
  await draw('Class', 'Line', [120, 260], [240, 320])
  await draw('Association', 'has', [180, 215], [180, 265])
  await draw('Class', 'Customer', [340, 160], [440, 220])
  // The point is on Orders but left of its classes, which begin at 120. Moved by 16 each way, the
  // package still lies within Shop.
  await step(() => hand.drag([100, 340], [116, 356]))
  const inShop = ['Shop ', 'Orders Shop', 'Order ', 'Line ', 'has ', 'Customer ']
  assert.deepEqual(await order(), ['Late ', ...inShop])
  // Late moves by 140 to the left and 190 down, to 340 to 440 across and 230 to 310 down: within
  // Shop, below Customer and clear of Orders.
  await step(() => hand.drag([500, 110], [360, 300]))
  // Late was at the very back and now comes right after Shop, in front of its container but behind
  // what stood there already.
  assert.deepEqual(await order(), ['Shop ', 'Late Shop', ...inShop.slice(1)])
})

test('a container takes in several views when each of them comes to lie on it', async () => {
  await addDiagram('UMLActivityDiagram')
  const lanes = [40, 200, 360]
  // The lanes are 160 wide and start 160 apart, so they touch. Each action begins 32 in from the
  // edge of its lane.
  for (const x of lanes) await draw('Swimlane (Vertical)', `Lane ${x}`, [x, 40], [x + 160, 400])
  for (const x of lanes) await draw('Action', `In ${x}`, [x + 32, 120], [x + 128, 168])
  const containers = async () => (await order()).filter(each => each.startsWith('In'))
  await hand.click('In 40')
  for (const x of [200, 360]) await hand.click(`In ${x}`, 'Shift')
  // One of the three selected actions is dragged, by 8 downwards, which keeps them all within
  // their lanes.
  await step(() => hand.drag([80, 130], [80, 138]))
  assert.deepEqual(await containers(), ['In 40 ', 'In 200 ', 'In 360 '])
})

test('a message that is led to the head of another lifeline keeps its height and its number', async () => {
  await addDiagram('UMLSequenceDiagram')
  // Each lifeline is 100 wide, so their middles are at 90, 290 and 490, where the messages begin
  // and end.
  for (const x of [40, 240, 440]) await draw('Lifeline', `at ${x}`, [x, 40], [x + 100, 420])
  for (const y of [120, 160, 200]) await draw('Message', `from ${y}`, [90, y], [290, y])
  // Views with a head are the messages. Their label carries the number, so the text shows order,
  // height and target together.
  const messages = () =>
    main.run(() =>
      (app.diagrams.getCurrentDiagram()!.ownedViews as any[])
        .filter(({ head }) => head)
        .map(({ points, head, nameLabel }) => [nameLabel.text, points.points[0].y, head.model.name].join()),
    )
  const before = await messages()
  // The message has to be selected first, for its end to be taken hold of.
  await hand.click([200, 120])
  // The pointer ends at 56, on the box at the top of the lifeline and far above the message, which
  // must stay at its height all the same.
  await step(() => hand.drag([283, 120], [400, 60], [490, 56]))
  assert.deepEqual(await messages(), [before[0].replace('240', '440'), ...before.slice(1)])
  // Dropped on the line at 300, below the messages at 160 and 200, the first message becomes the
  // third.
  await step(() => hand.drag([483, 120], [400, 300], [290, 300]))
  assert.equal((await messages())[2], '3 : from 120,296,at 240', 'on the line, it goes where it is dropped')
})
