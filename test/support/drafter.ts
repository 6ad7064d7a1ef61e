import type { Driver } from './driver.js'

/** A point of the diagram, or this name on it. */
export type Spot = string | [x: number, y: number]

/** Draws on the current diagram as a person does, with nothing but mouse and keys. */
export class Drafter {
  constructor(readonly main: Driver) {}

  /** Takes a tool from the toolbox, by its label, and drags or clicks with it. */
  async draw(tool: string, ...spots: Spot[]): Promise<void> {
    await this.main.run(() => {
      const groups = document.querySelectorAll<HTMLDetailsElement>('details:has([id^=toolbox-item-])')
      for (const group of groups) group.open = true
    })
    await this.press('details:not([hidden]) > * [id^=toolbox-item-]', tool)
    await (spots.length === 1 ? this.click(spots[0]) : this.drag(...spots))
  }

  async drag(...spots: Spot[]): Promise<void> {
    await this.main.drag(await this.pointsOf(spots))
  }

  /** With held keys, such as "Shift". */
  async click(spot: Spot, holding?: string): Promise<void> {
    const [point] = await this.pointsOf([spot])
    await this.main.click(point, { holding })
  }

  async doubleClick(spot: Spot): Promise<void> {
    const [point] = await this.pointsOf([spot])
    await this.main.click(point, { clickCount: 2 })
  }

  /** Selects an element by the explorer's search. */
  async find(name: string): Promise<void> {
    await this.press('#model-explorer [type=search]')
    await this.main.key('Control+a')
    await this.main.type(name)
    /** In a list, for it is there also when the row is marked already. */
    const stepsTo = (name: string) => {
      const rows = [...document.querySelectorAll('#model-explorer .suggestions [role="option"]')]
      const isMeant = (row: Element) =>
        row.querySelector('.row-text')!.textContent!.replace(/^«.*»/, '') === name
      const [wanted, marked] = [rows.findIndex(isMeant), rows.findIndex(row => row.ariaSelected === 'true')]
      return wanted < 0 ? null : [wanted - marked]
    }
    await this.main.until(stepsTo, name)
    const [steps] = (await this.main.run(stepsTo, name))!
    for (let step = 0; step < Math.abs(steps); step++)
      await this.main.key(steps > 0 ? 'ArrowDown' : 'ArrowUp')
    await this.main.key('Enter')
    await this.main.until(name => {
      const row = document.querySelector('#model-explorer [aria-selected="true"]')
      return row && (app.selections.getSelected() as any)?.name === name
    }, name)
  }

  /** Types over the text of the quick edit, which may still have to open, and ends with a key that closes it. */
  async type(text: string, key = 'Enter'): Promise<void> {
    const isReady = () => document.querySelector('#quick-edit:not([data-typed]) > :is(input, textarea):focus')
    await this.main.until(isReady)
    await this.main.run(() => document.getElementById('quick-edit')!.setAttribute('data-typed', ''))
    await this.main.key('Control+a')
    await this.main.type(text)
    await this.main.key(key)
    await this.main.until(() => !document.querySelector('#quick-edit[data-typed]'))
  }

  /** Clicks on the first thing found that has this text, or any text; it may still have to appear. */
  async press(selector: string, text?: string): Promise<void> {
    const take = (selector: string, text?: string) => {
      const isMeant = (each: Element) => !text || each.textContent!.trim() === text
      const found = [...document.querySelectorAll(selector)].find(isMeant)
      found?.scrollIntoView({ block: 'nearest' })
      document.querySelector('[data-taken]')?.removeAttribute('data-taken')
      found?.setAttribute('data-taken', '')
      return found?.getClientRects().length
    }
    await this.main.until(take, selector, text)
    await this.main.click('[data-taken]')
  }

  /** Where they are in the page. */
  pointsOf(spots: Spot[]): Promise<{ x: number; y: number }[]> {
    return this.main.run(spots => {
      const { canvas, diagram } = app.diagrams.getEditor() as any
      const { left, top } = document.getElementById('diagram-canvas')!.getBoundingClientRect()
      const { origin, zoomFactor } = canvas
      return spots.map(spot => {
        const view = diagram.ownedViews.find((each: any) => each.model?.name === spot)
        const named = view?.nameCompartment?.nameLabel ?? view
        const { x, y } = named ? named.getBoundingBox(canvas).getCenter() : { x: +spot[0], y: +spot[1] }
        const scale = zoomFactor.getScale()
        return { x: left + scale * (x + origin.x), y: top + scale * (y + origin.y) }
      })
    }, spots)
  }
}
