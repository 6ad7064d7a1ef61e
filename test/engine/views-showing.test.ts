/*
 * Checks that an edit reaches the views that show the edited thing indirectly, through types,
 * signals, stereotypes, interactions or owners. Each test draws the same scene anew in one shared
 * project, makes one edit from the table and lets viewsShowing choose what is arranged again. The
 * picture must then be the same as after settling the whole diagram, and a single undo must
 * restore both picture and text.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { registerTypes } from 'tessaly/core/core.js'
import { completeOwnClasses } from 'tessaly/core/own-classes.js'
import { putInPlace } from 'tessaly/engine/arrangement.js'
import { recordConsequences } from 'tessaly/engine/consequences/consequences.js'
import { viewsShowing } from 'tessaly/engine/views-showing.js'
import { canvas, open, painting, project, settle } from '../support/drawn.js'
import { edge, live, make, node, relate } from '../support/sheet.js'

const { engine, repository } = project

completeOwnClasses()

/** Of an extension: it shows what nobody could guess. */
class Census extends type.UMLClass {
  /**
   * The text depends on the root's name and on how many elements it owns. No reference of the
   * class leads there, so a search along references would miss it.
   */
  getNamespaceString(): string {
    return `${project.root.name} has ${project.root.ownedElements.length}`
  }
}
registerTypes(Census)
app.metamodels.register({
  Census: { name: 'Census', kind: 'class', super: 'UMLClass', view: 'UMLClassView' },
})

/** Some elements and views of them, and others that only these name. */
function drawing() {
  // Money itself gets no view. It shows as the type of attributes in Order, in the received signal
  // and in the role of the lifeline, and as the classifier of coin.
  const [money, sensor, user] = ['Money', 'Sensor', 'User'].map(name => make('UMLClass', { name }))
  const cup = make('UMLStereotype', { name: 'cup' })
  cup.icon.content = '!icon 100 100\nfr 10 20 70 90'
  const sum = make('UMLAttribute', { name: 'sum', type: money })
  const paid = make('UMLSignal', { name: 'Paid', attributes: [sum] })
  const order = make('UMLClass', {
    name: 'Order',
    attributes: [make('UMLAttribute', { name: 'total', type: money })],
    receptions: [make('UMLReception', { signal: paid })],
  })
  const mug = make('UMLClass', { name: 'Mug', stereotype: cup })
  const coin = make('UMLObject', { name: 'coin', classifier: money })
  const role = make('UMLAttribute', { name: 'purse', type: money })
  const home = make('UMLCollaboration', { name: 'Sale', attributes: [role] })
  const lifeline = make('UMLLifeline', { represent: role })
  const sale = make('UMLInteraction', { name: 'Sale', participants: [lifeline] })
  const use = make('UMLInteractionUse', { refersTo: sale })
  const plug = make('UMLInterface', { name: 'Plug' })
  const [needs, offers] = [
    relate('UMLDependency', user, plug),
    relate('UMLInterfaceRealization', sensor, plug),
  ]
  const census = make('Census', { name: 'Census' })
  const shop = make('UMLPackage', {
    name: 'Shop',
    ownedElements: [
      money,
      sensor,
      user,
      cup,
      paid,
      order,
      mug,
      coin,
      home,
      sale,
      use,
      plug,
      needs,
      offers,
      census,
    ],
  })
  // These nodes are kept in variables because the edges below need them as their ends.
  const [needing, offering, joint] = [node(user, 20, 400), node(sensor, 500, 400), node(plug, 260, 410)]
  const diagram = open(
    node(order, 20, 20, { suppressReceptions: false }),
    node(mug, 250, 20, { stereotypeDisplay: 'icon', showNamespace: true }),
    node(coin, 400, 20),
    node(lifeline, 600, 20, { kind: 'UMLCommLifelineView' }),
    node(use, 20, 200),
    node(census, 260, 200, { showNamespace: true }),
    ...[needing, offering, joint],
    ...[edge(needs, needing, joint), edge(offers, offering, joint)],
  )
  // The frame shows the diagram as its model, so it can only be made once the diagram exists.
  engine.addViews(diagram, [node(diagram, 5, 5, { kind: 'UMLFrameView', width: 900, height: 600 })])
  return { diagram, money, sum, cup, sale, shop, needs }
}

type Drawing = ReturnType<typeof drawing>

/**
 * A longer name needs more room, so the views have to be arranged again and not merely repainted.
 */
const name = (element: any) => engine.setProperty(live(element), 'name', 'A name that is much longer')

const edits: Record<string, (drawing: Drawing) => void> = {
  'the type of attributes, objects and roles': ({ money }) => name(money),
  'an attribute of a signal that is received': ({ sum }) => name(sum),
  'an interaction that is used': ({ sale }) => name(sale),
  'the package that classes are from': ({ shop }) => name(shop),
  "a stereotype's icon": ({ cup }) =>
    engine.setProperty(live(cup).icon, 'content', '!icon 100 100\nr 0 0 100 100'),
  'a line that makes an interface a socket': ({ needs }) => engine.deleteElements([live(needs)], []),
  'the diagram itself': ({ diagram }) => name(diagram),
  "an element of somebody's extension": () => name(project.root),
}

for (const [what, edit] of Object.entries(edits)) {
  test(`whatever shows it follows an edit, and its undo in one step: ${what}`, () => {
    const drawn = drawing()
    const { diagram } = drawn
    settle(diagram)
    recordConsequences(repository, { diagram, canvas })
    // Arranges only the views chosen for this diagram, or none. One that viewsShowing leaves out
    // stays as it was and is found by look.
    const follow = (operation: any) =>
      putInPlace(diagram, canvas, viewsShowing(repository, operation, diagram).get(diagram) ?? [])
    repository.on('operationExecuted', follow)
    // Paints before and after settling everything. A difference means that some view was not
    // brought up to date by the edit; the first picture is the one returned.
    const look = () => {
      const seen = painting(diagram)
      settle(diagram)
      assert.deepEqual(seen, painting(diagram), 'nothing is left to arrange')
      return seen
    }
    const [before, text] = [look(), project.text()]
    edit(drawn)
    // Makes sure that the edit can be seen at all; otherwise the comparisons would pass without
    // proving anything.
    assert.notDeepEqual(look(), before)
    repository.undo()
    assert.deepEqual(look(), before)
    assert.equal(project.text(), text)
    // The repository is shared, so a listener left behind would go on arranging this diagram
    // during the next test.
    repository.off('operationExecuted', follow)
  })
}
