/*
 * Runs the validator over models and compares the failing rules with what is expected. Small
 * models are written in a short notation that read expands into the stored form of a project;
 * check loads the result as text and validates it. The same check then runs over the templates and
 * samples, which have to pass without failures. The last test compares the loaded rules with their
 * written list. All checks share the repository of the app, so they cannot run at the same time.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import { test } from 'node:test'
import { Validator } from 'tessaly/core/validator.js'
import { loadNotation } from '../support/model.js'

await loadNotation('uml')
// Imported here instead of at the top, because static imports run before the body of a module and
// so before the notation is loaded.
await import('../../app/extensions/essential/uml/rules.js')

/** The rules that fail, each with the identifiers of its elements: "UML008 A B". */
function check(text: string): string[] {
  const { repository } = app
  // Without clearing, elements of the model before would be validated too, and the cases use the
  // same identifiers again and again.
  repository.clear()
  repository.readObject(text)
  const failures = new Map<string, string>()
  for (const { id, ruleId } of Object.assign(new Validator(), { repository }).validate())
    failures.set(ruleId, `${failures.get(ruleId) ?? ruleId} ${id}`)
  return [...failures.values()]
}

/** An element is written as "Kind identifier", with its fields; it is named like its identifier. */
type Written = [text: string, fields?: Record<string, unknown>]

function read([text, fields = {}]: Written, owner: string): object {
  const [kind, id] = text.split(' ')
  const readField = (value: any): unknown => {
    if (typeof value === 'string' && value.startsWith('@')) return { $ref: value.slice(1) }
    return Array.isArray(value) ? value.map(each => read(each, id)) : value
  }
  const others = Object.entries(fields).map(([name, value]) => [name, readField(value)])
  // The given fields come last, so a case can replace the name, for instance by an empty one.
  return { _type: `UML${kind}`, _id: id, _parent: { $ref: owner }, name: id, ...Object.fromEntries(others) }
}

/**
 * Puts the parts into a package of a project, so they have owners as in a stored model. P and home
 * are taken as identifiers and must not be used in a case.
 */
const checkParts = (...parts: Written[]) =>
  check(
    JSON.stringify({
      _type: 'Project',
      _id: 'P',
      name: 'P',
      ownedElements: [read(['Package home', { ownedElements: parts }], 'P')],
    }),
  )

/**
 * Gives a relationship with references at both ends. Its owner is whichever element it is written
 * into, not necessarily its source.
 */
const link = (kind: string, id: string, source: string, target: string, more = {}): Written => [
  `${kind} ${id}`,
  { source: `@${source}`, target: `@${target}`, ...more },
]
/**
 * The vertices and transitions of a case go into one region, so their references can reach each
 * other.
 */
const machine = (vertices: Written[], transitions: Written[] = []): Written => [
  'StateMachine M',
  { regions: [['Region R', { vertices, transitions }]] },
]
const activity = (nodes: Written[], edges: Written[] = []): Written => ['Activity V', { nodes, edges }]
/**
 * Two elements with different identifiers but the same name, for rules about duplicates. The
 * fields can override that name.
 */
const twice = (kind: string, fields = {}): Written[] =>
  ['a', 'b'].map(id => [`${kind} ${id}`, { name: 'x', ...fields }])
const parameters = (name: string): Written[] => [[`Parameter ${name}`, { type: 'int' }]]

test('what a model is told', () => {
  // Each case lists its parts and all failures they cause, so an unexpected rule breaks a case
  // just as a missing one does. Cases with an empty list mark limits: unnamed attributes of equal
  // type are no duplicates, nor is an operation that shares its name with others. Two classes that
  // generalize each other give "UML008 A B" for the circle, and B, being a leaf with a special
  // class, gives "UML006 B" too.
  const cases: [parts: Written[], failures: string[]][] = [
    [
      [
        ['Class A', { name: '' }],
        ['Object O', { name: '' }],
      ] as Written[],
      ['UML001 A'],
    ],
    [
      [
        [
          'Class A',
          {
            attributes: [
              ['Attribute a', { name: '', type: 'int' }],
              ['Attribute b', { name: '' }],
            ],
          },
        ],
      ],
      ['UML001 b'],
    ],
    [
      [
        [
          'Class A',
          {
            operations: [
              [
                'Operation o',
                {
                  parameters: [
                    ['Parameter p', { name: '', type: 'T' }],
                    ['Parameter r', { name: '', direction: 'return' }],
                  ],
                },
              ],
            ],
          },
        ],
      ],
      ['UML001 p'],
    ],
    [[['Class A', { attributes: twice('Attribute') }]], ['UML002 a b']],
    [
      [
        [
          'Class A',
          {
            attributes: twice('Attribute', { name: '', type: 'int' }),
            operations: [['Operation o', { name: 'x' }]],
          },
        ],
      ],
      [],
    ],
    [
      [
        [
          'Class A',
          {
            attributes: [
              ['Attribute a', { name: 'x' }],
              ['Attribute n', { name: '', type: 'T' }],
            ],
          },
        ],
        [
          'Class B',
          {
            attributes: [
              ['Attribute b', { name: 'x' }],
              ['Attribute m', { name: '', type: 'T' }],
            ],
            ownedElements: [link('Generalization', 'g', 'B', 'A')],
          },
        ],
      ],
      ['UML003 b'],
    ],
    [[['Class A', { operations: twice('Operation') }]], ['UML004 a b']],
    [
      [
        [
          'Class A',
          {
            operations: [
              ['Operation a', { name: 'x', parameters: parameters('p') }],
              ['Operation b', { name: 'x', parameters: parameters('q') }],
            ],
          },
        ],
      ],
      [],
    ],
    [
      [
        [
          'Class A',
          { attributes: [['Attribute a']], ownedElements: [link('Generalization', 'g', 'A', 'B')] },
        ],
        ['Class B', { isLeaf: true, ownedElements: [link('Generalization', 'h', 'B', 'A')] }],
      ],
      ['UML006 B', 'UML008 A B'],
    ],
    [
      [
        ['Class A'],
        [
          'Class B',
          { ownedElements: [link('Generalization', 'g', 'B', 'A'), link('Generalization', 'h', 'B', 'A')] },
        ],
      ],
      ['UML007 B'],
    ],
    [[['Interface I', { attributes: [['Attribute a', { visibility: 'private' }]] }]], ['UML011 I']],
    [[['Artifact A'], ['NodeInstance n', { classifier: '@A' }]], ['UML015 n']],
    [[['MetaClass UMLClass'], ['MetaClass Other']], ['UML016 Other']],
    [
      [
        ['Stereotype S'],
        ['Profile F', { ownedElements: [['Package K', { ownedElements: [['Stereotype T']] }]] }],
      ],
      ['UML018 S'],
    ],
    [
      [
        ['UseCase U', { ownedElements: [link('Include', 'i', 'U', 'W')] }],
        ['UseCase W', { ownedElements: [link('Include', 'j', 'W', 'U')] }],
      ],
      ['UML020 U W'],
    ],
    [
      [
        machine(
          [['Pseudostate i', { kind: 'initial' }], ['State s'], ['Pseudostate c', { kind: 'choice' }]],
          [link('Transition', 't', 'i', 's', { guard: 'x' }), link('Transition', 'u', 'c', 's')],
        ),
      ],
      ['UML022 i', 'UML027 c'],
    ],
    [
      [
        machine(
          [['Pseudostate f', { kind: 'fork' }], ['FinalState z'], ['State s']],
          [
            link('Transition', 't', 'f', 's', { guard: 'x' }),
            link('Transition', 'u', 's', 'f'),
            link('Transition', 'v', 'f', 'z'),
            link('Transition', 'w', 'z', 's'),
          ],
        ),
      ],
      ['UML033 z', 'UML039 t'],
    ],
    [[activity([['MergeNode m'], ['DecisionNode d']])], ['UML045 d', 'UML046 m']],
    [
      [
        activity(
          [['MergeNode m'], ['Action a'], ['ObjectNode o']],
          [link('ControlFlow', 'c', 'a', 'm'), link('ObjectFlow', 'f', 'm', 'o')],
        ),
      ],
      ['UML047 m'],
    ],
    [
      [
        activity(
          [['Action a'], ['ObjectNode o'], ['ObjectNode p', { isControlType: true }]],
          [
            link('ControlFlow', 'c', 'a', 'o'),
            link('ControlFlow', 'd', 'a', 'p'),
            link('ObjectFlow', 'f', 'a', 'o'),
          ],
        ),
      ],
      ['UML055 o', 'UML056 c', 'UML057 f'],
    ],
  ]
  // The parts are kept beside the failures, so that a mismatch shows which model it belongs to.
  const known = cases.map(([parts]) => [parts, checkParts(...parts)])
  assert.deepEqual(known, cases)
})

test('templates and samples pass', () => {
  const templates = 'app/extensions/essential/uml/templates/'
  const samples = ['samples/library.mdj', 'samples/loans.mdj']
  // The folder is read at run time, so a new template is checked without being named here. The
  // paths are relative, so the tests have to start in the root of the project.
  const files = [...readdirSync(templates).map(name => templates + name), ...samples]
  for (const file of files) assert.deepEqual(check(readFileSync(file, 'utf8')), [], file)
})

test('readers find every rule', () => {
  // A rule counts as listed when its identifier has a cell in the table and its message appears
  // word for word, so changing a message means changing the list as well.
  const listed = readFileSync('app/extensions/essential/uml/uml-rules.md', 'utf8')
  const missing = rules.filter(
    ({ id, message }) => !listed.includes(`| ${id} | `) || !listed.includes(message),
  )
  // The number guards against rules that were not loaded, since an empty list would have nothing
  // missing. It has to change whenever a rule is added or removed.
  assert.deepEqual([missing, rules.length], [[], 56])
})
