// node test/window/loans.js draws the life of a loan and the return of a copy with mouse and keys.
import { Sample } from '../support/sample.js'

const hand = await Sample.begin()

await hand.rename('Untitled', 'Loans')
await hand.addDiagram('Statechart Diagram', 'Life of a Loan')
await hand.remove('Model')
await hand.rename('StateMachine1', 'Loan')
await hand.drawNodes(`
  Composite State | 104 40 568 312 | On Loan | A member has the copy at home.
  Initial State | 24 112
  Simple State | 208 440 144 40 | Renewing | The desk looks whether somebody waits for the work.
  Choice | 800 96
  Final State | 984 98
  Fork | 779 192
  Simple State | 688 264 112 40 | In Repair
  Simple State | 832 264 112 40 | Fee is Due
  Join | 779 368
  Final State | 802 456`)
await hand.drawInside(`
  Initial State | 128 112
  Simple State | 208 96 144 56 | In Time | There are days left.
  Simple State | 456 96 160 56 | Overdue | The member is asked for the copy, and pays for each day.
  Shallow History | 128 296`)
await hand.drawLines(`
  Transition | 34 122 | On Loan
  Transition | 138 122 | In Time
  Transition | In Time | Overdue | due / remind
  Transition | Overdue | In Time | extend
  Transition | On Loan | Renewing | renew
  Transition | Renewing | 138 306
  Transition | On Loan | 814 110 | return
  Transition | 814 110 | 996 110 | [else]
  Transition | 814 110 | 814 195 | [damaged]
  Transition | 840 195 | In Repair
  Transition | 840 195 | Fee is Due
  Transition | In Repair | 814 371
  Transition | Fee is Due | 814 371
  Transition | 790 371 | 814 468`)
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
await hand.click([700, 700])

await hand.addDiagram('Activity Diagram', 'Return of a Copy')
await hand.rename('Activity1', 'Return')
await hand.drawNodes(`
  Swimlane (Vertical) | 24 16 300 760 | Member
  Swimlane (Vertical) | 324 16 660 760 | Desk`)
await hand.drawInside(`
  Interruptible Activity Region | 384 184 368 232
  Initial | 166 56
  Action | 112 112 128 40 | Bring the Copy
  Action | 448 112 128 40 | Scan the Copy
  Final | 862 332
  Action | 624 488 128 40 | Charge a Fee
  Merge | 498 568
  Action | 448 640 128 40 | Shelve the Copy
  Final | 500 720`)
await hand.drawInside(`
  Action | 448 224 128 40 | Look at the Copy
  Accept Signal | 624 324 112 40 | Closing Time
  Decision | 498 328`)
await hand.drawLines(`
  Control Flow | 176 66 | Bring the Copy
  Object Flow | 238 132 | 450 132
  Control Flow | Scan the Copy | Look at the Copy
  Control Flow | Look at the Copy | 512 342
  Control Flow | 512 342 | Charge a Fee | [damaged]
  Control Flow | Charge a Fee | 512 582
  Control Flow | 512 342 | 512 582 | [else]
  Control Flow | 512 582 | Shelve the Copy
  Control Flow | Shelve the Copy | 512 732
  Activity Interrupt | Closing Time | 874 344`)
for (const [x, y, aside] of [
  [241, 137, 264],
  [440, 152, 424],
]) {
  await hand.click([x, y])
  await hand.drag([x, y], [x, 136], [aside, 120]) // pins look best outside
}
await hand.straighten()
await hand.click([1040, 700])
await hand.save('loans')
await hand.end()
