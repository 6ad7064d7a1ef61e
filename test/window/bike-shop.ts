// node test/window/bike-shop.js draws how a shop repairs a bicycle, with mouse and keys.
import { Sample } from '../support/sample.js'

const hand = await Sample.begin()

await hand.rename('Untitled', 'Bike Shop')
await hand.addDiagram('BPMN Diagram', 'Repair')
await hand.remove('Model')
await hand.rename('BPMNProcess1', 'Service')
// The lanes have to fill their pool: 160, 200 and 140 high make the 500 of Bike Shop, and from 40
// they are 1016 wide, up to 1056, where the pool ends. The event "Two days" starts at 504, just
// above the lower edge of Mend at 440 + 80 = 520, so it sits on that edge as a boundary event has
// to. Moving Mend means moving it too.
await hand.drawNodes(`
  Pool | 16 16 1040 136 | Customer
  Pool | 16 232 1040 500 | Bike Shop
  Lane | 40 232 1016 160 | Desk
  Lane | 40 392 1016 200 | Workshop
  Lane | 40 592 1016 140 | Stock
  Start Event | 72 64 | Bike is broken
  Task | 152 56 112 48 | Bring the Bike
  User Task | 584 56 112 48 | Pay
  End Event | 808 64 | Rides again
  Start Event | 192 288 | Bike arrives
  User Task | 264 280 136 48 | Take the Order | The desk asks what is wrong.
  End Event | 488 288 | Not worth it
  Gateway (Exclusive) | 434 464 | Worth it?
  Task | 580 280 120 48 | Write the Bill
  End Event | 872 288 | Bike is back
  Manual Task | 272 448 120 64 | Look at the Bike
  Sub Process | 568 440 144 80 | Mend
  Data Object | 736 448 | List of Parts
  Service Task | 568 640 144 48 | Order Parts
  Data Store | 792 616 64 80 | Parts
  Boundary Event | 680 504 | Two days
  Text Annotation | 904 60 136 40 | After a test ride.
  Group | 560 32 304 108 |`)
// An end is given by name or by a point. 450 480 lies 16 in from the corner of the gateway at 434
// 464, and 912 80 lies within the annotation.
await hand.drawLines(`
  Sequence Flow | Bike is broken | Bring the Bike
  Sequence Flow | Bring the Bike | Pay
  Sequence Flow | Pay | Rides again
  Sequence Flow | Bike arrives | Take the Order
  Sequence Flow | Take the Order | Look at the Bike
  Sequence Flow | Look at the Bike | 450 480
  Sequence Flow | 450 480 | Mend | yes
  Sequence Flow | 450 480 | Not worth it | no
  Sequence Flow | Mend | Write the Bill
  Sequence Flow | Two days | Order Parts
  Sequence Flow | Write the Bill | Bike is back
  Message Flow | Bring the Bike | Bike arrives | bike
  Message Flow | Write the Bill | Pay | bill
  Data Association | List of Parts | Mend
  Data Association | Order Parts | Parts
  Association | Rides again | 912 80`)
await hand.doubleClick('Two days')
await hand.press('#quick-edit-bpmn-add-timer-event-definition')
await hand.straighten()
// These points are places on lines as they run once straightened, so this comes after that call.
await hand.bend(`
  499 420 | 451 420
  468 311 | 468 305`)
await hand.click([1040, 700])
await hand.save('bike-shop')
await hand.end()
