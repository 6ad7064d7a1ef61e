import { rmSync } from 'node:fs'
import path from 'node:path'
import { Drafter, type Spot } from './drafter.js'
import { startProgram } from './driver.js'

/** Where nothing is drawn, as long as diagrams keep to the window. */
const nothing: Spot = [540, 830]

/** The parts of a table's lines: "tool | place | name". */
export function rows(text: string): string[][] {
  return text
    .trim()
    .split('\n')
    .map(row => row.split('|').map(part => part.trim()))
}

export function numbers(text: string): number[] {
  return text.split(' ').map(Number)
}

/** Two numbers are a point, everything else a name. */
export function spot(text: string): Spot {
  const [x, y] = numbers(text)
  return y === undefined || Number.isNaN(x + y) ? text : [x, y]
}

/** Makes a project for the folder samples with mouse and keys, from tables with a line for each gesture. */
export class Sample extends Drafter {
  static async begin(): Promise<Sample> {
    const main = await startProgram()
    const media = { features: [{ name: 'prefers-reduced-motion', value: 'reduce' }] }
    await main.session().send('Emulation.setEmulatedMedia', media) // nothing glides away from the hand
    await main.window.setBounds({ left: 0, top: 0, width: 1600, height: 920 })
    await main.menu('View', 'Minimap') // it would cover what is drawn below it
    return new Sample(main)
  }

  /** tool | left, top, width, height | name | documentation; a click for what has no size */
  async drawNodes(table: string): Promise<void> {
    for (const [tool, place, name, about] of rows(table)) {
      const [x, y, width, height] = numbers(place)
      const end: Spot[] = width ? [[x + width, y + height]] : []
      await this.draw(tool, [x, y], ...end)
      if (name) await this.type(name)
      else await this.main.key('Escape')
      if (about) await this.describe(about)
    }
  }

  /** The same for what lies in others: a container takes in what the pointer carries out of its old place. */
  async drawInside(table: string): Promise<void> {
    for (const [tool, place, ...texts] of rows(table)) {
      const [x, y, width = 24, height = 22] = numbers(place)
      await this.drawNodes([tool, place.replace(/^\d+ \d+/, `${x} ${y - 16}`), ...texts].join(' | '))
      const [left, top] = [x + Math.round(width / 4), y + height - 22]
      await this.drag([left, top], [left, top + 8], [left, top + 16])
    }
  }

  /** tool | from | to | text; the ends are names or points. */
  async drawLines(table: string): Promise<void> {
    for (const [tool, from, to, text] of rows(table)) {
      await this.draw(tool, spot(from), spot(to))
      if (text) {
        await this.type(text)
        continue
      }
      await this.main.until(() => true) // for the field of those that have a name to type
      await this.main.key('Escape')
    }
  }

  /** from | to: parts of lines, and where they are dragged. */
  async bend(table: string): Promise<void> {
    for (const [from, to] of rows(table)) {
      await this.click(spot(from))
      await this.drag(spot(from), spot(to))
    }
  }

  /** name | text: for each node, the picture that this text finds. It may bring its name along, so that is typed again. */
  async choosePictures(table: string): Promise<void> {
    for (const [name, text] of rows(table)) {
      await this.doubleClick(name)
      await this.press('#quick-edit button[title$="Icon"]')
      await this.main.until(() => document.activeElement?.matches('.icon-picker-dialog [type=search]'))
      await this.main.type(text)
      await this.press('.icon-entry', text)
      await this.press('.icon-picker-dialog button', 'OK')
      const hasPicture = (text: string) =>
        (app.selections.getSelected() as any).icon.replace(/\.\w+$/, '').replace(/[-_]/g, ' ') === text
      await this.main.until(hasPicture, text)
      await this.type(name)
    }
  }

  /** Drags the lower right corner of the selected view. */
  async stretch(right: number, bottom: number): Promise<void> {
    const [x, y] = await this.main.run(() => {
      const [view] = app.diagrams.getCurrentDiagram()!.selectedViews as any[]
      return [view.getRight() + 1, view.getBottom() + 1]
    })
    await this.drag([x, y], [x + 8, y + 8], [right, bottom])
  }

  async describe(about: string): Promise<void> {
    await this.press('#documentation')
    await this.main.type(about)
  }

  /** Lets all lines run at right angles. */
  async straighten(): Promise<void> {
    await this.click(nothing)
    await this.main.key('Control+a')
    await this.main.key('Control+l')
  }

  async paint(color: string, ...spots: Spot[]): Promise<void> {
    await this.click(nothing)
    for (const each of spots) await this.click(each, 'Shift')
    await this.main.key('Control+Shift+i')
    await this.press('.color-dialog input')
    await this.main.key('Control+a')
    await this.main.type(color)
    await this.press('.color-dialog button', 'OK')
    await this.main.until(() => !document.querySelector('.color-dialog'))
    await this.click(nothing)
  }

  async setProperty(name: string, text: string): Promise<void> {
    await this.press(`#property-${name}`)
    await this.main.key('Control+a')
    await this.main.type(text)
    await this.main.key('Enter')
  }

  async rename(before: string, name: string): Promise<void> {
    await this.press('#model-explorer .tree-text', before)
    await this.main.until(name => (app.selections.getSelected() as any)?.name === name, before)
    await this.setProperty('name', name)
  }

  /** Adds an element to the selected one. */
  async add(kind: string, name: string): Promise<void> {
    await this.main.menu('Model', 'Add', kind)
    const isShown = (kind: string) =>
      document.querySelector<HTMLInputElement>('#property-name')?.value.startsWith(kind)
    await this.main.until(isShown, kind)
    await this.setProperty('name', name)
  }

  /** Lets a property of the selected element refer to another one. */
  async pick(property: string, name: string): Promise<void> {
    await this.press(`#property-${property}`)
    await this.main.until(() => document.querySelector('.element-picker-dialog input:focus'))
    await this.main.type(name)
    const areFound = (name: string) => {
      const rows = [...document.querySelectorAll('.element-picker-dialog .list-row .row-text')]
      const text = name.toLowerCase()
      return rows.length > 0 && rows.every(row => row.textContent!.toLowerCase().includes(text))
    }
    await this.main.until(areFound, name)
    await this.press('.element-picker-dialog .list-row .row-text', name)
    await this.press('.element-picker-dialog button', 'OK')
  }

  /** name | place: elements that are dragged from the explorer onto the diagram. */
  async carry(table: string): Promise<void> {
    for (const [name, place] of rows(table)) {
      await this.find(name)
      const [point] = await this.pointsOf([spot(place)])
      await this.main.carry(['#model-explorer [aria-selected="true"]', point])
    }
  }

  /** An element with all that it holds, by its name in the explorer. */
  async remove(name: string): Promise<void> {
    await this.press('#model-explorer .tree-text', name)
    await this.main.until(name => (app.selections.getSelected() as any)?.name === name, name)
    await this.main.key('Control+Delete')
    await this.main.until(
      name => !app.project.getProject().ownedElements.some((each: any) => each.name === name),
      name,
    )
  }

  /** Without an owner from the explorer, the diagram gets a model of its own. */
  async addDiagram(kind: string, name: string, owner?: string): Promise<void> {
    await (owner ? this.find(owner) : this.click(nothing))
    const before = await this.main.run(() => app.diagrams.getCurrentDiagram()!._id)
    await this.main.menu('Model', 'Add Diagram', kind)
    await this.main.until(before => app.diagrams.getCurrentDiagram()!._id !== before, before)
    await this.setProperty('name', name)
  }

  /** Answers the file. */
  async save(name: string): Promise<string> {
    const file = path.join(import.meta.dirname, '../../samples', `${name}.mdj`)
    await this.main.key('Control+s')
    rmSync(file, { force: true })
    await this.main.answer('Save', file)
    await this.main.until(() => !app.repository.isModified())
    return file
  }

  async end(): Promise<never> {
    console.log(this.main.errors)
    await this.main.close()
    return process.exit()
  }
}
