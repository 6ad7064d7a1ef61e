/*
 * Checks in the running program where the names below symbols end up. Long names in a row must not
 * cover each other, a name at the left edge must stay visible, and a flow must not bend inside the
 * name of its own symbol. The tests share one page, and each draws on a diagram that it opens
 * itself.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { startProgram } from '../../support/driver.js'
import { drawOn } from '../../support/page-drawing.js'

const page = await startProgram()

declare const draw: (id: string, name: string, place: (number | string)[]) => any
declare const view: (name: string) => any

const cases = [
  ['BPMNDiagram', 'BPMNStartEvent'],
  ['AWSDiagram', 'AWSService'],
]

for (const [diagram, symbol] of cases)
  test(`names of four words below a row of symbols cover none of the others: ${symbol}`, async () => {
    await drawOn(page, diagram)
    const found = await page.run(symbol => {
      const names = ['Accept the Whole Order', 'Brighten Every Dark Corner', 'Collect All Empty Bottles']
      const before = names.map((_, i) => {
        draw(symbol, `S${i}`, [100 + 90 * i, 100, 100 + 90 * i, 100])
        return view(`S${i}`).nameLabel.width
      })
      // The captions are looked up by their new names afterwards, so all three renames have to
      // come first. Every symbol is still found by its short name here.
      for (const [i, name] of names.entries()) app.engine.setProperty(view(`S${i}`).model, 'name', name)
      const captions = names.map(name => view(name).getCaption())
      const areApart = captions.every((each, i) => i === 0 || captions[i - 1].x2 <= each.x1)
      for (const _ of names) app.repository.undo()
      const after = names.map((_, i) => view(`S${i}`).nameLabel.width)
      return { areApart, isUndone: before.join() === after.join() }
    }, symbol)
    assert.deepEqual(found, { areApart: true, isUndone: true })
  })

test('a name below a symbol at the left edge can be read, and no flow of its symbol turns in it', async () => {
  await drawOn(page, 'AWSDiagram')
  const left = await page.run(() => {
    // The symbol is 48 wide and starts at 16, so a long name that spread evenly to both sides
    // could easily begin left of 0.
    draw('AWSService', 'Identity and access management', [16, 16, 64, 64])
    return view('Identity and access management').getCaption().x1
  })
  assert.ok(left >= 0, `${left}`)
  await drawOn(page, 'BPMNDiagram')
  const bends = await page.run(() => {
    draw('BPMNExclusiveGateway', 'Check', [480, 320, 520, 360])
    draw('BPMNTask', 'Take', [180, 320, 280, 370])
    // This task lies between the other two at nearly the same height, so a straight flow from
    // Check to Take would run through it.
    draw('BPMNTask', 'Pack', [320, 312, 420, 362])
    draw('BPMNSequenceFlow', 'no', ['Check', 'Take'])
    const { x1, y1, x2, y2 } = view('Check').getCaption()
    // The border counts as inside, so a bend that just touches the caption is counted too.
    const isIn = ({ x, y }: any) => x1 <= x && x <= x2 && y1 <= y && y <= y2
    return view('no').points.points.filter(isIn).length
  })
  assert.equal(bends, 0)
})
