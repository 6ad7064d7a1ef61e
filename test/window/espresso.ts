// node test/window/espresso.js draws an espresso machine, from its requirements to its parts, with mouse and keys.
import type { Spot } from '../support/drafter.js'
import { rows, Sample } from '../support/sample.js'

const hand = await Sample.begin()
const { main } = hand

await hand.rename('Untitled', 'Coffee Bar')
await hand.addDiagram('Block Definition Diagram', 'Structure')
await hand.rename('Model1', 'Machine')
await hand.drag([700, 600], [900, 700], [1032, 808])
await hand.drawNodes(`
  Block | 416 48 200 48 | Espresso Machine | What stands in the kitchen.
  Block | 24 272 136 48 | Tank | Holds water for a day.
  Block | 224 272 136 48 | Pump | Brings the water to its pressure.
  Block | 424 272 136 48 | Boiler | Brings the water to its temperature.
  Block | 624 272 136 48 | Group Head | Where water meets coffee.
  Block | 824 272 136 48 | Controller | Switches pump and heater.
  Block | 824 48 136 48 | Relief Valve | Opens before anything bursts.
  Interface Block | 24 600 136 48 | Water Outlet
  Interface Block | 224 600 136 48 | Water Inlet
  Value Type | 424 600 96 48 | Litre
  Value Type | 552 600 96 48 | Celsius
  Value Type | 680 600 96 48 | Watt
  Value Type | 808 600 96 48 | Bar
  Block | 928 600 80 48 | Water
  `)
/** block | button | lines */
await fill(`
  Tank | value | volume: Litre = 1.2
  Pump | value | pressure: Bar = 15
  Boiler | value | volume: Litre = 0.4; power: Watt = 1400; limit: Celsius = 130
  Boiler | part | heater: Heater; sensor: Thermometer
  Water Outlet | flow-property | water: Water
  Water Inlet | flow-property | water: Water`)
await hand.drawLines(`
  Composition | Tank | Espresso Machine
  Composition | Pump | Espresso Machine
  Composition | Boiler | Espresso Machine
  Composition | Group Head | Espresso Machine
  Composition | Controller | Espresso Machine
  Composition | Relief Valve | Espresso Machine`)
await direct([90, 668], 'ArrowUp')
await direct([290, 668], 'ArrowUp', 'ArrowUp')
await hand.straighten()
await hand.bend(`
  190 310 | 190 200
  390 310 | 390 200
  790 296 | 790 200
  590 296 | 590 200`)

await hand.addDiagram('Requirement Diagram', 'Requirements')
await hand.rename('Model1', 'Requirements')
await hand.drag([700, 600], [900, 700], [1032, 808])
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
  await hand.drawNodes(`Requirement | ${place} 176 64 | ${name}`)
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

await hand.addDiagram('Internal Block Diagram', 'Water Circuit', 'Espresso Machine')
await hand.drag([700, 600], [900, 500], [1032, 520])
await hand.drawNodes(`
  Part | 24 120 120 80 | tank: Tank
  Part | 384 120 120 80 | pump: Pump
  Part | 744 120 160 80 | boiler: Boiler
  Part | 744 344 160 80 | group: Group Head
  Port | 142 160 | drain: Water Outlet
  Port | 386 160 | suck: Water Inlet
  Port | 502 160 | press: Water Outlet
  Port | 746 160 | fill: Water Inlet
  Port | 824 198 | brew: Water Outlet
  Port | 824 346 | shower: Water Inlet`)
await hand.drawLines(`
  Connector | drain | suck
  Connector | press | fill
  Connector | brew | shower`)
await hand.straighten()
await hand.click([1040, 700])
await hand.save('espresso')
await hand.end()

/** Chooses the direction of the flow property at a place. */
async function direct(place: Spot, ...keys: string[]): Promise<void> {
  await hand.click(place)
  await hand.press('#property-direction')
  for (const key of keys) await main.key(key)
  await main.key('Enter')
}

async function fill(table: string): Promise<void> {
  for (const [block, button, texts] of rows(table)) {
    await hand.doubleClick(block)
    await hand.press(`#quick-edit-sysml-add-${button}`)
    const lines = texts.split('; ')
    for (const line of lines) await hand.type(line, line === lines.at(-1) ? 'Enter' : 'Control+Enter')
  }
}
