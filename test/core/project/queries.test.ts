/*
 * Checks the lookups of the repository against one small project that is loaded from JSON before
 * the tests: selectors, relationships, connected views, and searches by name and class. Small
 * helpers build the JSON, with references given as identifiers that loading turns into objects.
 * Results are compared as joined names, so their order counts too. The tests only query, which
 * lets them share the project.
 */
import assert from 'node:assert/strict'
import test, { before } from 'node:test'
import { TestProject } from '../../support/project.js'

const ref = (identifier: string) => ({ $ref: identifier })
const view = (_type: string, _id: string, fields: object) => ({ _type, _id, _parent: ref('Main'), ...fields })
/**
 * The direction matters for the head and tail queries: VO runs from VC to VI, while VK starts and
 * ends at VC.
 */
const edge = (_id: string, model: string, tail: string, head: string) =>
  view('UMLAssociationView', _id, { model: ref(model), tail: ref(tail), head: ref(head) })
const association = (_id: string, from: string, to: string) => ({
  _type: 'UMLAssociation',
  _id,
  name: _id,
  end1: { _type: 'UMLAssociationEnd', _id: `${_id}1`, _parent: ref(_id), reference: ref(from) },
  end2: { _type: 'UMLAssociationEnd', _id: `${_id}2`, _parent: ref(_id), reference: ref(to) },
})

const project = new TestProject()
const { repository } = project
/**
 * Views in this project have no name and therefore show up by identifier, such as VC.
 */
const names = (elements: any[]) => elements.map(each => each.name || each._id).join(' ')
const get = (identifier: string) => repository.get(identifier)

before(() => {
  const data = {
    _type: 'Project',
    _id: 'Project',
    name: 'Shop',
    ownedElements: [
      {
        _type: 'UMLPackage',
        _id: 'Sales',
        name: 'Sales',
        ownedElements: [
          { _type: 'UMLClass', _id: 'Customer', name: 'Customer' },
          {
            _type: 'UMLInterface',
            _id: 'Payable',
            name: 'Payable',
            operations: [{ _type: 'UMLOperation', _id: 'pay', name: 'pay' }],
          },
        ],
      },
      {
        _type: 'UMLPackage',
        _id: 'Stock',
        name: 'Stock',
        ownedElements: [{ _type: 'UMLClass', _id: 'Item', name: 'Customer item' }],
      },
      association('owns', 'Customer', 'Item'),
      association('knows', 'Customer', 'Customer'),
      { _type: 'UMLDependency', _id: 'uses', name: 'uses', source: ref('Item'), target: ref('Payable') },
      {
        _type: 'UMLClassDiagram',
        _id: 'Main',
        name: 'Main',
        ownedViews: [
          view('UMLClassView', 'VC', { model: ref('Customer') }),
          view('UMLClassView', 'VI', { model: ref('Item') }),
          edge('VO', 'owns', 'VC', 'VI'),
          edge('VK', 'knows', 'VC', 'VC'),
        ],
      },
    ],
  }
  project.manager.loadFromJson(data)
})

test('selectors', () => {
  for (const [expression, found] of [
    ['@UMLPackage', 'Sales Stock'],
    ['Sales::Customer', 'Customer'],
    [' Sales :: @UMLInterface .operations ', 'pay'],
    ['@UMLClass[name=Customer]', 'Customer'],
    ['@UMLClass[ name = Customer item ]', 'Customer item'],
    ['@Project::::@UMLClassifier', 'Customer Payable Customer item'],
    ['@UMLPackage.ownedElements', 'Customer Payable Customer item'],
    ['@UMLGeneralNodeView.model', 'Customer Customer item'],
    ['@UMLClass[isAbstract=false]', ''],
    ['@NoSuchClass', ''],
    ['@Color', ''],
    ['@UMLPackage.noSuchField', ''],
  ]) {
    assert.equal(names(repository.select(expression)), found, expression)
  }
  // A missing or blank expression selects the whole project, hence the comparison with the
  // identifier map.
  for (const everything of [undefined, '', '  ']) {
    assert.equal(repository.select(everything).length, repository.getIdMap().size)
  }
})

test('malformed selectors', () => {
  // Each row holds the expected message first and then the expressions that must raise it. Unlike
  // an unknown name, a broken form throws.
  for (const [message, ...expressions] of [
    ["[Selector] Type selector requires type name after '@'", '@', 'Sales::@ ::Customer'],
    ["[Selector] Field selector requires field name after '.'", 'Customer.', 'Customer. .name'],
    [
      "[Selector] Value selector should be format of '[field=value]'",
      ...['[name]', '[=a]', '[name= ]', '[name=a=b]', '[name=a', '[name=1.5]'],
    ],
  ]) {
    for (const expression of expressions)
      assert.throws(() => repository.select(expression), { message }, expression)
  }
})

test('relationships, views and edges of an element', () => {
  const customer = get('Customer')
  // `knows` has Customer at both ends and is still listed once. The same holds for its edge VK
  // below.
  assert.equal(names(repository.getRelationshipsOf(customer)), 'owns knows')
  assert.equal(names(repository.getRelationshipsOf(customer, each => each.name === 'owns')), 'owns')
  assert.equal(names(repository.getRelationshipsOf(get('Payable'))), 'uses')
  assert.equal(names(repository.getViewsOf(customer)), 'VC')
  assert.equal(names(repository.getEdgeViewsOf(get('VC'))), 'VO VK')
  const association = type.UMLAssociationView
  // VO leads from VC to VI, and the loop VK leads back to VC, hence `VI VC`. Heads are taken from
  // edges that start at the view, tails from edges that end there, and only VK ends at VC.
  assert.equal(names(repository.getConnectedNodeViews(get('VC'), association)), 'VI VC')
  assert.equal(names(repository.getConnectedNodeViews(get('VC'), type.UMLDependencyView)), '')
  assert.equal(names(repository.getConnectedHeadNodeViews(get('VC'), association)), 'VI VC')
  assert.equal(names(repository.getConnectedTailNodeViews(get('VC'), association)), 'VC')
})

test('searching by name and class', () => {
  // Case is ignored. An empty keyword, as in the next line, leaves the class as the only
  // condition.
  assert.equal(names(repository.search('CUST')), 'Customer Customer item')
  assert.equal(names(repository.search('', type.UMLPackage)), 'Sales Stock')
  // The result follows neither the order of the class names nor that of owners before their
  // contents: Payable precedes Sales, which holds it. An unknown class adds nothing.
  assert.equal(
    names(repository.getInstancesOf(['UMLPackage', 'UMLInterface', 'NoSuchClass'])),
    'Payable Sales Stock',
  )
  assert.deepEqual(repository.getInstancesOf(undefined as any), [])
  assert.equal(
    repository.find(each => each.name === 'nobody'),
    null,
  )
  // Customer sits beside Payable, whereas Item is in another package, so the second lookup has to
  // reach beyond its own owner. A matching name of the wrong class gives null.
  assert.equal(repository.lookupAndFind(get('Payable'), 'Customer', type.UMLClass), get('Customer'))
  assert.equal(repository.lookupAndFind(get('Item'), 'Payable', type.UMLInterface), get('Payable'))
  assert.equal(repository.lookupAndFind(get('Item'), 'Payable', type.UMLClass), null)
  // An instance that was never inserted does not count as an element, whatever its class.
  assert.equal(repository.isElement(new type.UMLClass()), false)
})
