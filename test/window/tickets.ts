// node test/window/tickets.js draws how a theatre sells its tickets, with mouse and keys.
import { rows, Sample } from '../support/sample.js'

/**
 * One window serves the whole run, and the calls below find things by name, by position or by what
 * was last selected. Each call is therefore awaited before the next, and the order of the steps is
 * part of the drawing.
 */
const hand = await Sample.begin()

/** tool | left, top, width, height | name | picture, where that has another name */
async function drawPictures(table: string): Promise<void> {
  // A row with three cells takes its name as the picture: "Amazon S3" looks for the picture
  // "Amazon S3", while "Shop on AWS Fargate" names "AWS Fargate" in a fourth cell, since two
  // services share that picture.
  for (const [tool, place, name, picture = name] of rows(table)) {
    await hand.drawInside(`${tool} | ${place} | ${name}`)
    // The picture is chosen by the name just drawn, so names have to differ within a diagram even
    // where pictures are the same.
    await hand.choosePictures(`${name} | ${picture}`)
  }
}

/** left, top, width, height | name | kind */
async function drawZones(table: string): Promise<void> {
  for (const [place, name, kind] of rows(table)) {
    await hand.drawInside(`Zone | ${place} | ${name}`)
    // A zone without a kind, such as Theatre Tickets, stays as the tool drew it.
    if (!kind) continue
    // The double click on the name has to come first, because the button and the list pressed next
    // belong to the editing it starts.
    await hand.doubleClick(name)
    await hand.press('[title="Zone Type"]')
    await hand.press('.quick-edit-list button', kind)
    await hand.main.key('Escape')
  }
}

await hand.rename('Untitled', 'Tickets')
await hand.addDiagram('C4 Diagram', 'Context')
await hand.remove('Model')
// The second C4 diagram is looked up as C4Model1 as well, so the first has to give up that name
// before the other is added.
await hand.rename('C4Model1', 'Ticket Sales')
await hand.drawNodes(`
  Person | 40 40 160 144 | Visitor | Somebody who wants to see a play.
  Person | 776 40 160 144 | Cashier
  Software System | 400 64 184 96 | Ticket Office
  Software System | 232 296 184 96 | Bank
  Software System | 568 296 184 96 | Mail`)
// Each line names its two ends, from and to, so both boxes must have been drawn before, with
// exactly these names.
await hand.drawLines(`
  Relationship | Visitor | Ticket Office | buys tickets from
  Relationship | Cashier | Ticket Office | sells tickets with
  Relationship | Ticket Office | Bank | takes money through
  Relationship | Ticket Office | Mail | sends tickets by`)
await hand.addDiagram('C4 Diagram', 'Containers')
await hand.rename('C4Model1', 'Inside the Office')
await hand.drawNodes(`
  Person | 40 40 160 120 | Guest
  Software System | 440 40 176 96 | Payments
  Container (Web App) | 32 280 176 112 | Shop
  Container | 440 288 176 96 | Booking
  Container (Database) | 800 280 160 112 | Seats
  Container (Mobile App) | 448 512 160 160 | Door Check`)
await hand.drawLines(`
  Relationship | Guest | Shop | chooses seats with a telephone or a computer
  Relationship | Shop | Booking | asks for seats
  Relationship | Booking | Seats | reads and writes
  Relationship | Booking | Payments | takes money through
  Relationship | Door Check | Booking | looks up tickets`)
// Measured like the boxes, this point lies right of and below all that was drawn in this diagram.
await hand.click([1040, 700])
await hand.addDiagram('AWS Architecture Diagram', 'AWS')
await hand.find('AWSModel1')
// No element is named here: the property goes to what was found just before, so nothing may come
// between the two calls.
await hand.setProperty('name', 'In the Cloud')
// A group comes after the one around it: AWS Cloud spans 144 to 992 across, Region Frankfurt 272
// to 976 within it, and Ticket Network 296 to 960 within that. The services follow when their
// groups are there.
await drawPictures(`
  AWS Group | 144 24 848 720 | AWS Cloud
  AWS Group | 272 56 704 672 | Region Frankfurt | Region
  AWS Group | 296 224 664 360 | Ticket Network | Virtual private cloud (VPC)
  AWS Group | 376 264 160 304 | Entrance | Public subnet
  AWS Group | 552 264 160 304 | Apps | Private subnet
  AWS Group | 816 264 128 304 | Data | Private subnet
  AWS General Resource | 24 96 48 48 | Visitors | Users
  AWS General Resource | 24 456 48 48 | Doorkeepers | Mobile client
  AWS General Resource | 1032 624 48 48 | Theatre Bank | Office building
  AWS Service | 184 96 48 48 | Amazon CloudFront
  AWS Service | 328 96 48 48 | Amazon S3
  AWS Service | 464 96 48 48 | Amazon Cognito
  AWS Service | 824 96 48 48 | AWS Secrets Manager
  AWS Service | 912 96 48 48 | Amazon CloudWatch
  AWS Service | 464 312 48 48 | Elastic Load Balancing
  AWS Service | 608 312 48 48 | Shop on AWS Fargate | AWS Fargate
  AWS Service | 608 456 48 48 | Booking on AWS Fargate | AWS Fargate
  AWS Service | 856 312 48 48 | Amazon ElastiCache
  AWS Service | 856 456 48 48 | Amazon Aurora
  AWS Service | 776 624 48 48 | Charge Card on AWS Lambda | AWS Lambda
  AWS Service | 608 624 48 48 | Paid Orders on Amazon SQS | Amazon SQS
  AWS Service | 464 624 48 48 | Send Ticket on AWS Lambda | AWS Lambda
  AWS Service | 320 624 48 48 | Amazon SES`)
// The key press below names no element, so it depends on this click.
await hand.click('Amazon ElastiCache')
await hand.main.key('Control+Alt+ArrowRight') // what stands further right stays there in an automatic layout
await hand.drawLines(`
  AWS Arrow | Visitors | Amazon CloudFront | buy
  AWS Arrow | Amazon CloudFront | Amazon S3 | pictures
  AWS Arrow | Amazon CloudFront | Elastic Load Balancing | orders
  AWS Arrow | Doorkeepers | Elastic Load Balancing | scan tickets
  AWS Arrow | Elastic Load Balancing | Amazon Cognito | signs in with
  AWS Arrow | Elastic Load Balancing | Shop on AWS Fargate
  AWS Arrow | Shop on AWS Fargate | Amazon ElastiCache | keeps baskets
  AWS Arrow | Shop on AWS Fargate | Booking on AWS Fargate | holds seats
  AWS Arrow | Booking on AWS Fargate | Amazon Aurora | keeps seats
  AWS Arrow | Booking on AWS Fargate | Paid Orders on Amazon SQS
  AWS Arrow | Paid Orders on Amazon SQS | Charge Card on AWS Lambda | bills
  AWS Arrow | Charge Card on AWS Lambda | Theatre Bank | takes money
  AWS Arrow | Paid Orders on Amazon SQS | Send Ticket on AWS Lambda | tickets
  AWS Arrow | Send Ticket on AWS Lambda | Amazon SES | mails`)
// Each row holds two points, from and to, that differ in one direction only: 220 240 to 210 240 is
// a move of 10 to the left. The first points fit the lines as they run now, so moving a box means
// checking these numbers again.
await hand.bend(`
  220 240 | 210 240
  350 318 | 350 338
  476 450 | 490 450
  200 472 | 200 482`)
await hand.click([1040, 700])
await hand.addDiagram('GCP Architecture Diagram', 'Google Cloud')
await hand.find('GCPModel1')
await hand.setProperty('name', 'In Another Cloud')
// Outer zones come first here too: europe-west3 reaches from 184 to 880 and holds both of its
// zones, which reach from 640 to 864.
await drawZones(`
  168 24 728 736 | Theatre Tickets
  184 136 696 496 | europe-west3 | Region
  640 176 224 160 | europe-west3-a | Zone
  640 352 224 88 | europe-west3-b | Zone
  184 648 696 96 | Operation | Logical Group
  912 448 152 176 | Partners | External SaaS Providers`)
await hand.drawNodes(`
  User | 24 48 104 80 | Audience
  User | 24 264 104 80 | Doorkeeper`)
// All of these lie in a zone drawn above, even Bank and Mail, which belong to Partners (912 to
// 1064 across). The two users stand left of all zones.
await hand.drawInside(`
  Product | 200 64 192 48 | Entrance
  Product | 424 64 192 48 | Pages
  Product | 656 64 192 48 | Play Pictures
  Product | 200 192 192 48 | Sales Desk
  Product | 200 280 192 48 | Door Check
  Product | 424 192 192 136 | Booking
  Product | 656 208 192 48 | Held Seats
  Product | 656 272 192 48 | Seats
  Product | 656 376 192 48 | Seats Standby
  Product | 200 376 192 48 | Reports
  Product | 424 376 192 48 | Orders
  Product | 424 480 192 48 | Charge Card
  Product | 424 560 192 48 | Send Ticket
  Product | 200 680 192 48 | Passwords
  Product | 424 680 192 48 | Health
  Product | 656 680 192 48 | Releases
  Service | 920 480 136 48 | Bank
  Service | 920 560 136 48 | Mail`)
// Audience and Booking have no row here; Booking gets its details in the property fields further
// down.
await hand.choosePictures(`
  Doorkeeper | User
  Bank | Payment
  Mail | Email
  Entrance | Cloud Load Balancing
  Pages | Cloud CDN
  Play Pictures | Cloud Storage
  Sales Desk | Cloud Run
  Door Check | Cloud Run
  Held Seats | Memorystore
  Seats | Cloud SQL
  Seats Standby | Cloud SQL
  Reports | BigQuery
  Orders | PubSub
  Charge Card | Cloud Functions
  Send Ticket | Cloud Functions
  Passwords | Secret Manager
  Health | Cloud Monitoring
  Releases | Cloud Build`)
await hand.drawLines(`
  Path | Audience | Entrance
  Path | Entrance | Pages
  Path | Pages | Play Pictures
  Path | Entrance | Sales Desk
  Path | Sales Desk | Booking
  Path | Doorkeeper | Door Check
  Path | Door Check | Booking
  Path | Booking | Held Seats
  Path | Booking | Seats
  Path | Seats | Seats Standby
  Path | Booking | Orders
  Path | Orders | Reports
  Path | Orders | Charge Card
  Path | Charge Card | Send Ticket
  Path | Charge Card | Bank
  Path | Send Ticket | Mail`)
// The first points lie in the gaps between boxes. Sales Desk ends at 392 and Booking begins at
// 424, so 408 is halfway. The last row starts at 752, the middle of Seats, and moves 64 to the
// right.
await hand.bend(`
  408 232 | 408 216
  408 288 | 408 312
  632 248 | 632 232
  632 282 | 632 304
  752 350 | 816 350`)
await hand.click('Booking')
// The fields set below describe the expanded form of Booking, so this comes before them, while
// Booking is still selected.
await hand.press('#property-expanded')
await hand.setProperty('expandedInfo', 'Two to eight machines')
// The number says how often the arrow goes down before Enter, so diskType moves two entries on.
// Entries are chosen by place and not by text: another order in a list would quietly choose
// something else.
for (const [field, steps] of Object.entries({ machineType: 1, diskType: 2, additionalModifier: 1 })) {
  await hand.press(`#property-${field}`)
  for (let step = 0; step < steps; step++) await hand.main.key('ArrowDown')
  await hand.main.key('Enter')
}
await hand.setProperty('cores', '4')
await hand.setProperty('ram', '16')
await hand.setProperty('disks', '1')
await hand.click([1040, 700])
await hand.save('tickets')
await hand.end()
