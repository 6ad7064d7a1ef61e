/*
 * Checks that arranging the views affected by an edit gives the same picture as arranging the
 * whole diagram. The first test applies a series of edits to one diagram, with undo and redo, and
 * compares paintings and the project's text along the way. The others cover the selection after an
 * undo and a view class whose position depends on another view. They share the project and canvas
 * of the support modules, so each test opens its own diagram first and reaches views through live.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { type Canvas, type NodeView, registerTypes } from 'tessaly/core/core.js'
import { completeOwnClasses } from 'tessaly/core/own-classes.js'
import { putInPlace } from 'tessaly/engine/arrangement.js'
import { recordConsequences } from 'tessaly/engine/consequences/consequences.js'
import { canvas, open, painting, project } from '../support/drawn.js'
import { associate, edge, live, make, node } from '../support/sheet.js'

test('after an edit of views and on the way back, arranging what they affect leaves nothing behind', () => {
  const [shop, order, line] = ['Shop', 'Order', 'Line'].map(name => make('UMLClass', { name }))
  const outer = node(make('UMLPackage', { name: 'Sales' }), 20, 20, { width: 300, height: 200 })
  const [inner, port] = [node(shop, 60, 80), node(make('UMLPort', { name: 'till' }), 50, 100)]
  const [beside, below] = [node(order, 500, 40), node(line, 500, 300)]
  outer.addContainedView(inner)
  inner.addContainedView(port)
  const sold = associate(shop, order, { name: 'sells' }, {}, { name: 'sold', multiplicity: '*' })
  const held = associate(order, line, {}, { qualifiers: [make('UMLAttribute', { name: 'number' })] })
  // The second edge starts with line style 0 because the edit "other lines" sets it to 1. With 1
  // from the start that edit would change nothing and fail the check that the painting differs.
  const [sells, holds] = [edge(sold, inner, beside), edge(held, beside, below, { lineStyle: 0 })]
  const message = new type.UMLCommMessageView()
  Object.assign(message, { hostEdge: sells, distance: 40 })
  const diagram = open(outer, inner, port, beside, below, sells, holds, message)
  const { engine, repository } = project
  const editor = { diagram, canvas }
  recordConsequences(repository, editor)
  // What an operation changed is all that putInPlace is given here. The full arrangement in check
  // then shows whether anything else would have needed a new place.
  repository.on('operationExecuted', operation =>
    putInPlace(diagram, canvas, repository.extractChanged(operation)),
  )

  const [within, aside, joint] = [inner, beside, holds].map(live)
  const edits: Record<string, () => void> = {
    'move out of the frame': () => engine.moveViews(editor, [within], 200, 90),
    'move the far end': () => engine.moveViews(editor, [aside], -40, 160),
    'move a label': () => engine.moveParasiticView(editor, live(sells).nameLabel, 1, 50),
    resize: () => engine.resizeNode(editor, within, 60, 80, 380, 300),
    'larger letters': () => engine.setFontSize(editor, [within, aside], 30),
    'other lines': () => engine.setLineStyle(editor, [joint], 1),
    'fewer lists': () => engine.setElemsProperty([aside, within], 'suppressAttributes', true),
    'a port far above its class': () => engine.setElemsProperty([live(port)], 'top', -400),
    'as an icon': () => engine.setStereotypeDisplay(editor, [aside], 'icon'),
  }
  // Takes the painting and the project's text, arranges the whole diagram five times and expects
  // both to be the same. Repeating it also catches a shift that adds up from one pass to the next.
  const check = (when: string) => {
    const look = () => [...painting(diagram), project.text()]
    const seen = look()
    for (let pass = 0; pass < 5; pass++) diagram.arrangeDiagram(canvas)
    assert.deepEqual(seen, look(), when)
  }
  // The edits build on one another: every round ends with a redo, so the next one starts from the
  // edited diagram. The resize, for example, begins with a view that was already moved by 200 and
  // 90.
  for (const [name, edit] of Object.entries(edits)) {
    const before = painting(diagram)
    edit()
    const after = painting(diagram)
    // An edit without a visible effect would let the comparisons after undo and redo pass without
    // proving anything.
    assert.notDeepEqual(after, before, name)
    check(name)
    repository.undo()
    assert.deepEqual(painting(diagram), before, `${name}, undone`)
    check(`${name}, undone`)
    repository.redo()
    assert.deepEqual(painting(diagram), after, `${name}, redone`)
    check(`${name}, redone`)
  }
})

test('undo selects nothing, even when what an edit added took the selection over', () => {
  const diagram = open(node(make('UMLClass', { name: 'Shop' }), 20, 20))
  const { engine, repository } = project
  recordConsequences(repository, { diagram, canvas })
  const [view] = diagram.ownedViews
  diagram.selectView(view)
  const deselect = () => diagram.deselectAll()
  // The listener empties the selection in the middle of the edit and is removed before the undo.
  // The view was selected when the edit began, so an undo that restored that state would select it
  // again.
  repository.on('created', deselect)
  engine.addModel(view.model!, 'attributes', new type.UMLAttribute())
  repository.off('created', deselect)
  repository.undo()
  assert.deepEqual([view.selected, diagram.selectedViews], [false, []])
})

test('a view of an extension that places itself by another one follows it, and its line follows both', () => {
  completeOwnClasses()
  class Twin extends type.UMLNoteView {
    arrangeObject(canvas: Canvas): void {
      super.arrangeObject(canvas)
      // The position is derived from the first view of the diagram, so moving that one must also
      // move this view, though no operation names it. With the note moved from 0 to 40, this gives
      // 40 + 300 = 340.
      this.left = (this.getDiagram()!.ownedViews[0] as NodeView).left + 300
    }
  }
  registerTypes(Twin)
  app.metamodels.register({ Twin: { name: 'Twin', kind: 'class', super: 'UMLNoteView' } })
  const [note, twin] = ['UMLNoteView', 'Twin'].map(kind =>
    Object.assign(new type[kind](), { width: 80, height: 50 }),
  )
  const other = Object.assign(new type.UMLNoteView(), { top: 200, width: 80, height: 50 })
  const link = edge(null, twin, other, { kind: 'UMLNoteLinkView' })
  const diagram = open(note, twin, other, link)
  const editor = { diagram, canvas }
  const seen = () => [live(twin).left, live(link).points.__write()]
  const before = seen()
  project.engine.moveViews(editor, [live(note)], 40, 0)
  // No listener is registered in this test, so the arrangement is started by hand, with the note
  // as the one changed view. The twin and the line have to be found from there.
  putInPlace(diagram, canvas, [live(note)])
  const after = seen()
  assert.equal(after[0], 340)
  assert.notEqual(after[1], before[1])
  project.repository.undo()
  assert.deepEqual(seen(), before)
})
