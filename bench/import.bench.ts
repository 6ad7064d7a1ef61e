/** A project of an older version, in 50 MB: opening it, and the project that is saved from it. */
import { rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { loadFile } from '../app/extensions/default/tessaly-v1/load-file.js'
import {
  compartments,
  diagram,
  edgeView,
  nodeView,
  type Old,
  old,
  olderFile,
  to,
} from '../test/support/older-file.js'
import { TestProject } from '../test/support/project.js'
import { measureInTurns, report } from './measure.js'

const PACKAGES = 270
const CLASSES = 23

const { manager } = new TestProject()
// `loadFile` is given only a path, so the manager has to stand in the global `app` before the
// first call.
Object.assign(app, { project: manager, getAppPath: () => path.resolve('app') })

/**
 * The process number keeps two runs at the same time from sharing files.
 */
const olderPath = path.join(os.tmpdir(), `older-${process.pid}.uml`)
const savedPath = path.join(os.tmpdir(), `saved-${process.pid}.mdj`)
try {
  const text = olderFile(old('UMLProject', { Title: 'Large', OwnedElements: packages() }), 'UMLStandard')
  writeFileSync(olderPath, text)
  // Loading once and saving at once gives the second file the same project in the present format,
  // so both measurements open equal contents.
  loadFile(olderPath)
  manager.save(savedPath)
  console.log(`  ${text.match(/<XPD:OBJ/g)!.length} objects in ${(text.length / 1e6).toFixed(0)} MB of text`)
  const [opening, importing] = await measureInTurns(
    [() => manager.load(savedPath), () => loadFile(olderPath)],
    5,
  )
  report('open the older file', importing, 'opening what is saved from it', opening, 3)
} finally {
  // `force` passes over a file that was never written because an earlier step failed.
  for (const file of [olderPath, savedPath]) rmSync(file, { force: true })
}

/**
 * Gives 270 × 23 = 6,210 classes and as many associations, with a view for each of them.
 */
function packages(): Old[] {
  return Array.from({ length: PACKAGES }, (_, number) => {
    const classes = Array.from({ length: CLASSES }, (_, i) => makeClass(`Class${i}`))
    // Five classes stand in a row: number 7 has column 2 and row 1, so its box begins at 40 + 480
    // = 520 and 40 + 220 = 260. The last row holds three.
    const views = classes.map((model, i) =>
      nodeView(
        'UMLClassView',
        model,
        [40 + (i % 5) * 240, 40 + Math.floor(i / 5) * 220, 180, 150],
        compartments(),
      ),
    )
    // Class 4 is joined with (4 × 7 + 1) % 23 = 6. As 7 and 23 share no divisor, every class is
    // the other end exactly once; class 19 is joined with itself, 134 % 23 being 19. The views
    // below must use the same formula, or lines would end at other classes than their models.
    const associations = classes.map((model, i) => join(model, classes[(i * 7 + 1) % CLASSES]))
    const lines = associations.map((model, i) =>
      edgeView('UMLAssociationView', model, views[i], views[(i * 7 + 1) % CLASSES], '130,90;370,310'),
    )
    return old('UMLPackage', {
      Name: `Package ${number}`,
      OwnedDiagrams: [diagram('UMLClassDiagram', 'Main', [...views, ...lines], { DefaultDiagram: false })],
      OwnedElements: [...classes, ...associations],
    })
  })
}

/**
 * The parameter is capitalised so that the shorthand yields the key the older format uses; the
 * arrow functions inside shadow it with names of their own.
 */
function makeClass(Name: string): Old {
  const visible = { Visibility: 'vkPrivate' }
  return old('UMLClass', {
    Name,
    StereotypeName: 'entity',
    Attributes: ['identifier', 'title', 'amount'].map(Name =>
      old('UMLAttribute', { Name, TypeExpression: 'String', ...visible }),
    ),
    Operations: ['find', 'store'].map(Name =>
      old('UMLOperation', {
        Name,
        Parameters: [old('UMLParameter', { Name: 'item', TypeExpression: 'int' })],
      }),
    ),
  })
}

/**
 * The first end belongs to `one` and the second to `other`, in the same order as the two views
 * given to `edgeView`.
 */
function join(one: Old, other: Old): Old {
  const [first, second] = [one, other].map(each => old('UMLAssociationEnd', { Participant: to(each) }))
  return old('UMLAssociation', { Name: 'parts', Connections: [first, second] })
}
