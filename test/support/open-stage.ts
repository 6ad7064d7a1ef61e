import { type Driver, openPage } from './driver.js'

export interface Stage extends Driver {
  /** Shows a dialog: the function runs in the page. Its answer will be the next of `answers`. */
  ask<Values extends unknown[]>(action: (...values: Values) => unknown, ...values: Values): Promise<void>
  /** The dialogs' answers since this was last asked, once there is one. */
  answers(): Promise<any[]>
  /** What the page shows where the selector points, one text for each element. */
  texts(selector: string): Promise<string[]>
}

/** An empty page with the managers and the small shop of `stage.ts`, in the dark theme. */
export async function openStage(): Promise<Stage> {
  const page = await openPage()
  await page.run(async () => {
    const { showTheme } = await import('/test/support/scenes.js' as string)
    await showTheme('dark')
    Object.assign(globalThis, { answers: [] })
  })
  return Object.assign(page, {
    ask: <Values extends unknown[]>(action: (...values: Values) => unknown, ...values: Values) =>
      page.run(
        (source, values) => {
          const dialog = new Function(`return (${source})(...arguments)`)(...values)
          dialog.then((answer: unknown) => answers.push(answer))
        },
        String(action),
        values,
      ),
    async answers() {
      await page.until(() => answers.length > 0)
      return page.run(() => answers.splice(0))
    },
    texts: (selector: string) =>
      page.run(
        selector => [...document.querySelectorAll(selector)].map(each => each.textContent!.trim()),
        selector,
      ),
  })
}

declare global {
  /** Only in such a page. */
  var answers: unknown[]
}
