// node test/window/bookshop.js draws how a bookshop handles an order, what it stores and how people sign in, with mouse and keys.
import { numbers, rows, Sample, spot } from '../support/sample.js'

const hand = await Sample.begin()
const { main } = hand

await hand.rename('Untitled', 'Bookshop')
await drawOrder()
await drawTables()
await drawScreen()
await hand.save('bookshop')
await hand.end()

async function drawOrder(): Promise<void> {
  // The diagram has to exist before anything is drawn, and the names given here are those the
  // program gave to new elements.
  await hand.addDiagram('Flowchart Diagram', 'Order')
  await hand.remove('Model')
  await hand.rename('Flowchart1', 'Orders')
  await hand.drawNodes(`
    Terminator | 200 24 128 40 | Order arrives
    Document | 400 96 128 64 | Order
    Process | 200 104 128 48 | Enter the Order
    Data | 600 104 144 48 | Books and Address
    Decision | 192 192 144 80 | In stock?
    Predefined Process | 392 208 144 48 | Buy the Books
    Delay | 616 208 112 48 | Delivery
    Process | 200 312 128 48 | Pack the Parcel
    Off-Page Connector | 64 308 64 56 | Post
    Manual Operation | 192 400 144 48 | Add a Card
    Multi-Document | 200 488 128 64 | Bill and Label
    Database | 424 484 80 72 | Sales
    Decision | 184 592 160 80 | Paid in time?
    Process | 400 608 128 48 | Send a Reminder
    Terminator | 200 712 128 40 | Done`)
  await hand.drawLines(`
    Flow | Order arrives | Enter the Order
    Flow | Order | Enter the Order
    Flow | Enter the Order | In stock?
    Flow | Books and Address | Order
    Flow | In stock? | Pack the Parcel | yes
    Flow | In stock? | Buy the Books | no
    Flow | Buy the Books | Delivery
    Flow | Delivery | Pack the Parcel
    Flow | Pack the Parcel | Post
    Flow | Pack the Parcel | Add a Card
    Flow | Add a Card | Bill and Label
    Flow | Bill and Label | Sales
    Flow | Bill and Label | Paid in time?
    Flow | Paid in time? | Done | yes
    Flow | Paid in time? | Send a Reminder | no
    Flow | Send a Reminder | Done`)
  await hand.straighten()
  // The rows hold for the places of the nodes above. Whoever moves a node has to look at these
  // points again.
  await hand.bend(`
    626 290 | 673 290
    450 320 | 450 338
    416 690 | 466 690`)
  // Nothing is drawn here: the shape farthest to the right, Books and Address, ends at 600 + 144 =
  // 744.
  await hand.click([1040, 700])
}

async function drawTables(): Promise<void> {
  await hand.addDiagram('ER Diagram', 'Tables')
  await hand.find('Data Model1')
  await hand.setProperty('name', 'Data')
  const tables = `
    24 24 | customer | id:INTEGER, name:VARCHAR(80), email:VARCHAR(120)
    288 24 | address | id:INTEGER, customer:INTEGER, street:VARCHAR(80), country:CHAR(2)
    560 24 | country | code:CHAR(2), name:VARCHAR(40)
    24 240 | order | id:INTEGER, customer:INTEGER, placed:DATE
    288 240 | order_line | id:INTEGER, order:INTEGER, book:CHAR(13), price:DECIMAL(10,2)
    560 240 | book | isbn:CHAR(13), publisher:INTEGER, title:VARCHAR(200)
    824 240 | publisher | id:INTEGER, name:VARCHAR(80)
    24 456 | parcel | id:INTEGER, order:INTEGER, sent:DATE
    472 456 | author | id:INTEGER, name:VARCHAR(80)
    824 456 | cover | id:INTEGER, book:CHAR(13), picture:BLOB`
  // The names are gathered before the first table is drawn, because a column may refer to a table
  // further down: order_line has a column book, and book comes after it.
  const names = rows(tables).map(([, name]) => name)
  for (const [place, name, columns] of rows(tables)) {
    const [x, y] = numbers(place)
    await hand.draw('Entity', [x, y], [x + 176, y + 112])
    await hand.type(name, 'Control+Enter')
    // The split needs a comma, a space and then a name with a colon. So the comma within
    // DECIMAL(10,2) stays where it is, and order_line gets four columns.
    const texts = columns.split(/, (?=\w+:)/)
    // Control+Enter goes on to another column and Enter ends the typing. The last column is known
    // by its text, so no two columns of a table may read the same.
    for (const text of texts) await hand.type(text, text === texts.at(-1) ? 'Enter' : 'Control+Enter')
    // The first column has to be the primary key, since its row is the one clicked before the
    // button is pressed.
    await hand.click([x + 60, y + 34])
    await hand.press('#property-primaryKey')
    for (const [i, text] of texts.entries()) {
      // A column is a foreign key when it is named like a table. In address these are customer and
      // country, while street is passed over.
      if (!names.includes(text.split(':')[0])) continue
      // Rows are 15 apart. For country, the fourth column of address at 288 24, i is 3, so the
      // click goes to 348 and 24 + 34 + 45 = 103.
      await hand.click([x + 60, y + 34 + 15 * i])
      await hand.press('#property-foreignKey')
    }
  }
  await hand.drawLines(`
    One to Many Relationship | customer | address
    One to Many Relationship | country | address
    One to Many Relationship | customer | order
    One to Many Relationship | order | order_line
    One to Many Relationship | book | order_line
    One to Many Relationship | publisher | book
    One to Many Relationship | order | parcel
    Many to Many Relationship | author | book
    One to One Relationship | book | cover`)
  await hand.straighten()
  // This has to come before the cardinalities are set: the line to cover is brought to the height
  // 512, and the second place below, 816 512, is looked for at that height.
  await hand.bend('780 467 | 780 512')
  // Both places are just left of the table whose end is meant: order_line begins at 288 and cover
  // at 824, and half their height of 112 leads to 296 and 512.
  for (const [place, cardinality] of rows(`
    276 296 | One or Many
    816 512 | Zero or One`)) {
    await hand.doubleClick(spot(place))
    await hand.press('#quick-edit-erd-set-cardinality')
    await hand.press('#quick-edit-erd-set-cardinality-dropdown button', cardinality)
    await main.key('Escape')
  }
  await hand.click([1040, 700])
}

async function drawScreen(): Promise<void> {
  await hand.addDiagram('Wireframe Diagram', 'Sign in')
  await hand.find('Wireframe1')
  await hand.setProperty('name', 'Website')
  await hand.drawNodes(`
    Frame (Web) | 24 24 640 480 |
    Panel | 120 128 448 288 |
    Tab List | 120 103 200 26 |`)
  for (const name of ['Members', 'Register']) {
    // The point is near the right end of the tab list, which reaches from 120 to 320, and it has
    // to stay within the list for the button to appear.
    await hand.doubleClick([310, 110])
    await hand.press('#quick-edit-wireframe-add-tab')
    // The name goes to what is selected, so the new tab has to be selected first. In the second
    // round the tab before is already called Members and can't be mistaken for the new one.
    await main.until(() => (app.selections.getSelected() as any)?.name.startsWith('Tab'))
    await hand.setProperty('name', name)
  }
  // These lie within the panel, which spans 120 to 568 and 128 to 416, and come after the tabs are
  // named.
  await hand.drawNodes(`
    Text | 152 152 80 24 | E-mail
    Input | 152 176 384 32 | reader@example.org
    Text | 152 224 80 24 | Password
    Input | 152 248 384 32 | ••••••••
    Checkbox | 152 296 200 24 | Stay signed in
    Button | 432 344 104 32 | Sign in
    Link | 152 348 152 24 | Forgotten?`)
}
