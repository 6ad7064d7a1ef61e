/*
 * Works out what stands below the heading of an element's page. `sectionsOf` hands the element to
 * the functions in `makings`, whose order is the order on the page; each answers with a section,
 * or with false when the element is of another kind. Sections without rows are then dropped,
 * except for two tables of entities. The column functions aren't run here: rows stay raw values,
 * and whoever lays out the page calls a column with a row to get the cell. What a column returns
 * is markup, so plain text has to be escaped on the way.
 */
import type { Element } from 'tessaly/core/element.js'
import { isA } from 'tessaly/core/globals.js'
import { markdownToHtml } from 'tessaly/utils/markdown.js'
import { escapeHtml, link, toName, toType, toValue } from './filters.js'

/** Column titles, each with what makes a cell's markup of a row. */
type Columns = Record<string, (row: any) => string>

/** What stands below a heading of an element's page: a table when there are columns, else a list of values. */
interface Section {
  /**
   * More than a heading: `sectionsOf` recognises the two tables that may be empty by this text, so
   * renaming "Columns" or "Related Entities" means changing the pattern there, too.
   */
  title: string
  /**
   * Mostly elements or other values, but "Properties" has pairs of element and attribute, and
   * "Related Entities" has pairs of entity and relationship. The columns must take the same shape
   * apart.
   */
  rows: any[]
  columns?: Columns
  isGallery?: boolean
}

/**
 * False stands for a kind that doesn't fit. The makers of "Diagrams" and "Relationships" don't ask
 * for a kind and leave it to the filter for empty rows to drop them.
 */
type Making = (element: any) => Section | false

/**
 * A missing field or a single value counts as an empty list, so the section drops out instead of
 * breaking the page.
 */
const listed = (value: unknown): any[] => (Array.isArray(value) ? value : [])

/** Lists for the elements of a kind, by title: each with the field or the question that answers its values. */
const lists = (kind: string, titles: Record<string, string>): Making[] =>
  Object.entries(titles).map(
    ([title, name]) =>
      element =>
        isA(element, kind) && {
          title,
          rows: listed(typeof element[name] === 'function' ? element[name]() : element[name]),
        },
  )

/**
 * The kind is tested first, so a function given as `rowsOf` may rely on the methods of that kind.
 * Its result isn't passed through `listed`: it has to be an array.
 */
const table =
  (kind: string, title: string, rowsOf: string | ((element: any) => any[]), columns: Columns): Making =>
  element =>
    isA(element, kind) && {
      title,
      rows: typeof rowsOf === 'string' ? listed(element[rowsOf]) : rowsOf(element),
      columns,
    }

/**
 * Plain text, with an empty cell for null and undefined. `value` below shows these as badges
 * instead and makes links of models.
 */
const field = (name: string) => (row: any) => escapeHtml(row[name] ?? '')
const value = (name: string) => (row: any) => toValue(row[name])
const Visibility = field('visibility')
const Name = (row: any) => link(row, escapeHtml(toName(row)), false)
const Description = (row: any) => markdownToHtml(row.documentation ?? '')
/**
 * Begins with a space because it follows a type: "0..*" becomes " [0..*]", and an empty
 * multiplicity adds nothing.
 */
const multiplicityOf = (row: any) => (row.multiplicity ? ` [${escapeHtml(row.multiplicity)}]` : '')
const signature = { showOperationSignature: true, showType: true, showMultiplicity: true }
const Signature = (row: any) => link(row, escapeHtml(row.getString(signature)), false)

/**
 * Where a tag keeps its value, by its kind. Kinds that aren't listed here are read from `value`.
 */
const tagFields: Record<string, string> = { boolean: 'checked', reference: 'reference', number: 'number' }

/** The attributes of an element that users see. */
export const propertiesOf = (element: Element): [element: any, attribute: any][] =>
  element
    .getMetaAttributes()
    .filter(({ visible }) => visible)
    .map(attribute => [element, attribute])

/**
 * Fits the pairs that `propertiesOf` makes; the two have to change together.
 */
export const propertyColumns: Columns = {
  Name: ([, { name }]) => escapeHtml(name),
  // The kinds "objs" and "refs" hold lists, whose items are shown one by one with commas between
  // them; an empty list leaves the cell empty. Other kinds, "obj" and "ref" among them, are shown
  // as one value.
  Value: ([element, { name, kind }]) =>
    /^(obj|ref)s$/.test(kind) ? listed(element[name]).map(toValue).join(', ') : toValue(element[name]),
}

/** The end of a relationship that leads away from the entity. */
const otherEnd = ([entity, { end1, end2 }]: any) => (end1?.reference === entity ? end2 : end1)
/**
 * Takes a pair of entity and relationship. If `end1` refers to the entity, the cell tells of
 * `end2`, otherwise of `end1`; an entity related to itself thus gets `end2`. A missing end appears
 * as the badge "void".
 */
const ofOtherEnd = (name: string) => (row: any) => toValue(otherEnd(row)?.[name])

/** In the order of the page. */
const makings: Making[] = [
  ...lists('UMLClassifier', {
    'Generalized Elements': 'getGeneralElements',
    'Specialized Elements': 'getSpecialElements',
    Interfaces: 'getInterfaces',
    Components: 'getComponents',
    'Deployment Targets': 'getDeploymentTargets',
  }),
  ...lists('UMLInterface', { 'Implementing Classifiers': 'getImplementingClassifiers' }),
  ...lists('UMLComponent', { 'Realizing Classifiers': 'getRealizingClassifiers' }),
  ...lists('UMLNode', { 'Deployed Elements': 'getDeployedElements' }),
  ...lists('UMLActor', { 'Use Cases': 'getUseCases' }),
  ...lists('UMLUseCase', {
    Actors: 'getActors',
    'Included Use Cases': 'getIncludedUseCases',
    'Extending Use Cases': 'getExtendingUseCases',
  }),
  table('UMLModelElement', 'Template Parameters', 'templateParameters', {
    Visibility,
    Name,
    Type: value('parameterType'),
    Description,
  }),
  table('UMLEnumeration', 'Literals', 'literals', { Visibility, Name, Description }),
  table('UMLClassifier', 'Attributes', 'attributes', {
    Visibility,
    Name,
    // `toType` shows a missing or blank type as the badge "none", and the multiplicity still
    // follows it. The text "String" with multiplicity "1" becomes "String [1]".
    Type: row => toType(row.type) + multiplicityOf(row),
    Description,
  }),
  table('UMLClassifier', 'Operations', 'operations', { Visibility, Name: Signature, Description }),
  table('UMLClassifier', 'Receptions', 'receptions', {
    Visibility,
    Name: Signature,
    Signal: row => toType(row.signal),
    Description,
  }),
  table('UMLUseCase', 'Extension Points', 'extensionPoints', {
    Name,
    Location: value('location'),
    Description,
  }),
  table('UMLBehavioralFeature', 'Parameters', 'parameters', {
    Direction: field('direction'),
    Name,
    // Unlike `toType` for attributes, `toValue` shows null as the badge "null" and names a model
    // by its node text instead of its name.
    Type: row => toValue(row.type) + multiplicityOf(row),
    Description,
  }),
  ({ ownedElements }) => ({
    title: 'Diagrams',
    rows: listed(ownedElements).filter(each => isA(each, 'Diagram')),
    isGallery: true,
  }),
  ...lists('UMLBehavior', { Preconditions: 'preconditions', Postconditions: 'postconditions' }),
  ...lists('UMLAction', {
    Inputs: 'inputs',
    Outputs: 'outputs',
    Triggers: 'triggers',
    'Local Preconditions': 'localPreconditions',
    'Local Postconditions': 'localPostconditions',
  }),
  ...lists('UMLInteraction', {
    Fragments: 'fragments',
    Participants: 'participants',
    Messages: 'messages',
  }),
  ...lists('UMLCombinedFragment', { 'Interaction Operands': 'operands' }),
  ...lists('UMLActivity', { Groups: 'groups', Nodes: 'nodes', Edges: 'edges' }),
  ...lists('UMLStateMachine', { Regions: 'regions' }),
  ...lists('UMLRegion', { Vertices: 'vertices', Transitions: 'transitions' }),
  ...lists('UMLState', {
    'Entry Activities': 'entryActivities',
    'Do Activities': 'doActivities',
    'Exit Activities': 'exitActivities',
    Connections: 'connections',
    Regions: 'regions',
  }),
  ...lists('UMLVertex', {
    'Incoming Transitions': 'getIncomingTransitions',
    'Outgoing Transitions': 'getOutgoingTransitions',
  }),
  ...lists('UMLTransition', { Triggers: 'triggers', Effects: 'effects' }),
  element =>
    isA(element, 'ERDDataModel') && {
      title: 'Entities',
      rows: listed(element.ownedElements).filter(each => isA(each, 'ERDEntity')),
    },
  table('ERDEntity', 'Columns', 'columns', {
    Name,
    Type: row => escapeHtml(row.getTypeString()),
    'Primary Key': value('primaryKey'),
    'Foreign Key': value('foreignKey'),
    'Reference To': ({ referenceTo }) =>
      (referenceTo?._parent ? `${toValue(referenceTo._parent)} :: ` : '') + toValue(referenceTo),
    Nullable: value('nullable'),
    Unique: value('unique'),
  }),
  table(
    'ERDEntity',
    'Related Entities',
    entity => entity.getRelationships().map((each: any) => [entity, each]),
    {
      Entity: ofOtherEnd('reference'),
      Cardinality: ofOtherEnd('cardinality'),
      'Reference Name': ofOtherEnd('name'),
      Relationship: ([, relationship]) => toValue(relationship),
    },
  ),
  ...lists('DFDElement', {
    'Incoming Data Flows': 'getIncomingFlows',
    'Outgoing Data Flows': 'getOutgoingFlows',
  }),
  ...lists('FCModelElement', { 'Incoming Flows': 'getIncomingFlows', 'Outgoing Flows': 'getOutgoingFlows' }),
  table('Model', 'Properties', propertiesOf, propertyColumns),
  table('Model', 'Tags', 'tags', {
    Name: field('name'),
    // The same markup as `badge` in filters.ts, which that module doesn't export.
    Kind: ({ kind }) => `<span class="label label-info">${escapeHtml(kind)}</span>`,
    Value: row => toValue(row[tagFields[row.kind] ?? 'value']),
  }),
  ...lists('UMLModelElement', {
    Constraints: 'getConstraints',
    Dependencies: 'getDependencies',
    Dependants: 'getDependants',
  }),
  element => ({ title: 'Relationships', rows: app.repository.getRelationshipsOf(element) }),
  ...lists('Model', { 'Owned Elements': 'ownedElements' }),
]

/** The tables of an entity show that it has no columns or no relations; everything else appears when it has rows. */
export const sectionsOf = (element: Element): Section[] =>
  makings
    .map(make => make(element))
    .filter(
      (section): section is Section =>
        section && (section.rows.length > 0 || /^(Columns|Related Entities)$/.test(section.title)),
    )
