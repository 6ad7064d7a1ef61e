/*
 * Drives a project through long random series of edits, pastes, undos and redos, and checks that
 * its indexes, history and file still agree. Each action picks its own targets and returns quietly
 * when nothing suitable exists. Afterwards the recorded history is run back and forth, and the
 * written text is loaded into a second project. Choices are drawn from a seeded generator, so a
 * failing walk can be repeated.
 */
import '../support/fake-host.js'
import assert from 'node:assert/strict'
import test from 'node:test'
import { errorsOf } from '../support/console.js'
import { ownedTree, TestProject } from '../support/project.js'
import { seededRandom } from '../support/random.js'

const STEPS = 2000

/**
 * Pairs a class with the list of the owner that takes it.
 */
const NEW_ELEMENTS = [
  ['UMLPackage', 'ownedElements'],
  ['UMLClass', 'ownedElements'],
  ['UMLInterface', 'ownedElements'],
  ['UMLClassDiagram', 'ownedElements'],
  ['UMLAttribute', 'attributes'],
  ['UMLOperation', 'operations'],
  ['Tag', 'tags'],
]

// A new action has to draw from `random` as well; with Math.random a seed would no longer stand
// for one walk.
for (const seed of [1, 22, 333]) {
  test(`the indexes and the file stay true on a long walk from ${seed}`, () => {
    const project = new TestProject()
    const { repository, engine, clipboard } = project
    const random = seededRandom(seed)
    const below = (limit: number) => Math.floor(random() * limit)
    // An empty list gives index 0 and therefore undefined, which the actions test for.
    const pick = (items: any[]) => items[below(items.length)]
    const pickOf = (className: string) => pick(repository.getInstancesOf(className))
    let serial = 0

    const create = () => {
      const [className, list] = pick(NEW_ELEMENTS)
      const parent = pick(repository.findAll(each => each[list] && each.canContainKind(className)))
      if (parent) project.add(className, parent, { name: `Element ${++serial}` }, list)
    }
    const relate = () => {
      const [from, to] = [pickOf('UMLClassifier'), pickOf('UMLClassifier')]
      if (!from) return
      const relationship = new type[pick(['UMLDependency', 'UMLGeneralization', 'UMLAssociation'])]()
      // Associations keep their references in two end objects, the other two kinds directly in
      // source and target.
      if (relationship.end1) {
        relationship.end1.reference = from
        relationship.end2.reference = to
      } else {
        relationship.source = from
        relationship.target = to
      }
      engine.addModel(from, 'ownedElements', relationship)
    }
    const show = () => {
      const diagram = pickOf('UMLClassDiagram')
      const model = pickOf('UMLClass')
      if (diagram && model) engine.addViews(diagram, [Object.assign(new type.UMLClassView(), { model })])
      // Read after the view was added, so it can be chosen at once. Both come from the same list:
      // if there is a tail, there is a head, possibly the same view.
      const [tail, head] = [pick(diagram?.ownedViews ?? []), pick(diagram?.ownedViews ?? [])]
      if (tail) engine.addViews(diagram, [Object.assign(new type.UMLNoteLinkView(), { tail, head })])
    }
    const giveType = () => {
      const attribute = pickOf('UMLAttribute')
      if (attribute) engine.setProperty(attribute, 'type', pick([pickOf('UMLClassifier') ?? '', 'int']))
    }
    const move = () => {
      const [element, owner] = [pickOf('UMLModelElement'), pickOf('UMLModelElement')]
      if (element && owner?.canContain(element)) engine.relocate(element, owner, element.getParentField())
    }
    const reorder = () => {
      const element = pickOf('Model')
      const field = element.getParentField()
      // The project has no parent field, and some elements sit in a single field, such as the end
      // of an association. Neither can be reordered.
      if (field && Array.isArray(element._parent[field])) engine.moveUp(element._parent, field, element)
    }
    const remove = () => {
      const element = pickOf('Model')
      // The limit keeps one step from wiping out much of the project, just as the limit on pasting
      // keeps copies of copies from growing without bound.
      if (element.canDelete() && ownedTree(element).size < 30) engine.deleteElements([element], [])
    }
    const pickTopLevelView = () =>
      pick(repository.findAll(each => each instanceof type.View && each._parent instanceof type.Diagram))
    const pasteModel = () => {
      const [model, owner] = [pickOf('Model'), pickOf('UMLModelElement')]
      if (!model.canCopy() || ownedTree(model).size > 100) return
      clipboard.setModel(model)
      const context: any = clipboard.getCopyContext()
      if (!owner?.canPaste(clipboard.getElementType()!, context)) return
      const copy = clipboard.getModel()
      if (copy) engine.addModel(owner, context.field, copy)
    }
    const pasteViews = () => {
      const [diagram, views] = [pickOf('UMLClassDiagram'), [pickTopLevelView(), pickTopLevelView()]]
      if (!diagram || !views[0]) return
      // Both picks may hit the same view, which must be copied only once.
      clipboard.setViews([...new Set(views)])
      engine.addViews(diagram, clipboard.getViews(diagram)!)
    }
    // Repetition sets the odds: of 18 entries four create an element, two undo and one redoes, so
    // the project tends to grow.
    const actions = [
      ...[
        create,
        create,
        create,
        create,
        relate,
        relate,
        show,
        giveType,
        move,
        reorder,
        remove,
        pasteModel,
        pasteViews,
      ],
      () => engine.setProperty(pickOf('Model'), 'name', `Name ${++serial}`),
      () => engine.deleteElements([], [pickTopLevelView()].filter(Boolean)),
      ...[() => repository.undo(), () => repository.undo(), () => repository.redo()],
    ]

    const errors = errorsOf(() => {
      for (let step = 1; step <= STEPS; step++) {
        pick(actions)()
        // Checking every 50 steps gives 40 checks per walk and narrows down where an index went
        // wrong.
        if (step % 50 === 0) project.checkIndexes()
      }
    })
    // Failed operations are reported on the console and need not throw, so a quiet walk has to be
    // asserted.
    assert.deepEqual(errors, [])

    const text = project.text()
    // Taken before the loop because undo shrinks the stack. Redoing the same number returns to
    // this state even if the walk ended with entries still waiting to be redone.
    const size = repository._undoStack.size()
    for (let count = 0; count < size; count++) repository.undo()
    project.checkIndexes()
    for (let count = 0; count < size; count++) repository.redo()
    assert.equal(project.text(), text)
    // Guards against a walk that passes merely because hardly anything was built.
    assert.ok(repository.getIdMap().size > 100, 'the walk leads to a project worth checking')

    const reopened = new TestProject()
    reopened.manager.loadFromJson(text)
    assert.equal(reopened.text(), text)
    reopened.checkIndexes()
  })
}
