/** Writes projects as older versions did: for tests, the sample and the measurements. */
export interface Old {
  type: string
  /**
   * What a Reference writes in place of the element.
   */
  guid: string
  /**
   * Written in the order in which they were added.
   */
  members: Members
}

/** An element that the file holds elsewhere. */
interface Reference {
  to: Old
}

type Value = string | number | boolean | Old | Reference | (Old | Reference)[]
type Members = Record<string, Value>
type Box = [left: number, top: number, width: number, height: number]

/**
 * The type to write for a member, by its name; a string member that is missing here is written as
 * `string`.
 */
const literalTypes: Record<string, string> = {
  Aggregation: 'UMLAggregationKind',
  Changeability: 'UMLChangeableKind',
  Direction: 'UMLSwimlaneDirectionKind',
  DirectionKind: 'UMLParameterDirectionKind',
  EdgePosition: 'EdgePositionKind',
  InteractionOperator: 'UMLInteractionOperatorKind',
  LineStyle: 'LineStyleKind',
  MessageSignature: 'UMLMessageSignatureKind',
  Ordering: 'UMLOrderingKind',
  OwnerScope: 'UMLScopeKind',
  Points: 'Points',
  PseudostateKind: 'UMLPseudostateKind',
  StereotypeDisplay: 'UMLStereotypeDisplayKind',
  Visibility: 'UMLVisibilityKind',
}

/**
 * Never reset, so guids differ throughout the process, and a second call of the same builder
 * yields others. The 36th begins with 000010.
 */
let count = 0

export const old = (type: string, members: Members = {}): Old => ({
  type,
  guid: `${(++count).toString(36).padStart(6, '0')}/+olderFileObject`,
  members,
})

export const to = (target: Old): Reference => ({ to: target })

/** A node with the parts that such views had, and the look that they began with. */
export function nodeView(type: string, model: Old | null, box: Box, members: Members = {}): Old {
  const [Left, Top, Width, Height] = box
  const look = { LineColor: 'clMaroon', FillColor: '$00B9FFFF', FontFace: 'Tahoma', AutoResize: false }
  // Order matters: the caller's members come last and can replace the look, the place or the name
  // compartment. Without a model, null spreads to nothing.
  return old(type, {
    ...look,
    Left,
    Top,
    Width,
    Height,
    ...(model && {
      Model: to(model),
      NameCompartment: old('UMLNameCompartmentView', labels('LabelView', 'Namespace')),
    }),
    ...members,
  })
}

/** Those of a box with features. */
export const compartments = (attributes = true, operations = true): Members => ({
  AttributeCompartment: old('UMLAttributeCompartmentView', { Visible: attributes }),
  OperationCompartment: old('UMLOperationCompartmentView', { Visible: operations }),
  TemplateParameterCompartment: old('UMLTemplateParameterCompartmentView', { Visible: false }),
})

const labels = (type: string, ...more: string[]): Members =>
  Object.fromEntries(['Stereotype', 'Name', 'Property', ...more].map(name => [`${name}Label`, old(type)]))

/** A line from one view to another; the points are written as "x,y;x,y". */
export function edgeView(type: string, model: Old | null, tail: Old, head: Old, Points: string): Old {
  // Made before its labels, which refer back to it as their HostEdge.
  const view: Old = old(type, { LineColor: 'clMaroon', LineStyle: 'lsOblique', Points })
  const label = (Alpha: number, Distance: number, EdgePosition = 'epMiddle') =>
    old('EdgeLabelView', { Alpha, Distance, EdgePosition, HostEdge: to(view) })
  const [above, below] = [Math.PI / 2, -Math.PI / 2]
  if (model) {
    Object.assign(view.members, {
      Model: to(model),
      NameLabel: label(above, 15),
      StereotypeLabel: label(above, 30),
      PropertyLabel: label(below, 15),
    })
  }
  // Goes by the type's name, so UMLAssociationRoleView gets these as well and UMLLinkView does
  // not.
  if (/Association/.test(type)) {
    for (const [end, position] of [
      ['Head', 'epHead'],
      ['Tail', 'epTail'],
    ]) {
      Object.assign(view.members, {
        [`${end}RoleNameLabel`]: label(0.5235987755983, 30, position),
        [`${end}MultiplicityLabel`]: label(-0.5235987755983, 25, position),
        [`${end}PropertyLabel`]: label(-0.785398163397448, 40, position),
        [`${end}QualifierCompartment`]: old('UMLQualifierCompartmentView', { Visible: false }),
      })
    }
  }
  return Object.assign(view, { members: { ...view.members, Head: to(head), Tail: to(tail) } })
}

/** A diagram that opens with the project. */
export const diagram = (type: string, Name: string, views: Old[], members: Members = {}): Old =>
  old(type, {
    Name,
    DefaultDiagram: true,
    DiagramView: old(`${type}View`, { OwnedViews: views }),
    ...members,
  })

/**
 * The project becomes DocumentElement, and everything else is written through it. Without profiles
 * their element stays, with nothing listed in it.
 */
export function olderFile(project: Old, ...profiles: string[]): string {
  return `<?xml version="1.0" encoding="UTF-8"?>
<XPD:PROJECT xmlns:XPD="http://www.example.org/xpd" version="1">
<XPD:HEADER>
<XPD:SUBUNITS>
</XPD:SUBUNITS>
<XPD:PROFILES>
${profiles.map(each => `<XPD:PROFILE>${each}</XPD:PROFILE>\n`).join('')}</XPD:PROFILES>
</XPD:HEADER>
<XPD:BODY>
${write('DocumentElement', project)}</XPD:BODY>
</XPD:PROJECT>
`
}

/**
 * Recursive over owned elements; references end the descent, so elements that refer to one another
 * in a circle are no trouble. The array has to be tested first, because it is an object too.
 */
function write(name: string, value: Value): string {
  if (Array.isArray(value)) {
    const items = value.map((each, i) => write(`${name}[${i}]`, each))
    // Two ends become `#Ends` with 2, then `Ends[0]` and `Ends[1]`; an empty list leaves just the
    // count 0.
    return write(`#${name}`, value.length) + items.join('')
  }
  if (typeof value !== 'object')
    return `<XPD:ATTR name="${name}" type="${typeOf(name, value)}">${text(value)}</XPD:ATTR>\n`
  if ('to' in value) return `<XPD:REF name="${name}">${value.to.guid}</XPD:REF>\n`
  const members = Object.entries(value.members).map(([member, each]) => write(member, each))
  return `<XPD:OBJ name="${name}" type="${value.type}" guid="${value.guid}">\n${members.join('')}</XPD:OBJ>\n`
}

function typeOf(name: string, value: string | number | boolean): string {
  // A whole number counts as integer whatever the member: a Distance of 15 is an integer, an Alpha
  // of pi / 2 a real.
  if (typeof value === 'number') return Number.isInteger(value) ? 'integer' : 'real'
  return literalTypes[name] ?? typeof value
}

function text(value: string | number | boolean): string {
  if (typeof value === 'boolean') return value ? 'True' : 'False'
  // The ampersand goes first; afterwards it would hit the ones that the second replacement brings
  // in.
  return String(value).replaceAll('&', '&amp;').replaceAll('<', '&lt;')
}
