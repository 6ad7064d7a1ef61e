/*
 * Checks how the diagram manager opens, shows, closes, scrolls and restores diagrams, inside a
 * page with a running editor. Most tests hand a function to a helper that prepares three closed
 * diagrams and a log of events, then runs the function there from its source text. The tests
 * answer names and numbers, which are compared outside the page.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openPage } from '../support/driver.js'

const page = await openPage()

/** Runs the function with the diagrams A, B and C of an untitled project, none of them open. */
function withDiagrams<Result>(action: (tools: Tools) => Result): Promise<Result> {
  // The action arrives as text and is built anew in the page, so it can use its tools and globals
  // such as app and type, but no variable of the test around it.
  return page.run(async source => {
    const { open } = await import('/test/support/editor-stage.js' as string)
    open('Box A 0,0')
    const { diagrams, project, engine, repository } = app
    // Opening the drawing has already shown a diagram. Closing it before the listeners are added
    // keeps that out of the log.
    diagrams.closeAll()
    const [A, B, C] = ['A', 'B', 'C'].map(name => {
      const diagram = Object.assign(new type.SketchDiagram(), { name })
      return engine.addModel(project.getProject(), 'ownedElements', diagram)
    })
    const log: string[] = []
    const events = ['workingDiagramAdd', 'workingDiagramRemove', 'currentDiagramChanged', 'repaint'] as const
    // An event without a subject, or with null, is logged by its name alone, which is what trim is
    // for.
    const stops = events.map(event =>
      diagrams.on(event, (...[subject]: any[]) => void log.push(`${event} ${subject?.name ?? ''}`.trim())),
    )
    stops.push(diagrams.getEditor().on('scroll', (x: number, y: number) => log.push(`scroll ${x} ${y}`)))
    try {
      // The result is not awaited before the listeners go, so an action has to finish its work
      // before it returns.
      return new Function(`return ${source}`)()({ diagrams, A, B, C, log, repository })
    } finally {
      for (const stop of stops) stop()
    }
  }, String(action)) as Promise<Result>
}

interface Tools {
  diagrams: import('tessaly/ui/diagram-manager.js').DiagramManager
  repository: import('tessaly/core/project/repository.js').Repository
  A: any
  B: any
  C: any
  log: string[]
}

test('a diagram becomes current: opened, scrolled, painted, and announced twice the first time', async () => {
  const first = await withDiagrams(({ diagrams, A, log }) => {
    diagrams.setCurrentDiagram(A)
    // The diagram may not show its outside, so the 20 becomes 0 and the log says scroll -100 0.
    diagrams.getEditor().setOrigin(-100, 20)
    diagrams.setCurrentDiagram(null, true)
    log.push('again')
    // The second time A returns to the origin it was left at, and is neither added nor announced
    // again.
    diagrams.setCurrentDiagram(A, true)
    return log
  })
  assert.deepEqual(first, [
    'workingDiagramAdd A',
    'currentDiagramChanged A',
    'scroll 0 0',
    'repaint',
    'currentDiagramChanged A',
    'scroll -100 0',
    'currentDiagramChanged',
    'again',
    'scroll -100 0',
    'repaint',
  ])
})

test('the next diagram takes the place of a closed one; stepping goes round', async () => {
  const seen = await withDiagrams(({ diagrams, A, B, C }) => {
    const names: (string | null)[] = []
    const look = (step: () => void) => {
      step()
      names.push(diagrams.getCurrentDiagram()?.name ?? null)
    }
    // C was opened last and is current, so the next one is A and the one before that is C again.
    // Closing A changes nothing while B is shown; closing B brings C, and after C there is none.
    for (const each of [A, B, C]) diagrams.openDiagram(each)
    look(() => diagrams.nextDiagram())
    look(() => diagrams.previousDiagram())
    look(() => diagrams.setCurrentDiagram(B))
    look(() => diagrams.closeDiagram(A))
    look(() => diagrams.closeDiagram(B))
    look(() => diagrams.closeDiagram(C))
    look(() => diagrams.previousDiagram())
    return names
  })
  assert.deepEqual(seen, ['A', 'C', 'B', 'B', 'C', null, null])
})

test('a file remembers its open diagrams in the order of the panel, as far as they still exist', async () => {
  const seen = await withDiagrams(({ diagrams, A, B, C }) => {
    const { project } = app
    app.project = { getFilename: () => '/shop.mdj' } as any
    app.workingDiagrams = { getIds: () => [C, A, B].map(({ _id }) => _id) } as any
    try {
      for (const each of [A, B, C]) diagrams.openDiagram(each)
      diagrams.setCurrentDiagram(A)
      diagrams.saveWorkingDiagrams()
      diagrams.closeAll()
      // Deleted after saving, so the remembered list names a diagram that can no longer be found.
      app.engine.deleteElements([C], [])
      diagrams.restoreWorkingDiagrams()
      return [diagrams.getCurrentDiagram()!.name, ...diagrams.getWorkingDiagrams().map(({ name }) => name)]
    } finally {
      // Put back even after a failure, since the next test needs the real project on the same
      // page.
      app.project = project
    }
  })
  assert.deepEqual(seen, ['A', 'A', 'B'])
})

test('repaints wait while they are suspended, and come for what can be seen', async () => {
  const seen = await withDiagrams(({ diagrams, A, B, log }) => {
    // Nothing is current yet, so even A needs no repaint.
    const needed = [diagrams.needRepaint([A])]
    diagrams.setCurrentDiagram(A)
    // Empties the array in place, because the listeners hold on to this very one.
    log.length = 0
    diagrams.suspendRepaint()
    diagrams.repaint()
    // Marks the moment before resuming, which proves that the repaint waited and came only once.
    log.push('resumed')
    diagrams.resumeRepaint()
    needed.push(diagrams.needRepaint([]), diagrams.needRepaint([B]), diagrams.needRepaint([B, A]))
    return [log, needed] as const
  })
  assert.deepEqual(seen, [
    ['resumed', 'repaint'],
    [false, false, false, true],
  ])
})

test('the visible area follows scrolling and zoom', async () => {
  const seen = await withDiagrams(({ diagrams, A }) => {
    const area = () => {
      const { x1, y1, x2, y2 } = diagrams.getDiagramArea()
      return [x1, y1, x2, y2].join(' ')
    }
    diagrams.setCurrentDiagram(A)
    diagrams.setZoomLevel(0.5)
    const areas = [area()]
    // The point given ends up in the middle: 200 to 1800 and 400 to 1600 both have their centre at
    // 1000.
    diagrams.scrollTo(1000, 1000)
    areas.push(area())
    // The zoom stops at 3, where the canvas shows a third of 800 by 600, about 267 by 200.
    diagrams.setZoomLevel(9)
    diagrams.getEditor().scrollCenterTo(1000, 500)
    return [...areas, area(), diagrams.getZoomLevel()]
  })
  assert.deepEqual(seen, ['0 0 1600 1200', '200 400 1800 1600', '867 400 1134 600', 3])
})

test('the grid follows the preferences, and a size that is none counts as 8', async () => {
  const seen = await withDiagrams(({ diagrams }) => {
    const sizes: number[] = []
    // Looks at the size and at the step in use. With snapping off the step is 1 whatever the size;
    // the -4 counts as 8 either way.
    const look = () => sizes.push(diagrams.getEditor().gridSize, diagrams.getEditor().getGridFactor().width)
    app.preferences.set('diagramEditor.gridSize', 12)
    look()
    diagrams.toggleSnapToGrid()
    app.preferences.set('diagramEditor.gridSize', -4)
    look()
    diagrams.toggleSnapToGrid()
    look()
    diagrams.toggleGrid()
    return [...sizes, diagrams.isGridVisible(), app.preferences.get('diagramEditor.showGrid')]
  })
  assert.deepEqual(seen, [12, 12, 8, 1, 8, 8, false, false])
})

test('damaged views leave a diagram when it is shown, and a line to nowhere the project', async () => {
  const seen = await withDiagrams(({ diagrams, repository }) => {
    const diagram = repository.find(each => each instanceof type.SketchDiagram)
    const [good] = diagram.ownedViews
    const add = (view: any, model: any = null) =>
      app.engine.addModelAndView(diagram, model ?? new type.SketchBox(), view, good.model)
    // Three kinds of damage: a line view without ends whose model has no target, a line view with
    // only a tail, and a box view whose label the repository does not know. The models all go
    // below the good box.
    add(new type.SketchLineView(), Object.assign(new type.SketchLine(), { source: good.model }))
    add(Object.assign(new type.SketchLineView(), { tail: good }))
    const lost = add(new type.SketchBoxView())
    repository.getIdMap().delete(lost.nameLabel._id)
    // Counted after the damage is done, so the difference shows that tidying up adds no undo step.
    const steps = repository._undoStack.size()
    diagrams.setCurrentDiagram(diagram)
    // The two boxes stay in the project without a view; only the line model is gone.
    const owned = good.model.ownedElements.map((each: any) => each.getClassName())
    const referrers = repository.getViewsOf(lost.model).length
    return [diagram.ownedViews.length, owned, referrers, repository._undoStack.size() - steps]
  })
  assert.deepEqual(seen, [1, ['SketchBox', 'SketchBox'], 0, 0])
  assert.deepEqual(page.errors, [])
})

test('the texts of a large diagram look for their places once it has been seen', async () => {
  const [shift, text, right] = await page.run(async () => {
    const stage = await import('/test/support/editor-stage.js' as string)
    stage.open(`Box A 0,0; Box B 300,0${'; Line A B'.repeat(1000)}`)
    const { diagrams, engine, project, repository } = app
    const line = stage.view('A→B')
    engine.setProperty(line.model, 'name', 'pays')
    const right = repository.get(line.nameLabel._id).left
    // Moved past the engine, then written and loaded, so the project starts out with a label 50
    // off its place.
    line.nameLabel.left += 50
    project.loadFromJson(repository.writeObject(project.getProject()))
    // Loading makes new objects, so the label and the diagram are looked up again by their ids.
    const { nameLabel } = repository.get(line._id)
    diagrams.setCurrentDiagram(repository.get(stage.view()._id))
    return [nameLabel.left - right, nameLabel._id, right]
  })
  // Directly after showing, the label is still 50 off; the wait below sees it corrected later,
  // without another call.
  assert.equal(shift, 50)
  await page.until((text, right) => app.repository.get(text).left === right, text, right)
})
