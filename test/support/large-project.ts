/*
 * Grows a tree of model elements together with the views that show them, without painting
 * anything. Packages, classes, features, relationships and their views enter the tree through one
 * helper, which links owner and child in both directions. Within a package the classes come first,
 * then their views, and the relationships last, because an association may point at a class
 * further on in the list.
 */
import type { Element } from 'tessaly/core/element.js'
import './project.js'

const CLASSES_PER_PACKAGE = 23
const PACKAGES_PER_LIBRARY = 9

/**
 * A project as a diligent team would draw it: libraries of packages, each with a diagram that shows its classes,
 * their features and relationships. A library holds about 10,000 elements. It belongs to no repository.
 */
export function makeLargeProject(libraries: number): any {
  const project = new type.Project()
  for (let number = 1; number <= libraries; number++) {
    const library = own(project, 'ownedElements', new type.UMLPackage(), { name: `Library ${number}` })
    for (let each = 1; each <= PACKAGES_PER_LIBRARY; each++) fillPackage(library, `Package ${number}.${each}`)
  }
  return project
}

function fillPackage(library: Element, name: string): void {
  const home = own(library, 'ownedElements', new type.UMLPackage(), {
    name,
    documentation: `All about ${name}.`,
  })
  const diagram = own(home, 'ownedElements', new type.UMLClassDiagram(), { name })
  const classes = Array.from({ length: CLASSES_PER_PACKAGE }, (_, index) =>
    makeClass(home, `Class${index + 1}`),
  )
  const views = classes.map((model, index) => showClass(diagram, model, index))
  for (const [index, model] of classes.entries()) {
    // As 7 and 23 have no common factor, each class is the target of exactly one of these
    // associations: index 3 leads to 22, and index 10 to 71 % 23 = 2. Index 19 leads to itself,
    // which gives a loop.
    const other = (index * 7 + 1) % classes.length
    const association = new type.UMLAssociation()
    Object.assign(association.end1!, { reference: model, multiplicity: '1' })
    Object.assign(association.end2!, { reference: classes[other], name: 'parts', navigable: 'navigable' })
    own(model, 'ownedElements', association, { name: 'consists of' })
    showRelationship(diagram, new type.UMLAssociationView(), association, views[index], views[other])
    if (index % 2 === 0) continue
    const generalization = new type.UMLGeneralization()
    // Only odd indexes get here, so Class2 inherits from Class1 and Class4 from Class3, and
    // inheritance is never deeper than one level.
    own(model, 'ownedElements', generalization, { source: model, target: classes[index - 1] })
    showRelationship(
      diagram,
      new type.UMLGeneralizationView(),
      generalization,
      views[index],
      views[index - 1],
    )
  }
}

function makeClass(home: Element, name: string): any {
  const made = own(home, 'ownedElements', new type.UMLClass(), { name })
  for (const attribute of ['identifier', 'title', 'amount', 'created']) {
    own(made, 'attributes', new type.UMLAttribute(), {
      name: attribute,
      type: 'String',
      visibility: 'private',
    })
  }
  for (const operation of ['find', 'store', 'remove']) {
    const added = own(made, 'operations', new type.UMLOperation(), { name: operation })
    // The type is a reference to the class itself, whereas the attributes and the return parameter
    // carry theirs as text.
    own(added, 'parameters', new type.UMLParameter(), { name: 'item', type: made })
    own(added, 'parameters', new type.UMLParameter(), { direction: 'return', type: 'Boolean' })
  }
  return made
}

/**
 * Places the classes five to a row: index 7 lands at left 40 + 2 * 240 = 520 and top 40 + 220 =
 * 260.
 */
function showClass(diagram: Element, model: any, index: number): any {
  const place = {
    left: 40 + (index % 5) * 240,
    top: 40 + Math.floor(index / 5) * 220,
    width: 180,
    height: 150,
  }
  const view = own(diagram, 'ownedViews', new type.UMLClassView(), { model, ...place })
  const shown = [
    [view.attributeCompartment, model.attributes, type.UMLAttributeView],
    [view.operationCompartment, model.operations, type.UMLOperationView],
  ]
  // A feature's view takes over the box of its class and then replaces the height by 13, so the
  // height has to stay behind the spread.
  for (const [compartment, features, ItemView] of shown) {
    compartment.model = model
    for (const feature of features) {
      own(compartment, 'subViews', new ItemView(), {
        model: feature,
        text: `+${feature.name}`,
        ...place,
        height: 13,
      })
    }
  }
  return view
}

/**
 * Tail and head are views here, not models. The two points are the same for each line, whatever
 * its ends.
 */
function showRelationship(diagram: Element, view: any, model: Element, tail: Element, head: Element): void {
  view.points.add(new type.Point(130, 90))
  view.points.add(new type.Point(370, 310))
  own(diagram, 'ownedViews', view, { model, tail, head })
}

/**
 * The list must already exist on the owner. The parent is assigned after the fields, so none of
 * them can override it.
 */
function own(owner: any, list: string, element: any, fields: object): any {
  owner[list].push(element)
  return Object.assign(element, fields, { _parent: owner })
}
