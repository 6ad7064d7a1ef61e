// node test/window/loans.js draws the life of a loan and the return of a copy with mouse and keys.
import { Sample } from '../support/sample.js'

const hand = await Sample.begin()

await hand.rename('Untitled', 'Loans')
await hand.addDiagram('Statechart Diagram', 'Life of a Loan')
await hand.remove('Model')
await hand.rename('StateMachine1', 'Loan')
await hand.drawNodes(`
  Composite State | 104 40 568 312 | On Loan | A member has the copy at home.
  Initial State | 24 186
  Simple State | 208 440 144 40 | Renewing | The desk looks whether somebody waits for the work.
  Choice | 804 184
  Final State | 984 183
  Fork | 720 272
  Simple State | 688 328 112 40 | In Repair
  Simple State | 832 328 112 40 | Fee is Due
  Join | 720 416
  Final State | 803 472`)
for (const y of [275, 419]) {
  await hand.click([760, y])
  await hand.stretch(912, y)
}
await hand.drawInside(`
  Initial State | 128 112
  Simple State | 208 96 144 56 | In Time | There are days left.
  Simple State | 456 96 160 56 | Overdue | The member is asked for the copy, and pays for each day.
  Shallow History | 128 296`)
await hand.drawLines(`
  Transition | 34 196 | On Loan
  Transition | 138 122 | In Time
  Transition | In Time | Overdue | due / remind
  Transition | Overdue | In Time | extend
  Transition | On Loan | Renewing | renew
  Transition | Renewing | 138 306
  Transition | On Loan | 816 196 | return
  Transition | 816 196 | 996 196 | [else]
  Transition | 816 196 | 816 275 | [damaged]
  Transition | 816 275 | In Repair
  Transition | 816 275 | Fee is Due
  Transition | In Repair | 816 419
  Transition | Fee is Due | 816 419
  Transition | 816 419 | 816 484`)
for (const [kind, name] of [
  ['entry', 'write'],
  ['do', 'count'],
  ['exit', 'charge'],
]) {
  await hand.doubleClick('Overdue')
  await hand.press(`#quick-edit-uml-add-${kind}-activity`)
  await hand.press('.dialog button', 'OK')
  await hand.type(name)
}
await hand.straighten()
await hand.bend(`
  792 300 | 760 300
  816 300 | 872 300
  764 390 | 760 390
  866 390 | 872 390`)
await hand.click([700, 700])

await hand.addDiagram('Activity Diagram', 'Return of a Copy')
await hand.rename('Activity1', 'Return')
await hand.drawNodes(`
  Swimlane (Vertical) | 24 16 300 760 | Member
  Swimlane (Vertical) | 324 16 660 760 | Desk
  Interruptible Activity Region | 384 168 368 232`)
await hand.drag([500, 168], [500, 176], [500, 184])
await hand.drawInside(`
  Initial | 166 56
  Action | 112 112 128 40 | Bring the Copy
  Action | 448 112 128 40 | Scan the Copy
  Final | 862 232
  Action | 624 488 128 40 | Charge a Fee
  Merge | 498 568
  Action | 448 640 128 40 | Shelve the Copy
  Final | 500 720`)
await hand.drawInside(`
  Action | 448 224 128 40 | Look at the Copy
  Accept Signal | 624 224 112 40 | Closing Time
  Decision | 498 328`)
await hand.drawLines(`
  Control Flow | 176 66 | Bring the Copy
  Object Flow | Bring the Copy | Scan the Copy
  Control Flow | Scan the Copy | Look at the Copy
  Control Flow | Look at the Copy | 512 342
  Control Flow | Charge a Fee | 512 582
  Control Flow | 512 342 | 512 582 | [else]
  Control Flow | 512 342 | Charge a Fee | [damaged]
  Control Flow | 512 582 | Shelve the Copy
  Control Flow | Shelve the Copy | 512 732
  Activity Interrupt | Closing Time | 874 244`)
await hand.straighten()
await hand.bend(`
  508 460 | 688 460
  633 555 | 688 555
  560 572 | 560 578`)
for (const [x, y, name] of [
  [249, 128, 'copy'],
  [440, 132, 'copy'],
  [869, 245, 'Closed'],
  [509, 733, 'Shelved'],
] as const) {
  await hand.click([x, y])
  await hand.setProperty('name', name)
}
await hand.click([1040, 700])
await hand.save('loans')
await hand.end()
