/** UML diagrams to look at, by name. Runs in a page. */
import { Canvas, pictures, type View } from 'tessaly/core/core.js'
import { associate, edge, make, node, relate, show } from './sheet.js'
import './stage.js'

const attribute = (name: string, fields?: object) => make('UMLAttribute', { name, ...fields })
const operation = (name: string, parameters: any[] = [], fields?: object) =>
  make('UMLOperation', { name, parameters, ...fields })
const parameter = (name: string, type: string, fields?: object) =>
  make('UMLParameter', { name, type, ...fields })

export const sheets: Record<string, () => View[]> = {
  classes() {
    const order = make('UMLClass', {
      name: 'Order',
      attributes: [
        attribute('number', { type: 'Integer', isID: true }),
        attribute('placed', { type: 'Date', visibility: 'private' }),
        attribute('total', { type: 'Money', isDerived: true, isReadOnly: true }),
        attribute('last', { type: 'Integer', isStatic: true, defaultValue: '0' }),
        attribute('lines', { type: 'Line', multiplicity: '1..*', visibility: 'protected', isOrdered: true }),
      ],
      operations: [
        operation('add', [parameter('line', 'Line'), parameter('', 'Boolean', { direction: 'return' })]),
        operation('price', [parameter('', 'Money', { direction: 'return' })], { isAbstract: true }),
        operation('find', [parameter('number', 'Integer')], { isStatic: true, stereotype: 'query' }),
      ],
    })
    const shape = make('UMLClass', { name: 'Shape', isAbstract: true, isLeaf: true, stereotype: 'entity' })
    const list = make('UMLClass', {
      name: 'List',
      templateParameters: [
        make('UMLTemplateParameter', { name: 'T', parameterType: 'Class' }),
        make('UMLTemplateParameter', { name: 'size', parameterType: 'Integer', defaultValue: '10' }),
      ],
      attributes: [attribute('items', { type: 'T', multiplicity: '0..size' })],
    })
    const paid = make('UMLSignal', { name: 'Paid', attributes: [attribute('sum', { type: 'Money' })] })
    const till = make('UMLClass', {
      name: 'Till',
      receptions: [make('UMLReception', { signal: paid })],
    })
    return [
      node(order, 20, 20),
      node(shape, 360, 20, { showNamespace: true }),
      node(list, 360, 160),
      node(paid, 20, 260),
      node(till, 200, 260, { suppressReceptions: false }),
      node(order, 560, 20, { suppressAttributes: true, showOperationSignature: false }),
      node(order, 560, 160, { suppressOperations: true, showType: false, showVisibility: false }),
    ]
  },

  stereotypes() {
    const display = ['none', 'label', 'decoration', 'decoration-label', 'icon', 'icon-label']
    const cup = make('UMLStereotype', { name: 'cup' })
    cup.icon.content = '!icon 100 100\nfr 10 20 70 90\nr 10 20 70 90\na 70 50 20 270 90'
    const jug = make('UMLStereotype', { name: 'jug' })
    const svg =
      '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"><ellipse cx="20" cy="10" rx="19" ry="9" fill="orange"/></svg>'
    jug.icon.image = JSON.stringify({ width: 40, height: 20, data: `data:image/svg+xml;base64,${btoa(svg)}` })
    const plain = make('UMLClass', { name: 'Mug', attributes: [attribute('size')] })
    const withIcon = make('UMLClass', { name: 'Cup', stereotype: cup, attributes: [attribute('size')] })
    const byText = make('UMLClass', { name: 'Bowl', stereotype: 'dish', attributes: [attribute('size')] })
    const withPicture = make('UMLClass', { name: 'Jug', stereotype: jug })
    make('UMLPackage', { name: 'Kitchen', ownedElements: [cup, jug, plain, withIcon, byText, withPicture] })
    return display.flatMap((stereotypeDisplay, i) =>
      [plain, withIcon, byText, withPicture].map((model, row) =>
        node(model, 20 + i * 125, 20 + row * 115, { stereotypeDisplay }),
      ),
    )
  },

  associations() {
    const box = (name: string, left: number, top: number) =>
      node(make('UMLClass', { name }), left, top, { suppressAttributes: true, suppressOperations: true })
    const rows = [
      [
        { name: 'owner', multiplicity: '1' },
        { name: 'cars', multiplicity: '0..*', isOrdered: true },
      ],
      [
        { aggregation: 'shared', navigable: 'notNavigable' },
        { navigable: 'navigable', name: 'part' },
      ],
      [{ aggregation: 'composite' }, { navigable: 'notNavigable', name: 'total', isDerived: true }],
      [
        { aggregation: 'composite', navigable: 'navigable' },
        { navigable: 'navigable', multiplicity: '1..5' },
      ],
    ]
    const ways = ['forward', 'backward'].flatMap((showEndOrder, i) => {
      const [tail, head] = [box('Tail', 480 + 130 * i, 40), box('Head', 480 + 130 * i, 240)]
      const ownerAttribute = make('UMLAttribute', { name: 'leader', aggregation: i ? 'composite' : 'none' })
      head.model.attributes = [ownerAttribute]
      ownerAttribute._parent = head.model
      const end = { ownerAttribute, navigable: 'navigable' }
      const line = associate(tail.model, head.model, { name: 'leads' }, { multiplicity: '*' }, end)
      return [tail, head, edge(line, tail, head, { showEndOrder })]
    })
    return rows
      .flatMap(([end1, end2], row) => {
        const [tail, head] = [box(`A${row}`, 30, 40 + row * 110), box(`B${row}`, 350, 40 + row * 110)]
        const line = associate(
          tail.model,
          head.model,
          { name: 'holds', stereotype: row ? null : 'use' },
          end1,
          end2,
        )
        return [
          tail,
          head,
          edge(line, tail, head, { showEndOrder: ['forward', 'backward', 'hide', 'hide'][row] }),
        ]
      })
      .concat(ways)
  },

  deployment() {
    const display = ['label', 'decoration', 'decoration-label', 'icon', 'icon-label']
    const elements = [
      make('UMLNode', { name: 'Server', stereotype: 'device' }),
      make('UMLArtifact', { name: 'shop.war' }),
      make('UMLNodeInstance', { name: 'web' }),
    ]
    return elements.flatMap((model, row) =>
      display.map((stereotypeDisplay, i) => node(model, 20 + i * 130, 20 + row * 120, { stereotypeDisplay })),
    )
  },

  small() {
    const box = (name: string, left: number, top: number, kind = 'UMLClass') =>
      node(make(kind, { name }), left, top, { suppressAttributes: true, suppressOperations: true })
    const shape = (kind: string, left: number, top: number) =>
      node(null, left, top, { kind, width: 80, height: 50 })
    const pairs = [
      ['UMLRealization', 'UMLRealizationView'],
      ['UMLGeneralization', 'UMLGeneralizationView'],
      ['UMLDependency', 'UMLDependencyView'],
      ['', 'UMLContainmentView'],
    ].flatMap(([model, kind], row) => {
      const [tail, head] = [box('Tail', 20, 20 + row * 70), box('Head', 200, 20 + row * 70)]
      const relationship = model ? relate(model, tail.model, head.model, { name: 'name' }) : null
      return [tail, head, edge(relationship, tail, head, { kind })]
    })
    const frame = { kind: 'UMLFrameView', width: 160, height: 80 }
    const checkout = make('UMLUseCase', { name: 'Check out' })
    return [
      ...pairs,
      shape('RectangleView', 320, 20),
      shape('RoundRectView', 320, 90),
      shape('EllipseView', 320, 160),
      node(make('UMLInformationItem', { name: 'Price' }), 440, 20),
      node(make('UMLMetaClass', { name: 'Class' }), 440, 120),
      node(make('UMLStereotype', { name: 'table' }), 440, 180),
      node(checkout, 580, 20, frame),
      node(checkout, 580, 120, { ...frame, showType: true }),
      node(make('UMLCollaboration', { name: 'Sale' }), 580, 220, frame),
    ]
  },
}

/** Shows a sheet on a canvas that fills the page, as the editor would after the second pass. */
export async function showSheet(name: string, zoom: number): Promise<void> {
  const diagram = show(...sheets[name]!())
  const element = document.createElement('canvas')
  document.body.style.margin = '0'
  document.body.replaceChildren(element)
  element.width = innerWidth
  element.height = innerHeight
  const canvas = new Canvas(element.getContext('2d')!)
  canvas.zoomFactor.setScale(zoom)
  diagram.drawDiagram(canvas)
  diagram.drawDiagram(canvas)
  await pictures.ready()
  canvas.context.fillStyle = '#ffffff'
  canvas.context.fillRect(0, 0, innerWidth, innerHeight)
  diagram.drawDiagram(canvas)
}
