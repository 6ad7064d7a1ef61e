// node test/window/tickets.js draws how a theatre sells its tickets, with mouse and keys.
import { Sample } from '../support/sample.js'

const hand = await Sample.begin()

await hand.rename('Untitled', 'Tickets')
await hand.addDiagram('C4 Diagram', 'Context')
await hand.remove('Model')
await hand.drawNodes(`
  Person | 40 40 160 120 | Visitor | Somebody who wants to see a play.
  Person | 776 40 160 120 | Cashier
  Software System | 400 64 184 96 | Ticket Office
  Software System | 232 296 184 96 | Bank
  Software System | 568 296 184 96 | Mail`)
await hand.drawLines(`
  Relationship | Visitor | Ticket Office | buys tickets from
  Relationship | Cashier | Ticket Office | sells tickets with
  Relationship | Ticket Office | Bank | takes money through
  Relationship | Ticket Office | Mail | sends tickets by`)
await hand.addDiagram('C4 Diagram', 'Containers')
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
await hand.click([1040, 700])
await hand.save('tickets')
await hand.end()
