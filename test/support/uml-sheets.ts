/** UML diagrams to look at, by name. Runs in a page. */
import { Canvas, pictures, type View } from 'tessaly/core/core.js'
import { associate, edge, make, node, relate, show } from './sheet.js'
import './stage.js'

const attribute = (name: string, fields?: object) => make('UMLAttribute', { name, ...fields })
/**
 * Parameters have a place of their own in the call because many operations need nothing else. The
 * fields are spread last, so a name or a list of parameters given there would win.
 */
const operation = (name: string, parameters: any[] = [], fields?: object) =>
  make('UMLOperation', { name, parameters, ...fields })
/**
 * A result is a parameter too: the sheets give it an empty name and the direction return, and its
 * type is then the type of the operation's result.
 */
const parameter = (name: string, type: string, fields?: object) =>
  make('UMLParameter', { name, type, ...fields })

/** A box with a name, and no lists if it could have some. */
const box = (kind: string, name: string, left: number, top: number, fields?: Record<string, unknown>) =>
  node(make(kind, { name }), left, top, { suppressAttributes: true, suppressOperations: true, ...fields })

/**
 * Each sheet is a function, so importing this module makes no elements, and a sheet shown twice
 * starts from new ones. The keys are the names that showSheet takes.
 */
export const sheets: Record<string, () => View[]> = {
  classes() {
    // The attributes differ in what surrounds the name: visibility, multiplicity, default value
    // and the flags for derived, read-only, static, ordered and identifying. The operations add a
    // result, an abstract one and a static one with a stereotype.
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
    // One template parameter has a default value and one has none. The attribute items uses both
    // by plain text, T as its type and size within its multiplicity, so nothing links it to the
    // parameter elements.
    const list = make('UMLClass', {
      name: 'List',
      templateParameters: [
        make('UMLTemplateParameter', { name: 'T', parameterType: 'Class' }),
        make('UMLTemplateParameter', { name: 'size', parameterType: 'Integer', defaultValue: '10' }),
      ],
      attributes: [attribute('items', { type: 'T', multiplicity: '0..size' })],
    })
    const paid = make('UMLSignal', { name: 'Paid', attributes: [attribute('sum', { type: 'Money' })] })
    // The reception points to the signal element itself and has no name of its own. The same
    // signal is also shown as a box, which must therefore be made first.
    const till = make('UMLClass', {
      name: 'Till',
      receptions: [make('UMLReception', { signal: paid })],
    })
    // One order element stands in three views that differ only in the fields given to node. A
    // change to its attributes or operations thus shows up in several places of the sheet.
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
    // These are the columns. This sheet alone includes none; the other sheets with such a list
    // begin at label.
    const display = ['none', 'label', 'decoration', 'decoration-label', 'icon', 'icon-label']
    const cup = make('UMLStereotype', { name: 'cup' })
    cup.icon.content = '!icon 100 100\nfr 10 20 70 90\nr 10 20 70 90\na 70 50 20 270 90'
    const jug = make('UMLStereotype', { name: 'jug' })
    const svg =
      '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"><ellipse cx="20" cy="10" rx="19" ry="9" fill="orange"/></svg>'
    // The picture is kept as JSON text with its size beside the data, and 40 by 20 repeats the
    // size written in the SVG. btoa throws on characters beyond Latin-1, so the drawing must do
    // without them.
    jug.icon.image = JSON.stringify({ width: 40, height: 20, data: `data:image/svg+xml;base64,${btoa(svg)}` })
    const plain = make('UMLClass', { name: 'Mug', attributes: [attribute('size')] })
    const withIcon = make('UMLClass', { name: 'Cup', stereotype: cup, attributes: [attribute('size')] })
    const byText = make('UMLClass', { name: 'Bowl', stereotype: 'dish', attributes: [attribute('size')] })
    const withPicture = make('UMLClass', { name: 'Jug', stereotype: jug })
    // The package itself isn't shown. It is there to own the stereotypes together with the classes
    // that use them.
    make('UMLPackage', { name: 'Kitchen', ownedElements: [cup, jug, plain, withIcon, byText, withPicture] })
    // Six columns and four rows make 24 views. The last, Jug with icon-label, has i = 5 and row =
    // 3 and lies at 20 + 5 * 125 = 645 and 20 + 3 * 115 = 365.
    return display.flatMap((stereotypeDisplay, i) =>
      [plain, withIcon, byText, withPicture].map((model, row) =>
        node(model, 20 + i * 125, 20 + row * 115, { stereotypeDisplay }),
      ),
    )
  },

  associations() {
    // Hides the box of the module within this sheet: it makes classes only, so it takes neither a
    // kind nor further fields.
    const box = (name: string, left: number, top: number) =>
      node(make('UMLClass', { name }), left, top, { suppressAttributes: true, suppressOperations: true })
    // A row holds the fields for the two ends of one line, the tail's first. Together they cover
    // both kinds of aggregation, and ends that are navigable, not navigable or leave it open.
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
    // Two upright lines to the right of the rows. Here the second end is owned by an attribute of
    // the head: with i = 0 it has no aggregation and stands at x 480, with i = 1 it is composite
    // and stands at x 610.
    const ways = ['forward', 'backward'].flatMap((showEndOrder, i) => {
      const [tail, head] = [box('Tail', 480 + 130 * i, 40), box('Head', 480 + 130 * i, 240)]
      const ownerAttribute = make('UMLAttribute', { name: 'leader', aggregation: i ? 'composite' : 'none' })
      head.model.attributes = [ownerAttribute]
      // The list was assigned to a class that already existed, which sets no owner, so the
      // attribute gets its owner by hand.
      ownerAttribute._parent = head.model
      const end = { ownerAttribute, navigable: 'navigable' }
      const line = associate(tail.model, head.model, { name: 'leads' }, { multiplicity: '*' }, end)
      return [tail, head, edge(line, tail, head, { showEndOrder })]
    })
    // Rows lie 110 apart, from y 40 to y 370. Only row 0 has the stereotype, because row ? null :
    // 'use' takes its second branch for 0.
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
        // The list of end orders is read by row and needs an entry for each; a fifth row would get
        // undefined.
        return [
          tail,
          head,
          edge(line, tail, head, { showEndOrder: ['forward', 'backward', 'hide', 'hide'][row] }),
        ]
      })
      .concat(ways)
  },

  /** One class among eight others, and the texts at both ends of each line. */
  directions() {
    // x and y are the middle of the hub, and width and height the distances to the middles of its
    // neighbours. Taking off 40 and 20, half of an 80 by 40 box, gives the left top corner.
    const around = (x: number, y: number, width: number, height: number, lineStyle: number) => {
      const hub = box('UMLClass', 'Order', x - 40, y - 20, { width: 80, height: 40 })
      const others = [0, 1, 2, 3, 4, 5, 6, 7].map(i => {
        // Rounding turns the circle into a rectangle: at 45 degrees both values are about 0.71 and
        // become 1, so Part1 stands at the corner, not on an arc. As y grows downwards, i = 2
        // gives [0, 1], which is below the hub.
        const [dx, dy] = [Math.round(Math.cos((i * Math.PI) / 4)), Math.round(Math.sin((i * Math.PI) / 4))]
        return box('UMLClass', `Part${i}`, x + dx * width - 40, y + dy * height - 20, {
          width: 80,
          height: 40,
        })
      })
      // Even numbers are the neighbours straight across or straight up and down, and only their
      // lines are named. The four diagonal ones carry just the texts of their ends.
      const lines = others.map((other, i) =>
        edge(
          associate(
            hub.model,
            other.model,
            { name: i % 2 ? '' : 'holds' },
            { name: 'owner', multiplicity: '0..1', visibility: 'public' },
            { name: 'vehicle', multiplicity: '1..*', visibility: 'public' },
          ),
          hub,
          other,
          { lineStyle },
        ),
      )
      return [hub, ...others, ...lines]
    }
    // Two groups with other proportions, so that the diagonals leave the hub at other slopes. The
    // first reaches from x 10 to x 570, the second from x 760 to x 1240, so they stay apart.
    return [...around(290, 250, 240, 200, 1), ...around(1000, 250, 200, 220, 1)]
  },

  qualifiers() {
    // Makes the fields of one end, with as many qualifiers as there are names.
    const qualified = (...names: string[]) => ({
      qualifiers: names.map(name => attribute(name, { type: 'Code' })),
      multiplicity: '0..1',
    })
    // dx and dy lead from Bank to Client, so their signs choose the direction of the line: 400, 0
    // goes right and 0, -240 goes up.
    const pair = (x: number, y: number, dx: number, dy: number, fields?: Record<string, unknown>) => {
      const size = { width: 80, height: 60 }
      const [tail, head] = [
        box('UMLClass', 'Bank', x, y, size),
        box('UMLClass', 'Client', x + dx, y + dy, size),
      ]
      // Only the line that goes left has a bare second end. With dx = -280 Client stands at x 20
      // and gets no qualifiers; the upright lines have dx = 0 and do get a and b.
      const ends = [qualified('number'), dx < 0 ? {} : qualified('a', 'b')]
      const line = edge(associate(tail.model, head.model, { name: 'serves' }, ...ends), tail, head, fields)
      return [tail, head, line]
    }
    // Tail and head are the same view, so the line loops back to its class. With one argument the
    // second end is left out; an empty object in first place leaves the first end bare and
    // qualifies the second.
    const self = (x: number, ...ends: object[]) => {
      const view = box('UMLClass', 'Node', x, 390, { width: 80 })
      return [view, edge(associate(view.model, view.model, {}, ...ends), view, view)]
    }
    return [
      ...pair(20, 20, 400, 0),
      ...pair(300, 110, -280, 0),
      ...pair(560, 20, 0, 240),
      ...pair(680, 260, 0, -240),
      ...pair(20, 200, 220, 70, { lineStyle: 0 }),
      ...self(20, qualified('key')),
      ...self(240, qualified('key'), qualified('x', 'y')),
      ...self(500, {}, qualified('key')),
    ]
  },

  interfaces() {
    // Distances from the left top corner of a group, whose interface stands at 100, 70. The keys
    // must be small letters, since the lookup turns capitals into them; L and l thus share a place
    // and can't go together in one group.
    const places = { l: [0, 75], r: [220, 75], t: [115, 0], b: [115, 170], d: [10, 0], e: [220, 160] }
    /** Around an interface, a class for each letter: a capital provides it, a small one needs it. */
    const shown = (
      letters: string,
      x: number,
      y: number,
      fields?: Record<string, unknown>,
      lineStyle = 1,
    ) => {
      const center = box('UMLInterface', 'Sensor', x + 100, y + 70, fields)
      const around = [...letters].flatMap(letter => {
        const [dx, dy] = places[letter.toLowerCase() as keyof typeof places]
        const user = box('UMLClass', letter, x + dx, y + dy)
        // Letters compare by their codes and capitals come before a, so L gives a realization and
        // l a dependency. Both run from the class to the interface.
        const kind = letter < 'a' ? 'UMLInterfaceRealization' : 'UMLDependency'
        return [user, edge(relate(kind, user.model, center.model), user, center, { lineStyle })]
      })
      return [center, ...around]
    }
    // The empty object in the fifth group only fills the place of the fields, so that the line
    // style 0 can follow.
    return [
      ...shown('LT', 10, 10),
      ...shown('lr', 270, 10),
      ...shown('Lrd', 530, 10),
      ...shown('Dre', 10, 240, { stereotypeDisplay: 'icon-label' }),
      ...shown('DeRt', 270, 240, {}, 0),
      ...shown('Lr', 530, 240, { stereotypeDisplay: 'decoration-label' }),
    ]
  },

  packages() {
    const outer = box('UMLPackage', 'Shop', 20, 20, { width: 260, height: 170 })
    const inner = [box('UMLClass', 'Order', 40, 80), box('UMLPackage', 'Prices', 160, 80)]
    // Nests the views only after all of them exist. The inner ones are also returned by the sheet,
    // next to the package that contains them.
    for (const view of inner) outer.addContainedView(view)
    const active = make('UMLClass', { name: 'Clock', isActive: true })
    // Has attributes besides its literals, so that its two views can differ: one shows the
    // literals, the other hides them and shows the attributes.
    const color = make('UMLEnumeration', {
      name: 'Color',
      literals: ['red', 'green', 'blue'].map(name => make('UMLEnumerationLiteral', { name })),
      attributes: [attribute('code', { type: 'Integer' })],
    })
    // An association of three classes is a node with a line to each. The sheet makes these lines
    // from the list of ends, so another class in that list gets its line too.
    const joint = box('UMLNaryAssociationNode', 'Enrolment', 640, 100)
    const ends = [
      box('UMLClass', 'Student', 520, 20),
      box('UMLClass', 'Course', 700, 20),
      box('UMLClass', 'Term', 630, 180),
    ]
    const [list, ints] = [
      node(
        make('UMLClass', { name: 'List', templateParameters: [make('UMLTemplateParameter', { name: 'T' })] }),
        20,
        330,
      ),
      box('UMLClass', 'Numbers', 220, 340),
    ]
    // The formal parameter is the very element that List owns, read back from its view, so List
    // has to be made first. The actual one is plain text.
    const substitution = make('UMLTemplateParameterSubstitution', {
      formal: list.model.templateParameters[0],
      actual: 'Integer',
    })
    // Runs from the class that fills in the template to the template, and the edge below takes its
    // views in the same order.
    const binding = relate('UMLTemplateBinding', ints.model, list.model, {
      parameterSubstitutions: [substitution],
    })
    return [
      outer,
      ...inner,
      box('UMLModel', 'System', 310, 20),
      box('UMLSubsystem', 'Billing', 400, 20),
      box('UMLPackage', 'P', 310, 100),
      box('UMLPackage', 'Named', 380, 100, { stereotypeDisplay: 'decoration-label' }),
      box('UMLModel', 'Icon', 310, 160, { stereotypeDisplay: 'icon' }),
      node(active, 20, 220),
      node(active, 110, 220, { stereotypeDisplay: 'decoration' }),
      node(active, 200, 220, { stereotypeDisplay: 'icon' }),
      node(color, 300, 250),
      node(color, 420, 250, { suppressLiterals: true, suppressAttributes: false }),
      box('UMLDataType', 'Money', 540, 250),
      box('UMLPrimitiveType', 'Byte', 640, 250),
      joint,
      ...ends,
      ...ends.map(end => edge(associate(joint.model, end.model), joint, end)),
      list,
      ints,
      edge(binding, ints, list),
    ]
  },

  composites() {
    const outer = box('UMLClass', 'Car', 40, 20, { width: 400, height: 190 })
    // Puts an element into the class twice over: into the model as an attribute, with its owner
    // set by hand because push doesn't do it, and into the view as a contained view. With one of
    // the two missing, model and picture would disagree.
    const inside = (element: any, left: number, top: number) => {
      outer.model.attributes.push(element)
      element._parent = outer.model
      const view = node(element, left, top)
      outer.addContainedView(view)
      return view
    }
    const engine = inside(attribute('engine', { type: 'Engine', aggregation: 'composite' }), 70, 80)
    const wheels = inside(attribute('wheels', { type: 'Wheel', multiplicity: '4', isOrdered: true }), 240, 80)
    const driver = inside(attribute('driver', { type: 'Person', stereotype: 'seat' }), 240, 150)
    const port = (name: string, left: number, top: number) =>
      inside(make('UMLPort', { name, type: 'Plug' }), left, top)
    // Both places lie outside the class, which reaches from x 40 to x 440: fuel is to the left of
    // it and door to the right.
    const [fuel, door] = [port('fuel', 0, 130), port('door', 470, 170)]
    // A connector has its ends as soon as it is made, so only their references are filled in. They
    // name the models while the edge takes the views, and both must keep the same order, or the
    // texts of an end would belong to the other side.
    const connect = (from: any, to: any, fields?: Record<string, unknown>) => {
      const line = make('UMLConnector', fields)
      line.end1.reference = from.model
      line.end2.reference = to.model
      return edge(line, from, to)
    }
    const sale = make('UMLCollaboration', { name: 'Sale' })
    const T = make('UMLTemplateParameter', { name: 'T' })
    const trade = make('UMLCollaboration', { name: 'Trade of goods', templateParameters: [T] })
    const use = node(make('UMLCollaborationUse', { name: 'today', type: sale }), 520, 30)
    const display = ['label', 'decoration', 'decoration-label', 'icon', 'icon-label']
    // The first column of the collaborations gets 40 more than the others: the views start at x
    // 20, 210, 360, 510 and 660. Sale lies at y 240 and Trade of goods at y 330.
    return [
      outer,
      engine,
      wheels,
      driver,
      fuel,
      door,
      connect(engine, wheels, { name: 'axle' }),
      connect(fuel, engine),
      connect(driver, door),
      use,
      edge(relate('UMLRoleBinding', use.model, wheels.model, { roleName: 'seller' }), use, wheels),
      ...[sale, trade].flatMap((model, row) =>
        display.map((stereotypeDisplay, i) =>
          node(model, 20 + i * 150 + (i ? 40 : 0), 240 + row * 90, { stereotypeDisplay }),
        ),
      ),
    ]
  },

  objects() {
    const order = make('UMLClass', {
      name: 'Order',
      isActive: true,
      attributes: [attribute('total', { type: 'Money', multiplicity: '1' })],
    })
    const slot = (name: string, value: string, fields?: object) => make('UMLSlot', { name, value, ...fields })
    // The first slot has no name and points to the attribute total of the class instead; the
    // second has a name and a type of its own and no attribute behind it.
    const object = make('UMLObject', {
      name: 'o',
      classifier: order,
      slots: [
        slot('', '12.50', { definingFeature: order.attributes[0] }),
        slot('open', 'true', { type: 'Boolean' }),
      ],
    })
    const views = [
      node(order, 20, 20),
      node(object, 180, 20),
      node(object, 340, 20, { showType: false, showVisibility: false }),
      node(make('UMLObject', { name: 'x', value: '42' }), 500, 20),
      node(make('UMLObject', { name: '', classifier: order, stereotype: 'new' }), 180, 140),
      node(make('UMLObject', { name: 'icon' }), 340, 140, { stereotypeDisplay: 'icon' }),
    ]
    const link = make('UMLLink', { name: 'follows' })
    // The link joins the object o and the unnamed one, found by their places 1 and 4 in the list.
    // A view put in before them would move the link to other objects.
    link.end1.reference = views[1].model
    link.end2.reference = views[4].model
    return [...views, edge(link, views[1], views[4])]
  },

  useCases() {
    const box = (kind: string, name: string, left: number, top: number, fields?: object) =>
      node(make(kind, { name }), left, top, fields)
    const customer = box('UMLActor', 'Customer', 20, 70)
    const member = box('UMLActor', 'Member', 20, 230)
    const clerk = box('UMLActor', 'Clerk', 530, 90)
    // Without a location the point has an empty one, so the sheet shows both forms within one use
    // case.
    const point = (name: string, location = '') => make('UMLExtensionPoint', { name, location })
    const order = node(
      make('UMLUseCase', {
        name: 'Place order',
        extensionPoints: [point('payment', 'step 3'), point('discount')],
      }),
      170,
      60,
    )
    const login = box('UMLUseCase', 'Log in', 400, 70)
    const voucher = box('UMLUseCase', 'Redeem voucher', 190, 230)
    const cancel = box('UMLUseCase', 'Cancel order', 370, 180)
    // Takes views and finds the models itself, so the order of arguments is the direction of the
    // relationship: from the special actor to the general one, and from the extending use case to
    // the extended one.
    const link = (kind: string, tail: any, head: any) =>
      edge(relate(kind, tail.model, head.model), tail, head)
    const lines = [
      [customer, order],
      [clerk, cancel],
      [clerk, login],
    ].map(([tail, head]) => edge(associate(tail.model, head.model), tail, head))
    // The subject reaches from x 130 to x 500 and from y 20 to y 280. The use cases lie within it
    // by their places alone, as nothing nests them here, so moving it leaves them behind. The
    // actors stand outside.
    return [
      box('UMLUseCaseSubject', 'Online shop', 130, 20, { width: 370, height: 260 }),
      ...[customer, member, clerk, order, login, voucher, cancel],
      ...lines,
      link('UMLGeneralization', member, customer),
      link('UMLInclude', order, login),
      link('UMLExtend', voucher, order),
    ]
  },

  actorsAndUseCases() {
    const display = ['label', 'decoration', 'decoration-label', 'icon', 'icon-label']
    const listed = make('UMLUseCase', {
      name: 'Sell',
      stereotype: 'main',
      attributes: [attribute('total')],
      extensionPoints: [make('UMLExtensionPoint', { name: 'end' })],
    })
    const driver = make('UMLActor', {
      name: 'Driver',
      stereotype: 'external',
      attributes: [attribute('age')],
    })
    const robot = make('UMLStereotype', { name: 'robot' })
    robot.icon.content = '!icon 40 40\nr 5 15 35 40\ne 12 0 28 12\nf 17 20 23 26'
    // An actor and a use case with the same name and the same stereotype, so that in the pictures
    // only their kind makes a difference.
    const [arm, run] = ['UMLActor', 'UMLUseCase'].map(kind => make(kind, { name: 'Arm', stereotype: robot }))
    make('UMLPackage', { name: 'Plant', ownedElements: [robot, arm, run] })
    // The rows differ in height, hence a list of tops instead of a fixed step: the fourth view of
    // run lies at 20 + 3 * 120 = 380 and 370. Only row 0 shows attributes; the driver's appear in
    // the extra view on the right.
    return [
      ...[listed, driver, arm, run].flatMap((model, row) =>
        display.map((stereotypeDisplay, i) =>
          node(model, 20 + i * 120, [20, 150, 270, 370][row], {
            stereotypeDisplay,
            suppressAttributes: row > 0,
          }),
        ),
      ),
      node(driver, 640, 20, { suppressAttributes: false }),
      node(listed, 620, 150, { width: 170, height: 140, suppressOperations: false }),
    ]
  },

  components() {
    // Unlike the module's box, this one hides no lists, so the class Gateway has to ask for that
    // itself.
    const box = (kind: string, name: string, left: number, top: number, fields?: object) =>
      node(make(kind, { name }), left, top, fields)
    const display = ['label', 'decoration', 'decoration-label', 'icon', 'icon-label']
    const shop = make('UMLComponent', { name: 'Shop', stereotype: 'service' })
    // The first instance has the component shown above it as classifier. The artifact behind the
    // second appears nowhere else, so its name is seen only through the instance.
    const instances = [
      make('UMLComponentInstance', { name: 'shop', classifier: shop }),
      make('UMLArtifactInstance', { name: 'copy', classifier: make('UMLArtifact', { name: 'shop.war' }) }),
    ]
    const [web, store, pay] = [
      box('UMLComponent', 'Web shop', 20, 290),
      box('UMLComponent', 'Order store', 320, 290),
      box('UMLComponent', 'Payment', 320, 400, { width: 120, height: 60 }),
    ]
    const orders = box('UMLInterface', 'Orders', 200, 290)
    const realizer = box('UMLClass', 'Gateway', 520, 400, {
      suppressAttributes: true,
      suppressOperations: true,
    })
    const link = (kind: string, tail: any, head: any) =>
      edge(relate(kind, tail.model, head.model), tail, head)
    // The three rows begin at y 20, 105 and 190, which leaves room for the wired group from y 290
    // on. In that group one component offers Orders and Web shop needs it, so the two meet at the
    // interface, while Web shop also depends on Payment directly.
    return [
      ...[shop, ...instances].flatMap((model, row) =>
        display.map((stereotypeDisplay, i) =>
          node(model, 20 + i * 130, 20 + row * 85, { stereotypeDisplay }),
        ),
      ),
      node(shop, 670, 20, { suppressAttributes: false, suppressOperations: false }),
      ...[web, store, pay, orders, realizer],
      link('UMLDependency', web, orders),
      link('UMLInterfaceRealization', store, orders),
      link('UMLDependency', web, pay),
      link('UMLComponentRealization', realizer, pay),
    ]
  },

  systems() {
    const box = (kind: string, name: string, left: number, top: number, fields?: object) =>
      node(make(kind, { name }), left, top, fields)
    const server = box('UMLNode', 'Application server', 20, 20, { width: 190, height: 110 })
    const database = box('UMLNode', 'Database server', 420, 20, { width: 160, height: 110 })
    const war = box('UMLArtifact', 'shop.war', 60, 230)
    // The classifiers are read from the views of the node and the artifact, so those must be made
    // before their instances.
    const [web, copy] = [
      node(make('UMLNodeInstance', { name: 'web1', classifier: server.model }), 250, 250),
      node(make('UMLArtifactInstance', { name: 'copy', classifier: war.model }), 460, 240),
    ]
    const link = (kind: string, tail: any, head: any) =>
      edge(relate(kind, tail.model, head.model), tail, head)
    const path = make('UMLCommunicationPath', { name: 'TCP/IP' })
    // Fills in the ends that the path already has instead of replacing them. The first belongs to
    // the application server, which is also the tail of the edge below.
    Object.assign(path.end1, { reference: server.model, multiplicity: '1..*' })
    Object.assign(path.end2, { reference: database.model, multiplicity: '1' })
    return [
      ...[server, database, war, web, copy],
      edge(path, server, database),
      link('UMLDeployment', war, server),
      link('UMLDeployment', copy, web),
    ]
  },

  notes() {
    // Views without a model: the kind names the class of the view, and the text belongs to the
    // view itself.
    const text = (kind: string, text: string, left: number, top: number, fields?: object) =>
      node(null, left, top, { kind, text, ...fields })
    // Contains an empty line, a sentence too long for a width of 140, and angle brackets that have
    // to appear as plain characters.
    const long = 'A note explains what the model cannot say.\n\nIts lines wrap.\nWorld <b>'
    const account = node(make('UMLClass', { name: 'Account' }), 20, 20)
    const note = text('UMLNoteView', long, 150, 20, { width: 140 })
    const positive = make('UMLConstraint', { name: 'c', specification: 'balance >= 0', stereotype: 'ocl' })
    const withdraw = operation('withdraw', [], {
      preconditions: [make('UMLConstraint', { specification: 'sum <= balance' })],
    })
    // The operation comes after the class was made, so its owner is set by hand. Its precondition
    // is then shown as a box of its own, from the same constraint element.
    account.model.operations = [withdraw]
    withdraw._parent = account.model
    const constraint = node(positive, 20, 150)
    // Here the data URL is the whole value, while the icon of a stereotype wraps it in JSON with a
    // size.
    const image = `data:image/svg+xml;base64,${btoa(
      '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"><ellipse cx="20" cy="10" rx="19" ry="9" fill="orange"/></svg>',
    )}`
    // The nine text boxes pair three horizontal with three vertical alignments, and only the
    // middle row doesn't wrap: i = 2 and row = 1 give a box at 540, 90 with horzAlign 1 and
    // vertAlign 5. Links come with an address, with an element and with neither, pictures with and
    // without data.
    return [
      ...[account, note, constraint],
      node(withdraw.preconditions[0], 150, 150),
      edge(null, note, account, { kind: 'UMLNoteLinkView' }),
      edge(null, constraint, account, { kind: 'UMLConstraintLinkView' }),
      ...[0, 2, 1].flatMap((horzAlign, i) =>
        [3, 5, 4].map((vertAlign, row) =>
          text('UMLTextBoxView', 'One\ntwo words', 320 + i * 110, 20 + row * 70, {
            ...{ width: 100, height: 60, horzAlign, vertAlign, wordWrap: row !== 1 },
          }),
        ),
      ),
      text('UMLTextView', 'Plain text', 680, 20),
      text('UMLNoteView', '', 680, 60, { width: 70, height: 40 }),
      node(make('Hyperlink', { url: 'https://example.com/orders' }), 20, 230),
      node(make('Hyperlink', { reference: account.model }), 300, 230),
      node(make('Hyperlink'), 440, 230),
      node(null, 20, 280, { kind: 'ImageView', width: 100, height: 100 }),
      node(null, 140, 280, { kind: 'ImageView', width: 160, height: 80, imageData: image }),
    ]
  },

  profiles() {
    const box = (kind: string, name: string, left: number, top: number, fields?: object) =>
      node(make(kind, { name }), left, top, fields)
    const [table, type] = [box('UMLStereotype', 'table', 60, 200), box('UMLMetaClass', 'Class', 60, 80)]
    const [buyer, seller] = [box('UMLClass', 'Buyer', 330, 80), box('UMLClass', 'Seller', 620, 80)]
    // Has two parts in this sheet: the first flow conveys it, and the second flow ends at it.
    const price = box('UMLInformationItem', 'Price', 450, 200)
    const link = (kind: string, tail: any, head: any, fields?: object) =>
      edge(relate(kind, tail.model, head.model, fields), tail, head)
    // The first flow has a name and also two conveyed elements, the second only a name, so the two
    // texts can be compared. Stereotype and metaclass lie over the profile by their places,
    // without being nested.
    return [
      box('UMLProfile', 'Storage', 20, 20, { width: 220, height: 270 }),
      ...[table, type, buyer, seller, price],
      link('UMLExtension', table, type),
      link('UMLInformationFlow', buyer, seller, { name: 'hidden', conveyed: [price.model, buyer.model] }),
      link('UMLInformationFlow', buyer, price, { name: 'asks' }),
    ]
  },

  deployment() {
    const display = ['label', 'decoration', 'decoration-label', 'icon', 'icon-label']
    const elements = [
      make('UMLNode', { name: 'Server', stereotype: 'device' }),
      make('UMLArtifact', { name: 'shop.war' }),
      make('UMLNodeInstance', { name: 'web' }),
    ]
    // Only the first element has a stereotype, so the other rows show what each display does
    // without one. The last view has i = 4 and row = 2 and lies at 540, 260.
    return elements.flatMap((model, row) =>
      display.map((stereotypeDisplay, i) => node(model, 20 + i * 130, 20 + row * 120, { stereotypeDisplay })),
    )
  },

  small() {
    const box = (name: string, left: number, top: number, kind = 'UMLClass') =>
      node(make(kind, { name }), left, top, { suppressAttributes: true, suppressOperations: true })
    const shape = (kind: string, left: number, top: number) =>
      node(null, left, top, { kind, width: 80, height: 50 })
    // An element's type with the view to draw it by. A containment has no element of its own: its
    // empty type is falsy, so the edge gets null and is known by its view's kind alone.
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
    // Naming the kind draws an element as a frame instead of by its usual view. The object is
    // spread for the second use case, so showType stays out of the other frames.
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
  // An unknown name throws here, before the page is emptied.
  const diagram = show(...sheets[name]!())
  const element = document.createElement('canvas')
  document.body.style.margin = '0'
  document.body.replaceChildren(element)
  // Setting the size clears a canvas and resets its context, so it is done before anything is
  // drawn or scaled.
  element.width = innerWidth
  element.height = innerHeight
  const canvas = new Canvas(element.getContext('2d')!)
  canvas.zoomFactor.setScale(zoom)
  diagram.drawDiagram(canvas)
  diagram.drawDiagram(canvas)
  // Pictures such as those in data URLs load in their own time. Drawing again after this wait puts
  // them on the sheet; without it they could be absent.
  await pictures.ready()
  canvas.context.fillStyle = '#ffffff'
  // A canvas keeps what was painted. Without the white ground the last pass would lie on top of
  // the first two, with soft edges drawn darker and anything that moved in between visible twice.
  canvas.context.fillRect(0, 0, innerWidth, innerHeight)
  diagram.drawDiagram(canvas)
  // A picture of the page shows what was there with the last frame.
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
}
