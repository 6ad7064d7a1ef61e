// What test/window/library.ts draws: a line for each gesture.

// tool | left, top, width, height | name | documentation
export const packages = `
  Package | 16 16 480 368 | Stock | The things on the shelves.
  Package | 632 16 432 368 | People | Those who borrow, and those who lend.
  Package | 16 424 456 376 | Catalogue | What the library offers, whoever has it at home.
  Package | 488 424 576 376 | Lending | Who has what, until when, and who is next.`

// left, top, width | name | documentation | attributes | operations
export const classes = `
  40 248 96 | Branch | One of the houses of the library. | -name: String
  208 248 88 | Shelf | Where copies stand. A branch that closes takes its shelves along. | -code: String
  368 248 104 | Copy | A thing to take home: one of perhaps many copies of a work. | -bought: Date, -worn: Boolean
  368 80 104 | Barcode | The sticker by which the desk knows a copy. | -digits: String
  144 80 120 | <<specification>> Ean13 | The standard that barcodes follow. | | isValid(): Boolean
  784 80 128 | Person | Everybody whom the library may write to. | -name: String, -email: String
  656 248 160 | Member | Somebody with a library card. | -number: String, -since: Date | borrow(copy: Copy): Loan
  896 248 128 | Librarian | Somebody who works here. | -room: String
  40 488 112 | Author | Somebody who wrote or directed a work. | -name: String, -born: Integer
  256 488 160 | Work | Something to read or to watch, as its author made it. | -title: String, -year: Integer[0..1] | isAvailable(): Boolean
  216 672 112 | Book | A work in print. | -isbn: String, -pages: Integer
  344 672 112 | Film | A work to watch. | -minutes: Integer
  848 672 104 | WaitingList | The members who wait for a work that is out. | -work: Work | callNext()
  840 480 120 | Queue | Whoever came first goes first. | -items: T[0..*] | take(): T`

/**
 * Tool, then the two ends. The special class stands before the general one, and the part before
 * the whole: Book before Work, Shelf before Branch. An end is a class name without its stereotype,
 * as in Ean13, or a place on the diagram. The last row uses places for both ends: 100 370 lies
 * just above the lower edge of the package Stock, and 100 460 in the upper part of Catalogue, so
 * this line joins the packages.
 */
export const classLines = `
  Association | Work | Author
  Generalization | Book | Work
  Generalization | Film | Work
  Directed Association | Copy | Work
  Composition | Shelf | Branch
  Aggregation | Copy | Shelf
  Containment | Barcode | Copy
  Realization | Barcode | Ean13
  Generalization | Member | Person
  Generalization | Librarian | Person
  Interface Realization | Member | Notifiable
  Dependency | WaitingList | 736 708
  Template Binding | WaitingList | Queue
  Dependency | 100 370 | 100 460`

// Parts of lines, and where they are dragged.
export const bends = `
  815 200 | 848 200
  832 257 | 832 208
  815 230 | 736 230
  875 200 | 852 200
  870 277 | 870 208
  904 230 | 960 230
  320 640 | 378 640
  350 681 | 350 634
  320 656 | 274 656
  376 600 | 338 600
  353 640 | 290 640
  320 681 | 320 634
  353 656 | 402 656
  288 600 | 338 600
  407 400 | 394 400
  600 284 | 600 281
  520 281 | 520 300
  520 296 | 520 283`

/**
 * A place beside the end of a line, then the text for that end. Most places are derived from the
 * boxes in the list of classes: Author ends at 40 + 112 = 152, so 160 528 is 8 to its right, and
 * Work begins at 256, so 248 528 is 8 to its left. Whoever moves or widens a class has to move
 * these places too.
 */
export const multiplicities = `
  160 528 | 1..*
  248 528 | *
  392 338 | *
  392 476 | 1
  200 277 | 1..*
  145 277 | 1
  360 281 | *
  306 281 | 0..1
  648 281 | 0..1
  480 281 | *`

/**
 * The fields are those of the packages. The subject reaches from 208 to 872 across and from 40 to
 * 520 down; the use cases stay inside that frame and the actors outside it, so a new row has to
 * respect these bounds.
 */
export const useCases = `
  Use Case Subject | 208 40 664 480 | City Library | What readers and staff do with the help of the system.
  Actor | 72 216 48 72 | Reader | A member, or somebody who only looks around.
  Actor | 944 72 48 72 | Librarian | Works at the desk.
  Actor | 920 400 48 72 | Payment Service | Takes money for us.
  Use Case | 272 88 208 48 | Search the Catalogue | Find a work, and where a copy of it stands.
  Use Case | 272 184 208 48 | Reserve a Work | Be called when a copy comes back.
  Use Case | 272 296 208 48 | Borrow a Copy | At the desk, or at the machine beside the door.
  Use Case | 272 408 208 72 | Return a Copy | Into the box, at any hour.
  Use Case | 632 88 216 48 | Register a Reader | Hand out a library card.
  Use Case | 632 240 216 48 | Check the Membership | Is the card valid, and is nothing overdue?
  Use Case | 632 416 216 48 | Pay a Fine | Ten cents a day.`

/**
 * Both ends are names from the use cases and must match them letter by letter. The direction
 * carries meaning: an Include runs from the use case that needs the other, an Extend from the
 * addition to the one it adds to, so Pay a Fine stands before Return a Copy.
 */
export const useCaseLines = `
  Association | Reader | Search the Catalogue
  Association | Reader | Reserve a Work
  Association | Reader | Borrow a Copy
  Association | Reader | Return a Copy
  Association | Register a Reader | Librarian
  Association | Payment Service | Pay a Fine
  Include | Reserve a Work | Check the Membership
  Include | Borrow a Copy | Check the Membership
  Extend | Pay a Fine | Return a Copy`

/**
 * Again tool, box, name and documentation. Interfaces are only 24 wide and stand in the gaps
 * between components, as Search at 288 does between Website, which ends at 200, and Catalogue,
 * which begins at 432. Catalogue and Lending are names of packages as well, so a name is unique
 * only within its own list.
 */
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

/**
 * Components meet at an interface instead of being joined directly: for each interface one row
 * names the component that offers it and the next the one that uses it. Lending does both, as it
 * offers Loans and uses Accounts and Messages. Only the artifact in the last row points straight
 * at a component.
 */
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
