/*
 * Checks the picture, SVG and PDF exports where they run, in a page. Before the tests, the export
 * modules and the helpers of the stage are loaded there and joined into one global, `tools`. Each
 * test sends a function to the page and judges in Node the plain values that come back, or the
 * files written to a shared temporary folder. Such a function sees the page's globals and its own
 * arguments, but no variable of this module.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import test, { before } from 'node:test'
import { type Driver, openPage, temporaryFolder } from '../support/driver.js'

let page: Driver
const folder = temporaryFolder()

before(async () => {
  page = await openPage()
  await page.run(async () => {
    const images = await import('tessaly/engine/export/diagram-image.js')
    const pdf = await import('tessaly/engine/export/pdf.js')
    // The cast keeps the compiler from resolving an address that has a meaning in the page alone;
    // the types come from Tools instead.
    const stage = await import('/test/window/export-stage.js' as string)
    Object.assign(globalThis, { tools: { ...images, ...pdf, ...stage } })
  })
})

type Tools = typeof import('./export-stage.js') &
  typeof import('tessaly/engine/export/diagram-image.js') &
  typeof import('tessaly/engine/export/pdf.js')
/**
 * For the type checker only: Node has no such variable, so it can be used just inside functions
 * given to page.run.
 */
declare const tools: Tools

test('a picture is as large as its diagram with its margins', async () => {
  const sizes = await page.run(() =>
    [tools.makeDiagram(), tools.makeDiagram([100, 100, 80, 40])].map(diagram => [
      tools.pngSize(tools.getImageData(diagram, 'image/png')),
      /viewBox="0 0 (\d+) (\d+)"/.exec(tools.getSVGImageData(diagram))!.slice(1).map(Number),
    ]),
  )
  // Margins add 50 to each side of a PNG and 20 to an SVG, so the box of 80 × 40 gives 130 × 90
  // and 100 × 60. Its distance from the origin does not count.
  assert.deepEqual(sizes, [
    [
      [50, 50],
      [20, 20],
    ],
    [
      [130, 90],
      [100, 60],
    ],
  ])
})

test('diagrams of the same name give a file each', async () => {
  await page.run(folder => {
    const diagrams = [tools.makeDiagram([0, 0, 9, 9]), tools.makeDiagram()]
    for (const format of ['png', 'jpg', 'svg']) tools.exportAll(format, diagrams, folder)
  }, folder)
  for (const format of ['png', 'jpg', 'svg']) {
    assert.deepEqual(readdirSync(path.join(folder, format)), [`Main_0.${format}`, `Main_1.${format}`])
  }
  // Read as latin1, each byte becomes one character, so the pattern can compare raw bytes.
  assert.match(readFileSync(path.join(folder, 'png/Main_0.png'), 'latin1'), /^\x89PNG/)
  assert.match(readFileSync(path.join(folder, 'jpg/Main_0.jpg'), 'latin1'), /^\xff\xd8/)
})

test('an export leaves the project and the selection as they were', async () => {
  const file = path.join(folder, 'all.pdf')
  const [before, ...later] = await page.run(async file => {
    const diagram = tools.makeLabelledDiagram()
    await tools.readyToExport([diagram])
    tools.paint(diagram)
    tools.paint(diagram)
    diagram.selectAll()
    const state = () => {
      // Skips the first box and takes the second, which holds the label.
      const [, { minWidth, subViews }] = diagram.ownedViews
      return [
        app.repository.writeObject(diagram),
        minWidth,
        subViews[0].minWidth,
        diagram.selectedViews.length,
      ]
    }
    const states = [state()]
    await tools.exportToPDF([diagram, diagram], file, { size: 'A4', layout: 'landscape', showName: true })
    tools.getImageData(diagram, 'image/png')
    tools.getSVGImageData(diagram)
    states.push(state())
    tools.paint(diagram)
    states.push(state())
    return states
  }, file)
  assert.deepEqual(later, [before, before])
  // Without a measured label and three selected views, the two boxes and their edge, equal states
  // would prove little.
  assert.ok(before[2] > 30 && before[3] === 3)
  const pdf = readFileSync(file, 'latin1')
  assert.match(pdf, /%%EOF\s*$/)
  // The word boundary keeps /Pages from being counted; the diagram was passed twice, so two pages
  // are due.
  assert.equal(pdf.match(/\/Type \/Page\b/g)?.length, 2)
})

test('what can be no file is refused with a reason', async () => {
  const reasons = await page.run(async folder => {
    const reasonOf = async (action: () => unknown) => {
      try {
        // Awaiting inside the try catches a direct throw as well as a rejected promise.
        await action()
        return 'none'
      } catch (error) {
        return (error as Error).message
      }
    }
    const wide = tools.makeDiagram([0, 0, 70_000, 10])
    const options = { size: 'A4', layout: 'portrait', showName: false } as const
    return [
      await reasonOf(() => tools.getImageData(wide, 'image/png')),
      await reasonOf(() => tools.exportToPDF([wide], `${folder}/missing/a.pdf`, options)),
    ]
  }, folder)
  // The margins count here too: 70000 + 50 by 10 + 50.
  assert.match(reasons[0], /"Main" is too large for a picture: 70050 × 60 pixels/)
  assert.match(reasons[1], /ENOENT/)
})

test('shapes look the same on screen and in an SVG document', async () => {
  const difference = await page.run(() => tools.differenceOfShapes())
  assert.ok(difference < 0.01, `${difference * 100}% of the pixels differ`)
})
