/** A program that will be killed: it changes its project, makes a backup and says so. */
import { startProgram } from '../support/driver.js'

const window = await startProgram()
await window.run(async () => {
  const { backUp } = await import('tessaly/wiring/backup.js')
  app.engine.setProperty(app.project.getProject(), 'name', 'Precious')
  await backUp()
})
console.log('Backed up')
