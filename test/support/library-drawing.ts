// What test/window/library.ts draws: a line for each gesture.

// tool | left, top, width, height | name | documentation
export const packages = `
  Package | 16 16 488 416 | Catalogue | What the library offers, whoever has it at home.
  Package | 552 16 512 416 | People | Those who borrow, and those who lend.
  Package | 16 472 488 336 | Stock | The things on the shelves.
  Package | 552 472 512 336 | Lending | Who has what, until when, and who is next.`

// left, top, width | name | documentation | attributes | operations
export const classes = `
  40 80 112 | Author | Somebody who wrote or directed a work. | -name: String, -born: Integer
  320 80 160 | Work | Something to read or to watch, as its author made it. | -title: String, -year: Integer[0..1] | isAvailable(): Boolean
  160 304 112 | Book | A work in print. | -isbn: String, -pages: Integer
  304 304 112 | Film | A work to watch. | -minutes: Integer
  40 536 96 | Branch | One of the houses of the library. | -name: String
  208 536 88 | Shelf | Where copies stand. A branch that closes takes its shelves along. | -code: String
  376 536 104 | Copy | A thing to take home: one of perhaps many copies of a work. | -bought: Date, -worn: Boolean
  376 704 104 | Barcode | The sticker by which the desk knows a copy. | -digits: String
  152 704 120 | <<specification>> Ean13 | The standard that barcodes follow. | | isValid(): Boolean
  768 80 128 | Person | Everybody whom the library may write to. | -name: String, -email: String
  640 288 160 | Member | Somebody with a library card. | -number: String, -since: Date | borrow(copy: Copy): Loan
  880 288 128 | Librarian | Somebody who works here. | -room: String
  704 704 104 | WaitingList | The members who wait for a work that is out. | -work: Work | callNext()
  888 704 120 | Queue | Whoever came first goes first. | -items: T[0..*] | take(): T`

export const classLines = `
  Association | Author | Work
  Generalization | Book | Work
  Generalization | Film | Work
  Directed Association | Copy | Work
  Composition | Shelf | Branch
  Aggregation | Copy | Shelf
  Containment | Barcode | Copy
  Realization | Barcode | Ean13
  Generalization | Member | Person
  Generalization | Librarian | Person
  Interface Realization | Person | Notifiable
  Dependency | WaitingList | 1029 618
  Template Binding | WaitingList | Queue
  Dependency | 100 480 | 100 420`

// Parts of lines, and where they are dragged.
export const bends = `
  429 400 | 451 400
  408 240 | 451 240
  300 340 | 300 235
  264 270 | 219 270
  363 200 | 403 200
  392 290 | 403 290
  868 500 | 1031 500
  940 358 | 940 115
  799 240 | 835 240
  820 297 | 820 219
  799 260 | 723 260
  853 200 | 835 200
  856 317 | 856 219
  888 260 | 947 260
  669 450 | 771 450
  574 610 | 627 610
  260 455 | 99 455
  970 717 | 970 611
  800 660 | 755 660`

export const multiplicities = `
  160 121 | 1..*
  310 121 | *
  448 525 | *
  448 180 | 1
  200 565 | 1..*
  145 565 | 1
  368 570 | *
  306 570 | 0..1
  768 384 | 0..1
  490 572 | *`

export const useCases = `
  Use Case Subject | 208 40 656 480 | City Library | What readers and staff do with the help of the system.
  Actor | 72 216 48 72 | Reader | A member, or somebody who only looks around.
  Actor | 944 72 48 72 | Librarian | Works at the desk.
  Actor | 944 400 48 72 | Payment Service | Takes money for us.
  Use Case | 272 88 160 48 | Search the Catalogue | Find a work, and where a copy of it stands.
  Use Case | 272 184 160 48 | Reserve a Work | Be called when a copy comes back.
  Use Case | 272 296 160 48 | Borrow a Copy | At the desk, or at the machine beside the door.
  Use Case | 272 408 160 72 | Return a Copy | Into the box, at any hour.
  Use Case | 632 88 176 48 | Register a Reader | Hand out a library card.
  Use Case | 632 240 176 48 | Check the Membership | Is the card valid, and is nothing overdue?
  Use Case | 632 416 176 48 | Pay a Fine | Ten cents a day.`

export const useCaseLines = `
  Association | Reader | Search the Catalogue
  Association | Reader | Reserve a Work
  Association | Reader | Borrow a Copy
  Association | Reader | Return a Copy
  Association | Librarian | Register a Reader
  Association | Payment Service | Pay a Fine
  Include | Reserve a Work | Check the Membership
  Include | Borrow a Copy | Check the Membership
  Extend | Pay a Fine | Return a Copy`

export const components = `
  Component | 48 72 152 64 | Website | Where readers search and reserve from home.
  Component | 48 232 152 64 | Self-Checkout | The machine beside the door.
  Component | 432 72 152 64 | Catalogue | Knows works and copies.
  Component | 432 232 152 64 | Lending | Knows loans and waiting lists.
  Component | 816 232 152 64 | Members | Knows who has a card.
  Component | 816 392 152 64 | Mail Gateway | Writes to people.
  Interface | 288 88 24 40 | Search | Finds works by title, author or subject.
  Interface | 288 248 24 40 | Loans | Borrows, renews and returns.
  Interface | 672 248 24 40 | Accounts | Tells whether a card is valid.
  Interface | 480 408 24 40 | Messages | Sends letters and e-mails.
  Artifact | 832 72 64 72 | catalogue.jar | What is installed on the server.`

export const componentLines = `
  Interface Realization | Catalogue | Search
  Dependency | Website | Search
  Interface Realization | Lending | Loans
  Dependency | Self-Checkout | Loans
  Interface Realization | Members | Accounts
  Dependency | Lending | Accounts
  Interface Realization | Mail Gateway | Messages
  Dependency | Lending | Messages
  Dependency | catalogue.jar | Catalogue`
