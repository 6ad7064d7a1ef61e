/** A program that will be killed: it changes a project in each of two windows, makes backups and says so. */
import assert from 'node:assert/strict'
import { type Driver, eventually, nextWindow, startProgram } from '../support/driver.js'

async function work(window: Driver, name: string): Promise<void> {
  await window.run(async name => {
    const { backUp } = await import('tessaly/wiring/backup.js')
    app.engine.setProperty(app.project.getProject(), 'name', name)
    await backUp()
  }, name)
}

const window = await startProgram()
await window.key('Control+n')
await eventually(() => assert.equal(window.window.shell.windows.size, 2))
await work(window, 'Precious')
await work(await nextWindow(), 'Dear')
console.log('Backed up')
