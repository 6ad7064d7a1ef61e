// node test/window/loans.js draws the life of a loan and the return of a copy with mouse and keys.
import { Sample } from '../support/sample.js'

const hand = await Sample.begin()

await hand.rename('Untitled', 'Loans')
await hand.addDiagram('Statechart Diagram', 'Life of a Loan')
await hand.remove('Model')
await hand.rename('StateMachine1', 'Loan')
// A row holds the tool, the place with an optional width and height, and then, where wanted, a
// name and a description. Nodes without a name are later addressed by a point inside them.
await hand.drawNodes(`
  Composite State | 104 40 568 248 | On Loan | A member has the copy at home.
  Initial State | 24 154
  Simple State | 208 368 144 40 | Renewing | The desk looks whether somebody waits for the work.
  Choice | 804 152
  Final State | 984 151
  Fork | 720 240
  Simple State | 688 296 112 40 | In Repair
  Simple State | 832 296 112 40 | Fee is Due
  Join | 720 384
  Final State | 803 440`)
// The fork and the join begin at y 240 and 384, so 243 and 387 lie on their bars. Both are
// stretched from x 720 to 912, which puts their middle at 816, where the transitions meet them.
for (const y of [243, 387]) {
  await hand.click([760, y])
  await hand.stretch(912, y)
}
// These places are inside On Loan, which reaches from 104 to 672 across and from 40 to 288 down.
await hand.drawInside(`
  Initial State | 128 112
  Simple State | 208 96 144 56 | In Time | There are days left.
  Simple State | 456 96 160 56 | Overdue | The member is asked for the copy, and pays for each day.
  Shallow History | 128 232`)
// An end is either a name or a point: "816 164" lies in the choice drawn at 804 152, and "138 242"
// in the history at 128 232. A fourth part is the text on the transition.
await hand.drawLines(`
  Transition | 34 164 | On Loan
  Transition | 138 122 | In Time
  Transition | In Time | Overdue | due / remind
  Transition | Overdue | In Time | extend
  Transition | On Loan | Renewing | renew
  Transition | Renewing | 138 242
  Transition | On Loan | 816 164 | return
  Transition | 816 164 | 996 164 | [else]
  Transition | 816 164 | 816 243 | [damaged]
  Transition | 816 243 | In Repair
  Transition | 816 243 | Fee is Due
  Transition | In Repair | 816 387
  Transition | Fee is Due | 816 387
  Transition | 816 387 | 816 452`)
// Every round opens the quick edit of Overdue again, because the dialog comes between pressing the
// button and typing the name.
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
  792 268 | 746 268
  816 268 | 890 268
  764 358 | 746 358
  873 358 | 890 358`)
// Nothing is drawn this far down, so the click hits bare canvas.
await hand.click([700, 700])

await hand.addDiagram('Activity Diagram', 'Return of a Copy')
await hand.rename('Activity1', 'Return')
// The lanes touch: Member ends at 24 + 288 = 312, where Desk begins. They have to exist before the
// nodes are drawn inside them.
await hand.drawNodes(`
  Swimlane (Vertical) | 24 16 288 664 | Member
  Swimlane (Vertical) | 312 16 440 664 | Desk`)
await hand.drawInside(`
  Initial | 152 56
  Action | 96 112 128 40 | Bring the Copy
  Action | 424 112 136 40 | Scan the Copy
  Action | 424 200 136 40 | Look at the Copy
  Decision | 480 288
  Action | 584 376 144 40 | Charge a Fee
  Merge | 480 464
  Action | 424 536 136 40 | Shelve the Copy
  Final | 480 624`)
await hand.drawLines(`
  Control Flow | 160 66 | Bring the Copy
  Object Flow | Bring the Copy | Scan the Copy
  Control Flow | Scan the Copy | Look at the Copy
  Control Flow | Look at the Copy | 496 302
  Control Flow | Charge a Fee | 496 478
  Control Flow | 496 302 | 496 478 | [else]
  Control Flow | 496 302 | Charge a Fee | [damaged]
  Control Flow | 496 478 | Shelve the Copy
  Control Flow | Shelve the Copy | 496 636`)
await hand.straighten()
await hand.bend(`
  577 396 | 577 299
  594 345 | 658 345
  611 440 | 658 440
  560 467 | 560 475
  467 420 | 492 420`)
// Bring the Copy ends at 96 + 128 = 224 and Scan the Copy begins at 424. The two points lie just
// outside these borders, where the object flow meets the actions, and what sits there is named
// "copy" at both ends.
for (const x of [233, 416]) {
  await hand.click([x, 130])
  await hand.setProperty('name', 'copy')
}

await hand.addDiagram('Activity Diagram', 'A Day at the Desk')
await hand.rename('Activity1', 'Day')
await hand.drawNodes(`
  Interruptible Activity Region | 24 168 480 232
  Initial | 392 24
  Action | 336 88 128 40 | Open the Desk
  Action | 64 440 128 40 | Close the Desk
  Final | 112 528`)
// The region reaches from 24 to 504 across and from 168 to 400 down, and these three fall into it.
// Close the Desk, at 440, stays outside, so the interrupt leads out of the region.
await hand.drawInside(`
  Action | 336 208 128 40 | Wait for Members
  Action | 336 320 128 40 | Help a Member
  Accept Signal | 64 264 128 40 | Closing Time`)
await hand.drawLines(`
  Control Flow | 400 34 | Open the Desk
  Control Flow | Open the Desk | Wait for Members
  Control Flow | Wait for Members | Help a Member
  Control Flow | Help a Member | Wait for Members
  Activity Interrupt | Closing Time | Close the Desk
  Control Flow | Close the Desk | 128 540`)
await hand.straighten()
// Two flows run between the same two actions, one each way. The point at y 300 is in the gap
// between them, from 248 to 320, and bending there keeps the flows apart.
await hand.bend('370 300 | 386 300')
await hand.click([1040, 700])
await hand.save('loans')
await hand.end()
