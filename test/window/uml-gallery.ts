// node test/window/uml-gallery.js [name…] takes pictures of UML diagrams, at twice their size, into .build/gallery.
import { mkdirSync } from 'node:fs'
import path from 'node:path'
import { openPage } from '../support/driver.js'

const folder = path.join(import.meta.dirname, '../../.build/gallery')
mkdirSync(folder, { recursive: true })

const page = await openPage(undefined, { width: 1600, height: 1000 })
const names = await page.run(async () => {
  // The type string keeps the compiler from looking for a module under this address, which is
  // meant for the page.
  const { sheets } = await import('/test/support/uml-sheets.js' as string)
  return Object.keys(sheets)
})
for (const name of names) {
  // Without names on the command line every sheet is taken.
  const wanted = process.argv.slice(2)
  if (wanted.length > 0 && !wanted.includes(name)) continue
  await page.run(async name => {
    const { showSheet } = await import('/test/support/uml-sheets.js' as string)
    await showSheet(name, 2)
  }, name)
  await page.until(() => true) // painted
  await page.screenshot(path.join(folder, `uml-${name}.png`))
}
if (page.errors.length > 0) console.log(page.errors)
await page.close()
// Ends the process even if something started for the page would still keep it alive.
process.exit()
