/*
 * Builds SysML's icons from a few shared marks, grouped by where they are used: elements,
 * relationships, diagrams and tools. Helpers such as box and path give finished marks that are
 * joined with +, while rectangle and rounded give path data for faint, dashed or filled to draw.
 * Larger icons reuse the smaller constants, so a change to one of those, such as block or within,
 * shows in several icons.
 */
import * as s from 'tessaly/static/icons/shapes.mjs'

const { box, circle, dashed, data, dot, faint, filled, path, plus, round } = s
const { rectangle, rounded } = data

/**
 * Left, top, width and height: the outline runs from 1.5 to 14.5 across and from 2.5 to 13.5 down.
 */
const whole = [1.5, 2.5, 13, 11]
const block = box(...whole) + path('M1.5 6h13')
const within = faint(rectangle(1.5, 1.5, 13, 13))
const borderLeft = faint('M8 1.5h6.5v13H8')
/**
 * The box is centred on the border behind it: 4.5 + 7 / 2 = 8, the x at which the faint line runs.
 */
const port = borderLeft + box(4.5, 4.5, 7, 7) + path('M6 8h4M8.5 6.5L10 8l-1.5 1.5')
const person = circle(8, 4.5, 2.5) + path('M3.5 13.5c0-3 2-5 4.5-5s4.5 2 4.5 5')
const requirement = path('M2.5 1.5h11v13h-11zM5 5h6M5 8h6M5 11h3.5')
const constraint = round(...whole, 3)
const equation = path('M5 7h6M5 9.5h6')
const part = within + box(4.5, 5.5, 7, 5)
/**
 * Same rectangle as the part's, so that only the dashes tell a reference from a part.
 */
const reference = within + dashed(rectangle(4.5, 5.5, 7, 5))
const value = box(...whole) + path('M5 5.5L8 10.5L11 5.5')
const parameter = faint(rounded(1.5, 2.5, 13, 11, 3)) + box(1.5, 5.5, 5, 5) + path('M8.5 8h4')
const property = filled(rectangle(2.5, 6.5, 3, 3)) + path('M8 8h6')
/**
 * The arrowhead's tip at 14, 8 is where the property's line ends, 8 + 6 = 14.
 */
const flowProperty = property + path('M11.5 5.5L14 8l-2.5 2.5')

/**
 * A key may hold several class names separated by a space; they share one icon.
 */
export const element = {
  'SysMLRequirement SysMLAbstractRequirement': requirement,
  SysMLStakeholder: person,
  SysMLView: path('M1.5 8c3.5-5 9.5-5 13 0c-3.5 5-9.5 5-13 0z') + dot(8, 8, 2),
  SysMLViewpoint: circle(8, 8, 6) + path('M8 4.5v7M4.5 8h7'),
  SysMLBlock: block,
  SysMLInterfaceBlock: block + circle(6, 9.8, 1.5) + path('M7.5 9.8h4'),
  SysMLConstraintBlock: block + path('M5 8.8h6M5 11h6'),
  SysMLValueType: value,
  SysMLProperty: property,
  SysMLFlowProperty: flowProperty,
  SysMLPart: part,
  SysMLReference: reference,
  SysMLValue: part + path('M6.5 8h3'),
  SysMLPort: port,
  SysMLConstraintProperty: constraint + equation,
  SysMLConstraintParameter: parameter,
}

export const relationship = {
  SysMLConform: s.lineToTriangle + s.triangle,
  'SysMLExpose SysMLTrace SysMLCopy SysMLDeriveReqt SysMLVerify SysMLSatisfy SysMLRefine': s.dashes + s.stick,
  SysMLConnector: s.line + dot(2.5, 13.5, 1) + dot(13.5, 2.5, 1),
  SysMLItemFlow: s.line + filled('M11 5L9.2 10.2L5.8 6.8z'),
}

const sheet = faint(rounded(0.5, 1.5, 15, 13, 2))

/**
 * In the block definition icon the connecting lines meet the boxes at their middles: the lower
 * ones start at 3 and 9 and are 4 wide, so their lines drop at 5 and 11, and the stem at 8 lies
 * halfway.
 */
export const diagram = {
  'SysMLDiagram SysMLBlockDefinitionDiagram':
    sheet + box(5.5, 4, 5, 2.5) + box(3, 10, 4, 2) + box(9, 10, 4, 2) + path('M8 6.5v1.7M5 10V8.2h6V10'),
  SysMLRequirementDiagram: sheet + path('M4.5 4h7v8h-7zM6 6.5h4M6 9h2.5'),
  SysMLInternalBlockDiagram: sheet + box(3, 6, 3.5, 4) + box(9.5, 6, 3.5, 4) + path('M6.5 8h3'),
  SysMLParametricDiagram: sheet + round(3.5, 4.5, 9, 7, 2) + path('M6 7h4M6 9h4'),
}

/**
 * Takes up the lower right corner, which is why the outlines of the select icons break off before
 * it.
 */
const search = circle(10, 10, 3) + path('M12 12l3 3')

/**
 * Property tools use the same constants as the elements they create, so the two look alike.
 */
export const tool = {
  'add-sub-requirement': path('M3.5 1.5h9v5h-9zM8 6.5v3M3.5 9.5h5.5M3.5 9.5v5h5.5') + plus,
  'constraint-property': constraint + equation,
  'part-property': part,
  'reference-property': reference,
  'value-property': value,
  property,
  'flow-property': flowProperty,
  'parameter-property': parameter,
  'constraint-parameter': parameter,
  composition: box(4.5, 9.5, 7, 5) + path('M8 9.5V6.5') + filled('M8 0.8l2 2.8l-2 2.8l-2-2.8z'),
  'select-block': path('M6 11.5H1.5v-9h11V6M1.5 5.5h11') + search,
  'create-block': faint('M1.5 2.5h11v5M1.5 2.5v9h6M1.5 5.5h11') + plus,
  'select-value-type': path('M6 11.5H1.5v-9h11V6M4 5l2 3') + search,
  'create-value-type': faint('M1.5 2.5h11v5M1.5 2.5v9h6') + path('M4.5 5L7 9.5L9.5 5') + plus,
  'select-constraint-block':
    path('M6 11.5H4a2.5 2.5 0 0 1-2.5-2.5V5A2.5 2.5 0 0 1 4 2.5h6A2.5 2.5 0 0 1 12.5 5v1M4.5 5.5h5') + search,
  'create-constraint-block':
    faint('M7.5 11.5H4a2.5 2.5 0 0 1-2.5-2.5V5A2.5 2.5 0 0 1 4 2.5h6A2.5 2.5 0 0 1 12.5 5v2.5') +
    path('M4.5 5.5h5M4.5 8h4') +
    plus,
  'create-item-flow': path('M1.5 6h11') + filled('M9 3l5 3l-5 3z') + plus,
}
