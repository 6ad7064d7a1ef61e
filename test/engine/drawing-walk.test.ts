/*
 * A long random walk edits one drawing through the engine and mixes in undos and redos, while a
 * History compares the project's state after every step. The seed fixes all random choices, so a
 * failing walk can be repeated. Each step is checked twice, before and after the diagram is
 * arranged anew, which separates a wrong edit from a change made by mere showing. At the end, the
 * project is saved, opened again and compared as text.
 */
import '../support/fake-host.js'
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Canvas, Points } from 'tessaly/core/core.js'
import { recordConsequences } from 'tessaly/engine/consequences/consequences.js'
import { errorsOf } from '../support/console.js'
import { draw } from '../support/draw.js'
import { History } from '../support/history.js'
import { loadNotation, sketch } from '../support/model.js'
import { TestProject } from '../support/project.js'
import { seededRandom } from '../support/random.js'
import { RecordingContext } from '../support/recording-context.js'

// The top-level await holds back the tests below until the notation is loaded; the drawing and the
// lookups in the global type table, such as SketchGroupView, need its classes.
await loadNotation(sketch)

const STEPS = 400
const DRAWING = `Box A 0,0; Box B 200,0; Box C 400,0; Group G 0,200 300x200; Box D 20,240 in G; Box E 150,300 in G;
  Group H 400,200 300x300; Group I 420,240 150x150 in H; Box F 430,280 in I; Stone S 0,500;
  Line A B; Line B C; Line A D; Line D E; Line F B; Line C C; Line G H`

for (const seed of [4, 55, 666, 1002]) {
  test(`every edit of a drawing is one step back and forth, on a long walk from ${seed}`, () => {
    const project = new TestProject()
    const { clipboard, engine, repository } = project
    app.engine = engine
    const diagram = draw(project.root, DRAWING)()
    const editor = { diagram, canvas: new Canvas(new RecordingContext()) }
    const show = () => {
      for (let pass = 0; pass < 5; pass++) diagram.arrangeDiagram(editor.canvas)
    }
    show()
    recordConsequences(repository, editor)

    const random = seededRandom(seed)
    const below = (limit: number) => Math.floor(random() * limit)
    // An empty list gives below(0), which is 0, and so undefined. The container choice further
    // down turns that into null.
    const pick = (items: any[]) => items[below(items.length)]
    const pickOf = (kind: string) =>
      pick(diagram.ownedViews.filter((each: any) => each instanceof type[kind]))
    // Yields multiples of 8 from -240 to 232, so views move and shrink as well as grow.
    const by = () => (below(60) - 30) * 8
    const edits = [
      () => engine.moveViews(editor, [pickOf('NodeView')], by(), by()),
      () => engine.moveViews(editor, [pickOf('View'), pickOf('View')], by(), by()),
      () => {
        const node = pickOf('NodeView')
        engine.resizeNode(editor, node, node.left, node.top, node.right + by(), node.bottom + by())
      },
      () => {
        const points = new Points()
        points.__read(Array.from({ length: 4 }, () => `${below(800)}:${below(600)}`).join(';'))
        engine.modifyEdge(editor, pickOf('EdgeView'), points)
      },
      () => {
        const [edge, end, isTail] = [pickOf('EdgeView'), pickOf('NodeView'), random() < 0.5]
        if (edge.canConnectTo(end)) engine.reconnectEdge(editor, edge, edge.points, end, end.model, isTail)
      },
      () => {
        // Half of the picks ask for no container, and then the project root becomes the owner. A
        // group is used only if both its view and its model accept the candidate.
        const [view, container] = [pickOf('NodeView'), pick([null, pickOf('SketchGroupView') ?? null])]
        if (container && !(container.canContainView(view) && container.model.canContain(view.model))) return
        const owner = container?.model ?? project.root
        engine.moveViewsChangingContainer(editor, [view], by(), by(), container, owner)
      },
      () => engine.setLineStyle(editor, [pickOf('EdgeView')], below(5)),
      () => engine.setFontSize(editor, [pickOf('View')], 10 + below(10)),
      () => random() < 0.2 && engine.layoutDiagram(editor, diagram, pick(['TB', 'LR'])), // groups grow a lot by it
      () => engine.setProperty(pickOf('View').model, 'name', 'long name '.repeat(below(5))),
      () => engine.setElemsProperty([pickOf('NodeView')], 'autoResize', random() < 0.5),
      () => {
        // The same view can be picked up to three times; the Set keeps it from being copied twice.
        clipboard.setViews([...new Set([pickOf('View'), pickOf('View'), pickOf('View')])])
        engine.addViews(diagram, clipboard.getViews(diagram)!)
      },
      () => {
        const view = pickOf('View')
        const edges = diagram.ownedViews.filter((each: any) => each instanceof type.EdgeView)
        const gone = repository.getEdgeViewsOf(view)
        // Keeps the walk from running out of edges. The first drawing has seven: a view with one
        // edge may go, as 7 > 6, but one with two edges may not, as 7 is not above 8.
        if (edges.length > 2 * gone.length + 4) engine.deleteElements([], [view])
      },
      () => {
        const [model, owner] = [pickOf('NodeView').model, pickOf('NodeView').model]
        if (owner.canContain(model)) engine.relocate(model, owner, 'ownedElements')
      },
    ]

    const history = new History(project)
    const errors = errorsOf(() => {
      for (let step = 1; step <= STEPS; step++) {
        // Of the ten values, 0 to 6 make an edit, 7 and 8 undo, and 9 redoes, so the history grows
        // over time but is often walked backwards.
        const choice = below(10)
        if (choice < 7) pick(edits)()
        else if (choice < 9) repository.undo()
        else repository.redo()
        history.check(`step ${step}`)
        show()
        history.check(`step ${step}, shown`)
      }
    })
    assert.deepEqual(errors, [])
    project.checkIndexes()

    const text = project.text()
    const reopened = new TestProject()
    reopened.manager.loadFromJson(text)
    assert.equal(reopened.text(), text, 'saved and reopened')
  })
}
