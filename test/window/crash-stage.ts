/**
 * A program that will be ended by force: in each of two windows it changes a project, and a text is being typed. The
 * second one hangs, and its user is asked whether to close it.
 */
import assert from 'node:assert/strict'
import { type Driver, eventually, nextWindow, startProgram } from '../support/driver.js'

async function work(window: Driver, name: string): Promise<void> {
  await window.run(name => {
    app.engine.setProperty(app.project.getProject(), 'name', name)
    app.modelExplorer.select(app.project.getProject())
  }, name)
  await window.until(() => !document.querySelector<HTMLTextAreaElement>('#documentation')!.disabled)
  await window.run(() => document.querySelector<HTMLElement>('#documentation')!.focus())
  await window.type(`All about ${name}`)
}

const window = await startProgram()
await window.key('Control+n')
await eventually(() => assert.equal(window.window.shell.windows.size, 2))
await work(window, 'Precious')
const second = await nextWindow()
await work(second, 'Dear')
second.window.page.tell('Runtime.evaluate', { expression: 'for (;;);' })
second.window.options.hidden = false // nobody is asked about a hidden one
void second.window.close()
await second.answer("Don't Save")
await second.frame.until(() => document.querySelector('dialog')?.textContent.includes('does not answer'))
console.log('Typing')
