/*
 * Exercises the GCP notation through a simulated studio: what its views paint, what its paths may
 * join, where new diagrams go, how pictures are chosen and how they are kept in files. The global
 * Image and the preferences are set up once for the whole module, while each test draws in a
 * studio of its own. The painting tests change properties through look(), then reduce the recorded
 * canvas lines to the few parts that matter.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { PreferenceManager } from 'tessaly/core/preference-manager.js'
import { readJson } from '../support/model.js'
import { prepare, Studio } from '../support/studio.js'

// Pictures that are there at once.
class Image {
  complete = true
  naturalWidth = 1
  src = ''
  decode = async () => {}
}
Object.assign(globalThis, { Image })

await prepare('gcp')
// This store answers null to every key and keeps nothing, so no saved setting can influence the
// tests.
app.preferences = new PreferenceManager({ get: () => null, set() {} })
app.preferences.register(readJson('extensions/essential/gcp/preferences/gcp.json'))

/** What a view paints after its element has got these properties. */
function look(studio: Studio, view: any, properties: Record<string, unknown>): string[] {
  const { engine, diagram, editor } = studio
  engine.setProperties(view.model, properties)
  const { context } = editor.canvas as any
  // The string has two letters, so the diagram is arranged twice. The take() after it throws away
  // what was recorded until then, and only the painting of this one view is returned.
  for (const _ of 'ab') diagram.arrangeDiagram(editor.canvas)
  context.take()
  const shown = studio.live(view)
  shown.assignStyleToCanvas(editor.canvas)
  shown.drawObject(editor.canvas)
  return context.take()
}

test('an expanded product shows the machines that it runs on, with their numbers', () => {
  const studio = new Studio('GCPDiagram')
  const view = studio.draw('Product', { at: [100, 100, 100, 100] })
  const paint = (properties: Record<string, unknown>) =>
    look(studio, view, { name: 'Shop', product: 'Run', ...properties }).flatMap(line => {
      // The view begins at 100, so subtracting that gives places relative to it: a picture at 148
      // becomes 48. Lines that are neither pictures nor text disappear through the empty array.
      const [, file, left] = /^picture .*\/(.+) (\d+),\d+ \d+,\d+$/.exec(line) ?? []
      const [, text, middle] = /^text "(.*)" ([\d.]+),/.exec(line) ?? []
      return file ? `${file} ${+left - 100}` : text ? `${text} ${+middle - 100}` : []
    })
  const product = 'Compute-Engine.svg 8'
  const machine = { expanded: true, machineType: 'high-cpu', diskType: 'pd-ssd', disks: 3 }
  assert.deepEqual(paint({ expanded: true }), [product])
  assert.equal(studio.live(view).width, 160)
  // A number of one digit stands in the middle of 16 pixels: this one begins at 92.
  assert.deepEqual(paint(machine), [product, 'high-cpu.png 48', 'disk.png 80', '3 100'])
  // Properties add up from call to call: the element is still expanded and has its machine type.
  // No cores and no disk type leave out their signs, even though three disks are still set.
  const numbers = { cores: 0, ram: 2.5, diskType: 'none', additionalModifier: 'preemptable' }
  assert.deepEqual(paint(numbers), [product, 'high-cpu.png 48', '2.5 75.75', 'preemptable.png 112'])
  // Without a machine type its numbers vanish too, both the new cores and the earlier memory, but
  // the modifier keeps its place at 112.
  assert.deepEqual(paint({ machineType: 'none', cores: 4 }), [product, 'preemptable.png 112'])
  assert.deepEqual(paint({ expanded: false }), [product])
})

test('zones and paths have the colours of their kinds', () => {
  const studio = new Studio('GCPDiagram')
  const zone = studio.draw('Zone', { at: [0, 0, 100, 100] })
  // Cuts the coordinates out, so that only the kind of painting and its colour or dashes remain.
  const paint = (zoneType: string) =>
    look(studio, zone, { zoneType }).map(line => line.replace(/ .*(?=#)| .*(?=dash)/, ' '))
  assert.deepEqual(paint('region'), ['fill #ECEFF1'])
  assert.deepEqual(paint('optional'), ['fill #FFFFFF', 'stroke dash 4 4'])
  // Every plain object inherits a property of this name, so a bare lookup in a table of colours
  // would find a function here instead of nothing.
  assert.deepEqual(paint('constructor'), ['fill #FFFFFF'])

  const path = studio.draw('Path', { tail: zone, head: studio.draw('Service') })
  assert.equal(path.lineStyle, 0)
  const lookOf = (pathType: string) => {
    // The view is painted first, and its colour and line mode are read afterwards from the live
    // view.
    look(studio, path, { pathType })
    const { lineColor, lineMode } = studio.live(path)
    return [lineColor, lineMode]
  }
  assert.deepEqual(['primary', 'optional-secondary', 'failure'].map(lookOf), [
    ['#4284F3', 0],
    ['#9E9E9E', 1],
    ['#EA4335', 0],
  ])
})

test('paths join what the cloud is made of, and belong to where they begin', () => {
  const studio = new Studio('GCPDiagram')
  const [user, zone, note] = ['User', 'Zone', 'Note'].map(tool => studio.draw(tool))
  assert.equal(studio.draw('Path', { tail: user, head: zone }).model._parent, user.model)
  assert.equal(studio.refusal('Path', user, note), 'Invalid connection (GCPPath)')
  assert.deepEqual([zone.canContainView(user), user.canContainView(zone)], [true, false])
  const accepted = [user.model, zone.model, studio.home].map(each => studio.diagram.canAcceptModel(each))
  assert.deepEqual(accepted, [true, true, false])
})

test('a diagram for the project gets a model, any other lies where it was asked for', () => {
  const studio = new Studio('GCPDiagram')
  const create = (parent: any) => studio.run('factory:create-diagram', { id: 'GCPDiagram', parent })
  for (const _ of 'ab') create(null)
  const [first, second] = studio.root.ownedElements.slice(-2)
  // Models are numbered within the project, diagrams within their model, so both diagrams are
  // called GCPDiagram1.
  const names = [first, second].map(each => [each.name, ...each.ownedElements.map(({ name }: any) => name)])
  assert.deepEqual(names, [
    ['GCPModel1', 'GCPDiagram1'],
    ['GCPModel2', 'GCPDiagram1'],
  ])
  assert.equal(create(first)._parent, first)
  assert.deepEqual(
    [null, first, studio.diagram].map(each => studio.offers('model.add-diagram', each).at(-1)),
    ['GCP Architecture Diagram', 'GCP Architecture Diagram', undefined],
  )
})

test('a picture brings its name along, for a product as that of the product', async () => {
  const studio = new Studio('GCPDiagram')
  const product = studio.draw('Product')
  const showDialog = async () => ({ buttonId: 'ok', returnValue: 'Cloud_SQL-Insights.svg' })
  Object.assign(app, { iconPickerDialog: { showDialog } })
  const { name } = product.model
  // Underscores and hyphens of the file's name become spaces in the product, and the ending goes.
  // The element's own name stays, and a single undo takes back picture and product together.
  await studio.run('gcp:set-product-icon', { view: product })
  const seen = () => [product.model.name, product.model.icon, product.model.product]
  assert.deepEqual(seen(), [name, 'Cloud_SQL-Insights.svg', 'Cloud SQL Insights'])
  studio.repository.undo()
  assert.deepEqual(seen(), [name, 'Compute-Engine.svg', 'Compute Engine'])
})

test('files hold the picture of each element, and those without one stay without', () => {
  const studio = new Studio('GCPDiagram')
  const { model } = studio.draw('Product')
  const written = JSON.parse(studio.repository.writeObject(model))
  assert.deepEqual([written.icon, written.product], ['Compute-Engine.svg', 'Compute Engine'])
  // Removes both fields, as in a file that was written without them. Reading must give empty
  // strings, not the defaults of a newly drawn product.
  const { icon, product, ...bare } = written
  studio.repository.clear()
  const read = studio.repository.readObject(bare)
  assert.deepEqual([read.icon, read.product], ['', ''])
})
