import path from 'node:path'
import { Shell } from 'tessaly/platform/shell.js'
import { startProgram } from '../test/support/driver.js'

/**
 * Starts the program. Answers its window, how to run there what a module of this folder exports, and a mouse without the
 * pauses of a person.
 */
export async function startOnStage<Stage extends Record<keyof Stage, (...values: any[]) => any>>(
  module: string,
) {
  const page = await startProgram()
  const { folders } = Shell.running!.site.routes
  folders['/bench/'] = import.meta.dirname
  folders['/test/'] = path.join(import.meta.dirname, '../test')

  const stage = <Name extends keyof Stage>(
    name: Name,
    ...values: Parameters<Stage[Name]>
  ): Promise<Awaited<ReturnType<Stage[Name]>>> =>
    page.run(
      async (module: string, name: string, values: unknown[]) => {
        const { [name]: run } = await import(`/bench/${module}.js`)
        return run(...values)
      },
      module,
      name as string,
      values as unknown[],
    )

  const mouse = (type: string, x: number, y: number) =>
    page.session().send('Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons: 1, clickCount: 1 })

  return { page, stage, mouse }
}
