// node test/window/espresso.js draws an espresso machine, from its requirements to its parts, with mouse and keys.
import type { Spot } from '../support/drafter.js'
import { numbers, rows, Sample, spot } from '../support/sample.js'

/**
 * One window takes all the steps below in the order written, because later steps find boxes,
 * packages and diagrams by the names that earlier ones gave them.
 */
const hand = await Sample.begin()
const { main } = hand

await hand.rename('Untitled', 'Coffee Bar')
await hand.addDiagram('Block Definition Diagram', 'Structure')
await hand.remove('Model')
await hand.rename('Model1', 'Machine')
await hand.drag([700, 600], [900, 650], [1032, 584])
await hand.drawNodes(`
  Block | 240 48 552 48 | Espresso Machine | What stands in the kitchen.
  Block | 24 224 136 48 | Tank | Holds water for a day.
  Block | 192 224 136 48 | Pump | Brings the water to its pressure.
  Block | 360 224 136 48 | Boiler | Brings the water to its temperature.
  Block | 536 224 136 48 | Group Head | Where water meets coffee.
  Block | 704 224 136 48 | Controller | Switches pump and heater.
  Block | 872 224 136 48 | Relief Valve | Opens before anything bursts.
  Interface Block | 24 480 136 48 | Outlet
  Interface Block | 192 480 136 48 | Inlet
  Value Type | 360 480 96 48 | Litre
  Value Type | 488 480 96 48 | Celsius
  Value Type | 616 480 96 48 | Watt
  Value Type | 744 480 96 48 | Bar
  Block | 872 480 96 48 | Water
  `)
/** block | button | lines */
await fill(`
  Tank | value | volume: Litre = 1.2
  Pump | value | pressure: Bar = 15
  Boiler | value | volume: Litre = 0.4; power: Watt = 1400; limit: Celsius = 130
  Boiler | part | heater: Heater; sensor: Thermometer
  Outlet | flow-property | water: Water
  Inlet | flow-property | water: Water`)
// Each row names the tool, then the part, then the whole. Both ends are looked up by name, so the
// boxes must have been drawn before.
await hand.drawLines(`
  Composition | Tank | Espresso Machine
  Composition | Pump | Espresso Machine
  Composition | Boiler | Espresso Machine
  Composition | Group Head | Espresso Machine
  Composition | Controller | Espresso Machine
  Composition | Relief Valve | Espresso Machine`)
// Flow properties are chosen by a point in the box: x 90 lies in Outlet, which spans 24 to 160,
// and x 290 in Inlet, which spans 192 to 328. The y of 548 is below the height first drawn, 480 +
// 48 = 528, so these clicks must come after fill has made the boxes taller.
await direct([90, 548], 'ArrowUp')
await direct([290, 548], 'ArrowUp', 'ArrowUp')
await hand.straighten()
// Both rows stay at y 160, halfway between the bottom of Espresso Machine at 48 + 48 = 96 and the
// tops of its parts at 224. The new x values are near the middles of Boiler, 360 + 68 = 428, and
// Group Head, 536 + 68 = 604.
await hand.bend(`
  494 160 | 434 160
  544 160 | 606 160`)

await hand.addDiagram('Requirement Diagram', 'Wishes and Parts')
await hand.rename('Model1', 'Requirements')
await hand.drag([700, 600], [900, 650], [1032, 584])
for (const [place, id, name, text] of rows(`
  124 48 | 1 | Good Espresso | as at the bar
  424 48 | 2 | Always Ready | even on Mondays
  724 48 | 3 | Safe at Home | with children around
  24 192 | 1.1 | Brew Temperature | 93 °C, ± 1 °C
  224 192 | 1.2 | Brew Pressure | 9 bar at the coffee
  424 192 | 2.1 | Quick Start | hot within 90 s
  624 192 | 3.1 | No Overpressure | never above 12 bar
  824 192 | 3.2 | No Dry Heating | no heat without water
  24 344 | 4 | Steady Heat | 10 readings a second
  224 344 | 5 | Pump Power | 15 bar when blocked
  424 344 | 6 | Heater Power | 1400 W at least
  624 344 | 7 | Relief | opens at 11 bar
  824 344 | 8 | Water Level | sees the last 0.1 l`)) {
  // The table gives left and top alone; the common size is added here, so "124 48" becomes "124 48
  // 176 64". With columns 200 apart, that leaves gaps of 24.
  await hand.drawNodes(`Requirement | ${place} 176 64 | ${name}`)
  // No element is passed to setProperty, so both calls count on the requirement just drawn still
  // being selected.
  await hand.setProperty('id', id)
  await hand.setProperty('text', text)
}
await hand.drawLines(`
  Containment | Brew Temperature | Good Espresso
  Containment | Brew Pressure | Good Espresso
  Containment | Quick Start | Always Ready
  Containment | No Overpressure | Safe at Home
  Containment | No Dry Heating | Safe at Home
  DeriveReqt | Steady Heat | Brew Temperature
  DeriveReqt | Pump Power | Brew Pressure
  DeriveReqt | Heater Power | Quick Start
  DeriveReqt | Relief | No Overpressure
  DeriveReqt | Water Level | No Dry Heating`)

await hand.find('Requirements')
await hand.add('Class', 'Blind Filter')
// Found again because add is told no parent, and the first new class must not become the parent of
// the second.
await hand.find('Requirements')
await hand.add('Class', 'Empty Tank')
// These elements are in the model already, so they are carried in; drawing them would make new
// ones of the same name.
await hand.carry(`
  Controller | 70 504
  Pump | 214 504
  Boiler | 470 504
  Relief Valve | 670 504
  Tank | 814 504
  Blind Filter | 318 504
  Empty Tank | 918 504`)
for (const name of ['Blind Filter', 'Empty Tank']) {
  await hand.doubleClick(name)
  // The name is typed again after the stereotype, since the Verify rows below still look for Blind
  // Filter and Empty Tank.
  await hand.type(`<<testCase>> ${name}`)
  await main.menu('Format', 'Suppress Attributes')
  await main.menu('Format', 'Suppress Operations')
}
await hand.drawLines(`
  Satisfy | Controller | Steady Heat
  Satisfy | Pump | Pump Power
  Satisfy | Boiler | Heater Power
  Satisfy | Relief Valve | Relief
  Satisfy | Tank | Water Level
  Verify | Blind Filter | Pump Power
  Verify | Empty Tank | Water Level`)
await hand.straighten()
await hand.click([1040, 700])

await hand.addDiagram('Internal Block Diagram', 'Water Circuit', 'Espresso Machine')
await hand.drag([700, 600], [900, 500], [1032, 448])
await drawInFrame(`
  Part | 24 120 120 80 | tank: Tank
  Part | 408 120 120 80 | pump: Pump
  Part | 792 120 160 80 | boiler: Boiler
  Part | 792 344 160 80 | group: Group Head`)
// Ports sit two pixels inside an edge of their part. The tank ends at 24 + 120 = 144, so drain is
// at 142; the pump spans 408 to 528, so suck is at 410 and press at 526. Move a part, and its
// ports have to move with it.
await hand.drawNodes(`
  Port | 142 160 | drain: Outlet
  Port | 410 160 | suck: Inlet
  Port | 526 160 | press: Outlet
  Port | 794 160 | fill: Inlet
  Port | 872 198 | brew: Outlet
  Port | 872 346 | shower: Inlet`)
await hand.drawLines(`
  Connector | suck | drain
  Connector | fill | press
  Connector | shower | brew`)
await hand.straighten()
// Connectors have no names here, so they are found by a point between their parts: 270 lies
// between the tank's end at 144 and the pump's start at 408.
for (const place of ['270 168', '660 168', '881 260']) {
  await hand.doubleClick(spot(place))
  await hand.press('#quick-edit-sysml-create-item-flow')
  await main.until(() => document.querySelector('dialog [type=radio]'))
  // One choice fits the three connectors, as each joins a port typed Outlet to one typed Inlet.
  await hand.press('dialog label', 'From Outlet To Inlet')
  await hand.press('dialog button', 'OK')
  // This is the flow property that fill gave to both Outlet and Inlet on the first diagram.
  await hand.pick('itemProperty', 'water')
}
await hand.click([1040, 700])

await hand.addDiagram('Block Definition Diagram', 'Laws', 'Machine')
await hand.drag([700, 600], [700, 500], [700, 360])
await hand.drawNodes(`
  Constraint Block | 256 48 320 48 | Heating Up
  Constraint Block | 176 224 160 48 | Heat Needed
  Constraint Block | 496 224 160 48 | Heat Given`)
await fill(`
  Heating Up | constraint-property | needed: Heat Needed; given: Heat Given
  Heat Needed | parameter | heat: Joule; amount: Litre; warming: Celsius
  Heat Given | parameter | energy: Joule; watts: Watt; seconds: Second`)
await hand.drawLines(`
  Composition | Heat Needed | Heating Up
  Composition | Heat Given | Heating Up`)
for (const [block, law, place] of rows(`
  Heat Needed | heat = 4186 × amount × warming | 90 234
  Heat Given | energy = watts × seconds | 410 234`)) {
  await hand.doubleClick(block)
  await hand.press('#quick-edit-uml-add-constraint')
  await hand.press('#property-specification')
  await main.type(law)
  await hand.click(spot(place))
  // The constraint ends 14 short of its block: 90 + 72 = 162 before Heat Needed at 176, and 410 +
  // 72 = 482 before Heat Given at 496.
  await hand.stretch(Number(place.split(' ')[0]) + 72, 272)
}
await hand.straighten()
await hand.bend(`
  376 190 | 298 190
  455 190 | 538 190`)
await hand.click([1040, 700])

await hand.addDiagram('Parametric Diagram', 'Time to Heat Up', 'Heating Up')
await hand.drag([700, 600], [600, 600], [560, 544])
await drawInFrame(`
  Value | 24 56 136 48 | filling: Litre
  Value | 408 56 136 48 | rise: Celsius
  Value | 24 464 136 48 | heating: Watt
  Value | 408 464 136 48 | time: Second`)
// Both properties were made by fill under Heating Up, so they need no drawing, just showing.
await show(`
  needed | 24 160 520 88
  given | 24 320 520 88`)
// The boxes from show must be there first, as the parameters land on their edges: needed spans y
// 160 to 248, so amount goes to 162 and heat to 246.
await hand.carry(`
  amount | 85 162
  warming | 469 162
  heat | 469 246
  energy | 469 322
  watts | 85 406
  seconds | 469 406`)
await hand.drawLines(`
  Connector | amount | filling
  Connector | warming | rise
  Connector | energy | heat
  Connector | heating | watts
  Connector | time | seconds`)
await hand.straighten()
await hand.click([1040, 700])

await hand.save('espresso')
await hand.end()

/** Draws properties, and shows them anew from the explorer: the diagram's frame takes along only what was dropped in it. */
async function drawInFrame(table: string): Promise<void> {
  for (const [tool, place, name] of rows(table)) {
    // "tank: Tank" becomes "tank", the name by which the box is clicked and the explorer searched.
    const property = name.replace(/:.*/, '')
    await hand.drawNodes(`${tool} | ${place} | ${name}`)
    await hand.click(property)
    // This takes away the box but must leave the property in the model, or show would have nothing
    // to carry back.
    await main.key('Delete')
    await show(`${property} | ${place}`)
  }
}

/** name | left, top, width, height: properties from the explorer. */
async function show(table: string): Promise<void> {
  for (const [name, place] of rows(table)) {
    const [x, y, width, height] = numbers(place)
    await hand.carry(`${name} | ${x} ${y}`)
    await hand.click(name)
    // Carrying sets just the left and top, so the size follows by stretching: "24 120 120 80" is
    // dropped at 24, 120 and stretched to 148, 204.
    await hand.stretch(x + width + 4, y + height + 4)
  }
}

/** Chooses the direction of the flow property at a place. */
async function direct(place: Spot, ...keys: string[]): Promise<void> {
  await hand.click(place)
  await hand.press('#property-direction')
  // Arrow keys move on from the present choice, so the result depends on the direction that the
  // property had before.
  for (const key of keys) await main.key(key)
  await main.key('Enter')
}

/**
 * Adds entries to blocks through the quick editor. The second column is the end of a button's id,
 * so a block that needs two kinds of entry, as Boiler does, takes two rows.
 */
async function fill(table: string): Promise<void> {
  for (const [block, button, texts] of rows(table)) {
    await hand.doubleClick(block)
    await hand.press(`#quick-edit-sysml-add-${button}`)
    const lines = texts.split('; ')
    // Control+Enter goes on to another entry and Enter finishes, so Boiler's three values end with
    // Control+Enter, Control+Enter and Enter. The last line is recognised by its text, so the
    // texts within a row must differ.
    for (const line of lines) await hand.type(line, line === lines.at(-1) ? 'Enter' : 'Control+Enter')
  }
}
