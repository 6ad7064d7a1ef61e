// Writes the projects that File > New From Template offers for UML: node tools/make-uml-templates.mjs
import { createHash } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'

const home = path.join(import.meta.dirname, '../app/extensions/essential/uml')
/**
 * Also the marker in the lists below: the entry that is this very object becomes the profile, and
 * the others are read as arrays.
 */
const profile = JSON.parse(readFileSync(path.join(home, 'profiles/UMLStandardProfile.mfj'), 'utf8'))

/** What each project holds: models with the kind of their one diagram and its name, and the standard profile. */
const templates = {
  UMLMinimal: {
    opens: 'Main',
    holds: [['Model', 'Class', 'Main'], profile],
  },
  UMLConventional: {
    opens: 'Use Cases',
    holds: [
      ['Use Case Model', 'UseCase', 'Use Cases'],
      profile,
      ['Analysis Model', 'Class', 'Concepts'],
      ['Design Model', 'Class', 'Classes'],
      ['Implementation Model', 'Component', 'Components'],
      ['Deployment Model', 'Deployment', 'Nodes'],
    ],
  },
  '4p1ViewModel': {
    opens: 'Logical View',
    holds: [
      ['Scenarios', 'UseCase'],
      ['Logical View', 'Class'],
      ['Development View', 'Component'],
      ['Process View', 'Component'],
      ['Physical View', 'Deployment'],
    ],
  },
  Rational: {
    opens: 'Logical View',
    holds: [
      ['Use Case View', 'UseCase'],
      ['Logical View', 'Class'],
      ['Component View', 'Component'],
      ['Deployment View', 'Deployment'],
    ],
  },
}

/** The text of each file, by its name. */
export const files = Object.fromEntries(
  Object.entries(templates).map(([name, { opens, holds }]) => {
    // The id is a hash of template name and path, so each run writes the same ids. Within a
    // template every path must therefore differ.
    const element = (kind, path, parent, fields) => ({
      _type: kind,
      _id: createHash('sha1').update(`${name}/${path}`).digest('base64').slice(0, 20),
      ...(parent && { _parent: { $ref: parent._id } }),
      ...fields,
    })
    const project = element('Project', '', null, { name: 'Untitled' })
    project.ownedElements = holds.map(each => {
      // A shallow copy, so that each project sets its own parent while the shared profile stays
      // unchanged. The profile keeps the ids from its file.
      if (each === profile) return { ...profile, _parent: { $ref: project._id } }
      // Without a third entry the diagram is named like its model: ['Logical View', 'Class'] gives
      // a class diagram "Logical View".
      const [modelName, kind, diagramName = modelName] = each
      const model = element('UMLModel', modelName, project, { name: modelName })
      // The name in "opens" must equal one diagram's name exactly, or no diagram is marked as
      // default.
      const defaultDiagram = diagramName === opens
      const fields = { name: diagramName, defaultDiagram }
      // The slash at the end keeps the diagram's path, and so its id, apart from its model's.
      return { ...model, ownedElements: [element(`UML${kind}Diagram`, `${modelName}/`, model, fields)] }
    })
    return [`${name}.mdj`, `${JSON.stringify(project)}\n`]
  }),
)

// Importing the module only builds the texts; files are written when it is run as a script.
if (process.argv[1] === import.meta.filename) {
  for (const [name, text] of Object.entries(files)) writeFileSync(path.join(home, 'templates', name), text)
}
