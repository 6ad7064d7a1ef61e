/*
 * Draws three symbols in a row, gives them long names and checks in the running program that no
 * caption reaches into the next. Undoing the renames must also bring back the widths of the name
 * labels. The same test runs for a BPMN and an AWS symbol.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { startProgram } from '../support/driver.js'
import { drawOn } from '../support/page-drawing.js'

const page = await startProgram()

declare const draw: (id: string, name: string, place: number[]) => any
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
        // Start and end of the drag are the same point, at x 100, 190 and 280, so neighbours begin
        // 90 apart.
        draw(symbol, `S${i}`, [100 + 90 * i, 100, 100 + 90 * i, 100])
        return view(`S${i}`).nameLabel.width
      })
      for (const [i, name] of names.entries()) app.engine.setProperty(view(`S${i}`).model, 'name', name)
      const captions = names.map(name => view(name).getCaption())
      const areApart = captions.every((each, i) => i === 0 || captions[i - 1].x2 <= each.x1)
      // One undo for each rename has to be enough, including whatever the rename did to the
      // label's width.
      for (const _ of names) app.repository.undo()
      const after = names.map((_, i) => view(`S${i}`).nameLabel.width)
      return { areApart, isUndone: before.join() === after.join() }
    }, symbol)
    assert.deepEqual(found, { areApart: true, isUndone: true })
  })
